#pragma once

// A morpher turns matched shapes into the filled surfaces that lie between them at a progress from 0 to 1.
// The glyph cache owns it. Morphing changes its spans, so it belongs to one thread at a time.

#include "ui/geometry/label/nurbs_morph_span.h"

#include <cstdint>
#include <utility>

namespace Mirath::UIEngine {

class NurbsMorpher {
public:
    explicit NurbsMorpher(MorphGroups morphGroups) : groups(std::move(morphGroups)) {}
    virtual ~NurbsMorpher() = default;

    // Each group shows the first span that covers the progress, or else its last.
    [[nodiscard]] virtual Morphing::SurfaceList morph(float progress);

    // For spans that have none of their own. All morphers of the process share these two.
    [[nodiscard]] virtual NurbsMorphSpan::PathPtr defaultInterpolators() const;
    [[nodiscard]] virtual NurbsMorphSpan::ApproximatorPtr defaultApproximator() const;

private:
    MorphGroups groups;
};

// One constructor for each variant of the label's morph.
class GlyphNurbsMorpher final : public NurbsMorpher {
public:
    // Filled regions, paired in order.
    GlyphNurbsMorpher(const Morphing::SurfaceList& from, const Morphing::SurfaceList& to);
    // Filled regions, of which the largest become `reference` at the progress `split`. Without a reference
    // they are paired in order.
    GlyphNurbsMorpher(const Morphing::SurfaceList& from, const Morphing::SurfaceList& to,
                      const Morphing::SurfacePtr& reference, float split);
    // Outlines, paired in order.
    GlyphNurbsMorpher(const Morphing::CurveList& from, const Morphing::CurveList& to);

    // In how many steps the morph between two characters is shown.
    [[nodiscard]] std::uint64_t stepCount(std::uint32_t /*fromCode*/, std::uint32_t /*toCode*/) const {
        return 25;
    }
};

} // namespace Mirath::UIEngine
