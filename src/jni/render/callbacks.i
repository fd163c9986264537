// What the renderer calls in Java.

%{
#include "api/render/render_callbacks.h"
%}

%rename(QERenderDataProvider) Qenx::QERenderDataProvider;
%rename(QESurfaceRendererBase) Qenx::SurfaceRenderer;
%feature("director") Qenx::QERenderDataProvider;
%feature("director") Qenx::RenderInterface;
%feature("director") Qenx::SurfaceRenderer;

namespace Qenx {

/**
 * Supplies shader sources by name and keeps linked programs between runs. A subclass overrides all three
 * methods and never calls those of this class. Several render threads may call it.
 */
class QERenderDataProvider {
public:
    /** For subclasses. */
    QERenderDataProvider();
    virtual ~QERenderDataProvider();
    /** The source of a shader that is not built in, or null. */
    virtual jbyteArray loadShaderData(const std::string& name) = 0;
    /** What saveProgram was given for these keys, or null. */
    virtual jbyteArray loadProgram(const std::string& firstKey, const std::string& secondKey) = 0;
    /**
     * Keeps a program. The keys are the shaders' names, so empty the store when sources change; the second
     * key may be a whole source text.
     */
    virtual void saveProgram(const std::string& firstKey, const std::string& secondKey, jbyteArray data) = 0;
    /** The source of a built-in shader, or null. */
    static jbyteArray loadBuiltinShaderData(const std::string& name);
};

/** Draws with OpenGL ES into a layer. Called on the render thread with the context current. */
class RenderInterface {
public:
    /** For subclasses. */
    RenderInterface();
    virtual ~RenderInterface();
    /**
     * Asked before each frame, but asks for no frame itself. False unless overridden, so overriding draw alone draws
     * nothing.
     */
    virtual bool needRedraw();
    /** Draws into the framebuffer that is bound. What it has drawn stays until the next call, stretched after a resize. */
    virtual void draw();
    /** Comes before the first needRedraw. */
    virtual void init();
    /** Comes when another renderer replaces this one, not when its layer ends. */
    virtual void release();
};

/**
 * Draws the frames of a video texture, on the render thread with the context current. A subclass overrides
 * all three methods and never calls those of this class.
 */
class SurfaceRenderer {
public:
    /** For subclasses. */
    SurfaceRenderer();
    virtual ~SurfaceRenderer();
    /** Fills the texture, which is bound as an external one, with the current frame. */
    virtual void onDraw(int textureId) = 0;
    /** Comes before the first onDraw for a texture. */
    virtual void onCreateTexture(int textureId) = 0;
    /** The texture goes, or has got another renderer. */
    virtual void onDestroyTexture() = 0;
};

} // namespace Qenx
