// The image layer.

%{
#include "api/vi/layer_kinds/layer_image.h"
%}

%rename(QELayerImage) Qenx::VILayerImage;

namespace Qenx {

/** A layer that shows a picture, tinted with its colour. Without a picture it is a rectangle of that colour. */
class VILayerImage : public VILayer {
public:
    /** Without a picture. */
    VILayerImage();
    /** Its colour, as 0xAARRGGBB. */
    void setColor(unsigned int color);
    /** Shows a texture, and switches premultiplication on. Null takes the picture away. */
    void setTexture(const Property* texture);
};

} // namespace Qenx
