/*
 * Builds the engine's own geometry generators and gives each out in a new GeometryGeneratorHolder,
 * which the caller has to delete. Most go through make, which creates the engine's object and its
 * holder in one step; the text morphs begin in makeLabel instead, because setters fill them in
 * after construction. Rectangles pass through inOrder on the way, and toNative takes the engine's
 * objects out of handles such as Geometry. Nothing is kept between calls.
 */
#include "api/vi/geometry_generator_factory.h"

#include "ui/geometry/label/label_morph_geometry_generator.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/geometry/shapes/pose_geometry_generator.h"
#include "ui/geometry/shapes/rect_geometry_generator.h"
#include "ui/geometry/shapes/round_border_geometry_generator.h"
#include "ui/geometry/shapes/round_rect_geometry_generator.h"
#include "ui/geometry/shapes/static_geometry_generator.h"
#include "ui/geometry/shapes/triangle_geometry_generator.h"

#include <algorithm>
#include <utility>

namespace Qenx {

namespace {

using Factory = GeometryGeneratorFactory;
using Label = UIEngine::LabelMorphGeometryGenerator;

template <typename Kind, typename... Arguments>
GeometryGenerator* make(Arguments&&... arguments) {
    return new GeometryGeneratorHolder(
        SmartPtr<GeometryGenerator::Native>(new Kind(std::forward<Arguments>(arguments)...)));
}

// Puts the smaller coordinates in x and y and the larger in z and w: x1 = 0.75, x2 = 0.25, y1 = 0,
// y2 = 0.5 gives {0.25, 0, 0.75, 0.5}. The direction of the rectangle is lost, so swapped texture
// corners do not mirror the texture.
Vector4f inOrder(const Rect& rect) {
    return {std::min(rect.x1, rect.x2), std::min(rect.y1, rect.y2), std::max(rect.x1, rect.x2),
            std::max(rect.y1, rect.y2)};
}

SmartPtr<Label> makeLabel(const std::wstring& from, const std::wstring& to) {
    SmartPtr<Label> label(new Label);
    label->setTexts(from, to);
    return label;
}

} // namespace

Factory::Made Factory::createCircleGeometryGenerator(const Vector2f& center, int segments,
                                                     float radiusScale) {
    return make<UIEngine::CircleGeometryGenerator>(center, segments, radiusScale);
}

Factory::Made Factory::createRectGeometryGenerator(const Rect& rect, const Rect& textureRect) {
    const Vector4f corners = inOrder(rect);
    // This generator takes an origin and a size for the shape but corners for the texture. Sorting
    // comes first so that the size is not negative: corners {0.25, 0, 0.75, 0.5} give the origin
    // (0.25, 0), width 0.5 and height 0.5.
    return make<UIEngine::RectGeometryGenerator>(Vector2f(corners.x, corners.y), inOrder(textureRect),
                                                 corners.z - corners.x, corners.w - corners.y);
}

Factory::Made Factory::createRoundBorderGeometryGenerator(const Rect& rect, int segments, float startRounding,
                                                          float endRounding, float startBorder,
                                                          float endBorder) {
    // The sorted corners are a temporary that lasts until make has returned, so the pointer is
    // good during the constructor and no longer.
    return make<UIEngine::RoundBorderGeometryGenerator>(inOrder(rect).data(), segments, startRounding,
                                                        endRounding, startBorder, endBorder);
}

Factory::Made Factory::createRoundRectGeometryGenerator(const Rect& rect, int segments, float startRounding,
                                                        float endRounding) {
    return make<UIEngine::RoundRectGeometryGenerator>(inOrder(rect).data(), segments, startRounding,
                                                      endRounding);
}

Factory::Made Factory::createTriangleGeometryGenerator(const Vector2f& a, const Vector2f& b,
                                                       const Vector2f& c) {
    return make<UIEngine::TriangleGeometryGenerator>(a, b, c);
}

Factory::Made Factory::createTextMorphingGeometryGenerator(const std::wstring& from, const std::wstring& to) {
    return new GeometryGeneratorHolder(makeLabel(from, to));
}

Factory::Made Factory::createTextMorphingGeometryGenerator(const std::wstring& from, const std::wstring& to,
                                                           const std::string& fontName, std::uint32_t color,
                                                           int horizontalAlignment, int verticalAlignment,
                                                           std::uint32_t style, std::uint32_t variant,
                                                           float fontSize, float letterSpacing) {
    // Kept as a Label, since the holder knows it only as a Native without these setters. All of
    // them run before the holder exists, so no layer can use a label that is half set up.
    const SmartPtr<Label> label = makeLabel(from, to);
    label->setFontSize(fontSize);
    label->setLetterSpacing(letterSpacing);
    label->setFontFamily(fontName);
    label->setColor(Mirath::Image::Color(color));
    label->setHorizontalAlignment(horizontalAlignment);
    label->setVerticalAlignment(verticalAlignment);
    label->setGlyphStyle(style);
    label->setMorphVariant(variant);
    return new GeometryGeneratorHolder(label);
}

Factory::Made Factory::createNurbsMorphingGeometryGenerator(const NurbsSurface& from,
                                                            const NurbsSurface& to) {
    using Morph = UIEngine::NurbsMorphingGeometryGenerator;
    return make<Morph>(toNative<Morph::Surface>(from), toNative<Morph::Surface>(to));
}

Factory::Made Factory::createStaticGeometryGenerator(const Geometry& geometry) {
    return make<UIEngine::StaticGeometryGenerator>(toNative<EngineModel::GeometryHolder>(geometry));
}

Factory::Made Factory::createPoseGeometryGenerator(const Geometry& base, const PoseGeometryMap& poses) {
    // The names are keys of a map already, so no two poses compete for one target. An empty map
    // gives a generator with the base alone.
    UIEngine::PoseGeometryGenerator::Targets targets;
    for (const auto& [name, pose] : poses)
        targets.try_emplace(name, toNative<EngineModel::GeometryHolder>(pose));
    return make<UIEngine::PoseGeometryGenerator>(toNative<EngineModel::GeometryHolder>(base), targets);
}

} // namespace Qenx
