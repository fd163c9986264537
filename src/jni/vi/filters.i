// Filters and their passes.

%{
#include "api/vi/filter.h"
%}

namespace Qenx {

/** One step of a filter. */
class FilterPass {};

/** Passes through which the picture of a layer goes. */
class Filter {};

} // namespace Qenx
