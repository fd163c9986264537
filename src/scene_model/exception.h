#pragma once

// What every operation of the scene model throws.

#include "core/system/exception_base.h"

namespace Mirath::EngineModel {

class Exception : public System::ExceptionBase {
public:
    explicit Exception(const std::string& additionalInformation) : ExceptionBase(0) {
        initMessage(additionalInformation);
    }

    std::string getModuleName() const override { return "Core::EngineModel"; }
};

} // namespace Mirath::EngineModel
