// The image layer.

%{
#include "api/vi/layer_kinds/layer_image.h"
%}

%rename(QELayerImage) Qenx::VILayerImage;

%typemap(javacode) Qenx::VILayerImage %{
  /** The colour is added to the picture, channel by channel. */
  public static final int BLEND_ONE = 0;
  /** The picture lies over the colour, which shows where the picture is transparent. */
  public static final int BLEND_ADD = 1;
  /** The picture is multiplied with the colour, so white leaves it as it is. A new layer has this mode. */
  public static final int BLEND_MULTIPLY = 2;
%}

namespace Qenx {

/** A layer that shows a picture, tinted with its colour. Without a picture it is a rectangle of that colour. */
class VILayerImage : public VILayer {
public:
    /** Without a picture. */
    VILayerImage();
    /** Sets its colour, as 0xAARRGGBB; at first white. */
    void setColor(unsigned int color);
    /** Its colour, as 0xAARRGGBB. */
    unsigned int getColor() const;
    /** How colour and picture combine: one of the BLEND constants. */
    void setBlendMode(int mode);
    /** How colour and picture combine: one of the BLEND constants. */
    int getBlendMode() const;
    /** Whether what lies behind shows through. */
    void setAlphaBlendingEnabled(bool enabled);
    /** Whether what lies behind shows through. */
    bool isAlphaBlendingEnabled() const;
    /** Whether the picture's colours are multiplied with its alpha already. */
    void setPreMultipliedRGBAEnabled(bool enabled);
    /** Whether the picture's colours are multiplied with its alpha already. */
    bool isPreMultipliedRGBAEnabled() const;
    /**
     * Shows a texture, which many layers may share, and switches premultiplication on. Null takes the picture away. The
     * layer keeps the last bitmap of {@link #setBitmap} all the same.
     */
    void setTexture(const Property* texture);
    /**
     * Shows a bitmap, also a nine-patch, and switches premultiplication on. With recycle the bitmap is recycled when it
     * is no longer needed, unless it is refused. Null takes the picture away, but the layer keeps the bitmap until it
     * gets the next one, or ends.
     */
    void setBitmap(JavaBitmap bitmap, bool recycle);
    CONTENT_RECT(layer)
};

} // namespace Qenx
