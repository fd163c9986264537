/*
 * Turns the renderer's exception kinds into readable names.
 */
#include "renderer/exception.h"

#include <array>

namespace Mirath::GraphicsEngine {

std::string Exception::getKindName(unsigned kind) const {
    static constexpr std::array names{"Illegal state",        "Invalid argument",   "Device Error",
                                      "Error Create Context", "Error Make Current", "Load Error",
                                      "NullArgument",         "InvalidOperation",   "ArgumentOutOfRange"};
    // The table follows the order of Kind, which starts at 1: kind 3 reads names[2]. 0 and numbers
    // above 9 go to the base class.
    return kind >= 1 && kind <= names.size() ? names[kind - 1] : ExceptionBase::getKindName(kind);
}

} // namespace Mirath::GraphicsEngine
