// Cameras, and the targets that they draw into.

%{
#include "api/render/camera.h"
%}

%typemap(javacode) Qenx::RenderTarget %{
  /** The colours. */
  public static final int ATTACHMENT_POINT_COLOR_0 = 0;
  /** The colours, in place of any at a point below 1. */
  public static final int ATTACHMENT_POINT_COLOR_1 = 1;
  /** The colours, in place of any at a point below 2. */
  public static final int ATTACHMENT_POINT_COLOR_2 = 2;
  /** The colours, in place of any at a point below 3. */
  public static final int ATTACHMENT_POINT_COLOR_3 = 3;
  /** The colours, in place of any at a point below 4. */
  public static final int ATTACHMENT_POINT_COLOR_4 = 4;
  /** The colours, in place of any at a point below 5. */
  public static final int ATTACHMENT_POINT_COLOR_5 = 5;
  /** The colours, in place of any at a point below 6. */
  public static final int ATTACHMENT_POINT_COLOR_6 = 6;
  /** The colours, in place of any at a point below 7. */
  public static final int ATTACHMENT_POINT_COLOR_7 = 7;
  /** The depth buffer. */
  public static final int ATTACHMENT_POINT_DEPTH = 8;
  /** The stencil buffer. */
  public static final int ATTACHMENT_POINT_STENCIL = 9;
  /** Depth and stencil in one buffer. */
  public static final int ATTACHMENT_POINT_DEPTH_STENCIL = 10;

  /** One sample for each pixel. */
  public static final int ANTI_ALIASING_NONE = 0;
  /** Four samples for each pixel, where the driver can. */
  public static final int ANTI_ALIASING_FOUR_SAMPLES = 1;
  /** Two samples for each pixel, where the driver can. */
  public static final int ANTI_ALIASING_TWO_SAMPLES = 2;
%}

namespace Qenx {

/**
 * An attachment that only the renderer sees, for depth or stencil values. Of the formats of {@link QETextureProperty}
 * only INTERNAL_FORMAT_DEPTH_16, INTERNAL_FORMAT_STENCIL_8 and INTERNAL_FORMAT_DEPTH_24_STENCIL_8 give a picture.
 */
class RenderBuffer {
public:
    /** For 16 bits of depth. */
    RenderBuffer();
    /** Of an INTERNAL_FORMAT of QETextureProperty. */
    RenderBuffer(unsigned int internalFormat);
    /** The INTERNAL_FORMAT that it was made with. */
    unsigned int getInternalFormat() const;
};

/**
 * Attachments of one size. The colour points are one attachment, and the highest that is used wins; points
 * outside 0 to 10 are ignored.
 */
class RenderTarget {
public:
    /** One pixel, without attachments. Only a QERenderTargetToTexture is drawn into. */
    RenderTarget();
    /** Puts a level of the texture at an ATTACHMENT_POINT. */
    void attachTexture2D(int point, const Texture2DAttachmentProperty& texture, unsigned int level);
    /** Puts the buffer at an ATTACHMENT_POINT. */
    void attachRenderBuffer(int point, const RenderBuffer& buffer);
    /** Frees an ATTACHMENT_POINT. */
    void detach(int point);
    /** Sets the size of all attachments in pixels; at least 1 by 1. */
    void setSize(int width, int height);
    /** Its width in pixels. */
    unsigned int getWidth() const;
    /** Its height in pixels. */
    unsigned int getHeight() const;
    /** Sets the ANTI_ALIASING. */
    void setAntiAliasingType(unsigned int type);
    /** The ANTI_ALIASING. */
    unsigned int getAntiAliasingType() const;
    GET_HANDLE
};

/** A target whose attachments receive what a camera draws. */
class RenderTargetToTexture : public RenderTarget {
public:
    /** One pixel, without attachments. */
    RenderTargetToTexture();
};

/** A camera of a scene. No method of the library takes one: layers have QELayerCamera. */
class Camera {
public:
    /** With a perspective projection and the technic name default; clears to white. */
    Camera();
    GET_HANDLE
    /** The camera draws the materials whose technic name is this one. */
    std::string getTechnicName() const;
    /** Chooses the materials that are drawn. */
    void setTechnicName(const std::string& name);
    /** The projection. */
    Matrix4f getProjection() const;
    /** Sets the projection. */
    void setProjection(const Matrix4f& matrix);
    /** Where the camera stands. */
    Matrix4f getWorldTransformation() const;
    /** Sets where the camera stands. */
    void setWorldTransformation(const Matrix4f& matrix);
    /** Sets the part of the target that is drawn into, in pixels. */
    void setViewport(const Vector2f& position, const Vector2f& size);
    /** The corner of the viewport, in pixels. */
    Vector2f getViewportPosition() const;
    /** The size of the viewport, in pixels. */
    Vector2f getViewportSize() const;
    /** Sets the rectangle that drawing is cut to, in pixels. */
    void setScissorsRect(const Vector2f& position, const Vector2f& size);
    /** The corner of the scissors, in pixels. */
    Vector2f getScissorsPosition() const;
    /** The size of the scissors, in pixels. */
    Vector2f getScissorsSize() const;
    /** Sets whether drawing is cut to the scissors. */
    void setScissors(bool enabled);
    /** Whether drawing is cut to the scissors. */
    bool isScissorsEnabled() const;
    /** Sets what it clears with, as 0xAARRGGBB. */
    void setClearColor(unsigned int color);
    /** What it clears with, as 0xAARRGGBB. */
    unsigned int getClearColor() const;
    /** Sets whether colours are cleared first. */
    void setClearColorEnabled(bool enabled);
    /** Whether colours are cleared first. */
    bool isClearColorEnabled() const;
    /** Sets whether depth is cleared first. */
    void setClearDepth(bool enabled);
    /** Whether depth is cleared first. */
    bool isClearDepthEnabled() const;
    /** Sets whether the stencil is cleared first. */
    void setClearStencil(bool enabled);
    /** Whether the stencil is cleared first. */
    bool isClearStencilEnabled() const;
    /** Sets whether what lies outside the view is skipped. */
    void setFrustumCulling(bool enabled);
    /** Whether what lies outside the view is skipped. */
    bool isFrustumCullingEnabled() const;
    /** From the camera to the plane z = 0. */
    float getDistance() const;
    /** The box of the camera's node. */
    Box3f getBoundingBox() const;
    /** Taken as unsigned; higher priorities are drawn first. */
    void setPriority(unsigned int priority);
    /** Higher priorities are drawn first. */
    long long getPriority() const;
    /** Only what shares a bit with the mask is drawn. */
    void setObjectVisibilityMask(long long mask);
    /** Only what shares a bit with the mask is drawn. */
    long long getObjectVisibilityMask() const;
    /** Draws there instead of into the window. */
    void setRenderTarget(const RenderTarget& target);
    /** A new object for the camera's target, or null. */
    RenderTarget getRenderTarget() const;
};

} // namespace Qenx
