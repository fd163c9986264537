#pragma once

// The render cache of a shader property: one compiled shader, from the property's text or from what the
// render data provider has under its name. Render thread, context current.

#include "renderer/caches/render_cache.h"
#include "scene_model/shader_property.h"

#include <string_view>

namespace Mirath::GraphicsEngine {

class RenderShaderCache final : public RenderCacheMix<> {
public:
    RenderShaderCache(RenderOpenGL& render, EngineModel::ShaderProperty& shaderProperty);

    // Throws when the shader does not compile and the driver says why.
    void validate(RenderOpenGL& render) override;
    void forgetObjects() override { shader = 0; }
    void release(RenderOpenGL& render) override;
    void onDetach() override;

    [[nodiscard]] std::uint32_t getShader() const { return shader; }

private:
    void compile(std::string_view source);

    std::uint32_t shader = 0;
    EngineModel::ShaderProperty* shaderProperty;
};

template <>
struct CacheOf<EngineModel::ShaderProperty> : CacheKind<RenderShaderCache> {};

} // namespace Mirath::GraphicsEngine
