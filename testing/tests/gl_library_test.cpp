/*
 * Checks the OpenGL ES library that the tests run against: it records calls, answers as the driver
 * settings say, and can go without version 3. OpenGL ES functions are looked up by name with dlsym
 * in a library opened by path, while the EGL functions are called directly. In the first two tests
 * the library choice or the settings come before the window is created, and the library is opened
 * after it.
 */
#include "testing/gl_library.h"

#include <EGL/egl.h>
#include <dlfcn.h>

#include <algorithm>
#include <string>
#include <thread>

#include "core/system/platform_path.h"
#include "platform/egl/driver_settings.h"
#include "platform/egl/mesa.h"
#include "platform/gles/call_capture.h"
#include "testing/gl_window.h"

using platform::DriverSettings;
using platform::GlCall;
using platform::GlCallCapture;

namespace {

// As the engine opens it.
class OpenedLibrary {
public:
    explicit OpenedLibrary(const char* path)
        : handle(dlopen(Mirath::System::getPlatformPath(path).c_str(), RTLD_LAZY)) {}
    ~OpenedLibrary() {
        if (handle)
            dlclose(handle);
    }

    explicit operator bool() const { return handle != nullptr; }

    // The member pointer goes unused; it only lets the compiler deduce Function, so that the
    // result has the signature declared in GlFunctions. A name the library doesn't export gives
    // null.
    template <typename Function>
    Function find(Function platform::GlFunctions::*, const char* name) const {
        return reinterpret_cast<Function>(dlsym(handle, name));
    }

private:
    void* handle;
};

#define FIND(library, name) (library).find(&platform::GlFunctions::name, #name)

std::string text(const GLubyte* text) {
    return text ? reinterpret_cast<const char*>(text) : "";
}

} // namespace

TEST(GlLibrary, recordsCallsWithArgumentsValuesAndThreads) {
    chooseGlLibrary(zel_testing::GlLibrary::Recording);
    const zel_testing::GlWindow window(4, 4);
    const OpenedLibrary library("/system/lib64/libGLESv3.so");
    ASSERT_TRUE(library);
    const float matrices[] = {1, 2, 3, 4, 5, 6, 7, 8};

    GlCallCapture capture;
    FIND(library, glUniform1f)(3, 0.25f);
    // Two 2x2 matrices take 2 * 4 = 8 floats, so the record must hold the whole array.
    FIND(library, glUniformMatrix2fv)(-1, 2, GL_FALSE, matrices);
    // Joined before take(), so that the call from the other thread is already recorded, as the
    // third.
    std::thread([&] { FIND(library, glDeleteTextures)(0, nullptr); }).join();
    std::vector<GlCall> calls = capture.take();
    ASSERT_EQ(calls.size(), 3u);
    EXPECT_TRUE(calls[0].is("glUniform1f"));
    EXPECT_EQ(calls[0].arguments[0].number, 3);
    EXPECT_EQ(calls[0].arguments[1].number, 0.25);
    EXPECT_TRUE(std::ranges::equal(calls[1].values, matrices));
    EXPECT_EQ(calls[1].thread, std::this_thread::get_id());
    EXPECT_NE(calls[2].thread, std::this_thread::get_id());

    capture.answerAll(77);
    EXPECT_EQ(FIND(library, glCreateShader)(GL_VERTEX_SHADER), 77u);
    // One call, not four: the earlier take() also removed what it returned.
    EXPECT_EQ(capture.take().size(), 1u);
}

TEST(GlLibrary, answersAsATestWantsTheDriverToBe) {
    DriverSettings settings;
    settings.glVendor = "Somebody";
    settings.missing = {"GL_OES_texture_npot", "glFramebufferTexture2DMultisampleEXT",
                        "EGL_KHR_partial_update"};
    settings.additional = {"GL_EXT_multisampled_render_to_texture"};
    settings.maxSamplesImg = 4;
    settings.failures = {{"eglCreatePbufferSurface", EGL_BAD_ALLOC}};
    setDriverSettings(settings);
    const zel_testing::GlWindow window(4, 4);
    const OpenedLibrary library("/system/lib64/libGLESv3.so");

    EXPECT_EQ(text(FIND(library, glGetString)(GL_VENDOR)), "Somebody");
    const std::string extensions = text(FIND(library, glGetString)(GL_EXTENSIONS));
    EXPECT_EQ(extensions.find("GL_OES_texture_npot"), std::string::npos);
    EXPECT_NE(extensions.find("GL_EXT_multisampled_render_to_texture"), std::string::npos);

    GLint samples = -1;
    // Starting from -1, a 0 must have been written by the call. This query fails while the IMG one
    // gives 4, as only maxSamplesImg is set.
    FIND(library, glGetIntegerv)(GL_MAX_SAMPLES_EXT, &samples);
    EXPECT_EQ(samples, 0);
    EXPECT_EQ(FIND(library, glGetError)(), GLenum(GL_INVALID_ENUM));
    FIND(library, glGetIntegerv)(0x9135, &samples); // GL_MAX_SAMPLES_IMG
    EXPECT_EQ(samples, 4);

    EXPECT_FALSE(eglGetProcAddress("glFramebufferTexture2DMultisampleEXT"));
    // Hidden along with its extension, EGL_KHR_partial_update. eglSwapBuffersWithDamageKHR belongs
    // to another extension and stays.
    EXPECT_FALSE(eglGetProcAddress("eglSetDamageRegionKHR"));
    EXPECT_TRUE(eglGetProcAddress("eglSwapBuffersWithDamageKHR"));
    EXPECT_FALSE(eglCreatePbufferSurface(eglGetDisplay(EGL_DEFAULT_DISPLAY), nullptr, nullptr));
    EXPECT_EQ(eglGetError(), EGL_BAD_ALLOC);
    // Reading the error has reset it.
    EXPECT_EQ(eglGetError(), EGL_SUCCESS);
}

TEST(GlLibrary, canBeOfVersionTwoOnly) {
    chooseGlLibrary(zel_testing::GlLibrary::VersionTwo);
    EXPECT_FALSE(OpenedLibrary("/system/lib64/libGLESv3.so"));
    EXPECT_TRUE(OpenedLibrary("/system/lib64/libGLESv2.so"));
}
