/*
 * Checks that setters and assign() of the render state properties drop a cached state and notify
 * listeners, and that copies carry their fields over. Blend, stencil, mask, depth, culling and
 * line width setters must do both, whatever value they get. The batching group and premultiply
 * marks must stay silent, so their new values reach a copy only through assign(). A
 * CachedPropertyWatch stands between property and test, and its take() yields the number of
 * notifications.
 */
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/tests/fakes.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel {
namespace {

TEST(RenderStateProperties, SettersInvalidateThenTellEvenWithoutAChange) {
    AlphaBlendProperty blend;
    StencilProperty stencil;
    ColorMaskProperty mask;
    DepthProperty depth;
    CullFaceProperty cull;
    LineWidthProperty line;

    // One watch covers the whole series of setters, which run from left to right because the pack
    // is folded over the comma operator.
    const auto expectTold = [](CachableProperty& property, auto... setters) {
        CachedPropertyWatch watch(property);
        const auto call = [&watch](auto setter) {
            setter();
            EXPECT_FALSE(watch.cache->isValid());
            // Expecting exactly 1 after each setter relies on take() starting the count afresh; a
            // running total would give 2 for the second setter.
            EXPECT_EQ(watch.take(), 1);
        };
        (call(setters), ...);
        // Order matters here: a listener that reads the cached state while being told would still
        // get the old one if the cache were dropped afterwards.
        EXPECT_TRUE(watch.invalidatedFirst);
    };
    expectTold(
        blend, [&] { blend.setFactors(6, 7); }, [&] { blend.setFactorsSeparate(2, 3, 8, 9); },
        [&] { blend.setBlendEquation(1, 2); },
        [&] {
            blend.setBlendColor({1, 2, 3, 4});
        },
        [&] { blend.setAlphaBlendingEnabled(true); });
    expectTold(
        stencil, [&] { stencil.setStencilPropertyEnabled(false); }, [&] { stencil.setGlobalMask(1); },
        [&] { stencil.setFunction(1, 2, 3); }, [&] { stencil.setStencilOperation(4, 5, 6); });
    expectTold(
        mask, [&] { mask.setColorMaskingEnabled(false); },
        [&] { mask.setWriteState(true, false, true, false); });
    expectTold(
        depth, [&] { depth.setDepthTestEnabled(false); }, [&] { depth.setWriteEnabled(true); });
    expectTold(
        cull, [&] { cull.setFaceCullingEnabled(false); }, [&] { cull.setCullType(2); },
        [&] { cull.setFrontType(1); });
    expectTold(
        line, [&] { line.setWidth(1.0F); }, [&] { line.setLineWidthPropertyEnabled(true); });
}

TEST(RenderStateProperties, SimpleBlendFactorsResetThoseOfAlpha) {
    AlphaBlendProperty blend;
    blend.setFactorsSeparate(2, 3, 8, 9);
    EXPECT_EQ(blend.getSourceFactor(), 2U);
    EXPECT_EQ(blend.getDestinationFactor(), 3U);
    blend.setFactors(4, 5);
    // The alpha pair goes back to 1 and 7. It neither keeps the 8 and 9 set before nor follows the
    // new 4 and 5.
    EXPECT_EQ(blend.getSourceFactorAlpha(), 1U);
    EXPECT_EQ(blend.getDestinationFactorAlpha(), 7U);
}

TEST(RenderStateProperties, CopiesCarryEveryField) {
    StencilProperty stencil;
    stencil.setFunction(1, 2, 3);
    stencil.setStencilOperation(4, 5, 6);
    const SmartPtr<Property> clone = stencil.clone();
    const StencilProperty& copy = *propertyCast<StencilProperty>(*clone);
    EXPECT_EQ(copy.getReference(), 2U);
    EXPECT_EQ(copy.getOperationStencilFail(), 4U);
    EXPECT_EQ(copy.getOperationDepthFail(), 5U);
    EXPECT_EQ(copy.getOperationDepthPass(), 6U);

    AlphaBlendProperty blend;
    // Fields are only copied between properties of the same type; another type is answered with an
    // exception.
    EXPECT_THROW(stencil.assign(blend), Exception);
}

TEST(RenderStateProperties, SomeStatesIgnoreAnEqualSource) {
    const auto timesTold = [](auto& target, const auto& source) {
        CachedPropertyWatch watch(target);
        target.assign(source);
        return watch.take();
    };
    DepthProperty depth;
    DepthProperty depthSource;
    // Two fresh depth properties are equal, so assign() tells nobody. Once the write flag differs,
    // the same call tells once.
    EXPECT_EQ(timesTold(depth, depthSource), 0);
    depthSource.setWriteEnabled(false);
    EXPECT_EQ(timesTold(depth, depthSource), 1);
    EXPECT_FALSE(depth.isWriteEnabled());

    CullFaceProperty cull;
    // Culling makes no such comparison: a fresh source tells once even though the target is fresh
    // too.
    EXPECT_EQ(timesTold(cull, CullFaceProperty()), 1);
}

TEST(RenderStateProperties, MarksForTheEngineAndTheApplicationTellNobody) {
    BatchingGroupProperty group(5);
    CachedPropertyWatch watch(group);
    group.setId(0xFFFFFFFF);
    group.setBatchingGroupEnabled(true);
    EXPECT_EQ(group.getId(), 0xFFFFFFFF);
    EXPECT_TRUE(watch.cache->isValid());
    EXPECT_EQ(watch.take(), 0);

    PreMultiplyProperty flag(false);
    CountingListener<Property> listener;
    flag.addListener(&listener);
    flag.setPremultiplyEnabled(true);
    EXPECT_EQ(listener.count, 0);
    const SmartPtr<Property> twin = flag.getCachedCopy();
    flag.setPremultiplyEnabled(false);
    // Since setPremultiplyEnabled() tells nobody, the twin learns of the change from true to false
    // only by this assignment.
    twin->assign(flag);
    EXPECT_FALSE(propertyCast<PreMultiplyProperty>(*twin)->isPremultiplyEnabled());
}

} // namespace
} // namespace Mirath::EngineModel
