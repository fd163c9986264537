/*
 * Prepares the renderer once its context is current, answers what the driver can do, and hands out
 * the state of what is being drawn. initInContext() reads the driver's strings, extensions and
 * compressed formats a single time; the support checks then search these records instead of asking
 * OpenGL again, so they are of use only after it. The getters for lights and front faces depend on
 * the current draw state, which the walk over the scene sets. The factory at the end makes such a
 * renderer and gives the depth test its base state before handing it out.
 */
#include "renderer/opengl/render_opengl.h"

#include "core/logging/log_always.h"
#include "core/logging/logging.h"
#include "renderer/caches/render_drawable_cache.h"
#include "renderer/context/gles_library.h"
#include "renderer/exception.h"
#include "renderer/opengl/paired_shadow_render_cache_builder.h"
#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_factory.h"
#include "scene_model/nodes/camera.h"

#include <EGL/egl.h>

#include <algorithm>
#include <sstream>

namespace Mirath::GraphicsEngine {

namespace {

// glGetString() and eglQueryString() return null on failure, and a std::string must not be built
// from null.
std::string toString(const void* text) {
    return text != nullptr ? static_cast<const char*>(text) : "";
}

// Adds to what the set already holds, so that several lists can be merged. Empty pieces between
// doubled spaces are dropped: "A  B " gives A and B.
void addNames(std::set<std::string>& names, const void* list) {
    std::istringstream stream(toString(list));
    for (std::string name; std::getline(stream, name, ' ');) {
        if (!name.empty())
            names.insert(name);
    }
}

// The driver may offer another version than the name of its library says.
void correctLoadedVersion(const std::string& glVersion) {
    constexpr std::string_view prefix = "OpenGL ES ";
    const std::size_t start = glVersion.find(prefix);
    if (start == std::string::npos)
        return;
    // For "OpenGL ES 3.2 build" this is "3.2 build", and its first digit selects GLESVersion3. A
    // text such as "OpenGL ES-CM 1.1" lacks the prefix, so the loaded version stays as it was.
    const std::string number = glVersion.substr(start + prefix.size());
    if (number.starts_with('2'))
        setLoadedVersion(GLESVersion2);
    else if (number.starts_with('3'))
        setLoadedVersion(GLESVersion3);
}

void readConnectionInfo(GLConnectionInfo& info) {
    info.vendor = toString(glGetString(GL_VENDOR));
    info.renderer = toString(glGetString(GL_RENDERER));
    info.version = toString(glGetString(GL_VERSION));
    info.shadingLanguageVersion = toString(glGetString(GL_SHADING_LANGUAGE_VERSION));
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &info.maxTextureSize);
    addNames(info.extensions, glGetString(GL_EXTENSIONS));
}

void log(const GLConnectionInfo& info) {
    Logging::Module& module = Logging::getModule("Render");
    module.debug("GL_VENDOR = " + info.vendor);
    module.debug("GL_RENDERER = " + info.renderer);
    module.debug("GL_VERSION = " + info.version);
    module.debug("GL_SHADING_LANGUAGE_VERSION = " + info.shadingLanguageVersion);
    module.debug("GL_EXTENSIONS = ");
    for (const std::string& name : info.extensions)
        module.debug("\t" + name);
    module.debug("GL_MAX_TEXTURE_SIZE = " + std::to_string(info.maxTextureSize));
}

std::vector<std::int32_t> readCompressedTextureFormats() {
    GLint count = 0;
    glGetIntegerv(GL_NUM_COMPRESSED_TEXTURE_FORMATS, &count);
    // The second query writes as many values as the first one counted, so the vector must have its
    // full size before.
    std::vector<std::int32_t> formats(static_cast<std::size_t>(count));
    glGetIntegerv(GL_COMPRESSED_TEXTURE_FORMATS, formats.data());
    return formats;
}

} // namespace

RenderOpenGL::RenderOpenGL(const System::SmartPtr<RenderDataProvider>& provider)
    : renderDataProvider(provider), programBinariesEnabled(provider->isProgramBinaryCacheEnabled()) {}

// Both calls are given this renderer, so they have to run here, while its members still exist.
RenderOpenGL::~RenderOpenGL() {
    ownCaches->close(*this);
    sharedCaches.leave(*this);
}

void RenderOpenGL::killDeadCaches() {
    ownCaches->killDeadCaches(*this);
    sharedCaches.getRegistry()->killDeadCaches(*this);
}

void RenderOpenGL::initInContext() {
    // The flag is set as the last step, so later calls return here and repeat nothing.
    if (initialized)
        return;
    sharedCaches.join();
    glDisable(GL_CULL_FACE);
    glDisable(GL_DITHER);
    glClearStencil(0);

    readConnectionInfo(glConnectionInfo);
    log(glConnectionInfo);
    correctLoadedVersion(glConnectionInfo.version);
    // EGL's names join those of OpenGL ES in one set, since EglImage and FenceSync need one of
    // each. A display that is not initialized gives null, which adds nothing.
    addNames(glConnectionInfo.extensions, eglQueryString(eglGetDisplay(EGL_DEFAULT_DISPLAY), EGL_EXTENSIONS));
    compressedTextureFormats = readCompressedTextureFormats();

    initDamageHistory(3, 32);
    stateTracker.registerAll();
    // Comes after the version and the extensions are known, because it is handed this renderer and
    // can ask for them.
    multisampleSupport.init(*this);
    sizeBindingRecords();
    initialized = true;
}

bool RenderOpenGL::isFeatureSupported(unsigned feature) {
    const auto hasAny = [this](std::initializer_list<const char*> names) {
        return std::ranges::any_of(names, [this](const char* name) { return hasExtension(name); });
    };
    // These announce EGL images and fences but draw wrongly with them.
    const auto isUnreliableDevice = [this] {
        // Searches for a part of the name, so "Mali-400 MP4" is caught as well.
        return glConnectionInfo.renderer.find("PowerVR SGX 540") != std::string::npos ||
               glConnectionInfo.renderer.find("Mali-400 MP") != std::string::npos;
    };

    switch (feature) {
    case PackedDepthStencil:
        return hasAny(
            {"GL_EXT_packed_depth_stencil", "GL_NV_packed_depth_stencil", "GL_OES_packed_depth_stencil"});
    case MultisampledRenderToTexture:
        return hasAny({"GL_EXT_multisampled_render_to_texture", "GL_IMG_multisampled_render_to_texture"});
    case NonPowerOfTwoTextures:
        return hasAny({"GL_ARB_texture_non_power_of_two", "GL_OES_texture_npot"});
    case ProgramBinary:
        return hasAny({"GL_ARB_get_program_binary", "GL_OES_get_program_binary"});
    case EglImage:
        return !isUnreliableDevice() && hasExtension("GL_OES_EGL_image") && hasExtension("EGL_KHR_image");
    case FenceSync:
        return !isUnreliableDevice() && hasExtension("GL_OES_EGL_sync") && hasExtension("EGL_KHR_fence_sync");
    default:
        // A feature without a case counts as supported, so one that depends on an extension needs
        // its own case above.
        return true;
    }
}

bool RenderOpenGL::isCompressedFormatSupported(std::uint32_t format) const {
    return std::ranges::find(compressedTextureFormats, static_cast<std::int32_t>(format)) !=
           compressedTextureFormats.end();
}

void RenderOpenGL::getFrustum(float& left, float& right, float& top, float& bottom, float& near, float& far) {
    left = frustum.left;
    right = frustum.right;
    top = frustum.top;
    bottom = frustum.bottom;
    near = frustum.near;
    far = frustum.far;
}

DedicatedRenderCacheBuilder* RenderOpenGL::createDedicatedCacheBuilder() {
    return new PairedShadowRenderCacheBuilder(*this);
}

const LightItem& RenderOpenGL::getLightSource(std::size_t index) const {
    // With two lights, 0 and 1 are valid and 2 throws. There must be a current draw state, since
    // it is used without a check.
    if (index >= currentDrawState->lights.size())
        throw Exception(Exception::ArgumentOutOfRange,
                        "Render::getLightSource: Can`t return LightItem, index is out of range");
    return currentDrawState->lights[index];
}

// Mirroring in Y reverses the winding of each triangle, so front faces would otherwise be taken
// for back faces. Without a camera nothing is inverted.
bool RenderOpenGL::isFrontFaceInverted() const {
    const EngineModel::Camera* const camera = getCurrentCamera();
    return camera != nullptr && camera->isMirrorY();
}

bool RenderOpenGL::isDrawableDirty(const RenderDrawableCache& cache) const {
    // Compares with the same frame counter that collectDrawable() passes on when it marks damage.
    return cache.isChangedIn(windowFrame) && !isClipMarker(cache);
}

void RenderOpenGL::setSwapBehavior(bool preserve) {
    const EGLint behavior = preserve ? EGL_BUFFER_PRESERVED : EGL_BUFFER_DESTROYED;
    // EGL refuses preservation when the surface's configuration does not allow it. That is only
    // logged, and the frame goes on.
    if (eglSurfaceAttrib(eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW), EGL_SWAP_BEHAVIOR,
                         behavior) != EGL_TRUE)
        Logging::logAlways(Logging::Priority::Information, "Core",
                           "Warning: eglSurfaceAttrib() failed (error = %d)", eglGetError());
}

Render* RenderFactoryOpenGL::createRender() {
    // The unique pointer frees the renderer should the next line throw; release() then passes it
    // to the caller.
    auto render = std::make_unique<RenderOpenGL>(provider);
    render->getStateTracker().setBase<GLState::DepthTest>(depthTestEnabled);
    return render.release();
}

} // namespace Mirath::GraphicsEngine
