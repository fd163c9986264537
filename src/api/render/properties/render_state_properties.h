/*
 * Typed handles over the engine's render state properties. Each public constructor creates a new
 * engine object, and the getters and setters pass straight through to it, so no value is cached
 * here and starting values that are not passed in come from the engine's classes. Where a setter
 * takes several values they are replaced together; a caller who wants to change one reads the
 * others back first. The line width is the one value that is checked before it is passed on.
 */
#pragma once

// The render states of a material. Codes are those of scene_model/codes.h and are stored unchecked: the
// renderer refuses what it does not know. A Java proxy owns each handle; one thread at a time.

#include "api/base/value_types.h"
#include "api/render/properties/property.h"
#include "scene_model/properties/render_state_properties.h"

#include <cstdint>
#include <stdexcept>

namespace Qenx {

// Colour and alpha have their own factors and their own equations. The switch, the factors, the
// equations and the blend colour are each set by a separate call, and this class asks for no order
// among them.
class AlphaBlendProperty : public HandleOf<EngineModel::AlphaBlendProperty, Property> {
public:
    AlphaBlendProperty() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] bool isAlphaBlendingEnabled() const { return native().isAlphaBlendingEnabled(); }
    void setAlphaBlendingEnabled(bool enabled) { native().setAlphaBlendingEnabled(enabled); }
    [[nodiscard]] std::uint32_t getSourceFactor() const { return native().getSourceFactor(); }
    [[nodiscard]] std::uint32_t getDestinationFactor() const { return native().getDestinationFactor(); }
    [[nodiscard]] std::uint32_t getSourceFactorColor() const { return native().getSourceFactorColor(); }
    [[nodiscard]] std::uint32_t getDestinationFactorColor() const {
        return native().getDestinationFactorColor();
    }
    [[nodiscard]] std::uint32_t getSourceFactorAlpha() const { return native().getSourceFactorAlpha(); }
    [[nodiscard]] std::uint32_t getDestinationFactorAlpha() const {
        return native().getDestinationFactorAlpha();
    }
    // Passes one pair on. What the getters for colour and alpha return afterwards is decided by
    // the engine's property, not here.
    void setFactors(std::uint32_t source, std::uint32_t destination) {
        native().setFactors(source, destination);
    }
    // Both colour factors come first, then both alpha factors. All four have the same type, so
    // swapped arguments still compile.
    void setFactorsSeparate(std::uint32_t sourceColor, std::uint32_t destinationColor,
                            std::uint32_t sourceAlpha, std::uint32_t destinationAlpha) {
        native().setFactorsSeparate(sourceColor, destinationColor, sourceAlpha, destinationAlpha);
    }
    [[nodiscard]] std::uint32_t getBlendEquationColor() const { return native().getBlendEquationColor(); }
    [[nodiscard]] std::uint32_t getBlendEquationAlpha() const { return native().getBlendEquationAlpha(); }
    // Sets both equations at once. To change only the colour's, pass `getBlendEquationAlpha()` as
    // the second argument.
    void setBlendEquation(std::uint32_t color, std::uint32_t alpha) {
        native().setBlendEquation(color, alpha);
    }
    // Returns a copy: a change to it reaches the property only through `setBlendColor`.
    [[nodiscard]] Vector4f getBlendColor() const { return native().getBlendColor(); }
    void setBlendColor(const Vector4f& color) { native().setBlendColor(color); }
};

class BatchingGroupProperty : public HandleOf<EngineModel::BatchingGroupProperty, Property> {
public:
    // The id has no default, so a group cannot be made without one. `explicit` keeps a plain
    // number from turning into a property unnoticed.
    explicit BatchingGroupProperty(std::uint32_t id) : HandleOf(makeHandleOfNew<Native>(id)) {}

    [[nodiscard]] bool isBatchingGroupEnabled() const { return native().isBatchingGroupEnabled(); }
    void setBatchingGroupEnabled(bool enabled) { native().setBatchingGroupEnabled(enabled); }
    [[nodiscard]] std::uint32_t getId() const { return native().getId(); }
    void setId(std::uint32_t id) { native().setId(id); }
};

class ColorMaskProperty : public HandleOf<EngineModel::ColorMaskProperty, Property> {
public:
    ColorMaskProperty() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] bool isColorMaskingEnabled() const { return native().isColorMaskingEnabled(); }
    void setColorMaskingEnabled(bool enabled) { native().setColorMaskingEnabled(enabled); }
    [[nodiscard]] bool getWriteStateR() const { return native().getWriteStateR(); }
    [[nodiscard]] bool getWriteStateG() const { return native().getWriteStateG(); }
    [[nodiscard]] bool getWriteStateB() const { return native().getWriteStateB(); }
    [[nodiscard]] bool getWriteStateA() const { return native().getWriteStateA(); }
    // Replaces all four flags. To stop only the writing of alpha, pass the results of the getters
    // for R, G and B, and false for the last.
    void setWriteState(bool r, bool g, bool b, bool a) { native().setWriteState(r, g, b, a); }
};

// The two codes and the switch are set one by one, and nothing here checks that they fit together.
class CullFaceProperty : public HandleOf<EngineModel::CullFaceProperty, Property> {
public:
    CullFaceProperty() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] bool isFaceCullingEnabled() const { return native().isFaceCullingEnabled(); }
    void setFaceCullingEnabled(bool enabled) { native().setFaceCullingEnabled(enabled); }
    [[nodiscard]] std::uint32_t getCullType() const { return native().getCullType(); }
    void setCullType(std::uint32_t type) { native().setCullType(type); }
    [[nodiscard]] std::uint32_t getFrontType() const { return native().getFrontType(); }
    void setFrontType(std::uint32_t type) { native().setFrontType(type); }
};

// Testing and writing are two switches, and this class does not couple them: a caller who wants
// both changed makes both calls.
class DepthProperty : public HandleOf<EngineModel::DepthProperty, Property> {
public:
    DepthProperty() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] bool isDepthTestEnabled() const { return native().isDepthTestEnabled(); }
    void setDepthTestEnabled(bool enabled) { native().setDepthTestEnabled(enabled); }
    [[nodiscard]] bool isWriteEnabled() const { return native().isWriteEnabled(); }
    void setWriteEnabled(bool enabled) { native().setWriteEnabled(enabled); }
};

class DitherProperty : public HandleOf<EngineModel::DitherProperty, Property> {
public:
    DitherProperty() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] bool isDitherEnabled() const { return native().isDitherEnabled(); }
    void setDitherEnabled(bool enabled) { native().setDitherEnabled(enabled); }
};

class DiscardRasterizerProperty : public HandleOf<EngineModel::DiscardRasterizerProperty, Property> {
public:
    DiscardRasterizerProperty() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] bool isDiscardRasterizerEnabled() const { return native().isDiscardRasterizerEnabled(); }
    void setDiscardRasterizerEnabled(bool enabled) { native().setDiscardRasterizerEnabled(enabled); }
};

class LineWidthProperty : public HandleOf<EngineModel::LineWidthProperty, Property> {
public:
    LineWidthProperty() : HandleOf(makeHandleOfNew<Native>()) {}
    // Delegates first, because `setWidth` needs the engine object to exist. If the width is
    // refused, the delegated constructor has already finished, so the destructor runs and the
    // handle is released.
    explicit LineWidthProperty(float width) : LineWidthProperty() { setWidth(width); }

    [[nodiscard]] float getWidth() const { return native().getWidth(); }
    void setWidth(float width) {
        // Written as a negated comparison so that NaN is refused too: `width <= 0` would be false
        // for NaN and let it through. So 0, -1 and NaN throw, while 0.5 passes, and so does
        // positive infinity. The check comes before the engine's property is touched, so a refused
        // width leaves the old one in place.
        if (!(width > 0))
            throw std::invalid_argument("Invalid line width. Must be positive.");
        native().setWidth(width);
    }
    [[nodiscard]] bool isLineWidthPropertyEnabled() const { return native().isLineWidthPropertyEnabled(); }
    void setLineWidthPropertyEnabled(bool enabled) { native().setLineWidthPropertyEnabled(enabled); }
};

class PreMultiplyProperty : public HandleOf<EngineModel::PreMultiplyProperty, Property> {
public:
    // Without an argument the property is created with true passed to the engine, so adding it
    // needs no further call to switch it on.
    explicit PreMultiplyProperty(bool enabled = true) : HandleOf(makeHandleOfNew<Native>(enabled)) {}

    [[nodiscard]] bool isPremultiplyEnabled() const { return native().isPremultiplyEnabled(); }
    void setPremultiplyEnabled(bool enabled) { native().setPremultiplyEnabled(enabled); }
};

// The comparison, the operations, the global mask and the switch each have their own setter.
class StencilProperty : public HandleOf<EngineModel::StencilProperty, Property> {
public:
    StencilProperty() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] bool isStencilPropertyEnabled() const { return native().isStencilPropertyEnabled(); }
    void setStencilPropertyEnabled(bool enabled) { native().setStencilPropertyEnabled(enabled); }
    [[nodiscard]] std::uint32_t getGlobalMask() const { return native().getGlobalMask(); }
    void setGlobalMask(std::uint32_t mask) { native().setGlobalMask(mask); }
    [[nodiscard]] std::uint32_t getFunction() const { return native().getFunction(); }
    [[nodiscard]] std::uint32_t getReference() const { return native().getReference(); }
    [[nodiscard]] std::uint32_t getMask() const { return native().getMask(); }
    // The three values go together. To change only the reference, pass `getFunction()` and
    // `getMask()` for the others. The global mask is not among them; `setGlobalMask` sets it.
    void setFunction(std::uint32_t function, std::uint32_t reference, std::uint32_t mask) {
        native().setFunction(function, reference, mask);
    }
    [[nodiscard]] std::uint32_t getOperationStencilFail() const { return native().getOperationStencilFail(); }
    [[nodiscard]] std::uint32_t getOperationDepthFail() const { return native().getOperationDepthFail(); }
    [[nodiscard]] std::uint32_t getOperationDepthPass() const { return native().getOperationDepthPass(); }
    // The order is stencil fail, depth fail, depth pass. The three share one type, so the compiler
    // does not notice a swap.
    void setStencilOperation(std::uint32_t stencilFail, std::uint32_t depthFail, std::uint32_t depthPass) {
        native().setStencilOperation(stencilFail, depthFail, depthPass);
    }
};

} // namespace Qenx
