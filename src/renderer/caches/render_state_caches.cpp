/*
 * Translates a material's render state properties into GL values and requests them from the
 * renderer's state tracker. The methods come in pairs: read copies and translates the values and
 * returns whether the property is enabled, and request passes the stored values on.
 * PropertyStateCache decides when either runs, so request relies on an earlier read. The blend
 * colour is the one value that goes straight to GL instead of through the tracker.
 */
#include "renderer/caches/render_state_caches.h"

#include "renderer/caches/gl_state_codes.h"
#include "renderer/opengl/render_opengl.h"

#include <algorithm>
#include <initializer_list>

namespace Mirath::GraphicsEngine {

namespace {

// State has to be spelled out by the caller: it appears only inside State::Value, from which the
// compiler cannot deduce it.
template <typename State>
void requestState(RenderOpenGL& render, const typename State::Value& value) {
    render.getStateTracker().request<State>(value);
}

// One factor out of the four is enough. With GL_SRC_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA, GL_ONE and
// GL_ZERO, the second one makes the result true.
bool usesConstantColor(const GLState::BlendFunction::Value& function) {
    const auto isConstant = [](GLenum factor) {
        return factor == GL_CONSTANT_COLOR || factor == GL_ONE_MINUS_CONSTANT_COLOR ||
               factor == GL_CONSTANT_ALPHA || factor == GL_ONE_MINUS_CONSTANT_ALPHA;
    };
    return std::ranges::any_of(std::initializer_list<GLenum>{function.sourceRGB, function.destinationRGB,
                                                             function.sourceAlpha, function.destinationAlpha},
                               isConstant);
}

// A camera that mirrors the picture turns every winding round.
GLenum mirror(GLenum winding) {
    return winding == GL_CW ? GL_CCW : GL_CW;
}

} // namespace

// Returns before translating anything when blending is off, so the members keep older values. They
// do no harm, because a WhenEnabled cache requests nothing while disabled.
bool RenderAlphaBlendCache::read(const EngineModel::AlphaBlendProperty& property) {
    if (!property.isAlphaBlendingEnabled())
        return false;
    function = {getGLBlendFactor(property.getSourceFactorColor()),
                getGLBlendFactor(property.getDestinationFactorColor()),
                getGLBlendFactor(property.getSourceFactorAlpha()),
                getGLBlendFactor(property.getDestinationFactorAlpha())};
    equation = {getGLBlendEquation(property.getBlendEquationColor()),
                getGLBlendEquation(property.getBlendEquationAlpha())};
    constantColorUsed = usesConstantColor(function);
    constantColor = property.getBlendColor();
    return true;
}

void RenderAlphaBlendCache::request(RenderOpenGL& render) const {
    requestState<GLState::Blending>(render, true);
    requestState<GLState::BlendFunction>(render, function);
    requestState<GLState::BlendEquation>(render, equation);
    // GL keeps the last blend colour that was set, so each draw whose factors use it sets its own.
    // Other draws leave it as it is, since it cannot affect them.
    if (constantColorUsed)
        glBlendColor(constantColor[0], constantColor[1], constantColor[2], constantColor[3]);
}

bool RenderStencilCache::read(const EngineModel::StencilProperty& property) {
    if (!property.isStencilPropertyEnabled())
        return false;
    writeMask = property.getGlobalMask();
    // GL takes the reference value as a signed integer, hence the cast. The mask in this group
    // limits the comparison only and is apart from writeMask.
    function = {getGLStencilFunction(property.getFunction()),
                static_cast<std::int32_t>(property.getReference()), property.getMask()};
    operations = {getGLStencilOperation(property.getOperationStencilFail()),
                  getGLStencilOperation(property.getOperationDepthFail()),
                  getGLStencilOperation(property.getOperationDepthPass())};
    return true;
}

void RenderStencilCache::request(RenderOpenGL& render) const {
    requestState<GLState::StencilTest>(render, true);
    requestState<GLState::StencilWriteMask>(render, writeMask);
    requestState<GLState::StencilFunction>(render, function);
    requestState<GLState::StencilOperations>(render, operations);
}

bool RenderColorMaskCache::read(const EngineModel::ColorMaskProperty& property) {
    // The four flags are read even when masking is off. The returned false then keeps them from
    // being requested.
    writes = {property.getWriteStateR(), property.getWriteStateG(), property.getWriteStateB(),
              property.getWriteStateA()};
    return property.isColorMaskingEnabled();
}

void RenderColorMaskCache::request(RenderOpenGL& render) const {
    requestState<GLState::ColorMask>(render, writes);
}

bool RenderDepthTestCache::read(const EngineModel::DepthProperty& property) {
    writes = property.isWriteEnabled();
    return property.isDepthTestEnabled();
}

void RenderDepthTestCache::request(RenderOpenGL& render) const {
    // Both states are requested even when the test is off, as this is an Always cache. GL writes
    // no depth while the test is disabled, so `writes` has an effect only together with `enabled`.
    requestState<GLState::DepthTest>(render, enabled);
    requestState<GLState::DepthWrites>(render, writes);
}

bool RenderCullFaceCache::read(const EngineModel::CullFaceProperty& property) {
    if (!property.isFaceCullingEnabled())
        return false;
    culledFace = getGLCullType(property.getCullType());
    frontFace = getGLFrontType(property.getFrontType());
    return true;
}

void RenderCullFaceCache::request(RenderOpenGL& render) const {
    requestState<GLState::FaceCulling>(render, true);
    requestState<GLState::CulledFace>(render, culledFace);
    // The stored winding stays the property's own, and the turn is made for each draw. A stored
    // GL_CCW goes out as GL_CW while the renderer is inverted, and as GL_CCW again afterwards,
    // without another read.
    requestState<GLState::FrontFace>(render, render.isFrontFaceInverted() ? mirror(frontFace) : frontFace);
}

bool RenderLineWidthCache::read(const EngineModel::LineWidthProperty& property) {
    width = property.getWidth();
    return property.isLineWidthPropertyEnabled();
}

void RenderLineWidthCache::request(RenderOpenGL& render) const {
    requestState<GLState::LineWidth>(render, width);
}

bool RenderDitherCache::read(const EngineModel::DitherProperty& property) {
    return property.isDitherEnabled();
}

void RenderDitherCache::request(RenderOpenGL& render) const {
    // A disabled property sends false here and so turns dithering off, which a GL context has on
    // from the start.
    requestState<GLState::Dithering>(render, enabled);
}

bool DiscardRasterizerCache::read(const EngineModel::DiscardRasterizerProperty& property) {
    return property.isDiscardRasterizerEnabled();
}

void DiscardRasterizerCache::request(RenderOpenGL& render) const {
    requestState<GLState::RasterizerDiscard>(render, enabled);
}

} // namespace Mirath::GraphicsEngine
