/*
 * Renders into textures through frame buffers and mostly judges the caches behind render targets
 * by the pixels that arrive. The fixture holds one target with one colour texture. A test changes
 * the target or its texture, binds the target so that its cache brings the frame buffer up to
 * date, fills it, and samples the texture back. Sampling draws too, so a test binds the target
 * again before its next fill. Some tests look at attachments or captured GL calls instead, and the
 * last one lets a second thread replace the texture between frames.
 */
#include "platform/egl/driver_settings.h"
#include "platform/gles/call_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/targets/render_target_external_render_cache.h"
#include "renderer/caches/targets/render_target_to_texture_cache.h"
#include "renderer/caches/targets/texture_2d_attachment_cache.h"
#include "renderer/caches/textures/render_texture_2d_cache.h"
#include "renderer/tests/fill.h"
#include "renderer/tests/texel_buffer.h"
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "testing/engine/refusal.h"
#include "testing/engine/render_window.h"
#include "testing/engine/texture_painter.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

using namespace Mirath::EngineModel;
using namespace Mirath::GraphicsEngine;
using Mirath::Image::ColorConfig;
using Mirath::System::refusalOf;
using zel_testing::Picture;
using zel_testing::Pixel;
using zel_testing::samePicture;

namespace {

constexpr int side = 16;
constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel blue{0, 0, 255, 255};

// The constructor takes no size, so the fixture gives one to the target, and the texture has to
// get its storage from there.
SmartPtr<Texture2DAttachmentProperty> makeTexture(bool generatesMipmaps = false, uint32_t minFilter = 0) {
    return SmartPtr<Texture2DAttachmentProperty>(
        new Texture2DAttachmentProperty(generatesMipmaps, InternalFormat::RGBA, DataFormat::RGBA,
                                        DataType::UnsignedByte, minFilter, 0, 2, 2));
}

// The format decides where a stub fits: Depth16 at a colour point makes the frame buffer
// incomplete, which one test uses on purpose.
SmartPtr<StubAttachment> makeStub(uint32_t format) {
    return SmartPtr<StubAttachment>(new StubAttachment(format));
}

// Returns 0 if nothing is attached. The type is asked for first because OpenGL ES 2.0 treats a
// question for the name of an absent object as an error, which a later glGetError() would report.
GLint getAttachedObject(GLenum point) {
    GLint name = 0;
    glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, point, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_TYPE,
                                          &name);
    if (name != GL_NONE)
        glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, point, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_NAME,
                                              &name);
    return name;
}

class RenderTargetCachesTest : public testing::Test {
protected:
    RenderTargetCachesTest() {
        target.setSize(side, side);
        target.attachTexture2D(ColorAttachment0, texture, 0);
    }
    // Driver settings are global to the process, so they are put back here, or a simulated failure
    // would reach the tests that follow.
    ~RenderTargetCachesTest() override { platform::setDriverSettings({}); }

    void bindTarget() { obtainCache(*window.render, target).bind(*window.render); }

    // Paints the texture over side by side pixels whatever its own size is, so textures of 8 or 32
    // texels can be compared with the same picture.
    Picture sample(Texture2DAttachmentProperty& sampled, const TexturePainter& painter = TexturePainter()) {
        obtainCache(*window.render, sampled).bind(*window.render, 0);
        return painter.paint(*window.render, side, side);
    }

    // Stands before the window so that it is there first and goes last: members are built in this
    // order and destroyed in reverse.
    const zel_testing::RecordingLibrary recording;
    RenderWindow window;
    SmartPtr<Texture2DAttachmentProperty> texture = makeTexture();
    RenderTargetToTexture target;
};

} // namespace

TEST_F(RenderTargetCachesTest, bringPicturesThroughATarget) {
    const SmartPtr<TexelBuffer> buffer(new TexelBuffer(side, side, ColorConfig::BGRA, ColorConfig::Byte));
    GraphicBufferTexture2DProperty source;
    source.setGraphicBuffer(buffer);
    target.attachRenderBuffer(DepthAttachment, makeStub(InternalFormat::Depth16));
    bindTarget();
    obtainCache(*window.render, static_cast<Texture2DProperty&>(source), 0U).bind(*window.render, 0);
    TexturePainter().draw(*window.render, side, side);
    EXPECT_TRUE(samePicture(buffer->getPicture(), sample(*texture)));
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));

    texture->setMagFilter(TextureFilter::Linear); // what was drawn stays
    EXPECT_TRUE(samePicture(buffer->getPicture(), sample(*texture)));

    // Drawing reaches only as far as the smallest attachment.
    for (const auto& [size, color] : {std::pair(side / 2, green), {side * 2, blue}}) {
        // The size becomes 8 and then 32. An attachment that kept its old size would limit the
        // fill: beside a depth buffer left at 8, a texture of 32 would turn blue over only a
        // quarter of its width and height.
        target.setSize(uint32_t(size), uint32_t(size));
        bindTarget();
        fill(color);
        EXPECT_TRUE(samePicture(Picture(side, side, color), sample(*texture))) << size;
    }
}

TEST_F(RenderTargetCachesTest, attachExactlyWhatTheTargetHolds) {
    const auto depth = makeStub(InternalFormat::Depth16);
    const auto other = makeTexture();
    target.detach(ColorAttachment0);
    target.attachTexture2D(AttachmentPoint(3), other, 0); // all colours are drawn to one point
    target.attachRenderBuffer(DepthAttachment, depth);
    bindTarget();
    EXPECT_EQ(GLuint(getAttachedObject(GL_COLOR_ATTACHMENT0)),
              obtainCache(*window.render, *other).getTextureName());
    EXPECT_NE(getAttachedObject(GL_DEPTH_ATTACHMENT), 0);

    // The frame buffer has had a depth buffer since the last bind, so the next one must take it
    // off and not merely leave it unmentioned.
    target.detach(DepthAttachment);
    bindTarget();
    EXPECT_EQ(getAttachedObject(GL_DEPTH_ATTACHMENT), 0);

    target.attachRenderBuffer(DepthStencilAttachment, makeStub(InternalFormat::Depth24Stencil8));
    bindTarget();
    EXPECT_NE(getAttachedObject(GL_DEPTH_ATTACHMENT), 0);
    // One packed buffer has to serve both points. The check before this one rules out that the
    // names are equal only because both are 0.
    EXPECT_EQ(getAttachedObject(GL_DEPTH_ATTACHMENT), getAttachedObject(GL_STENCIL_ATTACHMENT));

    platform::GlCallCapture capture;
    bindTarget();
    // A single call leaves no room for attaching anything again next to the bind itself.
    EXPECT_EQ(capture.take().size(), 1U); // nothing changed
}

TEST_F(RenderTargetCachesTest, refuseWhatCanNotBeDrawnIntoUntilItCan) {
    target.detach(ColorAttachment0);
    // The same target is refused twice, for two different reasons, and then used. A cache that
    // kept the refusal or a half-built frame buffer would fail at the last bind.
    EXPECT_EQ(refusalOf([&] { bindTarget(); }), "RenderTarget incomplete: there are no attachments");
    target.attachRenderBuffer(ColorAttachment0, makeStub(InternalFormat::Depth16));
    EXPECT_EQ(refusalOf([&] { bindTarget(); }),
              "Frame buffer incomplete: GL_FRAMEBUFFER_INCOMPLETE_ATTACHMENT");
    target.attachTexture2D(ColorAttachment0, texture, 0);
    bindTarget();
    fill(blue);
    EXPECT_TRUE(samePicture(Picture(side, side, blue), sample(*texture)));
}

TEST_F(RenderTargetCachesTest, renewMipmapsAfterEachDrawing) {
    // A texture of 16 texels has the levels 0 to 4, so level 10 is clamped to the last one, a
    // single texel. It has the right colour only if the mipmaps were made again after the fill.
    const TexturePainter smallest("sampler2D", "textureLod(picture, place, 10.0)");
    // Without generated mipmaps this filter would make the texture incomplete in GL, which samples
    // as black, yet the same colours are expected. The second colour shows whether levels left
    // from the first are still in use.
    for (const bool generates : {true, false}) {
        const auto sampled = makeTexture(generates, TextureFilter::LinearMipmapLinear);
        target.attachTexture2D(ColorAttachment0, sampled, 0);
        for (const Pixel& color : {red, green}) {
            bindTarget();
            fill(color);
            EXPECT_TRUE(samePicture(Picture(side, side, color), sample(*sampled, smallest)));
        }
    }
}

TEST_F(RenderTargetCachesTest, drawIntoALentTextureAndLeaveItAlone) {
    GLuint lent = 0;
    glGenTextures(1, &lent);
    window.render->bindTexture(0, GL_TEXTURE_2D, lent);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, side, side, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    texture->setExternalId(lent);
    bindTarget();
    fill(red);

    // With the id back at 0 the texture draws into storage of its own. Green must land there and
    // leave the red in the lent texture, which the second sample checks.
    texture->setExternalId(0);
    bindTarget();
    fill(green);
    EXPECT_TRUE(samePicture(Picture(side, side, green), sample(*texture)));
    texture->setExternalId(lent);
    EXPECT_TRUE(samePicture(Picture(side, side, red), sample(*texture)));

    // The target and the fixture both give up their references, so the texture's cache is dead
    // when killDeadCaches() runs. The lent id is set at that moment, which is when deleting it by
    // mistake would be possible.
    target.detach(ColorAttachment0);
    texture.reset();
    window.render->killDeadCaches();
    EXPECT_TRUE(glIsTexture(lent));
}

TEST_F(RenderTargetCachesTest, fillAPlatformBuffer) {
    const SmartPtr<GraphicBuffer> buffer(
        new GraphicBufferAndroidNative(side, side, ColorConfig::RGBA, ColorConfig::Byte));
    texture->setGraphicBuffer(buffer);
    bindTarget();
    fill(red);
    // The lock below reads the memory with the processor, so the drawing has to be complete first.
    glFinish();
    const GraphicBufferLock lock(*buffer);
    // Only the first texel is compared, so the row stride of the platform buffer does not matter.
    EXPECT_EQ(std::memcmp(lock.get(), red.data(), red.size()), 0);
}

TEST_F(RenderTargetCachesTest, drawWithoutAnImageOfThePlatformBuffer) {
    platform::DriverSettings settings;
    // With this call failing, the buffer can't reach the texture as an EGL image. Drawing and
    // sampling must give the right colour all the same.
    settings.failures["eglCreateImageKHR"] = 0x3003;
    platform::setDriverSettings(settings);
    texture->setGraphicBuffer(SmartPtr<GraphicBuffer>(
        new GraphicBufferAndroidNative(side, side, ColorConfig::RGBA, ColorConfig::Byte)));
    bindTarget();
    fill(red);
    EXPECT_TRUE(samePicture(Picture(side, side, red), sample(*texture)));
}

TEST_F(RenderTargetCachesTest, takeTheSamplesThatTheTargetAsksFor) {
    platform::DriverSettings settings;
    settings.additional = {"GL_EXT_multisampled_render_to_texture"};
    settings.maxSamplesExt = 4;
    platform::setDriverSettings(settings);
    // The renderer is started again after the settings change, so that it meets the new extension
    // and sample limit from its beginning.
    window.restartRender();
    target.attachRenderBuffer(DepthAttachment, makeStub(InternalFormat::Depth16));
    // Type 1 asks for 4 samples, the maximum set above, type 2 for 2, and type 0 for no
    // multisampling at all.
    for (const auto& [type, samples] : {std::pair(1U, 4.0), {2U, 2.0}, {0U, 0.0}}) {
        target.setAntiAliasingType(type);
        platform::GlCallCapture capture;
        bindTarget();
        std::vector<double> asked;
        for (const platform::GlCall& call : capture.take()) {
            if (call.is("glRenderbufferStorageMultisampleEXT"))
                asked.push_back(call.arguments[1].number);
            if (call.is("glFramebufferTexture2DMultisampleEXT"))
                asked.push_back(call.arguments[5].number);
        }
        // The depth buffer and the colour texture must agree, so type 1 gives {4, 4}. With type 0
        // neither multisample function may be called, and the list stays empty.
        EXPECT_EQ(asked, samples > 0 ? std::vector<double>(2, samples) : std::vector<double>()) << type;
    }
    // The last round had type 0, so this fill shows that the plain attachments work after the
    // multisampled ones.
    fill(blue);
    EXPECT_TRUE(samePicture(Picture(side, side, blue), sample(*texture)));
}

TEST_F(RenderTargetCachesTest, letTheApplicationDraw) {
    // The application may drop its own reference at any time.
    struct ExternalRender final : ExternalRenderInterface {
        ExternalRender(std::string& events, const Pixel& color) : events(events), color(color) {}

        // True once only: the exchange hands out the flag and clears it, so a second frame has no
        // reason to draw.
        bool needRedraw() override { return std::exchange(isChanged, false); }
        void draw() override {
            fill(color);
            events += "draw ";
        }
        void init() override { events += "init "; }
        void release() override { events += "release "; }
        void takeReference() override { ++references; }
        // The count starts at 1 for the application's own reference. Nothing may touch the object
        // after the count reaches 0, because it deletes itself.
        void dropReference() override {
            if (--references == 0) {
                events += "gone ";
                delete this;
            }
        }

        std::string& events;
        const Pixel color;
        bool isChanged = true;
        int references = 1;
    };
    std::string events;
    auto* const first = new ExternalRender(events, red);
    auto* const second = new ExternalRender(events, green);
    RenderTargetExternalRender external;
    external.setSize(side, side);
    external.attachTexture2D(ColorAttachment0, texture, 0);
    const auto draw = [&] { return obtainCache(*window.render, external).drawExternal(*window.render); };

    // The result tells whether anything was drawn: false without an interface, and false again
    // below when the interface asks for no redraw.
    EXPECT_FALSE(draw());
    external.setExternalRenderInterface(first);
    EXPECT_TRUE(draw());
    EXPECT_TRUE(samePicture(Picture(side, side, red), sample(*texture)));
    EXPECT_FALSE(draw());
    EXPECT_EQ(std::exchange(events, {}), "init draw ");

    external.setExternalRenderInterface(second);
    // The application lets go before the next frame, but the object has to live on until the
    // renderer has called release() on it. That is why the log reads release, gone, and only then
    // init for the second one.
    first->dropReference();
    EXPECT_TRUE(draw());
    EXPECT_TRUE(samePicture(Picture(side, side, green), sample(*texture)));
    EXPECT_EQ(std::exchange(events, {}), "release gone init draw ");

    external.setExternalRenderInterface(nullptr);
    second->dropReference();
    // No frame follows the removal, so release() is not expected: by the time the renderer is
    // gone, only the last reference has been dropped.
    window.render.reset();
    EXPECT_EQ(events, "gone ");
}

TEST(RenderTargetCachesThreads, drawWhileTheApplicationReplacesTheTexture) {
    RenderWindow window;

    RenderTargetToTexture target;
    target.setSize(side, side);
    target.attachTexture2D(ColorAttachment0, makeTexture(), 0);
    std::atomic<bool> isDone = false;
    std::thread application([&target, &isDone] {
        for (int i = 0; i < 300; ++i)
            target.attachTexture2D(ColorAttachment0, makeTexture(), 0);
        isDone = true;
    });
    // The body runs at least once, even if the application has finished by then. Caches of
    // replaced textures are cleared at the start of each round, before the current one is bound.
    do {
        window.render->killDeadCaches();
        obtainCache(*window.render, target).bind(*window.render);
        fill(red);
    } while (!isDone);
    // After the join the target no longer changes, so the last bind, fill and read all concern the
    // same texture.
    application.join();
    obtainCache(*window.render, target).bind(*window.render);
    fill(green);
    EXPECT_TRUE(samePicture(Picture(side, side, green), zel_testing::readPixels(side, side)));
}
