#pragma once

// The context that draws into a pixel buffer: for workers that build GPU resources, for questions about the
// device, and for layers surfaces without a window. Made by createOffscreen(), which leaves nothing to
// initialise; current on one thread at a time; never swapped.

#include "core/system/non_copyable.h"
#include "renderer/context/context.h"
#include "renderer/context/display_user.h"
#include "renderer/context/share_group.h"

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

class OffscreenContextAndroidOpenGLES2 final : public Context, private System::NonCopyable {
public:
    ~OffscreenContextAndroidOpenGLES2() override;

    void init() override;
    void init(const ContextConfiguration&) override { init(); }
    const ContextConfiguration& getConfiguration() const override { return configuration; }
    bool isValid() const override { return true; }

    void makeCurrent() override;
    void forceMakeCurrent() override { makeCurrent(); }
    void makeDefaultCurrent() override; // leaves the thread without a context

    void swapBuffers() override;
    bool swapBuffersWithDamage(int, int, int, int) override { return false; }

    Context* createOffscreenContext(int width, int height) override;

    int getWidth() override { return 0; }
    int getHeight() override { return 0; }
    void recreateSurface() override {}
    bool isWindowResized() override { return false; }
    bool setSurfaceUpdateRect(int, int, int, int) override { return false; }

    bool isBufferPreserveSupported() override { return false; }
    bool isDamageRegionSupported() override { return false; }
    bool setDamageRegion(int, int, int, int) override { return false; }
    bool age(int&) override { return false; }

    void* getNativeContext() override { return context; }

private:
    friend Context* createOffscreen(int width, int height, const ContextConfiguration& configuration,
                                    Context* shareContext);

    explicit OffscreenContextAndroidOpenGLES2(const ContextConfiguration& configuration)
        : configuration(configuration) {}
    void connectDisplay();
    void chooseConfig();
    void createContext(Context* shareContext);

    DisplayUser displayUser;
    ShareGroupMember shareGroup;
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
    EGLConfig config = nullptr;
    EGLSurface surface = EGL_NO_SURFACE;
    ContextConfiguration configuration;
};

} // namespace Mirath::GraphicsEngine
