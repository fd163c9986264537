/*
 * Sets up the engine's sprite animation: the size of the sheet, the size of a frame, and which
 * frame is shown when. Sizes are checked here before the engine sees them, and a bad one throws.
 * Indices are signed in the interface and unsigned in the engine, so they are cast in both
 * directions.
 */
#pragma once

// Steps through the frames of a sheet that a layer's image holds. Threads as for `Animation`.

#include "api/animation/animation.h"
#include "ui/animation/descriptions/sprite_animation.h"

#include <cmath>
#include <stdexcept>

namespace Qenx {

class SpriteAnimation : public HandleOf<Animations::SpriteAnimation, Animation> {
public:
    SpriteAnimation() = default;
    explicit SpriteAnimation(const Handle& handle) : HandleOf(handle) {}

    void setSourceSize(float width, float height) {
        // The check comes first, so a refused size leaves the earlier one in place.
        checkSize(width, height, "Invalid (negative or zero) value of source size");
        native().setSourceSize(width, height);
    }
    [[nodiscard]] Vector2f getSourceSize() const {
        return {native().getSourceWidth(), native().getSourceHeight()};
    }
    void setFrameSize(float width, float height) {
        checkSize(width, height, "Invalid (negative or zero) value of frame size");
        native().setFrameSize(width, height);
    }
    [[nodiscard]] Vector2f getFrameSize() const {
        return {native().getFrameWidth(), native().getFrameHeight()};
    }

    // No index is checked against the sheet.
    void setStartIndex(int index) { native().setStartIndex(unsigned(index)); }
    [[nodiscard]] int getStartIndex() const { return int(native().getStartIndex()); }
    void setEndIndex(int index) { native().setEndIndex(unsigned(index)); }
    [[nodiscard]] int getEndIndex() const { return int(native().getEndIndex()); }
    // The index comes before the time here, while the other key frame animations take the time
    // first.
    bool addKeyFrame(int index, float time) { return native().addKeyFrame(unsigned(index), time); }
    bool removeKeyFrame(float time) { return native().removeKeyFrame(time); }

private:
    static void checkSize(float width, float height, const char* refusal) {
        // NaN compares false with everything and would pass the `<= 0` tests, so `isfinite` has to
        // catch it, along with infinity. A size of 0.5 is accepted, 0 is not.
        if (!std::isfinite(width) || !std::isfinite(height) || width <= 0 || height <= 0)
            throw std::out_of_range(refusal);
    }
};

} // namespace Qenx
