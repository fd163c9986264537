#pragma once

// A rendering context: one EGL context with the surface it draws on. A layers surface owns it; it is current
// on one thread at a time.

#include <cstdint>

namespace Mirath::GraphicsEngine {

// What the application asks of a context.
struct ContextConfiguration {
    std::int32_t redSize = 8;
    std::int32_t greenSize = 8;
    std::int32_t blueSize = 8;
    std::int32_t alphaSize = 8;
    std::int32_t depthSize = 16;
    std::int32_t stencilSize = 0;
    std::int32_t sampleBuffers = 0;
    std::int32_t samples = 0;
    bool recreateSurfaceOnSizeChange = true;
    bool dirtyBoxVisualization = false;
    bool simpleClipping = false;
};

class Context {
public:
    virtual ~Context() = default;

    virtual void init() = 0;
    virtual void init(const ContextConfiguration& configuration) = 0;
    [[nodiscard]] virtual const ContextConfiguration& getConfiguration() const = 0;
    [[nodiscard]] virtual bool isValid() const = 0;

    virtual void makeCurrent() = 0;
    virtual void forceMakeCurrent() = 0;   // also without a window to draw on
    virtual void makeDefaultCurrent() = 0; // gives back the binding from before makeCurrent

    virtual void swapBuffers() = 0;
    virtual bool swapBuffersWithDamage(int x, int y, int width, int height) = 0;

    // Shares its GL objects with this one; the caller owns it.
    [[nodiscard]] virtual Context* createOffscreenContext(int width, int height) = 0;

    virtual int getWidth() = 0;
    virtual int getHeight() = 0;
    virtual void recreateSurface() = 0;
    virtual bool setSurfaceUpdateRect(int x0, int y0, int x1, int y1) = 0;

    virtual bool isBufferPreserveSupported() = 0;
    virtual bool isDamageRegionSupported() = 0;
    virtual bool setDamageRegion(int x, int y, int width, int height) = 0;
    virtual bool age(int& age) = 0;

    [[nodiscard]] virtual void* getNativeContext() = 0; // the EGLContext
    [[nodiscard]] virtual bool isWindowResized() = 0;   // since its buffers were made
};

// A context that draws into a pixel buffer. `shareContext` may be null; the caller owns the result.
[[nodiscard]] Context* createOffscreen(int width, int height, const ContextConfiguration& configuration,
                                       Context* shareContext);

} // namespace Mirath::GraphicsEngine
