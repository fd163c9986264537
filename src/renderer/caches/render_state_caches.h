/*
 * Puts the common cycle of the state caches into one template and leaves only the translation to
 * the final classes. A draw calls apply, which validates first, so that read runs again for a
 * property that has changed, and then calls request if the state is due. The flag that read
 * returns is stored in the template and shared with the derived classes. The specialisations at
 * the end tie each property type to its cache class at compile time.
 */
#pragma once

// The render caches of a material's render states. They own no GL object: each translates its property's
// codes once and then requests the states for every draw. What a draw does not request is at its base value.
// Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/gl_state/gl_state_tracker.h"
#include "scene_model/properties/render_state_properties.h"

namespace Mirath::GraphicsEngine {

// A base without the property type, so that callers can handle caches of different properties in
// the same way.
class RenderStateCache : public RenderCacheMix<> {
public:
    using RenderCacheMix::RenderCacheMix;

    // Not const and in need of the renderer, because the implementation may have to validate
    // before it can answer.
    [[nodiscard]] virtual bool isEnabled(RenderOpenGL& render) = 0;
    // Requests the states for the coming draw.
    virtual void apply(RenderOpenGL& render) = 0;
};

// Some states are only requested while their property is enabled, the others always.
enum class Requested { WhenEnabled, Always };

// The choice is a template argument, so it is fixed for each cache class. WhenEnabled fits states
// whose values mean nothing while the property is off. Always fits those that have something to
// send in both cases, such as the flag itself.
template <typename Property, Requested requested>
class PropertyStateCache : public ModelCache<Property, RenderStateCache> {
public:
    using ModelCache<Property, RenderStateCache>::ModelCache;

    void validate(RenderOpenGL& render) override {
        // The base class depends on Property, so its members are found only through this->.
        this->validateWith(render, [this] {
            // The flag has to be stored before isRequested looks at it. For an Always cache
            // isRequested is true whatever read returns, so no invalidate follows there.
            enabled = read(*this->model);
            // There was nothing to translate: looks again at the next draw.
            if (!isRequested())
                this->invalidate();
        });
    }

    [[nodiscard]] bool isEnabled(RenderOpenGL& render) override {
        // Without this the answer could be the flag from before the property's last change.
        validate(render);
        return enabled;
    }

    void apply(RenderOpenGL& render) override {
        validate(render);
        if (isRequested())
            request(render);
    }

protected:
    // Translates the values and tells whether the property is enabled. Codes that OpenGL ES lacks throw.
    virtual bool read(const Property& property) = 0;
    // Runs after validate, and in a WhenEnabled cache only while `enabled` is true. It is const
    // because read has already worked out the values it sends.
    virtual void request(RenderOpenGL& render) const = 0;

    // What read returned last. It is protected since the Always caches send it as a value of its
    // own.
    bool enabled = false;

private:
    // A disabled line width gives false || false, so nothing is requested. Disabled dithering
    // gives false || true, so its request still runs and sends false.
    [[nodiscard]] bool isRequested() const { return enabled || requested == Requested::Always; }
};

// Needs WhenEnabled because read leaves factors and equations untouched while blending is off.
class RenderAlphaBlendCache final
    : public PropertyStateCache<EngineModel::AlphaBlendProperty, Requested::WhenEnabled> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::AlphaBlendProperty& property) override;
    void request(RenderOpenGL& render) const override;

    GLState::BlendFunction::Value function{};
    GLState::BlendEquation::Value equation{};
    // Set by read when at least one blend factor refers to the constant colour. While false,
    // constantColor is not sent to GL.
    bool constantColorUsed = false;
    Math::Vector4f constantColor;
};

class RenderStencilCache final
    : public PropertyStateCache<EngineModel::StencilProperty, Requested::WhenEnabled> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::StencilProperty& property) override;
    void request(RenderOpenGL& render) const override;

    // Decides which bits of the stencil buffer a draw may change. The mask kept in `function`
    // concerns the comparison instead.
    std::uint32_t writeMask = 0;
    GLState::StencilFunction::Value function{};
    GLState::StencilOperations::Value operations{};
};

class RenderColorMaskCache final
    : public PropertyStateCache<EngineModel::ColorMaskProperty, Requested::WhenEnabled> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::ColorMaskProperty& property) override;
    void request(RenderOpenGL& render) const override;

    // In the order red, green, blue, alpha.
    GLState::ColorMask::Value writes{};
};

class RenderDepthTestCache final : public PropertyStateCache<EngineModel::DepthProperty, Requested::Always> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::DepthProperty& property) override;
    void request(RenderOpenGL& render) const override;

    // Kept beside the inherited flag, because the property switches depth writes and the depth
    // test separately.
    bool writes = false;
};

class RenderCullFaceCache final
    : public PropertyStateCache<EngineModel::CullFaceProperty, Requested::WhenEnabled> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::CullFaceProperty& property) override;
    void request(RenderOpenGL& render) const override;

    GLenum culledFace = 0;
    // The winding as the property gives it, before any mirroring. request turns it round on its
    // way out and leaves this value alone.
    GLenum frontFace = 0;
};

class RenderLineWidthCache final
    : public PropertyStateCache<EngineModel::LineWidthProperty, Requested::WhenEnabled> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::LineWidthProperty& property) override;
    void request(RenderOpenGL& render) const override;

    float width = 0;
};

// Stores nothing of its own: the inherited flag is all that it requests.
class RenderDitherCache final : public PropertyStateCache<EngineModel::DitherProperty, Requested::Always> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::DitherProperty& property) override;
    void request(RenderOpenGL& render) const override;
};

class DiscardRasterizerCache final
    : public PropertyStateCache<EngineModel::DiscardRasterizerProperty, Requested::Always> {
public:
    using PropertyStateCache::PropertyStateCache;

private:
    bool read(const EngineModel::DiscardRasterizerProperty& property) override;
    void request(RenderOpenGL& render) const override;
};

template <>
struct CacheOf<EngineModel::AlphaBlendProperty> : CacheKind<RenderAlphaBlendCache> {};
template <>
struct CacheOf<EngineModel::StencilProperty> : CacheKind<RenderStencilCache> {};
template <>
struct CacheOf<EngineModel::ColorMaskProperty> : CacheKind<RenderColorMaskCache> {};
template <>
struct CacheOf<EngineModel::DepthProperty> : CacheKind<RenderDepthTestCache> {};
template <>
struct CacheOf<EngineModel::CullFaceProperty> : CacheKind<RenderCullFaceCache> {};
template <>
struct CacheOf<EngineModel::LineWidthProperty> : CacheKind<RenderLineWidthCache> {};
template <>
struct CacheOf<EngineModel::DitherProperty> : CacheKind<RenderDitherCache> {};
template <>
struct CacheOf<EngineModel::DiscardRasterizerProperty> : CacheKind<DiscardRasterizerCache> {};

} // namespace Mirath::GraphicsEngine
