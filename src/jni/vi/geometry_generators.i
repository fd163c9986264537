// What gives layers their shapes.

%{
#include "api/vi/geometry_generator.h"
%}

namespace Qenx {

/** Gives a layer its shape. */
class GeometryGenerator {};

} // namespace Qenx
