/*
 * Paints moon surfaces from noise and craters, and builds the lit balls that wear them.
 * paintSurface turns each texel into a direction from the centre of the ball and samples its
 * patterns there in space, storing a colour and, as alpha, a height. makeMoon joins such a surface
 * with one ball and one program that all moons share; the shader compares neighbouring heights to
 * tilt the normal, so craters catch the light although the ball stays smooth. Texels and the
 * ball's texture coordinates must map to longitude and latitude in the same way. placeMoon and
 * addSunlight then set up the scene.
 */
#include "examples/cpp/moon.h"

#include "core/math/transform.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/nodes/light_source.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace demo {

using namespace Mirath::EngineModel;
using Mirath::Math::Vector3f;

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// The engine sets the lights of the scene and QEWorldInverseTranspose.
constexpr const char* fragmentShader = R"(
precision highp float;
varying vec3 position;
varying vec2 place;
uniform sampler2D QETexture;
uniform mat4 QEWorldInverseTranspose;
uniform vec4 DiffuseColor[2];
uniform vec3 LightDirection[2];
uniform vec2 texel;

float height(vec2 offset) {
    return texture2D(QETexture, place + offset * texel).a;
}

// Leans against the slope of the surface.
vec3 findNormal() {
    vec3 up = normalize(position);
    vec3 east = normalize(vec3(up.z, 0.0, -up.x));
    float stretch = 1.0 / max(length(up.xz), 0.05);
    vec2 slope = vec2(height(vec2(stretch, 0.0)) - height(vec2(-stretch, 0.0)),
                      height(vec2(0.0, 1.0)) - height(vec2(0.0, -1.0)));
    vec3 normal = up - 4.0 * (slope.x * east + slope.y * cross(east, up));
    return normalize((QEWorldInverseTranspose * vec4(normal, 0.0)).xyz);
}

void main() {
    vec3 normal = findNormal();
    vec3 light = vec3(0.015);
    for (int i = 0; i < 2; ++i)
        light += DiffuseColor[i].rgb * max(-dot(normal, LightDirection[i]), 0.0);
    gl_FragColor = vec4(texture2D(QETexture, place).rgb * light, 1.0);
})";

using Cell = Mirath::Math::Vector<int, 3>;

// A number between 0 and 1 that looks random, for each cell of space and each `salt`.
float getRandom(const Cell& cell, uint32_t salt) {
    // Negative coordinates and large products wrap around in unsigned arithmetic, which is all a
    // hash needs. The same cell and salt give the same number again, so neighbouring texels agree
    // about a crater.
    uint32_t bits = uint32_t(cell.x) * 73856093U ^ uint32_t(cell.y) * 19349663U ^
                    uint32_t(cell.z) * 83492791U ^ salt * 2654435761U;
    bits = (bits ^ bits >> 15) * 2246822519U;
    bits = (bits ^ bits >> 13) * 3266489917U;
    // Keeps 24 bits, as many as a float holds exactly, so the result cannot round up to 1.
    return float(bits >> 8) / float(1 << 24);
}

Vector3f getCorner(const Cell& cell) {
    return {float(cell.x), float(cell.y), float(cell.z)};
}

// Calls `visit` with a cell and the next one along each axis.
template <typename Visit>
void forEachCell(const Vector3f& first, Visit visit) {
    // Rounding down instead of towards zero keeps the cells equally wide on both sides of the
    // origin. Bit by bit, i = 5 then visits the cell one further along x and z.
    const Cell cell(int(std::floor(first.x)), int(std::floor(first.y)), int(std::floor(first.z)));
    for (int i = 0; i < 8; ++i)
        visit(cell + Cell(i & 1, i >> 1 & 1, i >> 2));
}

// Soft noise between 0 and 1.
float getNoise(const Vector3f& point) {
    // A corner counts fully at its own place and not at all one cell away. The shares of two
    // opposite corners add up to 1, so the sum stays in the range of the random numbers.
    const auto getShare = [](float distance) { return smoothstep(1, 0, std::abs(distance)); };
    float sum = 0;
    forEachCell(point, [&](const Cell& cell) {
        const Vector3f d = point - getCorner(cell);
        sum += getRandom(cell, 0) * getShare(d.x) * getShare(d.y) * getShare(d.z);
    });
    return sum;
}

float getFractalNoise(Vector3f point, int octaves) {
    float sum = 0;
    // The shares 1/2, 1/4 and so on stay below 1 in total: six octaves reach at most 63/64. The
    // uneven factor and the shift keep the grids of the octaves from lining up.
    for (float share = 0.5F; octaves-- > 0; share /= 2, point = point * 2.03F + Vector3f(7.1F, 3.7F, 5.3F))
        sum += share * getNoise(point);
    return sum;
}

// How high the craters of one size leave the ground: a bowl with a raised rim in some of the cells.
float getCraters(const Vector3f& point) {
    float height = 0;
    // Moving back by half a cell picks the nearest cells: x = 3.2 visits 2 and 3. A crater in a
    // cell left out is at least 0.75 away, while the largest reaches 1.5 * 0.42 = 0.63, so none is
    // cut off.
    forEachCell(point - Vector3f(0.5F, 0.5F, 0.5F), [&](const Cell& cell) {
        // About a quarter of the cells stay empty: a random number below 0.26 gives a radius under
        // 0.05.
        const float radius = 0.5F * getRandom(cell, 4) - 0.08F;
        if (radius < 0.05F)
            return;
        const Vector3f place(getRandom(cell, 1), getRandom(cell, 2), getRandom(cell, 3));
        const Vector3f centre = getCorner(cell) + Vector3f(0.25F, 0.25F, 0.25F) + place * 0.5F;
        const float distance = length(point - centre) / radius;
        if (distance > 1.5F)
            return;
        // Distances count in radii here. The bowl is deepest up to 0.55 and ends at 1, where the
        // rim peaks before it fades out at 1.5.
        const float bowl = smoothstep(1, 0.55F, distance);
        const float rim = smoothstep(0.7F, 1, distance) * smoothstep(1.5F, 1, distance);
        height += radius * (0.6F * rim - bowl);
    });
    return height;
}

Vector3f getDirection(float longitude, float latitude) {
    return {std::cos(latitude) * std::sin(longitude), std::sin(latitude),
            std::cos(latitude) * std::cos(longitude)};
}

SmartPtr<Geometry> makeBall() {
    constexpr uint16_t columns = 64, rows = 32;
    const SmartPtr<VertexBufferHolder> positions(
        new VertexBufferHolder(3, BufferDataType::Float, BufferUsage::StaticDraw));
    const SmartPtr<VertexBufferHolder> textureCoords(
        new VertexBufferHolder(2, BufferDataType::Float, BufferUsage::StaticDraw));
    const SmartPtr<IndexBufferHolder> indices(new IndexBufferHolder(
        PrimitiveType::Triangles, BufferDataType::UnsignedShort, BufferUsage::StaticDraw));
    // The column at longitude 360 degrees repeats the first one with u = 1 instead of 0; otherwise
    // the last strip would run back through the whole texture. The 65 * 33 = 2145 vertices fit
    // into 16-bit indices.
    positions->setVertexCount((columns + 1) * (rows + 1));
    textureCoords->setVertexCount((columns + 1) * (rows + 1));
    indices->setSize(columns * rows * 6);

    auto* position = static_cast<Vector3f*>(positions->getBuffer());
    auto* place = static_cast<Point*>(textureCoords->getBuffer());
    auto* index = static_cast<uint16_t*>(indices->getBuffer());
    for (uint16_t row = 0; row <= rows; ++row)
        for (uint16_t column = 0; column <= columns; ++column) {
            const Point uv(float(column) / columns, float(row) / rows);
            *position++ = getDirection(uv.x * 2 * pi, (uv.y - 0.5F) * pi);
            *place++ = uv;
            if (row == rows || column == columns)
                continue;
            const auto corner = uint16_t(row * (columns + 1) + column);
            // Two triangles with the same winding: row 1, column 2 starts at vertex 67 and gives
            // 67, 68, 132 and 132, 68, 133.
            for (const int offset : {0, 1, columns + 1, columns + 1, 1, columns + 2})
                *index++ = uint16_t(corner + offset);
        }

    const SmartPtr<GeometryHolder> ball(new GeometryHolder(indices));
    ball->addBuffer(PROPERTY_NAME_POSITIONS, positions);
    ball->addBuffer(PROPERTY_NAME_TEXTURE_COORDS, textureCoords);
    return ball;
}

} // namespace

Texture paintSurface(const MoonLook& look, float width) {
    Texture surface = paint(
        {width, width / 2},
        [&](Point point) {
            const Vector3f at = getDirection(point.x / width * 2 * pi, (point.y / width * 2 - 0.5F) * pi);
            // With bands at 0 this is the plain direction; at 1 only the latitude is left,
            // stretched four times, so the patches become stripes.
            const Vector3f along(at.x * (1 - look.bands), at.y * (1 + 3 * look.bands),
                                 at.z * (1 - look.bands));
            float craters = 0;
            // Four sizes, from 2.2 to 17.6 cells per radius. Dividing by the size makes small
            // craters shallower in proportion.
            if (look.craters > 0)
                for (float size = 2.2F; size < 20; size *= 2)
                    craters += getCraters(at * size) / size;
            const float patches = getFractalNoise(along * 2.2F, 6);
            const float grain = getFractalNoise(at * 9, 4);
            const float shade =
                smoothstep(0.32F, 0.68F, patches) * 0.8F + grain * 0.35F + look.craters * craters * 1.5F;
            // Without craters the height is 0.5 everywhere, and the shader finds no slope.
            const float height = 0.5F + look.craters * (craters * 1.1F + (grain - 0.5F) * 0.12F);
            return Color(mix(look.dark, look.bright, shade), height);
        },
        Alpha::Data);
    // The shader also reads heights beside the texel, so longitude has to wrap around, while the
    // poles have nothing beyond them.
    surface->setWrapType(TextureWrap::Repeat, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge);
    return surface;
}

SmartPtr<Drawable> makeMoon(const Texture& surface) {
    static const SmartPtr<Geometry> ball = makeBall();
    static const SmartPtr<Property> program = makeProgram(fragmentShader);

    const SmartPtr<Material> material(new Material);
    material->setProperty(PROPERTY_NAME_PROGRAM, program);
    material->setProperty(PROPERTY_NAME_TEXTURE, surface);
    // The shader's step between heights, which is one texel for a surface 1024 wide and 512 high.
    setValue(*material, "texel", Point(1 / 1024.F, 1 / 512.F));
    testDepth(*material);

    SmartPtr<Drawable> moon(new Drawable);
    moon->setGeometry(ball);
    moon->addMaterial(material);
    return moon;
}

void placeMoon(Drawable& moon, const Vector3f& centre, float radius, float angle) {
    using namespace Mirath::Math;
    // A turn about the y axis; a quaternion takes half the angle.
    const Quaternionf turn(0, std::sin(angle / 2), 0, std::cos(angle / 2));
    // Applied from right to left: scaling last would also scale the centre. The old transformation
    // is replaced, so repeated calls do not add up.
    moon.setLocalTransformation(translation(centre) * rotation(turn) * scaling({radius, radius, radius}));
}

void addSunlight(Group& group, const Vector3f& direction, const Color& color) {
    const SmartPtr<DirectionalLightSource> light(new DirectionalLightSource);
    // lookAt leads from the scene into the light's view, so its inverse is what places the light.
    // The direction must not be parallel to y, which serves as up.
    light->setLocalTransformation(Mirath::Math::lookAt({}, direction, {0, 1, 0}).inverted());
    light->setColor(color);
    group.addChild(light);
}

} // namespace demo
