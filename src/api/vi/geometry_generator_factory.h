#pragma once

// The engine's own generators, and the surfaces that one of them bends. The caller owns what the factory
// makes. Points and rectangles are in a layer's own units, in which it covers the unit square. Any thread.

#include "api/vi/geometry_generator.h"
#include "ui/geometry/morph/nurbs_morphing_geometry_generator.h"

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace Qenx {

using ControlPointRows = std::vector<std::vector<Vector3f>>;
using WeightRows = std::vector<std::vector<float>>;
using PoseGeometryMap = std::unordered_map<std::string, Geometry>;

class NurbsSurface : public HandleOf<UIEngine::NurbsMorphingGeometryGenerator::Surface> {
public:
    // The "degrees" are the orders. Data that make no surface give an empty one.
    NurbsSurface(const ControlPointRows& controlPoints, const WeightRows& weights, std::uint32_t degreeU,
                 std::uint32_t degreeV, const std::vector<float>& knotsU, const std::vector<float>& knotsV)
        : HandleOf(makeHandleOfNew<Native>(controlPoints, weights, degreeU, degreeV, knotsU, knotsV)) {}
};

class GeometryGeneratorFactory {
public:
    using Made = GeometryGenerator*;

    static Made createCircleGeometryGenerator(const Vector2f& center, int segments, float radiusScale);
    // The corners of these rectangles may come in any order.
    static Made createRectGeometryGenerator(const Rect& rect, const Rect& textureRect);
    static Made createRoundBorderGeometryGenerator(const Rect& rect, int segments, float startRounding,
                                                   float endRounding, float startBorder, float endBorder);
    static Made createRoundRectGeometryGenerator(const Rect& rect, int segments, float startRounding,
                                                 float endRounding);
    static Made createTriangleGeometryGenerator(const Vector2f& a, const Vector2f& b, const Vector2f& c);
    static Made createTextMorphingGeometryGenerator(const std::wstring& from, const std::wstring& to);
    static Made createTextMorphingGeometryGenerator(const std::wstring& from, const std::wstring& to,
                                                    const std::string& fontName, std::uint32_t color,
                                                    int horizontalAlignment, int verticalAlignment,
                                                    std::uint32_t style, std::uint32_t variant,
                                                    float fontSize, float letterSpacing);
    static Made createNurbsMorphingGeometryGenerator(const NurbsSurface& from, const NurbsSurface& to);
    static Made createStaticGeometryGenerator(const Geometry& geometry);
    static Made createPoseGeometryGenerator(const Geometry& base, const PoseGeometryMap& poses);
};

} // namespace Qenx
