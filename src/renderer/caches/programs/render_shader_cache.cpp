/*
 * Compiles one shader object from the property's own text or from what the render data provider
 * loads under its name. validate() runs build(), which makes the object once and finds the source,
 * and compile() hands that to the driver and turns a reported error into a log entry and an
 * exception. Program caches attach the result.
 */
#include "renderer/caches/programs/render_shader_cache.h"

#include "core/logging/log_always.h"
#include "renderer/caches/programs/build_error.h"
#include "renderer/exception.h"
#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_opengl.h"

#include <vector>

namespace Mirath::GraphicsEngine {

void RenderShaderCache::validate(RenderOpenGL& render) {
    validateWith(render, [&] { build(render); });
}

void RenderShaderCache::build(RenderOpenGL& render) {
    // An object made earlier is compiled again under the same name, so programs that have it
    // attached need not attach it anew.
    if (shader == 0) {
        const bool isFragmentShader = model->getShaderType() == EngineModel::ShaderType::Fragment;
        shader = glCreateShader(isFragmentShader ? GL_FRAGMENT_SHADER : GL_VERTEX_SHADER);
    }

    if (model->getDataType() == EngineModel::ShaderDataType::SourceText) {
        compile({model->getData(), model->getDataSize()});
    } else {
        std::vector<char> source;
        if (model->getDataType() == EngineModel::ShaderDataType::ExternalResource)
            render.getRenderDataProvider()->loadShaderData(model->getData(), source);
        if (source.empty()) // its program will not link
            Logging::logAlways(Logging::Priority::Error, "Core", "There is no shader \"%s\"",
                               model->getData());
        else
            compile({source.data(), source.size()});
    }
}

void RenderShaderCache::compile(std::string_view source) {
    // A driver that remembers by its text alone what has compiled, lets a shader pass for the other stage
    // too, and crashes when it links that.
    const std::string_view stage =
        model->getShaderType() == EngineModel::ShaderType::Fragment ? "\n// fragment\n" : "\n// vertex\n";
    // Views need not end in a null, so the lengths go along. The marker starts with a line break
    // to stay off the source's last line. A vertex source of 100 characters reaches the driver as
    // 111, while the model is told 100.
    const char* const texts[] = {source.data(), stage.data()};
    const GLint lengths[] = {static_cast<GLint>(source.size()), static_cast<GLint>(stage.size())};
    model->setSourceSize(source.size());
    glShaderSource(shader, 2, texts, lengths);
    glCompileShader(shader);

    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled != GL_FALSE)
        return;
    // A failure without a log does not throw; it shows when the program is linked.
    const std::string infoLog = readInfoLog(shader, glGetShaderiv, glGetShaderInfoLog);
    if (infoLog.empty())
        return;
    // Logged before throwing, since the exception does not carry the driver's text.
    logBuildError(
        "!!!!! Shader compilation error !!!!!",
        {{"Shader info:", model->getData()}, {"Shader source:", source}, {"Compilation error:", infoLog}});
    throw Exception(Exception::InvalidArgument,
                    "RenderShaderCache error: Shader compilation error, additional "
                    "information in Debug configuration");
}

void RenderShaderCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    if (shader != 0)
        glDeleteShader(shader);
    // Keeps a second release() from deleting again. OpenGL ES itself keeps a deleted shader until
    // no program has it attached.
    shader = 0;
}

} // namespace Mirath::GraphicsEngine
