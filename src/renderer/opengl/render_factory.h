#pragma once

// Makes the renderer of a layers surface. Registered for a thread with the GraphicsEngineManager.

#include "core/system/smart_ptr.h"

namespace Mirath::GraphicsEngine {

class Render;
class RenderDataProvider;

class RenderFactory {
public:
    virtual ~RenderFactory() = default;

    // The caller owns the renderer.
    virtual Render* createRender() = 0;
};

class RenderFactoryOpenGL : public RenderFactory {
public:
    explicit RenderFactoryOpenGL(const System::SmartPtr<RenderDataProvider>& provider) : provider(provider) {}

    void setDepthTestEnabled(bool enabled) { depthTestEnabled = enabled; }
    Render* createRender() override;

private:
    System::SmartPtr<RenderDataProvider> provider;
    bool depthTestEnabled = false;
};

} // namespace Mirath::GraphicsEngine
