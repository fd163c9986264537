#pragma once

// A sheet that turns over like the leaf of a book: rows of points that arch from the spine, at x = 0, to a
// stiff free edge, which swings around the spine. Its element owns it.

#include "ui/transitions/meshes/animation_model.h"

#include <span>
#include <vector>

namespace Mirath::UIEngine {

using CurveModelBuildParam = AnimationModelBuildParam;

struct CurveModelUpdateParam final : AnimationModelUpdateParam {
    void reset() override { *this = {}; }

    Vector3f origin;
    bool rotated = false;  // the spine lies along x
    bool mirrored = false; // the sheet begins on the negative side of the spine
    bool backWinding = false;
    bool backTexture = false;        // runs from the edge to the spine
    bool placeholderTexture = false; // one texel for all of the sheet
    bool perspective = true;
    float perspectiveDistance = 7;
};

struct SectorPoint {
    Vector3f position;
    Vector3f normal;
    float arcLength = 0; // along its row, from the spine
};

// One row, from the spine to the edge.
struct SectorLine {
    void updateLength();

    std::span<SectorPoint> points;
    float maxLength = 1;
    float length = 1;
};

class AnimationModelCurve final : public AnimationModel {
public:
    // So many rows of so many points: from 2 to 129, for indices of 16 bits.
    explicit AnimationModelCurve(std::size_t resolution = 15);

    void build() override;
    // The shape depends on the target position alone, not on the shape before.
    void calculate() override;
    void update() override;

    // x is how far the sheet has turned, from 0 to 1; y is the place on the edge by which it is led.
    void setTargetPosition(const Vector3f& position) { targetPosition = position; }
    void setTargetPosition(float x, float y, float z) { setTargetPosition({x, y, z}); }
    [[nodiscard]] const Vector3f& getTargetPosition() const { return targetPosition; }
    [[nodiscard]] std::size_t getResolution() const { return resolution; }
    [[nodiscard]] std::size_t getCellCount() const { return (resolution - 1) * (resolution - 1); }
    [[nodiscard]] CurveModelUpdateParam& getSettings() const {
        return static_cast<CurveModelUpdateParam&>(*getUpdateParam());
    }

private:
    [[nodiscard]] float toFraction(std::size_t index) const { return float(index) / float(resolution - 1); }
    void placeEdge();
    void bend(SectorLine& line) const;
    void applyPerspective(SectorLine& line) const;
    void computeNormals();
    [[nodiscard]] Vector3f layOut(const Vector3f& position) const;
    [[nodiscard]] Vector2f getTextureCoord(std::size_t row, std::size_t column) const;
    void writeCell(TransitionGeometry& mesh, std::size_t row, std::size_t column) const;

    const std::size_t resolution;
    Vector3f targetPosition;
    std::vector<SectorPoint> points; // row by row
    std::vector<SectorLine> lines;
};

} // namespace Mirath::UIEngine
