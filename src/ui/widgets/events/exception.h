#pragma once

// What the checked accessors of the input events throw.

#include "core/system/exception_base.h"

namespace Mirath::MessageController {

class Exception : public System::ExceptionBase {
public:
    explicit Exception(const std::string& message) : ExceptionBase(0) { initMessage(message); }

    std::string getModuleName() const override { return "Core::MessageController"; }
};

} // namespace Mirath::MessageController
