#pragma once

// What an operation says when it refuses its arguments.

#include "core/system/exception_base.h"

#include <string>

namespace Mirath::System {

std::string refusalOf(auto operation) {
    try {
        operation();
    } catch (const ExceptionBase& exception) {
        return exception.getAdditionalInformation();
    }
    return "nothing was thrown";
}

} // namespace Mirath::System
