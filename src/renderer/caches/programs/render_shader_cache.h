#pragma once

// The render cache of a shader property: one compiled shader, from the property's text or from what the
// render data provider has under its name. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "scene_model/properties/shader_property.h"

#include <string_view>

namespace Mirath::GraphicsEngine {

class RenderShaderCache final : public ModelCache<EngineModel::ShaderProperty> {
public:
    using ModelCache::ModelCache;

    // Throws when the shader does not compile and the driver says why.
    void validate(RenderOpenGL& render) override;
    void forgetObjects() override { shader = 0; }
    void release(RenderOpenGL& render) override;

    [[nodiscard]] std::uint32_t getShader() const { return shader; }

private:
    void build(RenderOpenGL& render);
    void compile(std::string_view source);

    std::uint32_t shader = 0;
};

template <>
struct CacheOf<EngineModel::ShaderProperty> : CacheKind<RenderShaderCache> {};

} // namespace Mirath::GraphicsEngine
