#pragma once

// Runs a flip-book by moving the part of the texture that the layer shows. Threads as for `Animator`.

#include "scene_model/properties/typed_property.h"
#include "ui/animation/animators/animator.h"
#include "ui/animation/animators/property_handles.h"

namespace Mirath::UIEngine::Animations {

class AnimatorSprite : public Animator {
public:
    AnimatorSprite(const SmartPtr<SpriteAnimation>& animation, const Duration& startTime);

    bool applyProgress(float progress) override;
    // Left, top, right and bottom in texture coordinates.
    virtual bool applyFrameRect(const Math::Vector4f& /*rect*/) { return true; }
};

// Writes the frame into the layer's "QEBaseRect".
class CustomAnimatorSprite final : public AnimatorSprite {
public:
    CustomAnimatorSprite(const SmartPtr<SpriteAnimation>& animation, const Duration& startTime,
                         const SmartPtr<ICustomPropertyHandle>& handle, const Math::Vector4f& baseRect);

    bool applyFrameRect(const Math::Vector4f& rect) override;
    [[nodiscard]] SmartPtr<VisualValue> getCurrentValue() const override { return value; }

private:
    const SmartPtr<ICustomPropertyHandle> handle;
    const SmartPtr<VisualValue> value;
    const SmartPtr<EngineModel::TypedPropertyHolder<Math::Vector4f>> rectProperty;
};

} // namespace Mirath::UIEngine::Animations
