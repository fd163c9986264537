#pragma once

// The one exception of the shader code generator: every failure of parsing, declaring, linking and
// assembling is reported by throwing it.

#include "scene_model/exception.h"

namespace Mirath::EngineModel::CodeGenerator {

class Exception : public EngineModel::Exception {
public:
    using EngineModel::Exception::Exception;
};

} // namespace Mirath::EngineModel::CodeGenerator
