/*
 * Supplies the layer tests with shaders whose output reveals which uniform values arrived and in
 * which order passes or materials were applied. `makeProgram` joins a fixed vertex shader with a
 * fragment shader put together from the caller's text. `Tinted` builds two such programs once and
 * hands them to its materials and passes, which differ in their own uniforms.
 */
#pragma once

// Programs, passes and materials whose pictures show their values and their order.

#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/typed_array_property.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"
#include "ui/widget_layers/tests/layer_kit.h"

namespace Mirath::UIEngine {

using Weights = EngineModel::TypedArrayPropertyHolder<EngineModel::TypedArrayProperty<float>>;

// `uniforms` may also hold functions, as it is pasted in before `main`. `color` is an expression
// that can use `tint` and `at`, the vertex position before the matrix is applied.
inline SmartPtr<Property> makeProgram(const std::string& uniforms, const std::string& color) {
    using namespace EngineModel;
    return make<ShaderHolderProgramProperty>(
        make<StringShaderProperty>(
            ShaderType::Vertex,
            "attribute vec2 QEPositions; uniform mat4 QEWorldViewProjection; varying vec2 at;"
            "void main() { at = QEPositions;"
            "gl_Position = QEWorldViewProjection * vec4(QEPositions, 0.0, 1.0); }"),
        make<StringShaderProperty>(ShaderType::Fragment,
                                   "precision highp float; varying vec2 at; uniform vec4 tint;" + uniforms +
                                       "void main() { gl_FragColor = " + color + "; }"));
}

// All that one of them makes shares two programs.
struct Tinted {
    SmartPtr<Material> makeMaterial(const Vector4f& tint) const {
        const auto material = make<Material>();
        material->setProperty("QEProgram", flat);
        material->setProperty("tint", makeProperty(tint));
        material->setProperty(PROPERTY_NAME_ALPHA_BLEND, make<EngineModel::AlphaBlendProperty>());
        return material;
    }

    SmartPtr<FilterPass> makePass(const Vector4f& tint) const {
        const auto pass = make<FilterPass>(true);
        pass->setProperty("QEProgram", filtering);
        pass->setProperty("tint", makeProperty(tint));
        pass->setProperty("turns", makeProperty(0));
        pass->setProperty("weights", make<Weights>(std::vector{0.7F, 0.3F}));
        return pass;
    }

    // The alpha grows with x, from 0 at x = 0 to 0.35 at 0.5, so with blending the layers of paint
    // below stay visible.
    SmartPtr<Property> flat = makeProgram("", "vec4(tint.rgb, at.x * 0.7)");
    // With the weights 0.7 and 0.3 and a red tint, a red texel (1, 0, 0, 1) is turned to (0, 0, 1,
    // 1) and comes out as (0.3, 0, 0.7, 1). Another value of `turns` makes it green instead of
    // blue before the mixing.
    SmartPtr<Property> filtering =
        makeProgram("uniform sampler2D QETexture; uniform int turns; uniform float weights[2];"
                    "vec4 turned(vec4 c) { return turns == 0 ? c.gbra : c.brga; }",
                    "turned(texture2D(QETexture, at)) * weights[0] + tint * weights[1]");
};

} // namespace Mirath::UIEngine
