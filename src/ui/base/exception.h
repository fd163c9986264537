#pragma once

// What layers, widgets, surfaces, animations, text and geometry generators throw when a check fails.

#include "core/system/exception_base.h"

namespace Mirath::UIEngine {

class Exception : public System::ExceptionBase {
public:
    explicit Exception(const std::string& message) : ExceptionBase(0) { initMessage(message); }

    std::string getModuleName() const override { return "Core::UIEngine"; }
};

} // namespace Mirath::UIEngine
