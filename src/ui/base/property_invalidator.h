#pragma once

// The change channel of the layer trees. An object has one mask of 64 bits and mixes in one invalidator for
// each aspect of it that can change; the first bit of a clean mask makes it enlist for the next
// synchronisation. Not locked: the owner's thread or the model lock guards it.

#include "core/math/rectangle.h"
#include "ui/base/fwd.h"

#include <atomic>
#include <cstdint>
#include <type_traits>

namespace Mirath::UIEngine {

class PropertyInvalidator {
public:
    [[nodiscard]] uint64_t getInvalidationMask() const { return mask; }
    // Calls no hook.
    void setInvalidationMask(uint64_t bits, bool merge) { mask = merge ? mask | bits : bits; }

    // False, with nothing changed, when any of the bits is set already and the object has enlisted.
    bool invalidate(uint64_t bits) {
        const bool enlists = mask == 0 || enlistingFailed;
        if ((mask & bits) != 0 && !enlists)
            return false;
        mask |= bits;
        if (enlists)
            enlist();
        return true;
    }

    [[nodiscard]] static uint64_t allocateBit() {
        static std::atomic<unsigned> taken = 0;
        return uint64_t(1) << taken++;
    }

protected:
    ~PropertyInvalidator() = default;
    virtual void onFirstInvalidation() {}

private:
    void enlist() {
        enlistingFailed = false;
        try {
            onFirstInvalidation();
        } catch (...) {
            enlistingFailed = true; // the next change tries again
            throw;
        }
    }

    uint64_t mask = 0;
    bool enlistingFailed = false;
};

// What the invalidators share. An object has several, so calls name theirs:
// `FilterInvalidator::invalidate()`.
template <typename Kind>
class InvalidatorKind {
public:
    // The same bit in every object, taken at the first use.
    [[nodiscard]] static uint64_t getBit() {
        static const uint64_t bit = PropertyInvalidator::allocateBit();
        return bit;
    }

    // Comes before every other operation.
    void attach(PropertyInvalidator* newOwner, bool invalidateNow) {
        owner = newOwner;
        if (invalidateNow)
            invalidate();
    }

    // False when the aspect was invalid already; then no hook runs.
    bool invalidate() {
        if (!owner->invalidate(getBit()))
            return false;
        static_cast<Kind*>(this)->callHook();
        return true;
    }

    [[nodiscard]] bool isInvalid() const { return (owner->getInvalidationMask() & getBit()) != 0; }

private:
    PropertyInvalidator* owner = nullptr;
};

// Some invalidators can keep a value until the synchronisation. Setting it raises nothing.
template <typename Kind, typename Value>
class InvalidatorWithValue : public InvalidatorKind<Kind> {
public:
    void setValue(const Value& newValue) {
        value = newValue;
        valueSet = true;
    }
    [[nodiscard]] Value getValue() const { return value; }
    [[nodiscard]] bool hasValue() const { return valueSet; }

private:
    static constexpr Value getInitialValue() {
        if constexpr (std::is_same_v<Value, Quaternionf>)
            return Quaternionf::identity();
        return {};
    }

    Value value = getInitialValue();
    bool valueSet = false;
};

// NAME##Invalidator, with the hook on##NAME##Invalidated that runs after its bit was set.
#define ZEL_INVALIDATOR_CLASS(NAME, ...)                                                                     \
    class NAME##Invalidator : public __VA_ARGS__ {                                                           \
    protected:                                                                                               \
        ~NAME##Invalidator() = default;                                                                      \
        virtual void on##NAME##Invalidated() {}                                                              \
                                                                                                             \
    private:                                                                                                 \
        friend class InvalidatorKind<NAME##Invalidator>;                                                     \
        void callHook() { on##NAME##Invalidated(); }                                                         \
    }
#define ZEL_INVALIDATOR(NAME) ZEL_INVALIDATOR_CLASS(NAME, InvalidatorKind<NAME##Invalidator>)
#define ZEL_VALUE_INVALIDATOR(NAME, VALUE)                                                                   \
    ZEL_INVALIDATOR_CLASS(NAME, InvalidatorWithValue<NAME##Invalidator, VALUE>)

// The mask has room for 64.
ZEL_INVALIDATOR(Visibility);
ZEL_INVALIDATOR(Rect);
ZEL_INVALIDATOR(Frame);
ZEL_INVALIDATOR(Layer);
ZEL_INVALIDATOR(ChildrenClipState);
ZEL_INVALIDATOR(Children);
ZEL_INVALIDATOR(Image);
ZEL_INVALIDATOR(TextureRectScale);
ZEL_INVALIDATOR(TextureRectScalePivot);
ZEL_INVALIDATOR(AlphaBlend);
ZEL_INVALIDATOR(Color);
ZEL_INVALIDATOR(Data);
ZEL_INVALIDATOR(DataListener);
ZEL_INVALIDATOR(Direction);
ZEL_INVALIDATOR(InitParticle);
ZEL_INVALIDATOR(UpdateParticle);
ZEL_INVALIDATOR(StartParticle);
ZEL_INVALIDATOR(ArcTheta);
ZEL_INVALIDATOR(ArcRadius);
ZEL_INVALIDATOR(Thickness);
ZEL_INVALIDATOR(ExternalRender);
ZEL_INVALIDATOR(LocalTransform);
ZEL_VALUE_INVALIDATOR(Position, Vector2f);
ZEL_VALUE_INVALIDATOR(Size, Vector2f);
ZEL_VALUE_INVALIDATOR(Scale, Vector3f);
ZEL_VALUE_INVALIDATOR(Rotation, Quaternionf);
ZEL_VALUE_INVALIDATOR(Opacity, float);
ZEL_VALUE_INVALIDATOR(Position3D, Vector3f);
ZEL_VALUE_INVALIDATOR(PositionPivot, Vector3f);
ZEL_VALUE_INVALIDATOR(RotationPivot, Vector3f);
ZEL_VALUE_INVALIDATOR(ScalePivot, Vector3f);
ZEL_VALUE_INVALIDATOR(ContentScale, Vector2f);
ZEL_VALUE_INVALIDATOR(ContentScalePivot, Vector2f);
ZEL_VALUE_INVALIDATOR(GeometryGeneratorParam, float);
ZEL_VALUE_INVALIDATOR(ImageRect, Math::Rectangle);
ZEL_INVALIDATOR(TextureRect);
ZEL_INVALIDATOR(AccumulatedOpacity);
ZEL_INVALIDATOR(InheritOpacity);
ZEL_INVALIDATOR(TransformationHint);
ZEL_INVALIDATOR(PreMultiplied);
ZEL_INVALIDATOR(Transition);
ZEL_INVALIDATOR(Node3D);
ZEL_INVALIDATOR(Camera3DParams);
ZEL_INVALIDATOR(Params3D);
ZEL_INVALIDATOR(ParticleEffect);
ZEL_INVALIDATOR(GeometryGenerator);
ZEL_INVALIDATOR(BlurValue);
ZEL_INVALIDATOR(CanvasScale);
ZEL_INVALIDATOR(MagnifierConfiguration);
ZEL_INVALIDATOR(ExplicitAnimation);
ZEL_INVALIDATOR(CustomProperty);
ZEL_INVALIDATOR(BlendMode);
ZEL_INVALIDATOR(Filter);
ZEL_INVALIDATOR(Material);
ZEL_INVALIDATOR(Camera);
ZEL_INVALIDATOR(LightRecieving);
ZEL_INVALIDATOR(ShadowCasting);
ZEL_INVALIDATOR(CameraVisibilityMask);

#undef ZEL_VALUE_INVALIDATOR
#undef ZEL_INVALIDATOR
#undef ZEL_INVALIDATOR_CLASS

} // namespace Mirath::UIEngine
