#pragma once

// The context that draws into a native window. It outlives its window: the application may take the window
// away and give another one, and the context's GL objects stay. Driven by one thread at a time.

#include "core/system/non_copyable.h"
#include "renderer/context/context.h"
#include "renderer/context/display_user.h"
#include "renderer/context/egl_binding.h"
#include "renderer/context/share_group.h"

#include <EGL/egl.h>
#include <android/native_window.h>

#include <memory>

namespace Mirath::GraphicsEngine {

class ContextAndroidOpenGLES2 final : public Context, private System::NonCopyable {
public:
    // Takes over one reference to the window, also when it throws.
    explicit ContextAndroidOpenGLES2(ANativeWindow* window);
    ~ContextAndroidOpenGLES2() override;

    // Moves on to another window; takes over one reference to it.
    void setNativeWindow(ANativeWindow* newWindow);
    // Lets go of the window. Both end the context's binding to the calling thread.
    void releaseWindowSurface();

    // A context without a window that shares its GL objects with this one; the caller owns it.
    [[nodiscard]] ContextAndroidOpenGLES2* createShared();

    void init() override { init(ContextConfiguration()); }
    void init(const ContextConfiguration& requested) override;
    const ContextConfiguration& getConfiguration() const override { return configuration; }
    bool isValid() const override;

    void makeCurrent() override;
    void forceMakeCurrent() override;
    void makeDefaultCurrent() override;

    void swapBuffers() override;
    bool swapBuffersWithDamage(int x, int y, int width, int height) override;

    Context* createOffscreenContext(int width, int height) override;

    int getWidth() override;
    int getHeight() override;
    void recreateSurface() override;
    bool setSurfaceUpdateRect(int x0, int y0, int x1, int y1) override;

    bool isBufferPreserveSupported() override { return bufferPreserveSupported; }
    bool isDamageRegionSupported() override;
    bool setDamageRegion(int x, int y, int width, int height) override;
    bool age(int& age) override;

    void* getNativeContext() override { return context; }
    bool isWindowResized() override { return getWidth() != bufferWidth || getHeight() != bufferHeight; }

private:
    struct ReleaseWindow {
        void operator()(ANativeWindow* released) const { ANativeWindow_release(released); }
    };

    void connectDisplay();
    void logDisplay() const;
    void chooseConfig();
    void createContext(EGLContext shareContext);
    void createWindowSurface();
    void restorePreviousBinding();
    void destroySurface(EGLSurface& destroyed);

    std::unique_ptr<ANativeWindow, ReleaseWindow> window;
    DisplayUser displayUser;
    ShareGroupMember shareGroup;
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLConfig config = nullptr;
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface surface = EGL_NO_SURFACE;
    int bufferWidth = 0; // the window's size when its buffers were made
    int bufferHeight = 0;
    EGLBinding previousBinding;                  // from before the last makeCurrent that changed it
    EGLSurface fallbackSurface = EGL_NO_SURFACE; // to be current without a window
    ContextConfiguration configuration;
    bool bufferPreserveSupported = false;
};

} // namespace Mirath::GraphicsEngine
