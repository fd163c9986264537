/*
 * Builds the text and kind names of the exceptions thrown by the timing code.
 */
#include "ui/transitions/timing/exception.h"

#include "ui/transitions/timing/interpolator.h"

namespace Mirath::Animation {

// The pointer is dereferenced unchecked, so it must not be null; an empty message leaves out the
// suffix.
Exception::Exception(const Interpolator* interpolator, unsigned kind, const std::string& message)
    : Exception(kind, "InterpolatorException, " + interpolator->describe() +
                          (message.empty() ? "" : "; Additional message: " + message)) {}

std::string Exception::getKindName(unsigned kind) const {
    switch (kind) {
    case IllegalState:
        return "Illegal state";
    case InvalidArgument:
        return "Invalid argument";
    default:
        // Kind 0, from the default constructor, ends here.
        return {};
    }
}

} // namespace Mirath::Animation
