#pragma once

// Shows the application a surface's frame rate, and may paint an overlay for it. The proxy owns it. Any
// thread may set and get; `draw` comes on the thread that draws, for one surface at a time.

#include "api/base/adapter.h"
#include "api/base/value_types.h"
#include "api/render/handles.h"
#include "core/runtime/fast_mutex.h"
#include "ui/frame/surface_listeners.h"

#include <jni.h>
#include <memory>

namespace Qenx {

class FpsIndicator;
class FpsOverlay;

// What the surface holds. An orphan shows nothing.
class FPSIndicatorImpl final : public AdapterOf<FpsIndicator>, public UIEngine::FPSIndicator {
public:
    struct State {
        Vector2f position;
        Vector2f size;
        Vector2f screenSize; // at the last frame
        float fps = 0;
    };

    FPSIndicatorImpl(FpsIndicator& owner, bool hasOverlay, const Rect& rect, float opacity);
    ~FPSIndicatorImpl() override;

    [[nodiscard]] State getState() const;
    void setPosition(const Vector2f& position);
    void setSize(const Vector2f& size);

    [[nodiscard]] SmartPtr<EngineModel::Group> updateNode(const UIEngine::FrameStatistics& statistics,
                                                          const Vector2i& surfaceSize) override;

private:
    State noteFrame(float fps, const Vector2i& surfaceSize);
    void paintOverlay(FpsIndicator& owner, const State& now);

    const bool hasOverlay;
    const float opacity;
    State state;
    mutable Mirath::Runtime::FastMutex mutex; // for the state; not held while the owner draws
    std::unique_ptr<FpsOverlay> overlay;      // from the first frame on
};

class FpsIndicator : public AdapterOwner {
public:
    FpsIndicator(const Rect& rect, float opacity)
        : impl(getAdapter<FPSIndicatorImpl>(*this, true, rect, opacity)) {}
    explicit FpsIndicator(bool overlay) : impl(getAdapter<FPSIndicatorImpl>(*this, overlay, Rect{}, 1.0F)) {}
    virtual ~FpsIndicator() = default;

    // Once a frame, with the overlay's android/graphics/Bitmap; null without an overlay.
    virtual void draw(jobject bitmap) = 0;

    [[nodiscard]] float getFps() const { return impl.getState().fps; }
    [[nodiscard]] Vector2f getScreenSize() const { return impl.getState().screenSize; }
    void setSize(const Vector2f& size) { impl.setSize(size); }
    [[nodiscard]] Vector2f getSize() const { return impl.getState().size; }
    void setPosition(const Vector2f& position) { impl.setPosition(position); }
    [[nodiscard]] Vector2f getPosition() const { return impl.getState().position; }

    // The Java object stays alive as long as the engine has it.
    [[nodiscard]] SmartPtr<UIEngine::FPSIndicator> share() { return impl.share<UIEngine::FPSIndicator>(); }

private:
    FPSIndicatorImpl& impl;
};

} // namespace Qenx
