// The adapters of a widget's three listeners, and how they are installed.

#include "api/ui/widget.h"

namespace Qenx {

namespace {

class WidgetTransformationListenerImpl final : public AdapterOf<WidgetTransformationListener>,
                                               public UIEngine::WidgetTransformationListener {
public:
    using AdapterOf::AdapterOf;

    void onSizeChanged(UIEngine::Widget* widget, const Vector2f& size) override {
        call([&](auto& listener) { listener.onSizeChanged(fromNative(widget), size); });
    }
    void onPositionChanged(UIEngine::Widget* widget, const Vector3f& position) override {
        call([&](auto& listener) { listener.onPositionChanged(fromNative(widget), position); });
    }
    void onRotationChanged(UIEngine::Widget* widget, const UIEngine::Quaternionf& rotation) override {
        call([&](auto& listener) { listener.onRotationChanged(fromNative(widget), rotation); });
    }
    void onScaleChanged(UIEngine::Widget* widget, const Vector3f& scale) override {
        call([&](auto& listener) { listener.onScaleChanged(fromNative(widget), scale); });
    }
    void onLocalTransformChanged(UIEngine::Widget* widget, const Matrix4f& transform) override {
        call([&](auto& listener) { listener.onLocalTransformChanged(fromNative(widget), transform); });
    }
    void onOpacityChanged(UIEngine::Widget* widget, float opacity) override {
        call([&](auto& listener) { listener.onOpacityChanged(fromNative(widget), opacity); });
    }
};

class KeyEventListenerImpl final : public AdapterOf<KeyEventListener>, public UIEngine::KeyEventListener {
public:
    using AdapterOf::AdapterOf;

    bool onKeyEvent(const UIEngine::KeyEvent& event, UIEngine::Widget* widget) override {
        bool consumed = false;
        call([&](auto& listener) {
            consumed = listener.onKeyEvent(toRecord<KeyEvent>(event), fromNative(widget));
        });
        return consumed;
    }
};

class WidgetAnimationListenerImpl final : public AdapterOf<WidgetAnimationListener>,
                                          public UIEngine::Widget::WidgetAnimationStateListener {
public:
    using AdapterOf::AdapterOf;

    void onStarted(const SmartPtr<UIEngine::Widget>& widget) override {
        call([&](auto& listener) { listener.onStarted(fromNative(widget)); });
    }
    void onFinished(const SmartPtr<UIEngine::Widget>& widget) override {
        call([&](auto& listener) { listener.onFinished(fromNative(widget)); });
    }
};

} // namespace

void Widget::setWidgetTransformationListener(WidgetTransformationListener* listener) {
    body().transformationListener.replace(
        adapterOf<WidgetTransformationListenerImpl>(listener),
        [this](auto* adapter) { native().setWidgetTransformationListener(adapter); });
}

void Widget::setKeyEventListener(KeyEventListener* listener) {
    body().keyEventListener.replace(adapterOf<KeyEventListenerImpl>(listener),
                                    [this](auto* adapter) { native().setKeyEventListener(adapter); });
}

void Widget::setWidgetAnimationListener(WidgetAnimationListener* listener) {
    body().animationListener.replace(adapterOf<WidgetAnimationListenerImpl>(listener),
                                     [this](auto* adapter) { native().setWidgetAnimationListener(adapter); });
}

void Widget::removeListeners() {
    setKeyEventListener(nullptr);
    setWidgetAnimationListener(nullptr);
    setWidgetTransformationListener(nullptr);

    // What C++ has put there is not counted.
    Native& widget = native();
    widget.setKeyEventListener(nullptr);
    widget.setTouchListener(nullptr);
    widget.setHoverListener(nullptr);
    if (widget.getWidgetAnimationListener() != nullptr) // the setter waits for the thread that draws
        widget.setWidgetAnimationListener(nullptr);
    widget.setWidgetTransformationListener(nullptr);
}

} // namespace Qenx
