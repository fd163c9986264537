/*
 * Checks what a Drawable tells its cache, how it finds a material by technic, what it lets go of
 * when destroyed, and how its bounding box follows its geometry. The fixture attaches one fake
 * cache to one drawable. Recording checks run in a fixed order: validate the cache, run an
 * operation, see whether the cache went invalid. Box checks write into the position buffer in
 * place and then compare the drawable's answer with its parent group's, which shows who was told
 * of the change and who still holds an earlier result.
 */
#include "scene_model/nodes/drawable.h"

#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/tests/fakes.h"

#include <gtest/gtest.h>

#include <functional>

namespace Mirath::EngineModel {
namespace {

// Only x is written, so tests that use these positions look at x alone.
SmartPtr<VertexBufferHolder> makePositions(float x) {
    SmartPtr<VertexBufferHolder> positions(new VertexBufferHolder(2, BufferDataType::Float, 0));
    // The count comes first, so that there is a vertex to write x into.
    positions->setVertexCount(1);
    *static_cast<float*>(positions->getBuffer()) = x;
    return positions;
}

// The geometry looks for its positions under this name unless another is set.
SmartPtr<GeometryHolder> makeGeometry(const SmartPtr<Buffer>& positions) {
    SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::Points));
    geometry->addBuffer("QEPositions", positions);
    return geometry;
}

struct DrawableTest : testing::Test {
    DrawableTest() { drawable->setCache(cache); }

    // Validating first keeps an invalidation left by an earlier call from being counted for this
    // operation.
    bool invalidates(const std::function<void()>& operation) {
        cache->validate();
        operation();
        return !cache->isValid();
    }

    const SmartPtr<FakeCache> cache{new FakeCache};
    const SmartPtr<Drawable> drawable{new Drawable};
};

TEST_F(DrawableTest, IsRecordedAnewForWhatItsDrawingDependsOn) {
    const auto geometry = makeGeometry(makePositions(1));
    const SmartPtr<Material> material(new Material("technic"));
    EXPECT_TRUE(invalidates([&] { drawable->setGeometry(geometry); }));
    // Setting the geometry that is already there counts as no change.
    EXPECT_FALSE(invalidates([&] { drawable->setGeometry(geometry); }));
    EXPECT_TRUE(invalidates([&] { geometry->invalidate(); }));
    EXPECT_TRUE(invalidates([&] { drawable->addMaterial(material); }));
    // Removing a material that was never added invalidates too, so an invalid cache does not prove
    // that the list changed.
    EXPECT_TRUE(invalidates([&] { drawable->removeMaterial(SmartPtr<Material>(new Material)); }));
    EXPECT_FALSE(invalidates([&] { drawable->addMaterial({}); }));
    EXPECT_TRUE(invalidates([&] { drawable->removeAllMaterials(); }));
    // Once removed, the material must no longer reach the drawable, although the test still holds
    // it.
    EXPECT_FALSE(invalidates([&] { material->invalidateDrawables(); }));
    EXPECT_TRUE(invalidates([&] { drawable->setLightReceiving(false); }));
    EXPECT_FALSE(invalidates([&] { drawable->setLightReceiving(false); }));
    EXPECT_FALSE(invalidates([&] { drawable->setVisibilityMask(~uint64_t(0)); }));
    // Restricting combines the masks with AND: ~0 & 6 = 6, then 6 & ~1 = 6. The second call leaves
    // the mask as it was and still invalidates, unlike the setters above when they are given an
    // equal value.
    EXPECT_TRUE(invalidates([&] { drawable->restrictVisibilityMask(6); }));
    EXPECT_TRUE(invalidates([&] { drawable->restrictVisibilityMask(~uint64_t(1)); }));
    EXPECT_EQ(drawable->getVisibilityMask(), 6u);
    EXPECT_TRUE(invalidates([&] { drawable->setGeometry({}); }));
    // The drawable let go of this geometry one line earlier, so its invalidation must not arrive
    // any more.
    EXPECT_FALSE(invalidates([&] { geometry->invalidate(); }));
}

TEST_F(DrawableTest, PicksTheMaterialOfATechnic) {
    const SmartPtr<Material> plain(new Material);
    const SmartPtr<Material> shadow(new Material("shadow"));
    drawable->addMaterial(plain);
    drawable->addMaterial(shadow);
    // The argument comes straight out of the drawable's own list and may refer into the container
    // that the call works on. Adding it again must leave two entries.
    drawable->addMaterial(*drawable->getMaterials().begin());
    EXPECT_EQ(drawable->getMaterials().size(), 2u);
    EXPECT_EQ(drawable->getMaterial(), plain);
    EXPECT_EQ(drawable->getMaterial("shadow"), shadow);
    EXPECT_FALSE(drawable->getMaterial("other"));
    // Here the argument may refer to the very entry that is being erased, so it has to stay usable
    // until the removal is over.
    drawable->removeMaterial(*drawable->getMaterials().begin());
    EXPECT_EQ(drawable->getMaterials().size(), 1u);
}

TEST_F(DrawableTest, LeavesGeometryAndMaterialsWhenItGoes) {
    const auto geometry = makeGeometry(makePositions(1));
    const SmartPtr<Material> material(new Material);
    {
        Drawable passing;
        passing.setGeometry(geometry);
        passing.addMaterial(material);
        passing.setCache(cache);
    }
    // The fixture's drawable holds the same cache and is still alive, so the one detach comes from
    // the end of the inner drawable.
    EXPECT_EQ(cache->detachCount, 1);
    // These two calls have no expectation of their own. They would run into the destroyed drawable
    // if it were still registered with the geometry or the material.
    geometry->invalidate();
    material->setProperty("a", SmartPtr<Property>(new TypedPropertyHolder<float>));
}

TEST_F(DrawableTest, FollowsTheBoxOfItsGeometry) {
    Group group;
    group.addChild(drawable);
    EXPECT_FALSE(drawable->hasBoundingBox());
    // A child without a box adds nothing to the group's box.
    EXPECT_FALSE(group.getBoundingBox().isDefined());

    const auto positions = makePositions(1);
    const auto geometry = makeGeometry(positions);
    drawable->setGeometry(geometry);
    EXPECT_TRUE(drawable->hasBoundingBox());
    EXPECT_EQ(group.getBoundingBox().maximum.x, 1);

    *static_cast<float*>(positions->getBuffer()) = 2;
    EXPECT_EQ(drawable->getBoundingBox().maximum.x, 1);
    // Writing into the buffer tells nobody, so the drawable answered with its stored 1 until this
    // call. Now it computes again and finds 2.
    geometry->invalidate();
    EXPECT_EQ(drawable->getBoundingBox().maximum.x, 2);
    EXPECT_EQ(group.getBoundingBox().maximum.x, 1) << "geometries do not tell their drawables' parents";

    // Replacing the geometry does reach the parent, so the group gives up its old box without any
    // further call.
    drawable->setGeometry({});
    EXPECT_FALSE(group.getBoundingBox().isDefined());
    EXPECT_FALSE(drawable->getBoundingBox().isDefined());
}

TEST_F(DrawableTest, WithoutPositionsHasOnlyAnExplicitBox) {
    const SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::Points));
    drawable->setGeometry(geometry);
    EXPECT_FALSE(drawable->hasBoundingBox());
    EXPECT_THROW(static_cast<void>(drawable->getBoundingBox()), Exception);
    // Asking twice shows that a failed computation is not remembered as a finished one.
    EXPECT_THROW(static_cast<void>(drawable->getBoundingBox()), Exception) << "the old box is no answer";
    // An explicit box takes the place of the missing positions, and the drawable picks it up
    // without a call to invalidate().
    geometry->setBoundingBox({{}, {3, 3, 3}});
    EXPECT_TRUE(drawable->hasBoundingBox());
    EXPECT_EQ(drawable->getBoundingBox().maximum.x, 3);
}

} // namespace
} // namespace Mirath::EngineModel
