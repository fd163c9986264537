#pragma once

// The top widget of a tree, where the focus path and the chain of touch targets meet the surface. It belongs
// to one surface for as long as that lives. The surface and the application own it; UI thread only.

#include "ui/widgets/widget.h"

namespace Mirath::UIEngine {

class Screen : public Widget {
public:
    Screen(const Vector2f& size, const Vector2f& position);

    // For the surface. A second call throws.
    void attachToSurface(Surface* surface);

    // These reach the whole surface, whichever of its screens has the gesture or the focus.
    void resetTouchTarget() override;
    bool requestChildFocus(Widget* child) override;
    void clearFocus() override;
    [[nodiscard]] Widget* findFocus() override;
};

} // namespace Mirath::UIEngine
