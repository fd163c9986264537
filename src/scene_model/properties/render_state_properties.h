/*
 * Keeps each render state as a plain record inside a property class, with one base template that
 * does the visiting, cloning and copying for these records. Setters that report a change write the
 * record first and then call valueChanged once, however many fields they wrote. Copying runs from
 * copyTo through the base's assignment, which replaces the record as a whole. Whether a record
 * defines operator== decides if an equal copy is skipped there. The batching group's setters
 * bypass valueChanged, and the premultiply flag stands outside the template because it has no
 * cache to invalidate.
 */
#pragma once

// Render states as properties: a material holds them under names of its own choice, and the renderer reads a
// state again whenever its cache is invalid. Every setter stores, invalidates the cache and tells the
// listeners, without comparing. Codes are not checked here. Owners and threads as for Property.

#include "core/math/vector.h"
#include "scene_model/codes.h"
#include "scene_model/properties/cachable_property.h"

#include <concepts>
#include <cstdint>

namespace Mirath::EngineModel {

// What all states have in common. `State` is the plain record of a state's values; copies take it whole.
template <typename Self, typename State>
class RenderStateProperty : public CachableProperty {
public:
    // A state whose record can be compared ignores an equal source; the others always invalidate and tell.
    RenderStateProperty& operator=(const RenderStateProperty& source) {
        // Decided at compile time for each record. Giving a record an operator== thus also changes
        // its copies: an equal source no longer invalidates or tells.
        if constexpr (std::equality_comparable<State>)
            if (state == source.state)
                return *this;
        // Only the record is taken over. The base class's assignment isn't called, so what the
        // target holds besides its state, such as its listeners, isn't touched here.
        state = source.state;
        // Comes after the store, so that whoever reads the state in response finds the new values.
        valueChanged();
        return *this;
    }

    // The cast chooses the overload. Without it the argument would be a RenderStateProperty, which
    // has no `visit` of its own, and the call would compile but land in visit(Property&). It
    // relies on each subclass passing itself as Self.
    void accept(IPropertyVisitor& visitor) override { visitor.visit(static_cast<Self&>(*this)); }
    [[nodiscard]] SmartPtr<Property> clone() const override {
        // Runs Self's copy constructor, so the clone has a record of its own and later setters on
        // either one don't affect the other.
        return SmartPtr<Self>::make(static_cast<const Self&>(*this));
    }
    void copyTo(Property& target) const override {
        // Self's implicit assignment calls the operator= above, so the target's listeners are told
        // by the same rule as for a direct assignment.
        castCopyTarget<Self>(target) = static_cast<const Self&>(*this);
    }

protected:
    // Has to be spelled out, since declaring the copy constructor below suppresses the implicit
    // default one that the subclasses need.
    RenderStateProperty() = default;
    RenderStateProperty(const RenderStateProperty& source) = default;

    // For setters of a single field. T is deduced from both arguments, so the value must have
    // exactly the field's type. Setters of several fields write them directly and call
    // valueChanged themselves, or listeners would be told in between and see a half-changed
    // record.
    template <typename T>
    void set(T& field, const T& value) {
        field = value;
        valueChanged();
    }

    // Starts with the defaults written in the record, so a new property needs no setter calls to
    // be complete.
    State state;
};

// By default colour is weighted by source alpha, but alpha itself by One. Drawing colour 1.0 with
// alpha 0.5 over colour 0.2 with alpha 1.0 gives colour 0.5 + 0.1 = 0.6 and alpha 0.5 + 0.5 = 1.0;
// with SourceAlpha as the alpha factor the result would be 0.25 + 0.5 = 0.75, and an opaque target
// would turn translucent. Blending starts enabled, unlike the stencil, depth and culling states.
struct AlphaBlendState {
    uint32_t sourceFactorColor = BlendFactor::SourceAlpha;
    uint32_t destinationFactorColor = BlendFactor::OneMinusSourceAlpha;
    uint32_t sourceFactorAlpha = BlendFactor::One;
    uint32_t destinationFactorAlpha = BlendFactor::OneMinusSourceAlpha;
    uint32_t blendEquationColor = BlendEquation::Add;
    uint32_t blendEquationAlpha = BlendEquation::Add;
    Math::Vector4f blendColor;
    bool alphaBlendingEnabled = true;
};

class AlphaBlendProperty : public RenderStateProperty<AlphaBlendProperty, AlphaBlendState> {
public:
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::AlphaBlendProperty";
    }

    [[nodiscard]] bool isAlphaBlendingEnabled() const { return state.alphaBlendingEnabled; }
    // This getter and the next one answer for colour only. The alpha factors may differ and have
    // getters of their own.
    [[nodiscard]] uint32_t getSourceFactor() const { return getSourceFactorColor(); }
    [[nodiscard]] uint32_t getDestinationFactor() const { return getDestinationFactorColor(); }
    [[nodiscard]] uint32_t getSourceFactorColor() const { return state.sourceFactorColor; }
    [[nodiscard]] uint32_t getDestinationFactorColor() const { return state.destinationFactorColor; }
    [[nodiscard]] uint32_t getSourceFactorAlpha() const { return state.sourceFactorAlpha; }
    [[nodiscard]] uint32_t getDestinationFactorAlpha() const { return state.destinationFactorAlpha; }
    [[nodiscard]] uint32_t getBlendEquationColor() const { return state.blendEquationColor; }
    [[nodiscard]] uint32_t getBlendEquationAlpha() const { return state.blendEquationAlpha; }
    [[nodiscard]] Math::Vector4f getBlendColor() const { return state.blendColor; }

    // Also sets the alpha factors back to their defaults.
    void setFactors(uint32_t source, uint32_t destination) {
        setFactorsSeparate(source, destination, BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
    }
    void setFactorsSeparate(uint32_t sourceColor, uint32_t destinationColor, uint32_t sourceAlpha,
                            uint32_t destinationAlpha) {
        // All four are written before the one valueChanged, so no listener sees new colour factors
        // beside old alpha factors.
        state.sourceFactorColor = sourceColor;
        state.destinationFactorColor = destinationColor;
        state.sourceFactorAlpha = sourceAlpha;
        state.destinationFactorAlpha = destinationAlpha;
        valueChanged();
    }
    void setBlendEquation(uint32_t color, uint32_t alpha) {
        state.blendEquationColor = color;
        state.blendEquationAlpha = alpha;
        valueChanged();
    }
    // In OpenGL ES the blend colour matters only to the constant-colour and constant-alpha
    // factors; with the default factors it has no effect.
    void setBlendColor(const Math::Vector4f& color) { set(state.blendColor, color); }
    void setAlphaBlendingEnabled(bool enabled) { set(state.alphaBlendingEnabled, enabled); }
};

// Enabling the stencil alone changes nothing visible: the function Always lets each fragment pass
// and the three Keep operations leave the stored values as they are.
struct StencilState {
    bool stencilPropertyEnabled = false;
    uint32_t globalMask = 0xFFFFFFFF;
    uint32_t function = StencilFunction::Always;
    uint32_t reference = 0;
    uint32_t mask = 0xFFFFFFFF;
    uint32_t operationStencilFail = StencilOperation::Keep;
    uint32_t operationDepthFail = StencilOperation::Keep;
    uint32_t operationDepthPass = StencilOperation::Keep;
};

class StencilProperty : public RenderStateProperty<StencilProperty, StencilState> {
public:
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::StencilProperty"; }

    [[nodiscard]] bool isStencilPropertyEnabled() const { return state.stencilPropertyEnabled; }
    [[nodiscard]] uint32_t getGlobalMask() const { return state.globalMask; }
    [[nodiscard]] uint32_t getFunction() const { return state.function; }
    [[nodiscard]] uint32_t getReference() const { return state.reference; }
    [[nodiscard]] uint32_t getMask() const { return state.mask; }
    [[nodiscard]] uint32_t getOperationStencilFail() const { return state.operationStencilFail; }
    [[nodiscard]] uint32_t getOperationDepthFail() const { return state.operationDepthFail; }
    [[nodiscard]] uint32_t getOperationDepthPass() const { return state.operationDepthPass; }

    void setStencilPropertyEnabled(bool enabled) { set(state.stencilPropertyEnabled, enabled); }
    void setGlobalMask(uint32_t mask) { set(state.globalMask, mask); }
    // Takes the three values together, as glStencilFunc does. GL applies the mask to both the
    // reference and the stored value before it compares them: with reference 5 and mask 0x0F, a
    // stored 0x35 counts as 5 and is equal.
    void setFunction(uint32_t function, uint32_t reference, uint32_t mask) {
        state.function = function;
        state.reference = reference;
        state.mask = mask;
        valueChanged();
    }
    // The order is that of glStencilOp: the stencil test fails, it passes but the depth test
    // fails, or both pass.
    void setStencilOperation(uint32_t stencilFail, uint32_t depthFail, uint32_t depthPass) {
        state.operationStencilFail = stencilFail;
        state.operationDepthFail = depthFail;
        state.operationDepthPass = depthPass;
        valueChanged();
    }
};

// With all four channels writable, enabling the mask has no effect until setWriteState turns a
// channel off.
struct ColorMaskState {
    bool colorMaskingEnabled = false;
    bool writeR = true;
    bool writeG = true;
    bool writeB = true;
    bool writeA = true;
};

class ColorMaskProperty : public RenderStateProperty<ColorMaskProperty, ColorMaskState> {
public:
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::ColorMaskProperty";
    }

    [[nodiscard]] bool isColorMaskingEnabled() const { return state.colorMaskingEnabled; }
    [[nodiscard]] bool getWriteStateR() const { return state.writeR; }
    [[nodiscard]] bool getWriteStateG() const { return state.writeG; }
    [[nodiscard]] bool getWriteStateB() const { return state.writeB; }
    [[nodiscard]] bool getWriteStateA() const { return state.writeA; }

    void setColorMaskingEnabled(bool enabled) { set(state.colorMaskingEnabled, enabled); }
    // Replaces all four channels. To change just one, pass the others back as the getters return
    // them; (true, true, true, false) protects alpha alone.
    void setWriteState(bool r, bool g, bool b, bool a) {
        state.writeR = r;
        state.writeG = g;
        state.writeB = b;
        state.writeA = a;
        valueChanged();
    }
};

// The test starts off although writing starts on. In OpenGL a disabled depth test also stops depth
// writes, so writeEnabled counts only once the test is enabled.
struct DepthState {
    bool depthTestEnabled = false;
    bool writeEnabled = true;

    // Makes copies of an equal state silent in RenderStateProperty::operator=. Being defaulted, it
    // covers added fields too; a handwritten one that missed a field would let copies drop its
    // change.
    bool operator==(const DepthState&) const = default;
};

class DepthProperty : public RenderStateProperty<DepthProperty, DepthState> {
public:
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::DepthProperty"; }

    [[nodiscard]] bool isDepthTestEnabled() const { return state.depthTestEnabled; }
    [[nodiscard]] bool isWriteEnabled() const { return state.writeEnabled; }

    void setDepthTestEnabled(bool enabled) { set(state.depthTestEnabled, enabled); }
    void setWriteEnabled(bool enabled) { set(state.writeEnabled, enabled); }
};

// Both types are stored whether or not culling is enabled, so they can be set beforehand. Without
// an operator==, each copy invalidates and tells, even if nothing differs.
struct CullFaceState {
    bool faceCullingEnabled = false;
    uint32_t cullType = CullType::Back;
    uint32_t frontType = FrontType::CounterClockwise;
};

class CullFaceProperty : public RenderStateProperty<CullFaceProperty, CullFaceState> {
public:
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::CullFaceProperty"; }

    [[nodiscard]] bool isFaceCullingEnabled() const { return state.faceCullingEnabled; }
    [[nodiscard]] uint32_t getCullType() const { return state.cullType; }
    [[nodiscard]] uint32_t getFrontType() const { return state.frontType; }

    void setFaceCullingEnabled(bool enabled) { set(state.faceCullingEnabled, enabled); }
    void setCullType(uint32_t type) { set(state.cullType, type); }
    void setFrontType(uint32_t type) { set(state.frontType, type); }
};

struct LineWidthState {
    float width = 1.0F;
    bool lineWidthPropertyEnabled = true;

    // Compares the width as a float. A NaN is unequal even to itself, so a copy of such a state is
    // never skipped.
    bool operator==(const LineWidthState&) const = default;
};

class LineWidthProperty : public RenderStateProperty<LineWidthProperty, LineWidthState> {
public:
    [[nodiscard]] float getWidth() const { return state.width; }
    void setWidth(float width) { set(state.width, width); }
    void setLineWidthPropertyEnabled(bool enabled) { set(state.lineWidthPropertyEnabled, enabled); }
    [[nodiscard]] bool isLineWidthPropertyEnabled() const { return state.lineWidthPropertyEnabled; }
};

// Starts with dithering off, whereas a fresh GL context has it on.
struct DitherState {
    bool ditherEnabled = false;

    bool operator==(const DitherState&) const = default;
};

class DitherProperty : public RenderStateProperty<DitherProperty, DitherState> {
public:
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::DitherProperty"; }

    [[nodiscard]] bool isDitherEnabled() const { return state.ditherEnabled; }
    void setDitherEnabled(bool enabled) { set(state.ditherEnabled, enabled); }
};

// In OpenGL ES, discarding drops primitives before rasterisation but after transform feedback, so
// vertex results can be captured without drawing.
struct DiscardRasterizerState {
    bool discardRasterizerEnabled = false;

    bool operator==(const DiscardRasterizerState&) const = default;
};

class DiscardRasterizerProperty
    : public RenderStateProperty<DiscardRasterizerProperty, DiscardRasterizerState> {
public:
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::DiscardRasterizerProperty";
    }

    [[nodiscard]] bool isDiscardRasterizerEnabled() const { return state.discardRasterizerEnabled; }
    void setDiscardRasterizerEnabled(bool enabled) { set(state.discardRasterizerEnabled, enabled); }
};

struct BatchingGroupState {
    bool batchingGroupEnabled = false;
    uint64_t id = 0;
};

// Marks drawables that the renderer may merge. It reads the property in every frame, so the setters
// invalidate nothing and tell nobody.
class BatchingGroupProperty : public RenderStateProperty<BatchingGroupProperty, BatchingGroupState> {
public:
    // Assigned in the body because `state` belongs to the base class and can't be initialised from
    // here. An id doesn't enable the group: BatchingGroupProperty(7) has id 7 and stays disabled
    // until setBatchingGroupEnabled(true).
    explicit BatchingGroupProperty(uint32_t id = 0) { state.id = id; }

    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::BatchingGroupProperty";
    }

    [[nodiscard]] bool isBatchingGroupEnabled() const { return state.batchingGroupEnabled; }
    // Loses nothing, since the constructor and setId store only 32-bit values.
    [[nodiscard]] uint32_t getId() const { return static_cast<uint32_t>(state.id); }

    // Writes the field directly and not through `set`. Copying still uses the base's assignment,
    // so it does invalidate and tell, even for an equal state.
    void setBatchingGroupEnabled(bool enabled) { state.batchingGroupEnabled = enabled; }
    void setId(uint32_t id) { state.id = id; }
};

// A flag for the application: no state of the GPU, and nothing in the engine reads it.
class PreMultiplyProperty : public Property {
public:
    explicit PreMultiplyProperty(bool enabled) : premultiplyEnabled(enabled) {}

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override {
        // Builds the clone from the flag alone, so nothing else of this property goes along.
        return SmartPtr<PreMultiplyProperty>::make(premultiplyEnabled);
    }
    void copyTo(Property& target) const override {
        PreMultiplyProperty& copy = castCopyTarget<PreMultiplyProperty>(target);
        copy.premultiplyEnabled = premultiplyEnabled;
        // Tells the target's listeners even if the flag was already the same. They are told after
        // the store, so they read the copied value.
        copy.notifyListeners();
    }

    [[nodiscard]] bool isPremultiplyEnabled() const { return premultiplyEnabled; }
    void setPremultiplyEnabled(bool enabled) { premultiplyEnabled = enabled; } // tells nobody

private:
    bool premultiplyEnabled;
};

} // namespace Mirath::EngineModel
