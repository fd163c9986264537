// The camera layer.

%{
#include "api/vi/layer_kinds/layer_camera.h"
%}

%rename(QELayerCamera) Qenx::VILayerCamera;

namespace Qenx {

/** A layer that looks at the others. */
class VILayerCamera : public VILayer {
public:
    /** A perspective camera. */
    VILayerCamera();
    /** What it clears with, as 0xAARRGGBB. */
    void setClearColor(unsigned int color);
};

} // namespace Qenx
