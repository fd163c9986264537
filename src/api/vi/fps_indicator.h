#pragma once

// Shows the application a surface's frame rate, and may paint an overlay for it. The proxy owns it. Any
// thread may set and get; `draw` comes on the thread that draws, of each surface that has it.

#include "api/base/adapter.h"
#include "api/base/value_types.h"
#include "api/render/handles.h"
#include "core/runtime/fast_mutex.h"
#include "ui/frame/surface_listeners.h"

#include <jni.h>
#include <memory>

namespace Qenx {

class FpsOverlay;

class FpsIndicator : public AdapterOwner {
public:
    FpsIndicator(const Rect& rect, float opacity)
        : opacity(opacity), state{.position = {rect.x1, rect.y1}, .size = rect.getSize()} {}
    explicit FpsIndicator(bool overlay) : hasOverlay(overlay) {}
    virtual ~FpsIndicator() = default;

    // Once a frame, with the overlay's android/graphics/Bitmap; null without an overlay.
    virtual void draw(jobject bitmap) = 0;

    [[nodiscard]] float getFps() const { return getState().fps; }
    [[nodiscard]] Vector2f getScreenSize() const { return getState().screenSize; }
    void setSize(const Vector2f& size);
    [[nodiscard]] Vector2f getSize() const { return getState().size; }
    void setPosition(const Vector2f& position);
    [[nodiscard]] Vector2f getPosition() const { return getState().position; }

private:
    friend class FPSIndicatorImpl;

    struct State {
        Vector2f position{};
        Vector2f size{};
        Vector2f screenSize{}; // at the last frame
        float fps = 0;
    };

    [[nodiscard]] State getState() const;
    void noteFrame(float fps, const Vector2i& surfaceSize);

    const bool hasOverlay = true;
    const float opacity = 1;
    State state;
    mutable Mirath::Runtime::FastMutex mutex; // for the state; not held during `draw`
};

// What a surface holds; it keeps the Java object alive. Each surface has one of its own, since a node has one
// parent and one thread that draws it. Once the indicator has ended it shows nothing.
class FPSIndicatorImpl final : public UIEngine::FPSIndicator {
public:
    explicit FPSIndicatorImpl(FpsIndicator& indicator);
    ~FPSIndicatorImpl() override;

    // Null once it has ended.
    [[nodiscard]] FpsIndicator* getOwner() const { return adapter->getOwner(); }

    [[nodiscard]] SmartPtr<EngineModel::Group> updateNode(const UIEngine::FrameStatistics& statistics,
                                                          const Vector2i& surfaceSize) override;

private:
    using Link = AdapterOf<FpsIndicator>;

    void paintOverlay(FpsIndicator& owner);

    const SmartPtr<Link> adapter;
    std::unique_ptr<FpsOverlay> overlay; // from the first frame on
};

} // namespace Qenx
