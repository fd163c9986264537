#pragma once

// A span morphs pairs of shapes during one interval of a glyph morph's progress, and gives filled surfaces.
// Its morpher owns it; it builds its morph objects at first use, so it belongs to one thread at a time.

#include "core/system/smart_ptr.h"
#include "ui/geometry/morph/nurbs_morph.h"

#include <utility>
#include <vector>

namespace Mirath::UIEngine {

class NurbsMorphSpan {
public:
    using PathPtr = System::SmartPtr<Morphing::MorphPath<float, 2>>;
    using ApproximatorPtr = System::SmartPtr<Morphing::Approximator<float, 2>>;

    virtual ~NurbsMorphSpan() = default;

    [[nodiscard]] bool covers(float progress) const { return start <= progress && progress <= end; }
    // From 0 at the start to 1 at the end; 0 for a span without length.
    [[nodiscard]] float localProgress(float progress) const;

    [[nodiscard]] const PathPtr& path() const { return morphPath; }
    [[nodiscard]] const ApproximatorPtr& approximator() const { return pointApproximator; }
    void setPath(const PathPtr& path);
    void setApproximator(const ApproximatorPtr& approximator);

    // Replaces `out` by the shapes at a local progress. False, with `out` untouched, when there are pairs but
    // no path or no approximator.
    virtual bool morph(Morphing::SurfaceList& out, float progress) = 0;
    // The next `morph` builds its morph objects anew.
    virtual void resetMorphs() = 0;

protected:
    // Both are clamped to [0, 1].
    NurbsMorphSpan(float from, float to);

private:
    float start;
    float end;
    PathPtr morphPath;
    ApproximatorPtr pointApproximator;
};

template <typename Morph>
class NurbsMorphSpanOf final : public NurbsMorphSpan {
public:
    using ShapePtr = System::SmartPtr<typename Morph::Shape>;

    // Shares the shapes, and pairs them by position; what the longer list has over is dropped.
    NurbsMorphSpanOf(const std::vector<ShapePtr>& sources, const std::vector<ShapePtr>& targets, float from,
                     float to);

    bool morph(Morphing::SurfaceList& out, float progress) override;
    void resetMorphs() override { morphs.clear(); }

private:
    [[nodiscard]] bool prepareMorphs();

    std::vector<std::pair<ShapePtr, ShapePtr>> pairs;
    std::vector<Morph> morphs;
};

// Morphs closed outlines, and fills what they enclose together.
using NurbsMorphSpanCurve = NurbsMorphSpanOf<Morphing::NurbsCurveMorph>;
using NurbsMorphSpanSurface = NurbsMorphSpanOf<Morphing::NurbsMorph<float, 2>>;

extern template class NurbsMorphSpanOf<Morphing::NurbsCurveMorph>;
extern template class NurbsMorphSpanOf<Morphing::NurbsMorph<float, 2>>;

// Spans in the order of their intervals, of which one shows at a time.
using MorphGroup = std::vector<System::SmartPtr<NurbsMorphSpan>>;
using MorphGroups = std::vector<MorphGroup>;

} // namespace Mirath::UIEngine
