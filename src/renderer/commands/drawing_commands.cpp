/*
 * Each command hands its work to the cache or renderer at the moment it runs and keeps no result.
 * They rely on their order in the list: UseProgram comes before the attributes and the draw, and
 * DisableProgramAttributers after it.
 */
#include "renderer/commands/drawing_commands.h"

#include "renderer/caches/buffers/composite_vertex_buffer_cache.h"
#include "renderer/caches/buffers/index_buffer_cache.h"
#include "renderer/caches/buffers/vertex_buffer_cache.h"
#include "renderer/caches/programs/render_program_cache.h"
#include "renderer/caches/render_state_caches.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void UseProgram::execute(RenderOpenGL& render) {
    program.use(render);
    program.enableAttributes(render);
}

void DisableProgramAttributers::execute(RenderOpenGL& render) {
    program.disableAttributes(render);
}

void ProgramAttribute::execute(RenderOpenGL& render) {
    buffer.bindAsAttribute(render, location);
}

void ConstantAttribute::execute(RenderOpenGL& render) {
    render.useConstantVertexAttrib(location);
}

void BindBuffer::execute(RenderOpenGL& render) {
    buffer.bind(render);
}

void SetState::execute(RenderOpenGL& render) {
    state.apply(render);
}

void DrawIndexed::execute(RenderOpenGL& render) {
    render.getStateTracker().restoreUnrequested();
    indices.draw(render, count, mode);
}

void DrawArrays::execute(RenderOpenGL& render) {
    // Called at the draw, once the SetState commands of the list have run, and even when the count
    // is 0 and glDrawArrays is left out.
    render.getStateTracker().restoreUnrequested();
    if (count > 0)
        glDrawArrays(mode, 0, count);
}

void BindTransFeedback::execute(RenderOpenGL& render) {
    buffer.bindTransformFeedback(render);
}

} // namespace Mirath::GraphicsEngine
