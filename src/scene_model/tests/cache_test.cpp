/*
 * Checks the life of a cache that a scene object holds for the renderer: invalid until `validate`,
 * outdated by a change of the object, and detached when it is replaced or its object ends. Fake
 * caches count their detachments. A new cache takes the place of the former one in a slot, unless
 * the two name different owners; then both stay and hear of changes.
 */
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/tests/fakes.h"
#include "scene_model/textures/texture_2d_attachment_property.h"

#include <gtest/gtest.h>

#include <thread>

namespace Mirath::EngineModel {
namespace {

// Answers a detachment as the renderer's release does: by emptying the object's slot.
class ReleasedCache : public FakeCache {
public:
    explicit ReleasedCache(CachableProperty& property) : property(property) {}
    void onDetach() override {
        FakeCache::onDetach();
        property.setCache(SmartPtr<Cache>());
    }

private:
    CachableProperty& property;
};

TEST(Cache, StaysInvalidUntilTheRendererValidatesIt) {
    FakeCache cache;
    EXPECT_FALSE(cache.isValid());
    cache.validate();
    EXPECT_TRUE(cache.isValid());
    cache.invalidate();
    EXPECT_FALSE(cache.isValid());
}

TEST(Cache, IsDetachedOnceWhenItsObjectLetsItGo) {
    const SmartPtr<FakeCache> first(new FakeCache);
    const SmartPtr<FakeCache> second(new FakeCache);
    {
        DitherProperty property;
        property.invalidate();
        property.setCache(first);
        // Setting the same cache again is no replacement, so it must not be detached.
        property.setCache(first);
        EXPECT_EQ(first->detachCount, 0);
        property.setCache(second);
        EXPECT_EQ(first->detachCount, 1);
        EXPECT_EQ(property.getCache(), second);
        // A clone starts without the cache of its original.
        EXPECT_FALSE(static_cast<CachableProperty&>(*property.clone()).getCache());
    }
    EXPECT_EQ(first->detachCount, 1);
    EXPECT_EQ(second->detachCount, 1);
}

TEST(Cache, MayEmptyTheSlotWhileItIsDetached) {
    DitherProperty property;
    const SmartPtr<ReleasedCache> released(new ReleasedCache(property));
    const SmartPtr<FakeCache> next(new FakeCache);
    property.setCache(released);
    // `released` empties the slot from within this call. That must neither drop nor detach `next`,
    // which is just being attached.
    property.setCache(next);
    EXPECT_EQ(released->detachCount, 1);
    EXPECT_EQ(next->detachCount, 0);
    EXPECT_EQ(property.getCache(), next);
}

TEST(Cache, OfEachOwnerHearsOfAChange) {
    struct OwnedCache : FakeCache {
        // Its own address makes each cache an owner of its own, so attaching the second leaves the
        // first in place.
        [[nodiscard]] const void* getOwner() const override { return this; }
    };
    const SmartPtr<OwnedCache> caches[] = {SmartPtr<OwnedCache>::make(), SmartPtr<OwnedCache>::make()};
    DitherProperty property;
    for (const SmartPtr<OwnedCache>& cache : caches) {
        property.setCache(cache);
        cache->validate();
    }
    property.invalidate();
    for (const SmartPtr<OwnedCache>& cache : caches) {
        EXPECT_FALSE(cache->isValid());
        EXPECT_EQ(cache->detachCount, 0);
    }
}

// A framebuffer's thread may ask the attachment for its texture until the cache has let go.
TEST(Cache, LeavesAnAttachmentThatIsStillWhole) {
    struct AskingCache : FakeCache {
        // Once a derived destructor has finished, virtual calls go to the base class. The full
        // type name therefore shows that the detachment came before that.
        void onDetach() override { kind = attachment->getTypeName(); }
        const Property* attachment = nullptr;
        std::string kind;
    };
    const SmartPtr<AskingCache> cache(new AskingCache);
    {
        Texture2DAttachmentProperty attachment(
            false, InternalFormat::RGBA, DataFormat::RGBA, DataType::UnsignedByte, TextureFilter::Linear,
            TextureFilter::Linear, TextureWrap::Repeat, TextureWrap::Repeat);
        cache->attachment = &attachment;
        attachment.setCache(cache);
    }
    EXPECT_EQ(cache->kind, "Mirath::EngineModel::Texture2DAttachmentProperty");
}

// The caches attached here are never validated, so the slot ends with an invalid one in every
// interleaving. What is exercised is `invalidate` reaching for a cache while `set` replaces it.
TEST(CacheThreads, InvalidationMeetsAttaching) {
    CacheSlot slot;
    std::thread application([&slot] {
        for (int i = 0; i < 2000; ++i)
            slot.invalidate();
    });
    for (int i = 0; i < 2000; ++i)
        slot.set(SmartPtr<Cache>(new FakeCache));
    application.join();
    EXPECT_FALSE(slot.get()->isValid());
}

} // namespace
} // namespace Mirath::EngineModel
