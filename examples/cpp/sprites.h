#pragma once

// Flat drawables in the plane of the window: pictures, texts and panes of glass.

#include "examples/cpp/lettering.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/typed_property.h"
#include "shader_generation/generated_programs/cached_program_generator.h"

namespace demo {

using Mirath::EngineModel::Drawable;
using Mirath::EngineModel::Geometry;
using Mirath::EngineModel::Group;
using Mirath::EngineModel::Material;
using Mirath::System::SmartPtr;

constexpr Color white{1, 1, 1, 1};

// From its top left corner.
struct Area {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
};

void place(Drawable& drawable, const Area& area);

class Sprites {
public:
    explicit Sprites(const Mirath::GraphicsEngine::GLConnectionInfo& info)
        : programs(Mirath::GraphicsEngine::GLConnectionInfo(info)) {}

    SmartPtr<Drawable> addPicture(Group& group, const Texture& texture, const Area& area,
                                  const Color& tint = white);
    void addText(Group& group, const Text& text, float x, float baseline, const Color& color);
    // A white card with a shadow around it.
    void addCard(Group& group, const Area& area);

    // What the texture holds at `source` (in parts of its size), with round corners, blurred by so many
    // pixels and under a thin veil.
    struct Glass {
        Area source{0, 0, 1, 1};
        float radius = 28;
        float blur = 0;
        Color veil;
    };
    static void addGlass(Group& group, const Texture& texture, const Area& area, const Glass& glass);

    // What is added between the two shows only inside of the area.
    static void beginClip(Group& group, const Area& area);
    static void endClip(Group& group);

private:
    Mirath::UIEngine::CachedProgramGenerator programs;
};

// The fragment shader receives where it is on the drawable, as `vec3 position`, and on its texture, as
// `vec2 place`.
[[nodiscard]] SmartPtr<Mirath::EngineModel::Property> makeProgram(const std::string& fragmentShader);

// A material that blends what it draws with what is there.
[[nodiscard]] SmartPtr<Material> makeBlendedMaterial();

// What stands in front hides what is behind.
void testDepth(Material& material);

// Stores a plain value, which the shader's uniform of that name receives.
template <typename T>
void setValue(Material& material, const std::string& name, const T& value) {
    material.setProperty(name, SmartPtr<Mirath::EngineModel::Property>(
                                   new Mirath::EngineModel::TypedPropertyHolder<T>(value)));
}

} // namespace demo
