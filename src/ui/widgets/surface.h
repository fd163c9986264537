#pragma once

// A surface of layers that also holds screens of widgets: input enters here, and the one text cursor is
// here. UI thread only. Whoever calls it keeps it alive for that call, and a class derived from it calls
// `destroy` first in its destructor.

#include "core/runtime/timer_group.h"
#include "ui/frame/layers_surface.h"
#include "ui/widgets/screen.h"

#include <list>
#include <set>

namespace Mirath::Logging {
class Module;
}

namespace Mirath::UIEngine {

class WidgetLayerImage;

class SurfaceStateListener {
public:
    virtual ~SurfaceStateListener() = default;
    virtual void onSurfaceSuspended() = 0;
    virtual void onSurfaceResumed() = 0;
    virtual void onSurfaceModeChanged(unsigned mode) = 0;
    virtual void onSurfaceNotifyA() = 0;
    virtual void onSurfaceSizeChanged(const Vector2f& size) = 0;
    virtual void onSurfaceNotifyB() = 0;
    virtual void onSurfaceContextAttached() = 0;
};

class Surface : public LayersSurface {
public:
    using Screens = std::list<SmartPtr<Screen>>;

    Surface(const Vector2f& size, bool separateRenderThread, unsigned pacingMode,
            std::size_t backgroundThreadCount);
    ~Surface() override;

    // surface.cpp. The screen that was added last is the front-most; a removed one can't be added again.
    void addScreen(const SmartPtr<Screen>& screen);
    void removeScreen(SmartPtr<Screen> screen);
    [[nodiscard]] Screens::const_iterator findScreen(const Widget* screen) const;
    [[nodiscard]] Screens getVisibleScreens() const;
    [[nodiscard]] Screens getNotVisibleScreens() const;
    [[nodiscard]] Screens getEnabledScreens() const;
    [[nodiscard]] Screens getDisabledScreens() const;
    // Made on first use. It is in none of the lists, lies in front of all others and has the surface's size.
    [[nodiscard]] SmartPtr<Screen> getDefaultScreen();
    // Empty for a widget without a parent that is no listed screen.
    [[nodiscard]] SmartPtr<Widget> getSharedWidget(Widget* widget) const;
    // Unlike a touch, it tries the screens from the back.
    [[nodiscard]] Widget* getWidgetAtPoint(const Vector2f& point) const;
    void setOpacity(float newOpacity) override;
    void requestUpdateForScreenshot() override;
    using LayersSurface::makeScreenShot;
    void makeScreenShot(Widget* widget, GraphicBuffer* buffer, const Recti& rect);
    SmartPtr<Property> makeScreenShot(Widget* widget, const Recti& rect, const Vector2i& textureSize);

    // surface.cpp. Listeners are not owned, and are called in the order of their addresses.
    void addListener(SurfaceStateListener* listener);
    void removeListener(SurfaceStateListener* listener) { listeners.erase(listener); }
    void notifyModeChanged(int mode);
    void notifyA();
    void notifyB();

    // surface_touch.cpp. The pointers' raw coordinates count. True means that the event is consumed.
    bool onTouchEvent(const TouchEvent& event);
    // Ends the gesture with a cancelling event...
    void cancelTouch();
    // ...and without one.
    void resetTouchedScreen();
    [[nodiscard]] bool hasTouchedScreen() const { return static_cast<bool>(touchedScreen.lock()); }
    [[nodiscard]] Widget* getTouchTarget() const;
    void signalTouchEvent(bool touching);

    // surface_keys.cpp
    bool onKeyEvent(const KeyEvent& event);
    bool cancelTouchOnPowerKey(const KeyEvent& event);
    // Refused until the focus is cleared.
    bool setFocusedScreen(Widget* screen);
    void clearFocus();
    [[nodiscard]] Widget* findFocus() const;
    // For a screen whose focus path is gone.
    void forgetFocusedScreen(const Widget* screen);

    // surface_cursor.cpp. Only the widget that has shown the cursor last can move or hide it.
    void showCursor(Widget* widget, const Vector2f& cursorSize, const Vector2f& position,
                    const Image::Color& color);
    void moveCursor(Widget* widget, const Vector2f& cursorSize, const Vector2f& position,
                    const Image::Color& color);
    void hideCursor(Widget* widget);

protected:
    void onBeforeSync() override;
    void onSuspend() override;
    void onResume() override;
    void onContextAttached() override;

private:
    class CursorBlinker : private System::NonCopyable, public Runtime::TimerListener {
    public:
        explicit CursorBlinker(Surface& surface);
        ~CursorBlinker() override;

        // The first step comes at once, and shows the cursor.
        void start();
        void stop() { timerGroup.cancelInvoke(this); }
        void onInvoke(const System::DateTime& now) override;

    private:
        static constexpr Duration interval = Duration::fromMilliseconds(500);

        Surface& surface;
        Runtime::TimerGroup timerGroup;
        bool visible = false;
    };

    // surface.cpp
    void logLife(const char* step) const;
    void attachScreen(const SmartPtr<Screen>& screen);
    void releaseInputOf(Screen& screen);
    [[nodiscard]] bool isListed(const Widget* screen) const { return findScreen(screen) != screens.end(); }
    // The screens that points may hit, back to front, and whether a handler has left one of them so.
    [[nodiscard]] Screens getCandidates() const;
    [[nodiscard]] bool isCandidate(const SmartPtr<Screen>& screen) const;
    template <typename Visit>
    void forEachScreen(Visit visit);
    template <typename Visit>
    void forEachListener(Visit visit);

    // surface_touch.cpp
    template <typename Offer>
    bool offerToScreens(const TouchEvent& event, Offer offer);
    bool dispatchTouchToScreens(const TouchEvent& event);
    bool pickTouchedScreen(const TouchEvent& event);
    bool dispatchHoverToScreens(const TouchEvent& event);
    bool offerHover(const SmartPtr<Screen>& screen, const TouchEvent& local, const TouchEvent& event);

    // surface_keys.cpp
    bool dispatchKeyToFocusedScreen(const SmartPtr<Screen>& screen, const KeyEvent& event);
    bool offerKeyFromFront(const Screens& receivers, const KeyEvent& event);

    // surface_cursor.cpp
    void createCursorLayer();
    [[nodiscard]] bool isCursorAt(const Vector2f& cursorSize, const Vector2f& position) const;
    void placeCursor(const Vector2f& cursorSize, const Vector2f& position, const Image::Color& color);

    Logging::Module& log;
    SmartPtr<WidgetLayerImage> cursorLayer;
    WeakLink<Widget> cursorOwner;
    CursorBlinker cursorBlinker{*this};
    std::set<SurfaceStateListener*> listeners;
    WeakLink<Screen> touchedScreen;
    WeakLink<Screen> hoveredScreen;
    WeakLink<Screen> focusedScreen;
    // Each is set while its operation runs handlers, which may call it again.
    bool clearingFocus = false;
    bool cancellingTouch = false;
    bool suspending = false;
    Screens screens;
    SmartPtr<Screen> defaultScreen;
};

} // namespace Mirath::UIEngine
