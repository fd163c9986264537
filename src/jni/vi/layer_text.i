// The text layer.

%{
#include "api/vi/layer_kinds/layer_text.h"
%}

%rename(QELayerText) Qenx::VILayerText;
%rename(setTextSizeNative) Qenx::VILayerText::setTextSize;
%javamethodmodifiers Qenx::VILayerText::setTextSize "private";

%typemap(javacode) Qenx::VILayerText %{
  /** Lines begin on the side from which their script is read. */
  public static final int GRAVITY_AUTO = 0;
  /** Lines stand at the left edge. */
  public static final int GRAVITY_LEFT = 1;
  /** Lines stand at the right edge. */
  public static final int GRAVITY_RIGHT = 2;
  /** Each line is centred. */
  public static final int GRAVITY_CENTER_HORIZONTAL = 3;
  /** The text stands at the top. */
  public static final int GRAVITY_TOP = 4;
  /** The text stands at the bottom. */
  public static final int GRAVITY_BOTTOM = 8;
  /** The text is centred between top and bottom. */
  public static final int GRAVITY_CENTER_VERTICAL = 12;

  /** The size of its letters, in pixels. */
  public void setTextSize(float size) {
    setTextSizeNative(size);
  }
%}

namespace Qenx {

/**
 * A layer that shows a text, in either direction of writing. Lines wrap at the layer's width, up to
 * {@link #setMaxLinesCount}; a text that is cut ends in an ellipsis.
 */
class VILayerText : public VILayer {
public:
    /** Without a text. */
    VILayerText();
    /** With the position and size of the rectangle. */
    VILayerText(const Rect& bounds);

    /** Sets the text that it shows. */
    void setText(const std::string& text);
    /** The text that it shows. */
    std::string getText() const;
    void setTextSize(float size);
    /** The size of its letters, in pixels; at first 10. */
    float getTextSize() const;
    /** Its font; null returns to the default one. */
    void setTypeface(const Typeface* typeface);
    /** A new object that shares its font. */
    Typeface getTypeface() const;
    /** The font that a new layer has. */
    static Typeface getTypefaceDefault();
    /** The colour of its letters, as 0xAARRGGBB; at first black. */
    void setTextColor(unsigned int color);
    /** The colour of its letters, as 0xAARRGGBB. */
    unsigned int getTextColor() const;
    /** How many lines it shows at most; at first 1. With 0 there is no limit. */
    void setMaxLinesCount(unsigned int count);
    /** How many lines it shows at most. */
    unsigned int getMaxLinesCount() const;
    /** Where the text stands in the layer: a horizontal and a vertical GRAVITY, joined with |. */
    void setTextGravity(int gravity);
    /** Where the text stands in the layer: a horizontal and a vertical GRAVITY, joined with |. */
    int getTextGravity() const;

    /** Highlights a range of the text, counted in chars. */
    void setTextSelection(unsigned int start, unsigned int length);
    /** The colour of selected letters, as 0xAARRGGBB, under that of the selection. */
    void setSelectionTextColor(unsigned int color);
    /** The colour of selected letters, as 0xAARRGGBB, under that of the selection. */
    unsigned int getSelectionTextColor() const;
    /** The colour that is laid over selected letters, as 0xAARRGGBB. */
    unsigned int getSelectionBackgroundColor() const;

    /**
     * Sets the shadow's offset in pixels, its colour as 0xAARRGGBB, its radius of 0 to 25 and its thickness of 0 to 1.
     * A radius or thickness that is refused changes none.
     */
    void setShadow(const Vector2f& offset, unsigned int color, float radius, float thickness);
    /** How far the shadow is blurred, in pixels: 0 to 25. Below 1 there is no shadow. */
    void setShadowRadius(float radius);
    /** How far the shadow is blurred, in pixels. */
    float getShadowRadius() const;
    /** How dense the shadow is: 0 to 1. */
    void setShadowThickness(float thickness);
    /** How dense the shadow is. */
    float getShadowThickness() const;
    /** The colour of the shadow, as 0xAARRGGBB. */
    void setShadowColor(unsigned int color);
    /** The colour of the shadow, as 0xAARRGGBB. */
    unsigned int getShadowColor() const;
    /** Where the shadow lies from the letters, in pixels. */
    void setShadowOffset(const Vector2f& offset);
    /** Where the shadow lies from the letters, in pixels. */
    Vector2f getShadowOffset() const;
};

} // namespace Qenx
