#pragma once

// The indices and vertex streams of a mesh or a pose target, as they lie in a binary scene file.

#include "scene_import/binary/scene3d_binary_reader.h"

namespace Mirath::ModelImporter {

// An empty pointer for a block that is cut short or not valid. Codes and indices are not held against what
// the renderer can draw.
[[nodiscard]] SmartPtr<EngineModel::Geometry> readGeometry(Scene3DBinaryParser::Scene3DBinaryReader& reader);

} // namespace Mirath::ModelImporter
