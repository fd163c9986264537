/*
 * Checks what RenderOpenGL makes of its driver: the features it reports, the connection info it
 * gathers, the GL ES version it settles on and the depth test it starts with. The first test
 * writes the connection info by hand and needs no window; the others go through the initialisation
 * in a real context, two of them with a driver described beforehand by DriverSettings.
 */
#include "renderer/opengl/render_opengl.h"

#include "platform/egl/driver_settings.h"
#include "platform/gles/call_capture.h"
#include "renderer/context/gles_library.h"
#include "testing/engine/render_window.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

using namespace Mirath::GraphicsEngine;
using platform::DriverSettings;

TEST(RenderOpenGL, knowsWhatTheDeviceSupports) {
    using Names = std::set<std::string>;
    // Images need the GL and the EGL extension together: the cases with only one of them expect no
    // support.
    const Names images{"GL_OES_EGL_image", "EGL_KHR_image"};
    const Names fences{"GL_OES_EGL_sync", "EGL_KHR_fence_sync"};
    const struct {
        unsigned feature;
        Names extensions;
        // Can overrule the extensions: images are refused on the PowerVR SGX 540 and fences on the
        // Mali-400 MP though both extensions are there.
        std::string renderer;
        bool supported;
    } cases[] = {
        {PackedDepthStencil, {}, "", false},
        {PackedDepthStencil, {"GL_NV_packed_depth_stencil"}, "Mali-400 MP", true},
        {MultisampledRenderToTexture, {"GL_IMG_multisampled_render_to_texture"}, "", true},
        {NonPowerOfTwoTextures, {"GL_OES_texture_npot"}, "", true},
        {ProgramBinary, {"GL_OES_get_program_binaries"}, "", false},
        {ProgramBinary, {"GL_OES_get_program_binary"}, "", true},
        {EglImage, images, "", true},
        {EglImage, {"GL_OES_EGL_image"}, "", false},
        {EglImage, {"EGL_KHR_image"}, "", false},
        {EglImage, images, "PowerVR SGX 540", false},
        {FenceSync, fences, "", true},
        {FenceSync, fences, "ARM Mali-400 MP", false},
        {6, {}, "", true},
    };
    RenderOpenGL render{Mirath::System::SmartPtr<RenderDataProvider>(new TestDataProvider())};
    for (const auto& [feature, extensions, renderer, supported] : cases) {
        render.glConnectionInfo.extensions = extensions;
        render.glConnectionInfo.renderer = renderer;
        EXPECT_EQ(render.isFeatureSupported(feature), supported) << feature << ' ' << renderer;
    }
}

TEST(RenderOpenGL, asksTheDriverOnceForWhatItIs) {
    DriverSettings settings;
    settings.glVendor = "Somebody";
    settings.additional = {"GL_TEST_first"};
    // Must come before the window, whose render reads the driver while it starts.
    platform::setDriverSettings(settings);
    chooseGlLibrary(zel_testing::GlLibrary::Recording);
    RenderWindow window;
    const Render::GLConnectionInfo& info = window.render->glConnectionInfo;
    EXPECT_EQ(info.vendor, "Somebody");
    // OpenGL ES 3.0 guarantees at least this much.
    EXPECT_GE(info.maxTextureSize, 2048);
    EXPECT_TRUE(window.render->hasExtension("GL_TEST_first"));
    EXPECT_TRUE(window.render->hasExtension("EGL_KHR_fence_sync")); // EGL's own
    EXPECT_FALSE(window.render->hasExtension(""));

    platform::GlCallCapture capture;
    // The start of the window has already asked everything, so a second initialisation must make
    // no GL call at all.
    window.render->initInContext();
    EXPECT_TRUE(capture.take().empty());
}

TEST(RenderOpenGL, correctsTheLoadedVersion) {
    const struct {
        // A number counts only right after "OpenGL ES ": "OpenGL ES 3.2" turns 2 into 3, while
        // "OpenGL ES-CM 2.0" and "2.0" leave the version as it was.
        const char* glVersion;
        int before;
        int after;
    } cases[] = {
        {"OpenGL ES 2.0 Device", GLESVersion3, GLESVersion2},
        {"OpenGL ES 3.2", GLESVersion2, GLESVersion3},
        {"OpenGL ES ", GLESVersion3, GLESVersion3},
        {"OpenGL ES-CM 2.0", GLESVersion3, GLESVersion3},
        {"2.0", GLESVersion3, GLESVersion3},
    };
    RenderWindow window;
    for (const auto& [glVersion, before, after] : cases) {
        DriverSettings settings;
        settings.glVersion = glVersion;
        platform::setDriverSettings(settings);
        // Set between the driver and the restart, so that the new render finds this version and
        // has to correct it.
        setLoadedVersion(before);
        window.restartRender();
        EXPECT_EQ(getLoadedVersion(), after) << glVersion;
    }
}

// Layers lie at one depth: they are drawn in their order unless the factory says otherwise.
TEST(RenderOpenGL, startsWithTheDepthTestOfItsFactory) {
    RenderWindow window;
    // Brings GL to the tracker's base state, which is what glIsEnabled then shows.
    window.render->getStateTracker().restoreUnrequested();
    EXPECT_FALSE(glIsEnabled(GL_DEPTH_TEST));

    RenderFactoryOpenGL factory(window.provider);
    // Has to be set before createRender, which hands the choice to the new render.
    factory.setDepthTestEnabled(true);
    const std::unique_ptr<Render> render(factory.createRender());
    render->initInContext();
    static_cast<RenderOpenGL&>(*render).getStateTracker().restoreUnrequested();
    EXPECT_TRUE(glIsEnabled(GL_DEPTH_TEST));
}
