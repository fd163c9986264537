#pragma once

// The commands that send a material's properties to the uniforms of the current program. Values are read when
// the drawable is drawn, so a changed value needs no new commands. Render thread, context current.

#include "renderer/commands/render_command.h"
#include "renderer/commands/send_uniform.h"
#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"

#include <algorithm>
#include <concepts>
#include <cstdint>

namespace Mirath::GraphicsEngine {

// `Property` is a TypedProperty or a TypedArrayProperty.
template <typename Property>
class NonTextureUniform final : public Command<NonTextureUniform<Property>> {
public:
    NonTextureUniform(const Property& property, std::int32_t location)
        : property(property), location(location) {}

    void execute(RenderOpenGL&) override {
        if constexpr (std::derived_from<Property, EngineModel::ArrayProperty>)
            sendUniforms(location,
                         static_cast<GLsizei>(std::min(property.getCount(), property.getCapacity())),
                         property.getData());
        else
            sendUniform(location, property.get());
    }

private:
    const Property& property;
    std::int32_t location;
};

// Tells a sampler its texture unit.
class SetTextureUnit final : public Command<SetTextureUnit> {
public:
    SetTextureUnit(std::uint32_t unit, std::int32_t location) : unit(unit), location(location) {}
    void execute(RenderOpenGL&) override { glUniform1i(location, static_cast<GLint>(unit)); }

private:
    std::uint32_t unit;
    std::int32_t location;
};

// Binds the texture there.
template <typename TextureCache>
class TextureUniform final : public Command<TextureUniform<TextureCache>> {
public:
    TextureUniform(TextureCache& cache, std::uint32_t unit) : cache(cache), unit(unit) {}
    void execute(RenderOpenGL& render) override { cache.bind(render, unit); }

private:
    TextureCache& cache;
    std::uint32_t unit;
};

} // namespace Mirath::GraphicsEngine
