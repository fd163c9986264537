/*
 * Links a program from its shaders or restores it from a stored binary, then lists its active
 * attributes and uniforms for those who draw. validate() is the centre: it picks the way, falls
 * back from a refused binary to the sources, and reads the variables last. The program name and
 * the shaders attached to it outlive an invalidation, so a new link reuses them until release() or
 * forgetObjects(). use() validates by itself; the attribute and uniform methods work on what the
 * last validation read.
 */
#include "renderer/caches/programs/render_program_cache.h"

#include "renderer/caches/cache_creation.h"
#include "renderer/caches/programs/build_error.h"
#include "renderer/caches/programs/render_shader_cache.h"
#include "renderer/caches/validation.h"
#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/recording_epoch.h"

#include <algorithm>
#include <cstring>

namespace Mirath::GraphicsEngine {

using EngineModel::ShaderType;

namespace {

// How OpenGL ES is asked for the attributes or the uniforms of a program.
struct VariableQueries {
    GLenum count;
    GLenum longestName;
    decltype(&glGetActiveUniform) getActive;
    decltype(&glGetUniformLocation) getLocation;
};

GLint getParameter(GLuint program, GLenum parameter) {
    GLint value = 0;
    glGetProgramiv(program, parameter, &value);
    return value;
}

std::vector<ProgramVariable> readActive(GLuint program, const VariableQueries& queries) {
    constexpr GLint leastNameLength = 250; // whatever the driver says about the longest name
    // One more for the terminating null. A driver that reports 0 as the longest name still gets
    // 251 characters.
    std::vector<char> name(std::max(getParameter(program, queries.longestName), leastNameLength) + 1);
    std::vector<ProgramVariable> variables(getParameter(program, queries.count));
    for (GLuint i = 0; i < variables.size(); ++i) {
        ProgramVariable& variable = variables[i];
        GLsizei length = 0;
        queries.getActive(program, i, static_cast<GLsizei>(name.size()), &length, &variable.size,
                          &variable.type, name.data());
        variable.reportedName.assign(name.data(), length);
        // "bones[0]" has its bracket at 5 and becomes "bones". Without a bracket rfind gives npos,
        // and substr keeps the whole name.
        variable.name = variable.reportedName.substr(0, variable.reportedName.rfind('['));
        variable.location = queries.getLocation(program, variable.reportedName.c_str());
    }
    return variables;
}

} // namespace

void RenderProgramCache::validate(RenderOpenGL& render) {
    if (isValid() || model == nullptr)
        return;
    const Shaders shaders{model->getShader(ShaderType::Vertex), model->getShader(ShaderType::Fragment)};
    // A vertex shader is always needed, a fragment shader only when no varyings are written.
    // Returning here leaves the cache invalid, so the next validate() looks again.
    if (!shaders[ShaderType::Vertex] || (!shaders[ShaderType::Fragment] && varyings.empty()))
        return;

    // A shader that does not compile throws past succeed(), and the cache stays invalid. A failed
    // link does reach succeed(), so it is not tried again before the next invalidate().
    Validation validation(invalid);
    linked = false;
    if (!isStoredBetweenRuns(render, shaders)) {
        linked = linkFromSource(render, shaders);
    } else if (loadBinary(render, shaders)) {
        linked = true;
    } else if (linkFromSource(render, shaders)) {
        // Reached when nothing was stored or the driver refused it. Saving now replaces a refused
        // binary, so that the next run need not link from source.
        linked = true;
        saveBinary(render, shaders);
    }
    readVariables();
    validation.succeed();
}

// Command lists hold its locations.
void RenderProgramCache::invalidate() {
    ModelCache::invalidate();
    EngineModel::RecordingEpoch::advance();
}

// A program that writes varyings would share its keys with the same program without them.
bool RenderProgramCache::isStoredBetweenRuns(RenderOpenGL& render, const Shaders& shaders) const {
    // loadBinary() and saveBinary() use the data of both shaders as the key without a null check;
    // they rely on the test for the fragment shader here.
    return render.areProgramBinariesEnabled() && varyings.empty() && shaders[ShaderType::Fragment] &&
           shaders[ShaderType::Vertex]->getDataType() == EngineModel::ShaderDataType::ExternalResource &&
           render.isFeatureSupported(ProgramBinary);
}

void RenderProgramCache::create() {
    // A relink keeps the name, and with it the shaders noted in attachedShaders.
    if (program == 0)
        program = glCreateProgram();
}

// Stored are the format, in the device's byte order, and the binary.
bool RenderProgramCache::loadBinary(RenderOpenGL& render, const Shaders& shaders) {
    std::vector<char> bytes;
    if (!render.getRenderDataProvider()->loadProgram(shaders[ShaderType::Vertex]->getData(),
                                                     shaders[ShaderType::Fragment]->getData(), bytes))
        return false;
    create();
    GLenum format = 0;
    // The format takes the first 4 bytes: an entry of 1004 bytes holds a binary of 1000. The
    // subtraction below would wrap around for anything shorter than the format.
    if (bytes.size() < sizeof(format))
        return false;
    std::memcpy(&format, bytes.data(), sizeof(format));
    glProgramBinaryOES(program, format, bytes.data() + sizeof(format),
                       static_cast<GLint>(bytes.size() - sizeof(format)));
    if (checkLink())
        return true;
    glGetError(); // a format that the driver no longer knows: nobody else's error
    return false;
}

void RenderProgramCache::saveBinary(RenderOpenGL& render, const Shaders& shaders) const {
    // Asked after a successful link, since only then does the program have a binary.
    GLint length = getParameter(program, GL_PROGRAM_BINARY_LENGTH_OES);
    if (length <= 0)
        return; // the driver has no format
    GLenum format = 0;
    std::vector<char> bytes(sizeof(format) + static_cast<std::size_t>(length));
    glGetProgramBinaryOES(program, length, &length, &format, bytes.data() + sizeof(format));
    std::memcpy(bytes.data(), &format, sizeof(format));
    render.getRenderDataProvider()->saveProgram(shaders[ShaderType::Vertex]->getData(),
                                                shaders[ShaderType::Fragment]->getData(), bytes);
}

bool RenderProgramCache::linkFromSource(RenderOpenGL& render, const Shaders& shaders) {
    create();
    for (std::size_t type = 0; type < shaders.size(); ++type) {
        if (!shaders[type])
            continue;
        // The shader's cache may compile here and throw; the program is then not linked.
        RenderShaderCache& cache = obtainCache(render, *shaders[type]);
        cache.validate(render);
        attachShader(attachedShaders[type], cache.getShader());
    }
    if (!varyings.empty()) {
        std::vector<const char*> names;
        for (const std::string& varying : varyings)
            names.push_back(varying.c_str());
        // OpenGL ES takes the varyings into account only at the next link, so they come before
        // glLinkProgram. Interleaved means that all of them go into one buffer, in the order of
        // the list.
        glTransformFeedbackVaryings(program, static_cast<GLsizei>(names.size()), names.data(),
                                    GL_INTERLEAVED_ATTRIBS);
    }
    glLinkProgram(program);
    return checkLink();
}

// The shader's cache may have made another shader since the last link.
void RenderProgramCache::attachShader(std::uint32_t& attached, std::uint32_t shader) const {
    // Attaching a shader twice is an OpenGL ES error. A deleted shader keeps its name while it is
    // attached, so an equal name means the same shader, and a different one can still detach the
    // old.
    if (attached == shader)
        return;
    if (attached != 0)
        glDetachShader(program, attached);
    glAttachShader(program, shader);
    attached = shader;
}

bool RenderProgramCache::checkLink() const {
    if (getParameter(program, GL_LINK_STATUS) != GL_FALSE)
        return true;
    const std::string infoLog = readInfoLog(program, glGetProgramiv, glGetProgramInfoLog);
    // The joined text is a temporary that lives until the end of this statement, long enough for
    // the views that logBuildError gets. A driver that says nothing leaves no trace in the log,
    // but the link still counts as failed.
    if (!infoLog.empty())
        logBuildError("!!!!! Program link error !!!!!", {{"Link error: " + infoLog}});
    return false;
}

void RenderProgramCache::readVariables() {
    attributes = readActive(program, {GL_ACTIVE_ATTRIBUTES, GL_ACTIVE_ATTRIBUTE_MAX_LENGTH, glGetActiveAttrib,
                                      glGetAttribLocation});
    // Inputs like gl_VertexID have no array to enable.
    std::erase_if(attributes, [](const ProgramVariable& attribute) { return attribute.location < 0; });
    // Unlike attributes, uniforms without a location stay in the list, as members of a uniform
    // block do; findUniformLocation() then returns true with -1.
    uniforms = readActive(program, {GL_ACTIVE_UNIFORMS, GL_ACTIVE_UNIFORM_MAX_LENGTH, glGetActiveUniform,
                                    glGetUniformLocation});
    // Grows after a failed link too, because the lists were replaced all the same.
    ++linkGeneration;
}

// Both go together: with the old names left in attachedShaders, a new program would seem to have
// its shaders already and would be linked without them.
void RenderProgramCache::forgetObjects() {
    program = 0;
    attachedShaders = {};
}

void RenderProgramCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    if (program != 0)
        render.deleteProgram(program);
    // With the name at 0, a second release() deletes nothing.
    forgetObjects();
}

// May compile and link, and so may throw, if the cache is invalid.
void RenderProgramCache::use(RenderOpenGL& render) {
    validate(render);
    render.useProgram(program);
}

void RenderProgramCache::enableAttributes(RenderOpenGL& render) {
    for (const ProgramVariable& attribute : attributes)
        render.enableVertexAttribArray(attribute.location);
}

// Has to meet the same list as enableAttributes(): a validation in between may replace it, and
// arrays enabled at the old locations would stay on.
void RenderProgramCache::disableAttributes(RenderOpenGL& render) {
    for (const ProgramVariable& attribute : attributes)
        render.disableVertexAttribArray(attribute.location);
}

// Leaves `location` untouched when there is no such uniform.
bool RenderProgramCache::findUniformLocation(const std::string& name, int& location) const {
    const auto uniform = std::find_if(uniforms.begin(), uniforms.end(),
                                      [&name](const ProgramVariable& one) { return one.name == name; });
    if (uniform == uniforms.end())
        return false;
    location = uniform->location;
    return true;
}

} // namespace Mirath::GraphicsEngine
