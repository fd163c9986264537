#pragma once

// Gives a surface something to draw on, and takes it away again. UI thread only. All do nothing for no
// surface and for one that is destroyed.

#include "renderer/context/context.h"
#include "ui/base/fwd.h"

#include <android/native_window.h>

namespace Mirath::UIEngine {

// Without a window. Throws when the surface has a context already.
void attachToSurface(const SmartPtr<LayersSurface>& surface, int width, int height,
                     const GraphicsEngine::ContextConfiguration& configuration,
                     GraphicsEngine::Context* shareContext);

// Takes over one reference to the window. A surface that had a window before keeps its context, with its
// configuration and its textures. False when there is no surface to draw on it.
bool attachToNativeWindow(const SmartPtr<LayersSurface>& surface, ANativeWindow* window,
                          const GraphicsEngine::ContextConfiguration& configuration);

// Nothing is drawn until the surface has a window again and is given its size.
void detachFromNativeWindow(const SmartPtr<LayersSurface>& surface);

} // namespace Mirath::UIEngine
