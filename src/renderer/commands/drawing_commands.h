#pragma once

// The commands around one draw: program, states, vertices and the draw itself. What they name outlives the
// list that holds them. Render thread, context current.

#include "renderer/commands/render_command.h"
#include "renderer/gl_loader/gl.h"

#include <cstdint>

namespace Mirath::GraphicsEngine {

class CompositeVertexBufferCache;
class IndexBufferCache;
class RenderProgramCache;
class RenderStateCache;
class VertexBufferCache;

class UseProgram final : public Command<UseProgram> {
public:
    explicit UseProgram(RenderProgramCache& program) : program(program) {}
    void execute(RenderOpenGL& render) override;

private:
    RenderProgramCache& program;
};

class DisableProgramAttributers final : public Command<DisableProgramAttributers> {
public:
    explicit DisableProgramAttributers(RenderProgramCache& program) : program(program) {}
    void execute(RenderOpenGL& render) override;

private:
    RenderProgramCache& program;
};

// Feeds an attribute. The buffer of a composite buffer's part is bound before.
class ProgramAttribute final : public Command<ProgramAttribute> {
public:
    ProgramAttribute(VertexBufferCache& buffer, std::int32_t location) : buffer(buffer), location(location) {}
    void execute(RenderOpenGL& render) override;

private:
    VertexBufferCache& buffer;
    std::int32_t location;
};

// For an attribute that the geometry has no buffer for: its array would be read from wherever it last
// pointed.
class ConstantAttribute final : public Command<ConstantAttribute> {
public:
    explicit ConstantAttribute(std::int32_t location) : location(location) {}
    void execute(RenderOpenGL& render) override;

private:
    std::int32_t location;
};

class BindBuffer final : public Command<BindBuffer> {
public:
    explicit BindBuffer(CompositeVertexBufferCache& buffer) : buffer(buffer) {}
    void execute(RenderOpenGL& render) override;

private:
    CompositeVertexBufferCache& buffer;
};

class SetState final : public Command<SetState> {
public:
    explicit SetState(RenderStateCache& state) : state(state) {}
    void execute(RenderOpenGL& render) override;

private:
    RenderStateCache& state;
};

class DrawIndexed final : public Command<DrawIndexed> {
public:
    DrawIndexed(IndexBufferCache& indices, std::uint32_t count, GLenum mode)
        : indices(indices), count(count), mode(mode) {}
    void execute(RenderOpenGL& render) override;

private:
    IndexBufferCache& indices;
    std::uint32_t count;
    GLenum mode;
};

class DrawArrays final : public Command<DrawArrays> {
public:
    DrawArrays(GLenum mode, std::int32_t count) : mode(mode), count(count) {}
    void execute(RenderOpenGL& render) override;

private:
    GLenum mode;
    std::int32_t count;
};

// The buffer receives what the vertex shader writes.
class BindTransFeedback final : public Command<BindTransFeedback> {
public:
    explicit BindTransFeedback(CompositeVertexBufferCache& buffer) : buffer(buffer) {}
    void execute(RenderOpenGL& render) override;

private:
    CompositeVertexBufferCache& buffer;
};

// Nothing between these two may throw: OpenGL ES refuses most calls until the feedback ends.
class BeginTransFeedback final : public Command<BeginTransFeedback> {
public:
    void execute(RenderOpenGL&) override { glBeginTransformFeedback(GL_POINTS); }
};

class EndTransFeedback final : public Command<EndTransFeedback> {
public:
    void execute(RenderOpenGL&) override { glEndTransformFeedback(); }
};

} // namespace Mirath::GraphicsEngine
