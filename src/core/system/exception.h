/*
 * A concrete exception that composes its message in its own constructor body, where its override
 * of getModuleName is already in force.
 */
#pragma once

// What the operations of Mirath::System throw.

#include "core/system/exception_base.h"

namespace Mirath::System {

class Exception : public ExceptionBase {
public:
    Exception() : Exception(std::string()) {}
    explicit Exception(const std::string& additionalInformation) : ExceptionBase(0) {
        initMessage(additionalInformation);
    }

    std::string getModuleName() const override { return "Core::System"; }
};

} // namespace Mirath::System
