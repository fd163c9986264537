/*
 * Builds flat drawables from one shared unit square, which a transformation stretches over the
 * wanted area. Pictures, texts and cards take a generated program that suits their material, while
 * panes of glass share a handwritten one. Both draw colours already multiplied by alpha, which the
 * blending of makeBlendedMaterial relies on. Values reach the shaders as material properties under
 * the names of their uniforms.
 */
#include "examples/cpp/sprites.h"

#include "core/math/transform.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"

#include <algorithm>

namespace demo {

using namespace Mirath::EngineModel;

namespace {

// The position is handed on before the transformation, so on the unit square it stays between 0
// and 1 whatever the area.
constexpr const char* vertexShader = R"(
attribute vec3 QEPositions;
attribute vec2 QETextureCoords;
uniform mat4 QEWorldViewProjection;
varying vec3 position;
varying vec2 place;

void main() {
    position = QEPositions;
    place = QETextureCoords;
    gl_Position = QEWorldViewProjection * vec4(QEPositions, 1.0);
})";

// The blur averages 32 samples on a spiral. The square root spreads them evenly over the disc: the
// first lies at 0.125 of the blur radius, the last at 0.99. The bias of 3.0 reads coarser mipmap
// levels, which fills the gaps between samples. The outline uses the same formula as getDistance;
// over the last pixel and a half before it the rim grows until it doubles the veil, so an alpha of
// 0.2 becomes 0.4.
constexpr const char* glassFragmentShader = R"(
precision highp float;
varying vec2 place;
uniform sampler2D QETexture;
uniform vec4 source, veil;
uniform vec2 size;
uniform float radius, blur;

vec3 look() {
    if (blur == 0.0)
        return texture2D(QETexture, source.xy + place * source.zw).rgb;
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 32; ++i) {
        float angle = float(i) * 2.39996;
        vec2 offset = vec2(cos(angle), sin(angle)) * sqrt((float(i) + 0.5) / 32.0) * blur / size;
        sum += texture2D(QETexture, source.xy + (place + offset) * source.zw, 3.0).rgb;
    }
    return sum / 32.0;
}

void main() {
    vec2 corner = abs(place - 0.5) * size - size * 0.5 + radius;
    float distance = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - radius;
    float rim = veil.a * clamp(distance + 1.5, 0.0, 1.0);
    gl_FragColor = vec4(mix(look(), veil.rgb, min(veil.a + rim, 1.0)), 1.0) * clamp(0.5 - distance, 0.0, 1.0);
})";

// From (0, 0) to (1, 1).
SmartPtr<Geometry> makeSquare() {
    // The order suits a triangle strip: top left, top right, bottom left, bottom right, as y grows
    // downwards. The texture coordinates repeat x and y, so the first row of an image is at the
    // top.
    constexpr float corners[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 1, 0};
    constexpr float textureCoords[] = {0, 0, 1, 0, 0, 1, 1, 1};
    const SmartPtr<GeometryHolder> square(new GeometryHolder(PrimitiveType::TriangleStrip));
    // The arrays come by reference and so keep their length, which tells the copy how much to
    // write: 4 vertices times the components.
    const auto addBuffer = [&square](const std::string& name, std::size_t components, const auto& values) {
        const SmartPtr<VertexBufferHolder> buffer(
            new VertexBufferHolder(components, BufferDataType::Float, BufferUsage::StaticDraw));
        buffer->setVertexCount(4);
        std::ranges::copy(values, static_cast<float*>(buffer->getBuffer()));
        square->addBuffer(name, buffer);
    };
    addBuffer(PROPERTY_NAME_POSITIONS, 3, corners);
    addBuffer(PROPERTY_NAME_TEXTURE_COORDS, 2, textureCoords);
    return square;
}

const SmartPtr<Geometry>& getSquare() {
    // Made on first use and shared by all these drawables, so a change to it would show in all of
    // them.
    static const SmartPtr<Geometry> square = makeSquare();
    return square;
}

SmartPtr<Drawable> addSquare(Group& group, const Area& area, const SmartPtr<Material>& material) {
    SmartPtr<Drawable> drawable(new Drawable);
    drawable->setGeometry(getSquare());
    drawable->addMaterial(material);
    place(*drawable, area);
    group.addChild(drawable);
    return drawable;
}

} // namespace

void place(Drawable& drawable, const Area& area) {
    using namespace Mirath::Math;
    // Scaling applies first, then the move: for an area of 100 by 50 at (10, 20), the corner (1,
    // 1) lands on (110, 70).
    drawable.setLocalTransformation(translation({area.x, area.y, 0}) * scaling({area.width, area.height, 1}));
}

SmartPtr<Property> makeProgram(const std::string& fragmentShader) {
    return SmartPtr<Property>(new ShaderHolderProgramProperty(
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Vertex, vertexShader)),
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Fragment, fragmentShader))));
}

SmartPtr<Material> makeBlendedMaterial() {
    const SmartPtr<AlphaBlendProperty> blending(new AlphaBlendProperty);
    // The source factor is One because the colour already contains its alpha: half transparent
    // white arrives as 0.5 in all four channels. Multiplying again would darken soft edges.
    blending->setFactors(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
    SmartPtr<Material> material(new Material);
    material->setProperty(PROPERTY_NAME_ALPHA_BLEND, blending);
    return material;
}

void testDepth(Material& material) {
    const SmartPtr<DepthProperty> depth(new DepthProperty);
    depth->setDepthTestEnabled(true);
    material.setProperty("depth", depth);
}

// The program is requested last, because properties set after that would not be considered in its
// choice.
SmartPtr<Drawable> Sprites::addPicture(Group& group, const Texture& texture, const Area& area,
                                       const Color& tint) {
    // setValue takes the property's type from its argument, so this has to stay an int to be
    // stored as one.
    constexpr int multiply = 2;
    const SmartPtr<Material> material = makeBlendedMaterial();
    material->setProperty(PROPERTY_NAME_TEXTURE, texture);
    setValue(*material, PROPERTY_NAME_COLOR, tint);
    setValue(*material, "QEBlendMode", multiply);
    setValue(*material, "QEPremultiplied", true);
    // The engine writes the shaders for what the material and the geometry hold.
    material->setProperty(PROPERTY_NAME_PROGRAM, programs.getProgramProperty(*material, *getSquare()));
    return addSquare(group, area, material);
}

// With a baseline at 100 and an ascent of 30, the picture's top is at 70.
void Sprites::addText(Group& group, const Text& text, float x, float baseline, const Color& color) {
    addPicture(group, text.texture, {x, baseline - text.ascent, text.width, text.height}, color);
}

void Sprites::addCard(Group& group, const Area& area) {
    // The picture starts a margin earlier so that the card itself fills the area: a card of 200 by
    // 100 at (80, 90) needs a picture of 320 by 220 at (20, 30).
    addPicture(group, paintCard({area.width, area.height}, 28),
               {area.x - shadowMargin, area.y - shadowMargin, area.width + 2 * shadowMargin,
                area.height + 2 * shadowMargin});
}

void Sprites::addGlass(Group& group, const Texture& texture, const Area& area, const Glass& glass) {
    // One program serves all panes, as what differs between them is kept in their materials.
    static const SmartPtr<Property> program = makeProgram(glassFragmentShader);
    const SmartPtr<Material> material = makeBlendedMaterial();
    material->setProperty(PROPERTY_NAME_PROGRAM, program);
    material->setProperty(PROPERTY_NAME_TEXTURE, texture);
    setValue(*material, "source",
             Color(glass.source.x, glass.source.y, glass.source.width, glass.source.height));
    // The shader needs the size to measure radius and blur in pixels, since its own coordinates
    // run from 0 to 1.
    setValue(*material, "size", Point(area.width, area.height));
    setValue(*material, "radius", glass.radius);
    setValue(*material, "blur", glass.blur);
    setValue(*material, "veil", glass.veil);
    addSquare(group, area, material);
}

void Sprites::beginClip(Group& group, const Area& area) {
    addSquare(group, area, makeBlendedMaterial())->setSimpleClipStart(true);
}

void Sprites::endClip(Group& group) {
    // The empty area shrinks the square to nothing; it only marks where the clipping ends.
    addSquare(group, {}, makeBlendedMaterial())->setSimpleClipEnd(true);
}

} // namespace demo
