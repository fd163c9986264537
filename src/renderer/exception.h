/*
 * Declares the renderer's exception, which carries a numbered kind and a message and can name its
 * kind and module.
 */
#pragma once

// What the renderer, its contexts and its GPU caches throw.

#include "core/system/exception_base.h"

namespace Mirath::GraphicsEngine {

class Exception : public System::ExceptionBase {
public:
    // Each value is one more than its index in the table of getKindName(), so a new kind goes at
    // the end of both.
    enum Kind : unsigned {
        IllegalState = 1,
        InvalidArgument = 2,
        DeviceError = 3,
        ErrorCreateContext = 4,
        ErrorMakeCurrent = 5,
        LoadError = 6,
        NullArgument = 7,
        InvalidOperation = 8,
        ArgumentOutOfRange = 9
    };

    Exception(unsigned kind, const std::string& message) : ExceptionBase(kind) { initMessage(message); }

    std::string getKindName(unsigned kind) const override;
    std::string getModuleName() const override { return "Core::GraphicsEngine"; }
};

} // namespace Mirath::GraphicsEngine
