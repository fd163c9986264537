/*
 * Builds the text that what() returns from kind name, module name and extra information, leaving
 * out an empty module or information. composeMessage also stores the information, and both names
 * come from virtual calls.
 */
#include "core/system/exception_base.h"

namespace Mirath::System {

std::string ExceptionBase::getKindName(unsigned) const {
    return "UndefinedException";
}

std::string ExceptionBase::composeMessage(const std::string& information) {
    additionalInformation = information;
    const std::string kindName = getKindName(kind);
    const std::string moduleName = getModuleName();
    // An empty kind name falls back to the default, so a name always follows "Exception: ".
    std::string text = "Exception: " + (kindName.empty() ? std::string("UndefinedException") : kindName);
    if (!moduleName.empty())
        text += "; Module: " + moduleName;
    if (!information.empty())
        text += "; Additional information: " + information;
    return text;
}

void ExceptionBase::initMessage(const std::string& information) {
    message = composeMessage(information);
}

} // namespace Mirath::System
