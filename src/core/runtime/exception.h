#pragma once

// What the operations of Mirath::Runtime throw.

#include "core/system/exception_base.h"

namespace Mirath::Runtime {

class Exception : public System::ExceptionBase {
public:
    enum Kind : unsigned { OsError = 1, IllegalArgument = 2, IllegalState = 3, Timeout = 4 };

    Exception(unsigned kind, const std::string& additionalInformation) : ExceptionBase(kind) {
        initMessage(additionalInformation);
    }

    std::string getKindName(unsigned kind) const override;
    std::string getModuleName() const override { return "Core::Runtime"; }
};

// A caller handed over a null object; reaches Java as java/lang/NullPointerException.
class NullPointerException : public System::ExceptionBase {
public:
    explicit NullPointerException(const std::string& additionalInformation) : ExceptionBase(0) {
        initMessage(additionalInformation);
    }

    std::string getModuleName() const override { return "Core::Runtime"; }
};

} // namespace Mirath::Runtime
