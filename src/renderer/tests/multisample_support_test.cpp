/*
 * Checks how MultisampleSupport picks its two entry points and the mode of each type from what a
 * driver reports. Each case describes a driver through DriverSettings, runs init on a fresh object
 * and compares the modes, the pointers and the GL error state. Window, library and render are set
 * up once and shared by the cases.
 */
#include "renderer/gl_loader/multisample_support.h"

#include "platform/egl/driver_settings.h"
#include "renderer/context/gles_library.h"
#include "testing/engine/plain_render.h"
#include "testing/gl_window.h"

using namespace Mirath::GraphicsEngine;

TEST(MultisampleSupport, choosesSamplesByWhatTheDriverHas) {
    using Modes = std::array<int, 7>; // of the types 0 to 6
    // A limit of 3 still gives the row two; at 4, types 1, 3 and 5 rise to mode 2 while types 2
    // and 4 stay at 1.
    constexpr Modes none{}, two{0, 1, 1, 1, 1, 1, 0}, four{0, 2, 1, 2, 1, 2, 0};
    // Without this function the EXT limit of 4 must not count: the case expects the modes of the
    // IMG limit, 2.
    const std::set<std::string> noEXT{"glRenderbufferStorageMultisampleEXT"};
    const std::set<std::string> neither{"glRenderbufferStorageMultisampleEXT",
                                        "glFramebufferTexture2DMultisampleIMG"};
    const struct {
        const char* driver;
        int maxSamplesEXT;
        int maxSamplesIMG;
        std::set<std::string> missing;
        Modes modes;
        // Apart from the modes: a limit of 1 gives only zeros, yet both pointers must be set.
        bool supported;
    } cases[] = {
        {"four samples", 4, 0, {}, four, true},
        {"three samples", 3, 0, {}, two, true},
        {"one sample", 1, 0, {}, none, true},
        {"the other extension's limit", 0, 4, {}, four, true},
        {"the other extension", 4, 2, noEXT, two, true},
        {"no limit", 0, 0, {}, none, false},
        {"no functions", 4, 4, neither, none, false},
    };
    const zel_testing::GlWindow window;
    loadLibrary();
    PlainRender render;
    render.features = {MultisampledRenderToTexture};
    for (const auto& [driver, maxSamplesEXT, maxSamplesIMG, missing, modes, supported] : cases) {
        SCOPED_TRACE(driver);
        platform::DriverSettings settings;
        settings.additional = {"GL_EXT_multisampled_render_to_texture"};
        settings.maxSamplesExt = maxSamplesEXT;
        settings.maxSamplesImg = maxSamplesIMG;
        settings.missing = missing;
        platform::setDriverSettings(settings);

        MultisampleSupport support;
        support.init(render);
        for (int type = 0; type < int(modes.size()); ++type)
            EXPECT_EQ(support.getMode(type), modes[std::size_t(type)]) << "type " << type;
        EXPECT_EQ(support.renderbufferStorageMultisample != nullptr, supported);
        EXPECT_EQ(support.framebufferTexture2DMultisample != nullptr, supported);
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
    }
    MultisampleSupport unused;
    // The feature gates everything: without it, init must leave the limit at 0.
    render.features.clear();
    unused.init(render);
    EXPECT_EQ(unused.maxSamples, 0);
}
