#include "ui/transitions/meshes/animation_model_curve.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Mirath::UIEngine {

namespace {

// The sheet's shape is tuned to these, which are not the nearest floats.
constexpr float pi = 3.141592F;
constexpr float halfPi = 1.570796F;

// The leading point stays this far from the spine.
constexpr float smallestRadius = 0.65F;

Vector3f getCurlPoint(float turn, float height) {
    const float radius = std::max(std::abs(std::sin(turn * pi + halfPi)), smallestRadius);
    return radius * normalized(Vector3f(std::cos(turn * pi), 0, std::sin(-turn * pi))) +
           Vector3f(0, height, 0);
}

// Across the row, and never into the page that lies below.
Vector3f getBulgeDirection(const Vector3f& along) {
    return -along.x >= 0 ? normalized(Vector3f(along.z, 0, 0)) : Vector3f(along.z, 0, -along.x);
}

} // namespace

void SectorLine::updateLength() {
    length = 0;
    const SectorPoint* previous = points.data();
    for (SectorPoint& point : points) {
        length += Math::length(point.position - previous->position);
        point.arcLength = length;
        previous = &point;
    }
}

AnimationModelCurve::AnimationModelCurve(std::size_t resolution)
    : resolution(resolution), points(resolution * resolution), lines(resolution) {
    setUpdateParam(new CurveModelUpdateParam);
    setBuildParam(new CurveModelBuildParam);
    build();
}

void AnimationModelCurve::build() {
    for (std::size_t row = 0; row < resolution; ++row) {
        lines[row] = {std::span(points).subspan(row * resolution, resolution)};
        for (std::size_t column = 0; column < resolution; ++column)
            lines[row].points[column].position = {toFraction(column), toFraction(row), 0};
    }
}

void AnimationModelCurve::calculate() {
    placeEdge();
    for (SectorLine& line : lines) {
        bend(line);
        if (getSettings().perspective)
            applyPerspective(line);
        line.updateLength();
    }
}

// While the sheet is lifted, the end of the edge by which it is led runs ahead.
void AnimationModelCurve::placeEdge() {
    const float turn = targetPosition.x;
    const float height = targetPosition.y;
    const Vector3f anchor = getCurlPoint(turn, height);
    const float angle = halfPi + 0.5F * std::sin(-turn * pi) * std::cos(height * pi);
    const Vector3f tilt = normalized(Vector3f(std::cos(angle), std::sin(angle), 0));
    const Vector3f first = anchor - height * tilt;
    const Vector3f last = anchor + (1 - height) * tilt;

    const Vector3f along = normalized(last - first);
    for (std::size_t row = 0; row < resolution; ++row)
        lines[row].points.back().position = row + 1 < resolution ? first + toFraction(row) * along : last;
}

// What the chord lacks of the row's length goes into a bulge.
void AnimationModelCurve::bend(SectorLine& line) const {
    const Vector3f spine = line.points.front().position;
    Vector3f& edge = line.points.back().position;
    const float chord = length(edge - spine);
    const Vector3f along = normalized(edge - spine);
    if (chord > line.maxLength)
        edge = spine + along;

    // Not a number for a chord longer than 1, which so gets no bulge.
    const float height = 1.5F * std::sqrt(0.25F - (chord / 2) * (chord / 2));
    const Vector3f bulge = height > 0.01F ? height * getBulgeDirection(along) : Vector3f();
    const auto steps = float(resolution - 1);
    float weight = 1;
    for (std::size_t k = 1; k + 1 < resolution; ++k) {
        const float angle = pi - (pi / steps) * float(k);
        weight -= 1 / steps;
        line.points[k].position = spine + along * (0.5F * chord + 0.5F * chord * std::cos(angle)) +
                                  weight * std::sin(angle) * bulge;
    }
}

void AnimationModelCurve::applyPerspective(SectorLine& line) const {
    const Vector3f centre = lines[resolution / 2].points.front().position;
    const float distance = getSettings().perspectiveDistance;
    for (SectorPoint& point : line.points.subspan(1)) {
        Vector3f& p = point.position;
        p.x -= (p.x - centre.x) * p.z / distance;
        p.y -= (p.y - centre.y) * p.z / distance;
    }
}

void AnimationModelCurve::update() {
    TransitionGeometry* const mesh = findMesh(getCellCount());
    if (mesh == nullptr)
        return;
    computeNormals();
    for (std::size_t row = 0; row + 1 < resolution; ++row) {
        for (std::size_t column = 0; column + 1 < resolution; ++column)
            writeCell(*mesh, row, column);
    }
    mesh->invalidateBuffers();
}

// Larger triangles weigh more.
void AnimationModelCurve::computeNormals() {
    const Vector3f mirror(getSettings().mirrored ? -1 : 1, 1, 1);
    const float side = getSettings().backWinding ? 1 : -1;
    const auto addTriangle = [&](SectorPoint& corner, SectorPoint& first, SectorPoint& second) {
        const Vector3f normal = side * cross((first.position - corner.position) * mirror,
                                             (second.position - corner.position) * mirror);
        for (SectorPoint* const point : {&corner, &first, &second})
            point->normal += normal;
    };

    for (SectorPoint& point : points)
        point.normal = {};
    for (std::size_t row = 0; row + 1 < resolution; ++row) {
        const std::span<SectorPoint> own = lines[row].points;
        const std::span<SectorPoint> next = lines[row + 1].points;
        for (std::size_t column = 0; column + 1 < resolution; ++column) {
            addTriangle(own[column], own[column + 1], next[column]);
            addTriangle(next[column], own[column + 1], next[column + 1]);
        }
    }
    for (SectorPoint& point : points)
        point.normal = normalized(point.normal);
}

Vector3f AnimationModelCurve::layOut(const Vector3f& position) const {
    const CurveModelUpdateParam& settings = getSettings();
    const float across = settings.mirrored ? -position.x : position.x;
    return settings.origin + (settings.rotated ? Vector3f(1 - position.y, across, -position.z)
                                               : Vector3f(across, position.y, -position.z));
}

// By the length of the arc, so that the picture does not stretch however the row is bent.
Vector2f AnimationModelCurve::getTextureCoord(std::size_t row, std::size_t column) const {
    const CurveModelUpdateParam& settings = getSettings();
    if (settings.placeholderTexture)
        return {0.1F, 0.1F};
    const float fromSpine = lines[row].points[column].arcLength / lines[row].length;
    const float across = settings.backTexture ? 1 - fromSpine : fromSpine;
    return settings.rotated ? Vector2f(1 - toFraction(row), across) : Vector2f(across, toFraction(row));
}

void AnimationModelCurve::writeCell(TransitionGeometry& mesh, std::size_t row, std::size_t column) const {
    const std::size_t cell = row * (resolution - 1) + column;
    const std::size_t firstVertex = cell * TransitionGeometry::verticesPerCell;
    for (std::size_t corner = 0; corner < TransitionGeometry::verticesPerCell; ++corner) {
        const std::size_t i = row + corner / 2;
        const std::size_t j = column + corner % 2;
        const SectorPoint& point = lines[i].points[j];
        mesh.getPositions()->getElements()[firstVertex + corner] = layOut(point.position);
        mesh.getNormals()->getElements()[firstVertex + corner] = point.normal;
        mesh.getTextureCoords()->getElements()[firstVertex + corner] = getTextureCoord(i, j);
    }
    constexpr TransitionGeometry::Winding front{2, 1, 0, 3, 1, 2};
    constexpr TransitionGeometry::Winding back{0, 1, 2, 2, 1, 3};
    mesh.writeIndices(cell, getSettings().backWinding ? back : front);
}

} // namespace Mirath::UIEngine
