// The canvas, image and surface widgets.

%{
#include "api/ui/widget_canvas.h"
#include "api/ui/widget_image.h"
#include "api/ui/widget_surface.h"
%}

%feature("director") Qenx::WidgetCanvas;
%feature("director") Qenx::WidgetImage;
%feature("director") Qenx::WidgetSurface;

// The export calls the override, so `super.onDraw` must not reach it.
%typemap(javaout) void onDraw {
    if (getClass() == QEWidgetCanvas.class) $jnicall;
  }

KEEPS(setRenderer, renderer)
CALLED_IN_FRAMES(void updateTextureMatrix, )
%typemap(javaconstruct, directorconnect="$imclassname.$javaclazznamedirector_connect(this, swigCPtr, true, true);")
  Qenx::WidgetSurface {
    this($imcall, true);
    $directorconnect
    keep("setRenderer", renderer);
  }

namespace Qenx {

/** A widget whose picture a subclass draws in onDraw, on the UI thread before a frame. Deleted, it keeps its last one. */
class WidgetCanvas : public Widget {
public:
    /** Of this size, with a bitmap of ARGB_8888 or RGB_565. */
    WidgetCanvas(const Vector2f& size, JavaCanvasFormat format);
    virtual ~WidgetCanvas();

    /** Has all of it redrawn, and every canvas below it. */
    virtual void invalidate();
    /** Has this area of it redrawn, which must not be empty, and every canvas below it whole. */
    virtual void invalidate(const Rect& area);
    /** Pixels of the bitmap for each of the widget. An override passes it on to super in this form, never as two floats. */
    virtual void setCanvasScale(const Vector2f& scale);
    /** Calls the other form, and so its override. */
    void setCanvasScale(float x, float y);
    /** Pixels of the bitmap for each of the widget; at first 1 by 1. */
    Vector2f getCanvasScale() const;
    /** Sets the format of its bitmap, ARGB_8888 or RGB_565. All of it is redrawn. */
    void setFormat(JavaCanvasFormat format);
    /** The format of its bitmap. */
    JavaCanvasFormat getFormat() const;
    /**
     * Draws the picture, and must be overridden. It draws in pixels of the whole bitmap, whatever the canvas scale and
     * the area to redraw.
     */
    virtual void onDraw(JavaCanvas canvas) = 0;
    CONTENT_RECT(widget)
};

/**
 * A widget that shows a picture, tinted with its colour; without a picture, a rectangle of that colour. Its getters
 * answer what its setters were given, and do not see animations or a decorator.
 */
class WidgetImage : public Widget {
public:
    /** Of this size and colour, 0xAARRGGBB. */
    WidgetImage(const Vector2f& size, unsigned int color);
    virtual ~WidgetImage();

    /**
     * Shows a bitmap, also a nine-patch, and switches premultiplication on. With recycle the bitmap is recycled when it
     * is no longer needed. Null takes the picture away, but the widget keeps the bitmap until it gets the next one, or
     * ends.
     */
    void setBitmap(JavaBitmap bitmap, bool recycle);
    /**
     * Shows a texture. Unlike QELayerImage it leaves premultiplication alone. Null takes the picture away. The widget
     * keeps the last bitmap of {@link #setBitmap} all the same.
     */
    void setTexture(const Property* texture);
    /** Its colour, as 0xAARRGGBB. */
    void setColor(unsigned int color);
    /** Its colour, as 0xAARRGGBB. */
    unsigned int getColor() const;
    /** How colour and picture combine: a BLEND of {@link QELayerImage}, at first BLEND_MULTIPLY. */
    void setBlendMode(int mode);
    /** The BLEND of {@link QELayerImage}. */
    int getBlendMode() const;
    CONTENT_RECT(widget)
    /** Whether the picture's colours are multiplied with its alpha already; at first not. */
    void setPreMultipliedRGBAEnabled(bool enabled);
    /** Whether the picture's colours are multiplied with its alpha already. */
    bool isPreMultipliedRGBAEnabled() const;
    /** Whether what lies behind shows through; at first it does. */
    void setAlphaBlendingEnabled(bool enabled);
    /** Whether what lies behind shows through. */
    bool isAlphaBlendingEnabled() const;
};

/**
 * A widget that shows the frames of a renderer. Deleted while it is in a tree, it keeps its renderer. Its content rect
 * does nothing without a program of the application's.
 */
class WidgetSurface : public Widget {
public:
    /** Of this size. The widget keeps the renderer. */
    WidgetSurface(const Vector2f& size, SurfaceRenderer& renderer);
    virtual ~WidgetSurface();

    /** Sets who draws the frames. The widget keeps the renderer; null removes it. */
    void setRenderer(SurfaceRenderer* renderer);
    /** Transforms the coordinates of its texture. The renderer may call it from its onDraw. */
    void updateTextureMatrix(const Matrix4f& matrix);
    using Widget::invalidate;
    /** Has the renderer asked for a new frame. */
    virtual void invalidate();
    CONTENT_RECT(widget)
};

} // namespace Qenx

%clear void onDraw, void setRenderer, void updateTextureMatrix;
