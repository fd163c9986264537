/*
 * Fills layers with colours that a pattern or one atomic value decides, and records redraws,
 * references, textures and releases for the test to check. fillRows writes the pixels of images,
 * bitmaps and video frames alike, while the OpenGL renderer clears its target instead. The test
 * may change the colour of the renderer or the video while another thread draws, which is why
 * these colours and the counters are atomic.
 */
#pragma once

// What applications show in layers: pictures, a canvas's listener, an OpenGL renderer and a video. The last
// two are called on the thread that draws, and must outlive the surface.

#include "core/runtime/java_machine.h"
#include "image/image.h"
#include "renderer/caches/textures/native_buffer_image.h"
#include "renderer/gl_loader/gl.h"
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"
#include "testing/picture.h"
#include "ui/widget_layers/kinds/widget_layer_bitmap.h"
#include "ui/widget_layers/kinds/widget_layer_ogl.h"
#include "ui/widget_layers/kinds/widget_layer_video.h"

#include <EGL/egl.h>
#include <android/bitmap.h>

#include <atomic>
#include <cstring>
#include <functional>

namespace zel_testing {

using Pattern = std::function<Pixel(int x, int y)>;

inline Pattern flat(Pixel color) {
    return [color](int, int) { return color; };
}

// Four bytes a pixel, or with `packed` two.
inline void fillRows(void* first, std::size_t stride, int width, int height, const Pattern& pattern,
                     bool packed = false) {
    for (int y = 0; y < height; ++y) {
        // The stride is in bytes and may be more than the pixels need; the rest of the row stays
        // as it was.
        uint8_t* const row = static_cast<uint8_t*>(first) + y * stride;
        for (int x = 0; x < width; ++x) {
            const Pixel color = pattern(x, y);
            // 5, 6 and 5 bits with red on top: {255, 128, 0} gives 31 << 11 | 32 << 5 | 0, which
            // is 0xFC00.
            const auto word = uint16_t(color[0] >> 3 << 11 | color[1] >> 2 << 5 | color[2] >> 3);
            if (packed)
                std::memcpy(row + 2 * x, &word, 2);
            else
                std::memcpy(row + 4 * x, color.data(), 4);
        }
    }
}

inline Mirath::System::SmartPtr<Mirath::Image::Image> paintImage(int width, int height,
                                                                 const Pattern& pattern) {
    using namespace Mirath::Image;
    const Mirath::System::SmartPtr<Image> image(
        new Image(width, height, ColorConfig::RGBA, ColorConfig::Byte));
    // Takes the rows to follow each other without a gap, four bytes to a pixel.
    fillRows(image->getData(), 4 * width, width, height, pattern);
    return image;
}

// Draws the part of its pattern that is asked for, in pixels of the canvas's picture.
struct CanvasPainter : Mirath::UIEngine::LayerBitmapRedrawListener {
    // One call of onRedraw: the part that was drawn, and whether it was the full picture. Lists of
    // these can be compared with ==.
    struct Drawing {
        bool full;
        int x, y, width, height;

        bool operator==(const Drawing&) const = default;
    };

    explicit CanvasPainter(Pattern pattern) : pattern(std::move(pattern)) {}

    void onRedraw(Mirath::UIEngine::WidgetLayerBitmap* layer, jobject bitmap) override {
        JNIEnv* const env = Mirath::Runtime::JavaMachine::getEnv();
        AndroidBitmapInfo info;
        void* pixels = nullptr;
        // A failed assertion leaves the method at once: nothing is drawn or recorded, and
        // afterDrawing is not called.
        ASSERT_EQ(AndroidBitmap_getInfo(env, bitmap, &info), 0);
        ASSERT_EQ(AndroidBitmap_lockPixels(env, bitmap, &pixels), 0);
        // The bitmap of a patch begins at its own (0, 0), so the pattern is asked at shifted
        // places: with the origin (10, 20), the bitmap's pixel (3, 4) gets pattern(13, 24). A full
        // redraw has no shift.
        const auto origin = layer->isFullRedraw() ? Mirath::Math::Vector2i() : layer->getPatchOrigin();
        fillRows(
            pixels, info.stride, int(info.width), int(info.height),
            [&](int x, int y) { return pattern(origin.x + x, origin.y + y); },
            info.format == ANDROID_BITMAP_FORMAT_RGB_565);
        // Comes before afterDrawing, which thus runs with the pixels unlocked.
        AndroidBitmap_unlockPixels(env, bitmap);
        drawings.push_back({layer->isFullRedraw(), origin.x, origin.y, int(info.width), int(info.height)});
        if (afterDrawing)
            afterDrawing();
    }
    [[nodiscard]] bool isListening() const override { return listening; }

    Pattern pattern;
    std::function<void()> afterDrawing; // still within the call
    bool listening = true;
    std::vector<Drawing> drawings;
};

// Only counts: nothing is deleted when the count reaches 0, so the object still belongs to the
// test. A count that is back at 0 shows that as many references were dropped as taken.
template <typename Interface>
struct CountsReferences : Interface {
    void takeReference() override { ++references; }
    void dropReference() override { --references; }

    std::atomic<int> references = 0;
};

// Clears its target whenever it has been given a colour.
struct ColorRenderer : CountsReferences<Mirath::EngineModel::ExternalRenderInterface> {
    explicit ColorRenderer(Pixel color) : color(color) {}

    void show(Pixel newColor) {
        color = newColor;
        // Set after the colour, so that a thread that finds the flag set also finds the new
        // colour.
        waiting = true;
    }
    bool needRedraw() override {
        EXPECT_GT(references, 0);
        // Reads and clears the flag in one step, so that a show() in between is not lost. Several
        // calls of show() before this one make a single redraw, with the last colour. The first
        // call returns true, as the flag starts set.
        return waiting.exchange(false);
    }
    void draw() override {
        // Read once, so that the four channels belong to one colour even if show() runs meanwhile.
        const Pixel now = color;
        glClearColor(now[0] / 255.0F, now[1] / 255.0F, now[2] / 255.0F, now[3] / 255.0F);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    void release() override { ++releases; }

    std::atomic<Pixel> color;
    std::atomic<bool> waiting = true;
    std::atomic<int> releases = 0;
};

// Each frame that it latches has its colour in the left half and white in the right one.
struct ColorVideo : CountsReferences<Mirath::EngineModel::ExternalVideoTextureUpdaterInterface> {
    explicit ColorVideo(Pixel color) : color(color) {}

    void onCreateTexture(uint32_t /*name*/) override { ++textures; }
    void onDestroyTexture() override {
        image.reset();
        --textures;
    }
    void onDraw(uint32_t /*name*/) override {
        EXPECT_GT(references, 0);
        // The capture loads the colour once, so a frame never mixes two. Columns 0 to 7 get it, 8
        // to 15 are white.
        fillRows(frame.lock(), frame.getRowSize(), side, side, [now = color.load()](int x, int) {
            return x < side / 2 ? now : Pixel{255, 255, 255, 255};
        });
        // The writing has to end before an image is made of the frame and shown.
        frame.unlock();
        EXPECT_EQ(image.create(frame), EGL_SUCCESS);
        EXPECT_EQ(image.showIn(GL_TEXTURE_EXTERNAL_OES), EGL_SUCCESS);
        if (afterLatching)
            afterLatching();
    }

    static constexpr int side = 16;
    std::atomic<Pixel> color;
    std::function<void()> afterLatching;
    std::atomic<int> textures = 0;
    Mirath::EngineModel::GraphicBufferAndroidNative frame{side, side, Mirath::Image::ColorConfig::RGBA,
                                                          Mirath::Image::ColorConfig::Byte};
    // Declared after the frame, and so destroyed before the buffer that it was created from.
    Mirath::GraphicsEngine::NativeBufferImage image;
};

} // namespace zel_testing
