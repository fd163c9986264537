#pragma once

// What the handles of the widgets that show a picture have in common. Owner and thread as for Widget.

#include "api/ui/widget.h"

namespace Qenx {

template <typename Engine>
class WidgetKind : public Widget {
public:
    // The part of the picture that is shown, as fractions of it.
    void setContentRect(const Rect& rect) {
        hold()->setContentRect(Vector4f(rect.x1, rect.y1, rect.x2, rect.y2));
    }
    [[nodiscard]] Rect getContentRect() const {
        const Vector4f rect = engine().getContentRect();
        return {rect.x, rect.y, rect.z, rect.w};
    }
    void setContentRectPivot(const Vector2f& pivot) { hold()->setContentRectPivot(pivot); }
    [[nodiscard]] Vector2f getContentRectPivot() const { return engine().getContentRectPivot(); }
    void setContentRectScale(const Vector2f& scale) { hold()->setContentRectScale(scale); }
    [[nodiscard]] Vector2f getContentRectScale() const { return engine().getContentRectScale(); }

protected:
    explicit WidgetKind(std::unique_ptr<Engine> widget) : Widget(std::move(widget)) {}

    // For what runs no Java; else `hold`.
    [[nodiscard]] Engine& engine() const { return static_cast<Engine&>(native()); }
    [[nodiscard]] SmartPtr<Engine> hold() const { return {getNative(), &engine()}; }
};

} // namespace Qenx
