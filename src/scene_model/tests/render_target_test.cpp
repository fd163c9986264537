/*
 * Exercises the two-way link between render targets and their attachments. A target holds what is
 * attached to it and enters itself in the attachment's list of targets; detaching, replacing or
 * destroying the target takes it out again. getContents() gives a snapshot that owns its
 * attachments, which lets a renderer work on while the application changes the target. The last
 * test runs these paths from three threads at once.
 */
#include "scene_model/textures/render_target.h"

#include "scene_model/tests/fakes.h"
#include "scene_model/textures/texture_2d_attachment_property.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace Mirath::EngineModel {

namespace {

// The tests count on these values later: RGBA is looked up in a snapshot, and Repeat has to
// survive an attempt to change it.
SmartPtr<Texture2DAttachmentProperty> makeTexture() {
    return SmartPtr<Texture2DAttachmentProperty>(new Texture2DAttachmentProperty(
        false, InternalFormat::RGBA, DataFormat::RGBA, DataType::UnsignedByte, TextureFilter::Linear,
        TextureFilter::Linear, TextureWrap::Repeat, TextureWrap::Repeat));
}

SmartPtr<TextureAttachment> makeDepth() {
    return SmartPtr<TextureAttachment>(new StubAttachment(InternalFormat::Depth16));
}

} // namespace

TEST(RenderTarget, RegistersWithWhatIsAttached) {
    const auto first = makeTexture();
    const auto second = makeTexture();
    const auto depth = makeDepth();
    {
        // The inner scope ends the target's life before the final check, which shows that its
        // destructor also unregisters it from the second texture.
        RenderTarget target;
        target.attachTexture2D(ColorAttachment0, first, 3);
        EXPECT_EQ(first->getRenderTarget(0), &target);
        const AttachmentInfo* info = target.getAttachment(ColorAttachment0);
        ASSERT_NE(info, nullptr);
        EXPECT_EQ(info->kind, AttachmentInfo::Texture);
        EXPECT_EQ(info->texture, first.get());
        // The cast matters because the information carries the same object twice, once as a
        // texture and once through its attachment base, and the two pointers need not have the
        // same address.
        EXPECT_EQ(info->attachment, static_cast<TextureAttachment*>(first.get()));
        EXPECT_EQ(info->level, 3);

        // Attaching to an occupied point replaces the holder: the first texture loses its entry
        // without a call to detach().
        target.attachTexture2D(ColorAttachment0, second, 0);
        EXPECT_EQ(first->getRenderTargetCount(), 0);
        EXPECT_EQ(second->getRenderTargetCount(), 1);

        // One buffer for depth and stencil stays registered until the last of the two points lets it go.
        target.attachRenderBuffer(DepthAttachment, depth);
        target.attachRenderBuffer(StencilAttachment, depth);
        target.detach(DepthAttachment);
        EXPECT_EQ(target.getAttachment(DepthAttachment), nullptr);
        EXPECT_EQ(target.getAttachment(StencilAttachment)->attachment, depth.get());
        // Two points shared the buffer, yet it lists the target once. Detaching depth must
        // therefore look whether stencil still uses the buffer before the entry goes.
        EXPECT_EQ(depth->getRenderTargetCount(), 1);
        // An empty pointer frees the point, just as detach() does.
        target.attachRenderBuffer(StencilAttachment, {});
        EXPECT_EQ(depth->getRenderTargetCount(), 0);
    }
    EXPECT_EQ(second->getRenderTargetCount(), 0);
}

TEST(RenderTarget, AttachmentsOutliveTheirOwnersInATakenSnapshot) {
    RenderTarget target;
    // A size of 0 is raised to 1, as the width in the snapshot shows below; 480 passes unchanged.
    target.setSize(0, 480);
    target.attachTexture2D(ColorAttachment0, makeTexture(), 2);
    // Once the point is detached, the snapshot is the last owner of the texture, so the raw
    // texture pointer in its info stays usable only as long as the snapshot lives.
    const RenderTarget::Contents contents = target.getContents();
    target.detach(ColorAttachment0);
    target.setSize(5, 5);
    EXPECT_EQ(contents.width, 1);
    EXPECT_EQ(contents.height, 480);
    EXPECT_EQ(contents.attachments[0].info.texture->getInternalFormat(), InternalFormat::RGBA);
    EXPECT_FALSE(contents.attachments[1].owner);
}

TEST(RenderTarget, ChangesInvalidateTheCache) {
    struct Case {
        const char* name;
        void (*change)(RenderTarget&);
        bool invalidates;
    };
    // Detaching a point that is already free still invalidates. Only indices outside the range, -1
    // and the point count itself, leave the cache alone.
    const Case cases[] = {
        {"size", [](RenderTarget& t) { t.setSize(1, 1); }, true},
        {"anti-aliasing", [](RenderTarget& t) { t.setAntiAliasingType(0); }, true},
        {"texture", [](RenderTarget& t) { t.attachTexture2D(ColorAttachment0, makeTexture(), 0); }, true},
        {"buffer", [](RenderTarget& t) { t.attachRenderBuffer(DepthStencilAttachment, makeDepth()); }, true},
        {"free point", [](RenderTarget& t) { t.detach(DepthAttachment); }, true},
        {"point 11", [](RenderTarget& t) { t.detach(AttachmentPointCount); }, false},
        {"point -1", [](RenderTarget& t) { t.attachRenderBuffer(AttachmentPoint(-1), makeDepth()); }, false},
    };
    for (const Case& expected : cases) {
        RenderTarget target;
        const SmartPtr<FakeCache> cache(new FakeCache);
        target.setCache(cache);
        // The cache has to be valid before the change, or the check could not tell an invalidation
        // from the initial state.
        cache->validate();
        expected.change(target);
        EXPECT_EQ(cache->isValid(), !expected.invalidates) << expected.name;
    }
}

TEST(TextureAttachment, KeepsALiveListOfItsTargets) {
    RenderTarget a;
    RenderTarget c;
    StubAttachment attachment(InternalFormat::Depth16);
    EXPECT_TRUE(attachment.addRenderTarget(&a));
    EXPECT_FALSE(attachment.addRenderTarget(&a));
    {
        RenderTarget b; // goes without a word: it never learned of this list
        EXPECT_TRUE(attachment.addRenderTarget(&b));
        EXPECT_TRUE(attachment.addRenderTarget(&c));
        EXPECT_TRUE(attachment.removeRenderTarget(&a));
        // Removal fills the gap with the last entry: a, b, c becomes c, b. An index is therefore
        // no lasting name for a target.
        EXPECT_EQ(attachment.getRenderTarget(0), &c);
        EXPECT_EQ(attachment.getRenderTarget(1), &b);
        EXPECT_EQ(attachment.getRenderTarget(2), nullptr);
    }
    // Destroying b shortened the list by itself, leaving c alone.
    EXPECT_EQ(attachment.getRenderTargetCount(), 1);
    EXPECT_FALSE(attachment.removeRenderTarget(&a));
}

TEST(TextureAttachment, CloneOfATextureListsTheSameLivingTargets) {
    const auto texture = makeTexture();
    texture->setExternalId(9);
    SmartPtr<Property> clone;
    {
        RenderTarget target;
        target.attachTexture2D(ColorAttachment0, texture, 0);
        clone = texture->clone();
        auto* copy = propertyCast<Texture2DAttachmentProperty>(*clone);
        ASSERT_NE(copy, nullptr);
        EXPECT_EQ(copy->getRenderTarget(0), &target);
        EXPECT_EQ(copy->getExternalId(), 9);
    }
    // The target was attached to the original only, but its end empties the clone's list as well.
    EXPECT_EQ(propertyCast<Texture2DAttachmentProperty>(*clone)->getRenderTargetCount(), 0);

    EXPECT_THROW(clone->assign(*texture), Exception);
    // The call is accepted without effect: the wrap mode given at construction stays.
    texture->setWrapType(TextureWrap::ClampToEdge, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge);
    EXPECT_EQ(texture->getWrapS(), TextureWrap::Repeat);
}

// The application changes targets and lets them go while the renderer looks for them through a texture.
TEST(RenderTargetThreads, ChangeWhileTheRendererReads) {
    const auto texture = makeTexture();
    // Nobody reads this clone; it merely keeps a second copy of the texture alive during the whole
    // run.
    const SmartPtr<Property> shared = texture->clone();
    std::atomic<bool> done = false;
    std::thread renderer([&] {
        while (!done) {
            // The two filters are read one after the other and may come from different rounds, so
            // only an upper bound can be expected of their sum.
            EXPECT_LE(texture->getMinFilter() + texture->getMagFilter(), 2 * TextureFilter::Linear);
            // The main thread destroys such a target in each round. The visit must keep it usable
            // until the callback returns, or accept() would run on a dead object.
            texture->forEachRenderTarget([](RenderTarget& target) {
                RenderTargetVisitor visitor;
                target.accept(visitor);
                EXPECT_GE(target.getWidth(), 1);
            });
        }
    });
    const SmartPtr<RenderTarget> kept(new RenderTargetToTexture);
    std::thread drawing([&] {
        while (!done)
            for (const auto& attachment : kept->getContents().attachments)
                if (attachment.owner) {
                    // The main thread may have replaced this depth buffer already; the name can
                    // still be read because the snapshot shares ownership.
                    EXPECT_STREQ(attachment.owner->getTypeName(), "Mirath::EngineModel::StubAttachment");
                }
    });
    for (int round = 0; round < 500; ++round) {
        RenderTargetToTexture passing;
        passing.attachTexture2D(ColorAttachment0, texture, 0);
        passing.setSize(8, 8);
        kept->attachRenderBuffer(DepthAttachment, makeDepth());
        texture->setMinFilter(round % 2 == 0 ? TextureFilter::Nearest : TextureFilter::Linear);
        texture->setMagFilter(texture->getMinFilter());
    }
    // Both threads use locals of this test by reference, so they must be stopped and joined before
    // those go out of scope.
    done = true;
    renderer.join();
    drawing.join();
}

} // namespace Mirath::EngineModel
