#pragma once

// Textures that Java knows count what their pictures take until nobody has them any more, whether a layer, a
// material or a filter is the last. What is drawn into counts by itself. Any thread.

#include "api/base/counted.h"
#include "api/render/handles.h"

namespace Qenx {

// For one that the engine has made, with its picture. Empty for an empty pointer. Those that the application
// makes are `Counted`.
[[nodiscard]] SmartPtr<EngineModel::Property> countTexture(const SmartPtr<EngineModel::Property>& texture);

} // namespace Qenx
