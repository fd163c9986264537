/*
 * Walks through a text from one `@{` to the next, keeping the position after the last reference as
 * the start of the next search.
 */
#include "shader_generation/code_generator/reference_scanner.h"

#include "shader_generation/code_generator/exception.h"

namespace Mirath::EngineModel::CodeGenerator {

bool ReferenceScanner::next() {
    const std::size_t found = text.find("@{", searchPosition);
    if (found == std::string::npos) {
        searchPosition = text.size();
        return false;
    }
    start = found;

    const std::size_t nameStart = start + 2;
    const std::size_t nameEnd = text.find_first_of(":}", nameStart);
    if (nameEnd == std::string::npos)
        throw Exception("Unterminated reference detected");
    // In `@{C:vec3}` at 0 the name ends at 3, the type text takes 4 to 7, and the next search
    // starts at 9.
    name = text.substr(nameStart, nameEnd - nameStart);
    typed = text[nameEnd] == ':';
    if (!typed) {
        searchPosition = nameEnd + 1;
        return true;
    }

    const std::size_t typeEnd = text.find('}', nameEnd);
    if (typeEnd == std::string::npos)
        throw Exception("Unterminated typed reference detected");
    typeText = text.substr(nameEnd + 1, typeEnd - nameEnd - 1);
    searchPosition = typeEnd + 1;
    return true;
}

} // namespace Mirath::EngineModel::CodeGenerator
