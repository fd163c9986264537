/*
 * Turns the eased progress into a texture rectangle with the help of the description, and hands it
 * to `applyFrameRect`, which a subclass overrides to write it to a layer.
 */
#include "ui/animation/animators/animator_sprite.h"

#include "ui/animation/animators/visual_value.h"
#include "ui/animation/descriptions/sprite_animation.h"
#include "ui/base/layer_property_names.h"

namespace Mirath::UIEngine::Animations {

using Math::Vector4f;

AnimatorSprite::AnimatorSprite(const SmartPtr<SpriteAnimation>& animation, const Duration& startTime)
    : Animator(animation, startTime) {}

bool AnimatorSprite::applyProgress(float progress) {
    Vector4f rect;
    // Without a rectangle for this progress the layer keeps what it has, and the value does not
    // count as shown.
    if (!static_cast<const SpriteAnimation&>(*getAnimation()).evaluate(rect, progress))
        return false;
    applyFrameRect(rect);
    return true;
}

CustomAnimatorSprite::CustomAnimatorSprite(const SmartPtr<SpriteAnimation>& animation,
                                           const Duration& startTime,
                                           const SmartPtr<ICustomPropertyHandle>& handle,
                                           const Vector4f& baseRect)
    : AnimatorSprite(animation, startTime),
      handle(handle),
      value(makeTextureBaseRectValue(baseRect)),
      rectProperty(new EngineModel::TypedPropertyHolder<Vector4f>(baseRect)) {}

// `value` is what events carry, `rectProperty` what the layer receives. Both start as the base
// rectangle and are updated in place.
bool CustomAnimatorSprite::applyFrameRect(const Vector4f& rect) {
    value->setValue(rect);
    rectProperty->set(rect);
    return handle->setCustomProperty(PROPERTY_NAME_BASE_RECT, rectProperty);
}

} // namespace Mirath::UIEngine::Animations
