// What shows the frame rate of a surface.

%{
#include "api/vi/fps_indicator.h"
%}

%feature("director") Qenx::FpsIndicator;
%rename(onDraw) Qenx::FpsIndicator::draw;

namespace Qenx {

/**
 * Hears of each frame of a surface, and may paint an overlay for it. The engine draws no digits itself. On several
 * surfaces it is called by each, with a bitmap of that one's own, and its figures are those of the latest frame.
 */
class FpsIndicator {
public:
    /** With an overlay at this place, in the surface's pixels. */
    FpsIndicator(const Rect& corners, float opacity);
    /** Without an overlay, or with one that has no size yet. */
    FpsIndicator(bool overlay);
    virtual ~FpsIndicator();
    /** Frames a second, averaged over about a second; 0 before the first frame. */
    float getFps() const;
    /** The size of the surface at the last frame. */
    Vector2f getScreenSize() const;
    /** Resizes the overlay in the next frame, with a new bitmap. */
    void setSize(const Vector2f& size);
    /** The size of the overlay. */
    Vector2f getSize() const;
    /** Moves the overlay in the next frame. */
    void setPosition(const Vector2f& position);
    /** The top left corner of the overlay. */
    Vector2f getPosition() const;
    /**
     * Paints the overlay, whose bitmap is as the last call left it; null without an overlay. Comes in each frame on
     * the thread that draws: call no surface and no layer, and do not wait for the UI thread. Override without super.
     */
    virtual void draw(JavaBitmap bitmap) = 0;
};

} // namespace Qenx
