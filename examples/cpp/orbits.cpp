/*
 * Computes where moons stand on circular orbits at a steady speed, and draws the orbits as well as
 * the distance between two of the moons over time. getAngle underlies the curve: getPointOfDay
 * turns two angles into a distance and a place in the picture, and paintDistances asks it for each
 * pixel, so a marker placed with getPointOfDay for the same size lies on the line.
 */
#include "examples/cpp/orbits.h"

#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/render_state_properties.h"
#include "shader_generation/builtin_programs/program_storages.h"

#include <cmath>
#include <numbers>

namespace demo {

using namespace Mirath::EngineModel;
using Mirath::UIEngine::UIProgramPropertyStorage;

namespace {

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

} // namespace

// The angle is not brought back into one turn, so it keeps growing with the days.
float getAngle(float days, float period) {
    return days / period * fullTurn;
}

SmartPtr<Drawable> makeOrbit(float radius, const Color& color) {
    constexpr std::size_t pointCount = 160;
    const SmartPtr<VertexBufferHolder> points(
        new VertexBufferHolder(3, BufferDataType::Float, BufferUsage::StaticDraw));
    points->setVertexCount(pointCount);
    auto* const point = static_cast<Mirath::Math::Vector3f*>(points->getBuffer());
    for (std::size_t i = 0; i < pointCount; ++i) {
        const float angle = float(i) / pointCount * fullTurn;
        // Angle 0 lies on the z axis. The line loop joins the last point to the first, so no point
        // is repeated.
        point[i] = {radius * std::sin(angle), 0, radius * std::cos(angle)};
    }
    const SmartPtr<GeometryHolder> circle(new GeometryHolder(PrimitiveType::LineLoop));
    circle->addBuffer(PROPERTY_NAME_POSITIONS, points);

    static UIProgramPropertyStorage builtinPrograms;
    const SmartPtr<Material> material(new Material);
    material->setProperty(PROPERTY_NAME_PROGRAM,
                          builtinPrograms.getProgramProperty(UIProgramPropertyStorage::Color));
    setValue(*material, PROPERTY_NAME_COLOR, color);
    setValue(*material, PROPERTY_NAME_OPACITY, 1.F);
    material->setProperty(PROPERTY_NAME_ALPHA_BLEND, SmartPtr<Property>(new AlphaBlendProperty));
    testDepth(*material);

    SmartPtr<Drawable> orbit(new Drawable);
    orbit->setGeometry(circle);
    orbit->addMaterial(material);
    return orbit;
}

Point getPointOfDay(float days, Point size) {
    constexpr float io = 0.4218F, ganymede = 1.0704F; // million kilometres from Jupiter
    const float angle = getAngle(days, ganymedePeriod) - getAngle(days, ioPeriod);
    // The law of cosines. Both moons start at angle 0, so day 0 has the smallest distance, 0.6486,
    // and height 0; on opposite sides it is 1.4922, and height 1.
    const float distance = std::sqrt(io * io + ganymede * ganymede - 2 * io * ganymede * std::cos(angle));
    const float height = (distance - (ganymede - io)) / (2 * io); // from 0 to 1
    // In a picture 100 high the curve stays between y = 80 for the nearest and y = 10 for the
    // farthest.
    return {days / ganymedePeriod * size.x, size.y * (0.8F - 0.7F * height)};
}

Texture paintDistances(Point size, const Color& color) {
    return paint(size, [=](Point point) {
        const float day = point.x / size.x * ganymedePeriod;
        const Point here = getPointOfDay(day, size);
        const Point next = getPointOfDay(day + 0.01F, size);
        const float steepness = (next.y - here.y) / (next.x - here.x);
        // Dividing turns the vertical gap into one square to the curve, so steep parts are not
        // drawn thicker: at a steepness of 0.75, 5 pixels become 4. Positive values lie under the
        // curve, as y grows downwards.
        const float above = (point.y - here.y) / std::hypot(1.F, steepness);
        const float line = getCoverage(std::abs(above) - 1.25F);
        const float filling = above > 0 ? 0.22F * (1 - point.y / size.y) : 0;
        return Color(color.x, color.y, color.z, std::max(line, filling));
    });
}

} // namespace demo
