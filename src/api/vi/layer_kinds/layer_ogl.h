#pragma once

// The handle of a layer whose picture Java draws with OpenGL ES. Owner and thread as for VILayer.

#include "api/render/render_callbacks.h"
#include "api/vi/conversions.h"
#include "api/vi/layer.h"
#include "ui/widget_layers/kinds/widget_layer_ogl.h"

#include <cstdint>

namespace Qenx {

class VILayerOGL : public VILayer {
public:
    using Native = UIEngine::WidgetLayerOGL;

    explicit VILayerOGL(RenderInterface* renderer = nullptr, std::uint32_t mode = 0)
        : VILayer(makeBound<Native>(nullptr, toNativeOGLRenderMode(mode))) {
        setRenderer(renderer);
    }
    ~VILayerOGL() override { setRenderer(nullptr); }

    // Null removes it. The same one again is not initialised anew.
    void setRenderer(RenderInterface* renderer) {
        body().kindListener.replace(adapterOf<RenderInterfaceImpl>(renderer),
                                    [this](auto* adapter) { native<Native>().setRenderer(adapter); });
    }
};

} // namespace Qenx
