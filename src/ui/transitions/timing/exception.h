#pragma once

// What the interpolators, key animators and meshes of page transitions throw.

#include "core/system/exception_base.h"

namespace Mirath::Animation {

class Interpolator;

class Exception : public System::ExceptionBase {
public:
    enum Kind : unsigned { IllegalState = 1, InvalidArgument = 2 };

    Exception() : Exception(0, {}) {}
    Exception(unsigned kind, const std::string& information) : ExceptionBase(kind) {
        initMessage(information);
    }
    // Names the interpolator's settings before the message.
    Exception(const Interpolator* interpolator, unsigned kind, const std::string& message);

    std::string getKindName(unsigned kind) const override;
    std::string getModuleName() const override { return "Core::Animation"; }
};

} // namespace Mirath::Animation
