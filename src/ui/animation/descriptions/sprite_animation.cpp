/*
 * Turns an animation's progress into the rectangle of one frame on a sheet. Frame numbers are kept
 * as the float key values of an inner animation, whose start and end keys mirror the two index
 * fields. A change of either size recounts the frames and adjusts both ends of the range.
 * Evaluation finds the segment around the progress, mixes its two frame numbers and converts the
 * result to texture coordinates.
 */
#include "ui/animation/descriptions/sprite_animation.h"

#include "core/math/saturate.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Mirath::UIEngine::Animations {

using Math::saturate;

SmartPtr<AnimationBase> SpriteAnimation::clone() const {
    return SmartPtr<AnimationBase>(new SpriteAnimation(*this));
}

bool SpriteAnimation::setSourceSize(float width, float height) {
    sourceWidth = width;
    sourceHeight = height;
    updateFrameRange();
    return true;
}

bool SpriteAnimation::setFrameSize(float width, float height) {
    frameWidth = width;
    frameHeight = height;
    updateFrameRange();
    return true;
}

bool SpriteAnimation::setStartIndex(unsigned index) {
    storeStartIndex(static_cast<int>(index), true);
    return true;
}

bool SpriteAnimation::setEndIndex(unsigned index) {
    storeEndIndex(static_cast<int>(index), true);
    return true;
}

// Field and key value are written together so that they cannot drift apart. The flag tells an
// index the caller asked for from one derived from the sheet.
void SpriteAnimation::storeStartIndex(int index, bool chosen) {
    startIndex = index;
    startIndexSet = chosen;
    indexAnimation.setStartValue(static_cast<float>(index));
}

void SpriteAnimation::storeEndIndex(int index, bool chosen) {
    endIndex = index;
    endIndexSet = chosen;
    indexAnimation.setEndValue(static_cast<float>(index));
}

bool SpriteAnimation::addKeyFrame(unsigned index, float time) {
    // The detour through int keeps large values signed: 4294967295 is stored as -1, not as about
    // 4.29 billion.
    return indexAnimation.addKeyFrame(time, static_cast<float>(static_cast<int>(index)));
}

bool SpriteAnimation::hasSizes() const {
    return sourceWidth != 0 && sourceHeight != 0 && frameWidth != 0 && frameHeight != 0;
}

int SpriteAnimation::getFrameCount() const {
    // Only whole frames count: a sheet of 1030 by 512 with frames of 256 by 256 has 4 * 2 = 8. The
    // product is taken in double, where large counts lose less than in float. Sizes of opposite
    // sign give a negative product, which ends as 0. The divisions need sizes other than 0, so
    // callers ask `hasSizes` first.
    const double count =
        double{std::trunc(sourceWidth / frameWidth)} * std::trunc(sourceHeight / frameHeight);
    return std::max(saturate<int>(count), 0);
}

void SpriteAnimation::updateFrameRange() {
    if (!hasSizes()) {
        // The sheet cannot be counted yet, so a chosen index is kept unchecked until both sizes
        // are known.
        if (!startIndexSet)
            storeStartIndex(0, false);
        if (!endIndexSet)
            storeEndIndex(0, false);
        return;
    }
    const int count = getFrameCount();
    // An index past the sheet loses its chosen mark as well. With 8 frames a chosen end of 10
    // becomes 7, and if the sheet later has 16 frames the end moves on to 15 instead of returning
    // to 10.
    if (count <= startIndex)
        storeStartIndex(0, false);
    if (count <= endIndex || !endIndexSet)
        storeEndIndex(count - 1, false);
}

Math::Vector4f SpriteAnimation::getFrameRect(unsigned index) const {
    if (!hasSizes())
        return {0, 0, 1, 1};
    // In 64 bits even the lowest int divided by -1 fits.
    const std::int64_t frame = static_cast<int>(index);
    const std::int64_t framesPerRow = saturate<int>(sourceWidth / frameWidth);
    // A frame wider than the sheet gives 0 frames per row; everything then counts as row 0 instead
    // of dividing by zero.
    const std::int64_t row = framesPerRow != 0 ? frame / framesPerRow : 0;
    // With a sheet of 1024 by 512 and frames of 256 by 256, frame 6 lies in row 1, column 2: left
    // 0.5, top 0.5, right 0.75, bottom 1.
    const float left = static_cast<float>(frame - row * framesPerRow) * frameWidth / sourceWidth;
    const float top = static_cast<float>(row) * frameHeight / sourceHeight;
    return {left, top, left + frameWidth / sourceWidth, top + frameHeight / sourceHeight};
}

bool SpriteAnimation::evaluate(Math::Vector4f& frameRect, float progress) const {
    if (!getValueInterpolator())
        return false;
    const auto segment = indexAnimation.getClip()->findSegment(progress);
    // Both key values lose their fractions before they are mixed, so the interpolator starts from
    // whole frame numbers.
    const float index = getValueInterpolator()->interpolate(std::trunc(segment.from), std::trunc(segment.to),
                                                            segment.fraction);
    frameRect = getFrameRect(static_cast<unsigned>(saturate<int>(index)));
    return true;
}

} // namespace Mirath::UIEngine::Animations
