#pragma once

// Uploads textures on a worker thread, in a context that shares its objects with the renderer's. The worker
// that uses it owns it.

#include "core/system/smart_ptr.h"

namespace Mirath::EngineModel {
class Texture2DProperty;
}

namespace Mirath::GraphicsEngine {

class DedicatedRenderCacheBuilder {
public:
    virtual ~DedicatedRenderCacheBuilder() = default;

    virtual void prepare() = 0; // once, with the worker's context current
    virtual void build(const System::SmartPtr<EngineModel::Texture2DProperty>& texture) = 0;
    virtual void finish() = 0; // waits until what was built can be used by the renderer
};

} // namespace Mirath::GraphicsEngine
