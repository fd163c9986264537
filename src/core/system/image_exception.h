#pragma once

// What colours, images and the readers of image files throw. It lives here because colours do.

#include "core/system/exception_base.h"

namespace Mirath::Image {

class Exception : public System::ExceptionBase {
public:
    enum Kind : unsigned {
        IncompatibleFormat = 1,
        BadStream = 2,
        NotReadableStream = 3,
        NotWritableStream = 4,
        FormatError = 5,
        IllegalState = 6,
        MemoryError = 7,
        SingleImage = 8,
        NotImplemented = 9,
        ImpossibleConversion = 101
    };

    explicit Exception(const std::string& additionalInformation) : Exception(0, additionalInformation) {}
    // Logs the failure, too.
    Exception(unsigned kind, const std::string& additionalInformation);

    std::string getKindName(unsigned kind) const override;
    std::string getModuleName() const override { return "Core::Image"; }
};

} // namespace Mirath::Image
