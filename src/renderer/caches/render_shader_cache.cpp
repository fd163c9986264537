/*
 * Builds one GL shader object from a shader property and keeps it until release. validate creates
 * the object when there is none, takes the text from the property or from the render data
 * provider, and hands it to compile, which throws with the driver's log. The property may go away
 * first: onDetach clears the pointer, after which validate returns at once, while release can
 * still delete the GL object.
 */
#include "renderer/caches/render_shader_cache.h"

#include "renderer/caches/build_error.h"
#include "renderer/caches/validation.h"
#include "renderer/exception.h"
#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_opengl.h"

#include <vector>

namespace Mirath::GraphicsEngine {

RenderShaderCache::RenderShaderCache(RenderOpenGL& render, EngineModel::ShaderProperty& shaderProperty)
    : RenderCacheMix(render), shaderProperty(&shaderProperty) {}

void RenderShaderCache::validate(RenderOpenGL& render) {
    if (isValid() || shaderProperty == nullptr)
        return;
    Validation validation(invalid);
    // A later validation reuses the object, since glShaderSource replaces the earlier text. The
    // name that getShader returns therefore stays the same across recompiles.
    if (shader == 0) {
        const bool isFragmentShader = shaderProperty->getShaderType() == EngineModel::ShaderType::Fragment;
        shader = glCreateShader(isFragmentShader ? GL_FRAGMENT_SHADER : GL_VERTEX_SHADER);
    }

    if (shaderProperty->getDataType() == EngineModel::ShaderDataType::SourceText) {
        compile({shaderProperty->getData(), shaderProperty->getDataSize()});
    } else {
        std::vector<char> source;
        if (shaderProperty->getDataType() == EngineModel::ShaderDataType::ExternalResource)
            render.getRenderDataProvider()->loadShaderData(shaderProperty->getData(), source);
        // A shader that nobody has shows up when its program does not link.
        if (!source.empty())
            compile({source.data(), source.size()});
    }
    // Reached only when neither the loading nor compile has thrown.
    validation.succeed();
}

void RenderShaderCache::compile(std::string_view source) {
    const char* const text = source.data();
    // The length is passed on because a string_view need not end with a zero byte.
    const auto length = static_cast<GLint>(source.size());
    shaderProperty->setSourceSize(source.size());
    glShaderSource(shader, 1, &text, &length);
    glCompileShader(shader);

    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled != GL_FALSE)
        return;
    const std::string infoLog = readInfoLog(shader, glGetShaderiv, glGetShaderInfoLog);
    if (infoLog.empty())
        return;
    logBuildError("!!!!! Shader compilation error !!!!!", {{"Shader info:", shaderProperty->getData()},
                                                           {"Shader source:", source},
                                                           {"Compilation error:", infoLog}});
    throw Exception(Exception::InvalidArgument,
                    "RenderShaderCache error: Shader compilation error, additional "
                    "information in Debug configuration");
}

void RenderShaderCache::release(RenderOpenGL&) {
    detachFrom(shaderProperty);
    if (shader != 0)
        glDeleteShader(shader);
    // With the name back at 0, a second release skips the deletion and the next validate creates a
    // new object.
    shader = 0;
}

void RenderShaderCache::onDetach() {
    shaderProperty = nullptr;
    RenderCacheMix::onDetach();
}

} // namespace Mirath::GraphicsEngine
