#pragma once

// Describes a flip-book: the layer's texture is a sheet of equal frames, numbered row by row from the top
// left, and key frames map the progress to a frame's number. Threads as for `AnimationBase`.

#include "ui/animation/descriptions/property_animation.h"

namespace Mirath::UIEngine::Animations {

class SpriteAnimation : public AnimationBase {
public:
    SpriteAnimation() { setType(AnimationType::Sprite); }

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::Animations::SpriteAnimation";
    }

    // After either, the animation runs over the whole sheet, but for indices that were set and still exist.
    bool setSourceSize(float width, float height);
    bool setFrameSize(float width, float height);
    [[nodiscard]] float getSourceWidth() const { return sourceWidth; }
    [[nodiscard]] float getSourceHeight() const { return sourceHeight; }
    [[nodiscard]] float getFrameWidth() const { return frameWidth; }
    [[nodiscard]] float getFrameHeight() const { return frameHeight; }

    // Indices count as signed numbers.
    bool setStartIndex(unsigned index);
    bool setEndIndex(unsigned index);
    [[nodiscard]] unsigned getStartIndex() const { return static_cast<unsigned>(startIndex); }
    [[nodiscard]] unsigned getEndIndex() const { return static_cast<unsigned>(endIndex); }

    bool addKeyFrame(unsigned index, float time);
    bool removeKeyFrame(float time) { return indexAnimation.removeKeyFrame(time); }

    // Left, top, right and bottom in texture coordinates; the whole sheet while a size is 0.
    [[nodiscard]] Math::Vector4f getFrameRect(unsigned index) const;
    // The rectangle of the frame at an eased progress. False without a value interpolator.
    bool evaluate(Math::Vector4f& frameRect, float progress) const;

private:
    [[nodiscard]] bool hasSizes() const;
    [[nodiscard]] int getFrameCount() const;
    void storeStartIndex(int index, bool chosen);
    void storeEndIndex(int index, bool chosen);
    void updateFrameRange();

    float sourceWidth = 0;
    float sourceHeight = 0;
    float frameWidth = 0;
    float frameHeight = 0;
    int startIndex = 0;
    int endIndex = 0;
    bool startIndexSet = false;
    bool endIndexSet = false;
    PropertyAnimationT<float> indexAnimation; // only holds the keys
};

} // namespace Mirath::UIEngine::Animations
