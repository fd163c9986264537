// The camera layer.

%{
#include "api/vi/layer_kinds/layer_camera.h"
%}

%rename(QELayerCamera) Qenx::VILayerCamera;

%typemap(javacode) Qenx::VILayerCamera %{
  /** The clear colour's alpha is multiplied with the surface's opacity. */
  public static final int SURFACE_ALPHA_MULTIPLY = 0;
  /** The surface's opacity takes the place of the clear colour's alpha. */
  public static final int SURFACE_ALPHA_REPLACE = 1;
  /** The clear colour keeps its alpha. */
  public static final int SURFACE_ALPHA_IGNORE = 2;
%}

namespace Qenx {

/**
 * A layer that looks at the others, and draws the materials of its technic. It is placed as any layer is. It takes no
 * children, unless it is a surface's default camera. Its setName also sets the technic name. Its property
 * "QEBatchingEnabled" switches batching on: see {@link QEBatchingGroupProperty}.
 *
 * <p>A new camera shows layers upright in a texture, and upside down in a window: a negative {@link #setFovY} turns the
 * picture over. A projection copied from a surface's default camera does the reverse.
 */
class VILayerCamera : public VILayer {
public:
    /** A perspective camera. */
    VILayerCamera();

    /**
     * Sets its projection. The matrix decides whether the camera is perspective or orthographic. Angle, planes and
     * edges are read back from it after every change, so their getters answer rounded values.
     */
    void setProjection(const Matrix4f& matrix);
    /** Its projection. */
    Matrix4f getProjection() const;
    /** The vertical angle of view, in radians. An orthographic camera ignores it. */
    void setFovY(float radians);
    /** The vertical angle of view, in radians. */
    float getFovY() const;
    /** The width of the view over its height. An orthographic camera ignores it. */
    void setAspect(float aspect);
    /** The width of the view over its height. */
    float getAspect() const;
    /** The distance of the near plane. */
    void setZNear(float distance);
    /** The distance of the near plane. */
    float getZNear() const;
    /** The distance of the far plane. */
    void setZFar(float distance);
    /** The distance of the far plane. */
    float getZFar() const;
    /** The left edge of an orthographic view. A perspective camera ignores it. */
    void setLeft(float left);
    /** The left edge of an orthographic view; NaN for a perspective one. */
    float getLeft() const;
    /** The right edge of an orthographic view. A perspective camera ignores it. */
    void setRight(float right);
    /** The right edge of an orthographic view; NaN for a perspective one. */
    float getRight() const;
    /** The top edge of an orthographic view. A perspective camera ignores it. */
    void setTop(float top);
    /** The top edge of an orthographic view; NaN for a perspective one. */
    float getTop() const;
    /** The bottom edge of an orthographic view. A perspective camera ignores it. */
    void setBottom(float bottom);
    /** The bottom edge of an orthographic view; NaN for a perspective one. */
    float getBottom() const;
    /** From the camera to the plane z = 0, on which layers lie. */
    float getDistance() const;

    /**
     * The area that it draws into, in pixels from the window's <b>bottom</b> left corner. It clears outside it too,
     * unless scissors are on.
     */
    void setViewport(const Vector2f& position, const Vector2f& size);
    /** The bottom left corner of the area that it draws into, in pixels. */
    Vector2f getViewportPosition() const;
    /** The size of the area that it draws into, in pixels. */
    Vector2f getViewportSize() const;
    /** The ray from the near plane through a pixel of the viewport, counted from its top left corner. */
    Ray getRay(const Vector2f& point) const;
    /** The scissors rectangle, in pixels from the window's <b>bottom</b> left corner. */
    void setScissorsRect(const Vector2f& position, const Vector2f& size);
    /** The bottom left corner of the scissors rectangle, in pixels. */
    Vector2f getScissorsPosition() const;
    /** The size of the scissors rectangle, in pixels. */
    Vector2f getScissorsSize() const;
    /** Whether it draws and clears only inside the scissors rectangle. */
    void setScissors(bool enabled);
    /** Whether it draws and clears only inside the scissors rectangle. */
    bool isScissorsEnabled() const;

    /**
     * What it clears with, as 0xAARRGGBB: at first white, or for a default camera 0, which is transparent. It shines
     * through pages that fade into each other.
     */
    void setClearColor(unsigned int color);
    /** What it clears with, as 0xAARRGGBB. */
    unsigned int getClearColor() const;
    /** Whether it clears the colours before it draws. */
    void setClearColorEnabled(bool enabled);
    /** Whether it clears the colours before it draws. */
    bool isClearColorEnabled() const;
    /** Whether it clears the depth buffer before it draws. */
    void setClearDepth(bool enabled);
    /** Whether it clears the depth buffer before it draws. */
    bool isClearDepthEnabled() const;
    /** Whether it clears the stencil buffer before it draws. */
    void setClearStencil(bool enabled);
    /** Whether it clears the stencil buffer before it draws. */
    bool isClearStencilEnabled() const;
    /** What it clears the stencil buffer with. */
    void setClearStencilValue(int value);
    /** What it clears the stencil buffer with. */
    int getClearStencilValue() const;
    /** Whether the clear colour is multiplied with its alpha first. */
    void enableClearColorPremultiply(bool enabled);
    /** Whether the clear colour is multiplied with its alpha first. */
    bool isClearColorPremultiply() const;
    /** How the surface's opacity enters the clear colour: one of the SURFACE_ALPHA constants. */
    void setSurfaceAlphaApplyMode(int mode);
    /** How the surface's opacity enters the clear colour: one of the SURFACE_ALPHA constants. */
    int getSurfaceAlphaApplyMode() const;

    /** Whether it skips layers outside its view; at first not. It pays where there are many, as in a long list. */
    void setFrustumCulling(bool enabled);
    /** Whether it skips layers outside its view. */
    bool isFrustumCullingEnabled() const;
    /** Sets its place in the order of the cameras, taken as unsigned: higher priorities draw first. */
    void setPriority(unsigned int priority);
    /** Its place in the order of the cameras: higher priorities draw first. */
    unsigned int getPriority() const;
    /**
     * Sets the technic whose materials it draws. At first it is "default", so that a new camera draws all plain layers
     * once more: give it a technic or a visibility mask of its own.
     */
    void setTechnicName(const std::string& name);
    /** The technic whose materials it draws. */
    std::string getTechnicName() const;
    /** Has it draw into this target, which it shares, in place of the window. */
    void setRenderTarget(const RenderTarget& target);
    /** A new object that shares its target, or null. */
    RenderTarget getRenderTarget() const;
};

} // namespace Qenx
