/*
 * Implements window surfaces on top of pbuffers, with a choice of how old the next back buffer is.
 * swap() reads the back buffer with the private service context, hands the pixels to the window,
 * then picks or creates the next buffer and has the thread's own context bound to it. Buffers
 * already shown wait in a list, and the frame number stored in each gives its age. A buffer with
 * undefined contents is filled with striking values first.
 */
#include "platform/egl/surface.h"

#include <algorithm>

#include "platform/egl/driver_settings.h"

namespace platform {

namespace {

void destroyPbuffer(EGLSurface pbuffer) {
    if (pbuffer)
        mesa()->egl.destroySurface(mesa()->display, pbuffer);
}

// Sums are made in 64 bits so that x plus width cannot overflow. In a width of 100, x -10 with
// width 30 becomes 0 with width 20; an area outside, or with a negative size, becomes empty.
WindowArea clip(const WindowArea& area, int width, int height) {
    const int64_t left = std::clamp<int64_t>(area.x, 0, width);
    const int64_t bottom = std::clamp<int64_t>(area.y, 0, height);
    const int64_t right = std::clamp<int64_t>(int64_t(area.x) + area.width, left, width);
    const int64_t top = std::clamp<int64_t>(int64_t(area.y) + area.height, bottom, height);
    return {int(left), int(bottom), int(right - left), int(top - bottom)};
}

// GL counts rows from the bottom, the window from the top: in a height of 100, y 10 with height 20
// becomes y 70.
WindowArea fromTop(const WindowArea& area, int height) {
    return {area.x, height - area.y - area.height, area.width, area.height};
}

int countSamples(EGLConfig config) {
    EGLint samples = 0;
    mesa()->egl.getConfigAttrib(mesa()->display, config, EGL_SAMPLES, &samples);
    return samples;
}

// A copy of the bound multisampled buffer to read from. Reading the buffer itself gives one sample of each
// pixel; copying mixes them, as a window shows them.
class MixedSamples {
public:
    MixedSamples(int width, int height) {
        gl.glGenRenderbuffers(1, &storage);
        gl.glBindRenderbuffer(GL_RENDERBUFFER, storage);
        gl.glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
        gl.glGenFramebuffers(1, &copy);
        // Only the draw side is bound, so the blit still reads from the surface. The read side
        // moves to the copy afterwards, for glReadPixels.
        gl.glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy);
        gl.glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, storage);
        gl.glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        gl.glBindFramebuffer(GL_READ_FRAMEBUFFER, copy);
    }
    ~MixedSamples() {
        gl.glDeleteFramebuffers(1, &copy); // binds the buffer again
        gl.glDeleteRenderbuffers(1, &storage);
    }
    MixedSamples(const MixedSamples&) = delete;
    MixedSamples& operator=(const MixedSamples&) = delete;

private:
    const GlFunctions& gl = mesa()->gl;
    GLuint storage = 0;
    GLuint copy = 0;
};

} // namespace

std::shared_ptr<Surface> Surface::createPbuffer(EGLConfig config, const EGLint* attributes) {
    const EGLSurface pbuffer = mesa()->egl.createPbufferSurface(mesa()->display, config, attributes);
    if (!pbuffer)
        return nullptr;
    // Such a surface has no window and no service context, so swap() must not be called on it.
    std::shared_ptr<Surface> surface(new Surface(config, nullptr));
    surface->back.pbuffer = pbuffer;
    return surface;
}

std::shared_ptr<Surface> Surface::createForWindow(EGLConfig config, ANativeWindow* window) {
    window->acquire();
    std::shared_ptr<Surface> surface(new Surface(config, window));
    // The same config as the buffers, so that the context can be bound with them.
    surface->service = std::make_unique<PrivateContext>(config);
    surface->back = surface->createBuffer();
    // Dropping the surface runs its destructor, which disconnects and releases the window.
    if (!surface->back.pbuffer)
        return nullptr;
    PrivateContext::Use use(*surface->service, surface->back.pbuffer);
    surface->poison(use);
    return surface;
}

Surface::~Surface() {
    destroyPbuffer(back.pbuffer);
    for (const Buffer& buffer : shown)
        destroyPbuffer(buffer.pbuffer);
    if (window) {
        window->disconnect();
        window->release();
    }
}

Surface::Buffer Surface::createBuffer() const {
    Buffer buffer;
    // A window without a size still gets a buffer of one pixel.
    buffer.width = std::max(window->getWidth(), 1);
    buffer.height = std::max(window->getHeight(), 1);
    const EGLint attributes[] = {EGL_WIDTH, buffer.width, EGL_HEIGHT, buffer.height, EGL_NONE};
    buffer.pbuffer = mesa()->egl.createPbufferSurface(mesa()->display, config, attributes);
    return buffer;
}

// Whoever draws only a part of a buffer whose contents are undefined shall see it.
void Surface::poison(PrivateContext::Use& use) const {
    const GlFunctions& gl = mesa()->gl;
    use.moveTo(back.pbuffer);
    // Magenta shows missing colour. Depth 0 is the nearest value, so with a usual less-than test
    // nothing passes until the depth is cleared.
    gl.glClearColor(1, 0, 1, 1);
    gl.glClearDepthf(0);
    gl.glClearStencil(0xAA);
    gl.glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

EGLint Surface::getBufferAge() {
    ageAsked = true;
    // A buffer shown as frame 3 has age 2 while frame 5 is drawn.
    return back.presented ? EGLint(frame - back.presented) : 0;
}

bool Surface::setDamageRegion(const WindowArea& region) {
    // Both conditions are reset by takeNextBuffer(), which allows one region a frame.
    if (!ageAsked || damageRegion)
        return false;
    damageRegion = clip(region, back.width, back.height);
    return true;
}

void Surface::swap(const std::optional<WindowArea>& damage) {
    PrivateContext::Use use(*service, back.pbuffer);
    const EGLSurface old = back.pbuffer;
    present(damage);
    takeNextBuffer(use);
    // The old buffer may be waiting or destroyed now. The thread's binding is changed before Use
    // restores it, so drawing goes on in the new back buffer; other surfaces stay bound.
    for (EGLSurface* bound : {&use.before.draw, &use.before.read}) {
        if (*bound == old)
            *bound = back.pbuffer;
    }
}

void Surface::present(const std::optional<WindowArea>& damage) {
    const WindowArea all{0, 0, back.width, back.height};
    const WindowArea changed = damage ? clip(*damage, back.width, back.height) : all;
    std::optional<MixedSamples> mixed;
    if (countSamples(config) > 1)
        mixed.emplace(back.width, back.height);
    pixels.resize(size_t(changed.width) * changed.height * 4);
    // Empty damage reads nothing, yet the window is still presented.
    if (!pixels.empty())
        mesa()->gl.glReadPixels(changed.x, changed.y, changed.width, changed.height, GL_RGBA,
                                GL_UNSIGNED_BYTE, pixels.data());
    window->present(back.width, back.height, fromTop(changed, back.height),
                    fromTop(damageRegion.value_or(all), back.height), pixels.data());
}

// The buffers on show lately wait in a row. The wanted age picks one of them; where the row is too short, or
// the window's size changed, a new buffer begins.
void Surface::takeNextBuffer(PrivateContext::Use& use) {
    // Numbers start at 1, which leaves 0 to mean a buffer never shown.
    back.presented = frame++;
    ageAsked = false;
    damageRegion.reset();
    shown.insert(shown.begin(), back);

    const size_t age = preserved ? 1 : size_t(std::max(driverSettings().bufferAge, 0));
    // Clamped as in createBuffer(), or a window without a size would count as resized at every
    // frame.
    const bool resized =
        std::max(window->getWidth(), 1) != back.width || std::max(window->getHeight(), 1) != back.height;
    // With a wanted age of 3, the first two swaps find one and two buffers and create new ones.
    // The third finds three and takes the oldest, whose age is then 4 - 1 = 3.
    const bool reuse = !resized && age > 0 && age <= shown.size();
    const size_t kept = resized || age == 0 ? 0 : reuse ? age - 1 : shown.size();
    if (reuse)
        back = shown[kept];
    // The reused buffer at index kept is the back buffer now and must survive; those behind it are
    // too old for the wanted age.
    for (size_t i = reuse ? kept + 1 : kept; i < shown.size(); ++i)
        destroyPbuffer(shown[i].pbuffer);
    shown.resize(kept);
    if (!reuse) {
        back = createBuffer();
        poison(use);
    }
}

} // namespace platform
