/*
 * Keeps the meshes of a morph between two glyphs, each built on first request. A morpher made from
 * the cache's shapes or outlines supplies the surfaces for a step, which are then tessellated and
 * stored. Once all steps between the two ends are there, the morpher is released, and later
 * requests for shapes create one just for the call.
 */
#include "ui/geometry/label/glyph_cached_geometry_morph.h"

#include "ui/geometry/label/glyph_morph_cache.h"

#include <algorithm>

namespace Mirath::UIEngine {

using MorpherPtr = System::SmartPtr<GlyphNurbsMorpher>;

namespace {

constexpr uint64_t defaultStepCount = 33;
constexpr float progressTowardsO = 0.6F; // where the reference shape is taken
constexpr float progressAtReference = 0.5F;

} // namespace

GlyphCachedGeometryMorph::GlyphCachedGeometryMorph(GlyphMorphCache& cache, const GlyphPairKey& key)
    : GlyphCachedGeometry(1, 1),
      cache(cache),
      key(key),
      morpher(createMorpher()),
      canMorph(bool(morpher)),
      stepCount(canMorph ? morpher->stepCount(key.from().code(), key.to().code()) : defaultStepCount) {
    // The first and the last step are not counted: 33 steps leave room for 31.
    steps.reserve(stepCount - 2);
}

GlyphMesh GlyphCachedGeometryMorph::geometryAt(const MorphStep& step) {
    // The binary search relies on `steps` being sorted, and inserting at `place` keeps it so.
    const auto place = std::partition_point(steps.begin(), steps.end(),
                                            [&](const MorphEntry& entry) { return entry.step < step; });
    if (place != steps.end() && place->step == step)
        return place->mesh;

    const GlyphMesh mesh = buildMesh(step);
    steps.insert(place, {step, mesh});
    if (steps.size() >= stepCount - 2)
        morpher.reset();
    return mesh;
}

GlyphMesh GlyphCachedGeometryMorph::buildMesh(const MorphStep& step) {
    // A pair that cannot morph gets an empty mesh, which is stored like any other.
    if (!canMorph)
        return {};
    Morphing::SurfaceList shapes;
    shapesAt(shapes, step.getProgress());
    return tessellate(shapes);
}

// Other pairs take their reference shape from here, whether or not this one was played to its end before.
bool GlyphCachedGeometryMorph::shapesAt(Morphing::SurfaceList& shapes, float progress) {
    // `canMorph` tells a released morpher from one that never existed; only the released one is
    // made again.
    const MorpherPtr used = morpher || !canMorph ? morpher : createMorpher();
    shapes = used ? used->morph(progress) : Morphing::SurfaceList();
    return true;
}

MorpherPtr GlyphCachedGeometryMorph::createMorpher() const {
    switch (key.mode()) {
    case MorphVariant::Regions:
        return MorpherPtr(new GlyphNurbsMorpher(cache.glyphShapes(key.from()), cache.glyphShapes(key.to())));
    case MorphVariant::Outlines:
        return MorpherPtr(
            new GlyphNurbsMorpher(cache.glyphOutlines(key.from()), cache.glyphOutlines(key.to())));
    case MorphVariant::ThroughReference:
        // Without a reference shape there is no morpher, and the pair stays empty. Of several
        // shapes only the first is used.
        if (const Morphing::SurfaceList references = getReferenceShapes(); !references.empty()) {
            return MorpherPtr(new GlyphNurbsMorpher(cache.glyphShapes(key.from()),
                                                    cache.glyphShapes(key.to()), references.front(),
                                                    progressAtReference));
        }
        return {};
    default:
        return {};
    }
}

Morphing::SurfaceList GlyphCachedGeometryMorph::getReferenceShapes() const {
    const GlyphKey o('o', key.from().referenceShape(), key.from().fontId());
    // On the grid of 33 steps 0.6 becomes step 19, so the shape is taken at 19/32 = 0.59375.
    MorphStep step(defaultStepCount, progressTowardsO);
    const GlyphPairKey towardsO = canonicalPairKey(key.from(), o, MorphVariant::Regions, step);
    Morphing::SurfaceList shapes;
    // This asks the cache for another morph while one is being created. It goes no deeper, since
    // the mode `Regions` needs no reference.
    cache.get(towardsO)->shapesAt(shapes, step.getProgress());
    return shapes;
}

} // namespace Mirath::UIEngine
