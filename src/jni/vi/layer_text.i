// The text layer.

%{
#include "api/vi/layer_kinds/layer_text.h"
%}

%rename(QELayerText) Qenx::VILayerText;
%rename(setTextSizeNative) Qenx::VILayerText::setTextSize;
%javamethodmodifiers Qenx::VILayerText::setTextSize "private";

%typemap(javacode) Qenx::VILayerText %{
  /** The size of its letters, in pixels. */
  public void setTextSize(float size) {
    setTextSizeNative(size);
  }
%}

namespace Qenx {

/** A layer that shows a text. */
class VILayerText : public VILayer {
public:
    /** Without a text. */
    VILayerText();
    /** With the position and size of the rectangle. */
    VILayerText(const Rect& bounds);
    /** What it shows. */
    void setText(const std::string& text);
    void setTextSize(float size);
};

} // namespace Qenx
