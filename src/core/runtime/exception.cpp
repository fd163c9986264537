/*
 * Gives each kind of runtime exception its readable name; a number outside `Kind`, such as 0,
 * yields "UndefinedException".
 */
#include "core/runtime/exception.h"

namespace Mirath::Runtime {

std::string Exception::getKindName(unsigned kind) const {
    switch (kind) {
    case OsError:
        return "OS error";
    case IllegalArgument:
        return "Illegal argument";
    case IllegalState:
        return "Illegal state";
    case Timeout:
        return "Timeout";
    default:
        return "UndefinedException";
    }
}

} // namespace Mirath::Runtime
