#pragma once

// What a failing operation of the shader code toolkit says, for comparisons in tests.

#include "shader_generation/code_generator/exception.h"

#include <string>

namespace Mirath::EngineModel::CodeGenerator {

// The information of the exception that `operation` throws; "no error" when it throws none.
std::string errorOf(const auto& operation) {
    try {
        static_cast<void>(operation());
    } catch (const Exception& exception) {
        return exception.getAdditionalInformation();
    }
    return "no error";
}

} // namespace Mirath::EngineModel::CodeGenerator
