#pragma once

// Keeps the fixed-function state of the renderer's context. A drawable requests only what it needs; just
// before it draws, every state that an earlier draw changed and this one did not request returns to its base
// value. GL is called only for values that change. Part of the renderer; used on its thread.

#include "renderer/gl_loader/gl.h"

#include <array>
#include <cstdint>
#include <tuple>
#include <vector>

namespace Mirath::GraphicsEngine {

namespace GLState {

// Each state: its value type, its base value and the GL call that sets it.

struct LineWidth {
    using Value = float;
    static constexpr Value base = 1.0F;
    static void apply(Value width) { glLineWidth(width); }
};

template <GLenum capability, bool baseValue>
struct Capability {
    using Value = bool;
    static constexpr Value base = baseValue;
    static void apply(Value enabled) { enabled ? glEnable(capability) : glDisable(capability); }
};

using Blending = Capability<GL_BLEND, false>;
using DepthTest = Capability<GL_DEPTH_TEST, true>;
using FaceCulling = Capability<GL_CULL_FACE, false>;
using StencilTest = Capability<GL_STENCIL_TEST, false>;
using Dithering = Capability<GL_DITHER, false>;

// OpenGL ES 2 has no rasterizer discard: there only the value is kept.
struct RasterizerDiscard {
    using Value = bool;
    static constexpr Value base = false;
    static void apply(Value enabled);
};

struct BlendFunction {
    struct Value {
        GLenum sourceRGB, destinationRGB, sourceAlpha, destinationAlpha;
        bool operator==(const Value&) const = default;
    };
    static constexpr Value base{GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA};
    static void apply(const Value& v) {
        glBlendFuncSeparate(v.sourceRGB, v.destinationRGB, v.sourceAlpha, v.destinationAlpha);
    }
};

struct BlendEquation {
    struct Value {
        GLenum rgb, alpha;
        bool operator==(const Value&) const = default;
    };
    static constexpr Value base{GL_FUNC_ADD, GL_FUNC_ADD};
    static void apply(const Value& v) { glBlendEquationSeparate(v.rgb, v.alpha); }
};

struct DepthWrites {
    using Value = bool;
    static constexpr Value base = true;
    static void apply(Value enabled) { glDepthMask(enabled ? GL_TRUE : GL_FALSE); }
};

struct CulledFace {
    using Value = GLenum;
    static constexpr Value base = GL_BACK;
    static void apply(Value face) { glCullFace(face); }
};

struct FrontFace {
    using Value = GLenum;
    static constexpr Value base = GL_CCW;
    static void apply(Value winding) { glFrontFace(winding); }
};

struct ColorMask {
    struct Value {
        bool red, green, blue, alpha;
        bool operator==(const Value&) const = default;
    };
    static constexpr Value base{true, true, true, true};
    static void apply(const Value& v) { glColorMask(v.red, v.green, v.blue, v.alpha); }
};

struct StencilWriteMask {
    using Value = std::uint32_t;
    static constexpr Value base = 0xFFFFFFFF;
    static void apply(Value mask) { glStencilMask(mask); }
};

struct StencilFunction {
    struct Value {
        GLenum function;
        std::int32_t reference;
        std::uint32_t mask;
        bool operator==(const Value&) const = default;
    };
    static constexpr Value base{GL_ALWAYS, 0, 0xFFFFFFFF};
    static void apply(const Value& v) { glStencilFunc(v.function, v.reference, v.mask); }
};

struct StencilOperations {
    struct Value {
        GLenum stencilFail, depthFail, depthPass;
        bool operator==(const Value&) const = default;
    };
    static constexpr Value base{GL_KEEP, GL_KEEP, GL_KEEP};
    static void apply(const Value& v) { glStencilOp(v.stencilFail, v.depthFail, v.depthPass); }
};

} // namespace GLState

class GLStateTracker {
public:
    GLStateTracker();
    GLStateTracker(const GLStateTracker&) = delete;
    GLStateTracker& operator=(const GLStateTracker&) = delete;

    // Once, in the context: the first draw then puts every state to its base value.
    void registerAll();

    // What the coming draw needs: tracker.request<GLState::LineWidth>(2.0F).
    template <typename State>
    void request(const typename State::Value& value) {
        Tracked<State>& state = std::get<Tracked<State>>(states);
        if (!(state.current == value)) {
            state.current = value;
            state.changed = true;
            State::apply(value);
        }
        markRequested(state);
    }

    // The value that a state returns to; reaches GL at the next draw that does not request it.
    template <typename State>
    void setBase(const typename State::Value& value) {
        Tracked<State>& state = std::get<Tracked<State>>(states);
        state.base = value;
        state.changed = true;
        markApplied(state);
    }

    // Called right before each draw.
    void restoreUnrequested();

    // A draw that failed leaves no requests behind.
    void dropRequests();

    // For whoever set GL to something else without this tracker.
    template <typename State>
    void reapply() {
        State::apply(std::get<Tracked<State>>(states).current);
    }

private:
    static constexpr std::uint8_t absent = 0xFF;

    struct TrackedBase {
        virtual void restore() = 0;

        std::uint8_t appliedIndex = absent;
        std::uint8_t requestedIndex = absent;
        bool changed = true; // GL may hold another value than the base

    protected:
        ~TrackedBase() = default;
    };

    template <typename State>
    struct Tracked final : TrackedBase {
        void restore() override {
            current = base;
            State::apply(base);
        }

        typename State::Value current = State::base;
        typename State::Value base = State::base;
    };

    using States =
        std::tuple<Tracked<GLState::LineWidth>, Tracked<GLState::Blending>, Tracked<GLState::BlendFunction>,
                   Tracked<GLState::BlendEquation>, Tracked<GLState::DepthTest>,
                   Tracked<GLState::DepthWrites>, Tracked<GLState::FaceCulling>, Tracked<GLState::CulledFace>,
                   Tracked<GLState::FrontFace>, Tracked<GLState::ColorMask>, Tracked<GLState::StencilTest>,
                   Tracked<GLState::StencilWriteMask>, Tracked<GLState::StencilFunction>,
                   Tracked<GLState::StencilOperations>, Tracked<GLState::Dithering>,
                   Tracked<GLState::RasterizerDiscard>>;

    void markApplied(TrackedBase& state);
    void markRequested(TrackedBase& state);

    States states;
    std::vector<TrackedBase*> applied;   // GL may differ from the base
    std::vector<TrackedBase*> spare;     // swapped with `applied` at each draw
    std::vector<TrackedBase*> requested; // since the last draw
    bool allRegistered = false;
};

} // namespace Mirath::GraphicsEngine
