/*
 * Splits GLSL text into tokens by moving a single position forward through it. Tokens are read
 * with the blanks and comments on both sides, so a caller can peek at the next significant
 * character right after one. Reading at the end yields a null character instead of failing.
 */
#include "shader_generation/code_generator/token_reader.h"

#include "shader_generation/code_generator/exception.h"

#include <algorithm>
#include <cstring>

namespace Mirath::EngineModel::CodeGenerator {

// The null character that `peekChar` gives at the end is in none of these ranges, which ends the
// loop in `readToken`.
bool TokenReader::isIdentifierChar() const {
    const char c = peekChar();
    return c == '_' || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
}

void TokenReader::skipBlanks() {
    while (!atEnd()) {
        if (text.compare(position, 2, "//") == 0)
            skipComment("\n", "Unterminated single line comment detected");
        else if (text.compare(position, 2, "/*") == 0)
            skipComment("*/", "Unterminated multi line comment detected");
        else if (text[position] == ' ' || (text[position] >= '\t' && text[position] <= '\r'))
            ++position;
        else
            return;
    }
}

void TokenReader::skipComment(const char* end, const char* unterminated) {
    const std::size_t found = text.find(end, position + 2);
    if (found == std::string::npos)
        throw Exception(unterminated);
    position = found + std::strlen(end);
}

// At the end of the text the token is one null character, not an empty string.
std::string TokenReader::readToken() {
    skipBlanks();
    std::string token(1, getChar());
    while (isIdentifierChar())
        token += getChar();
    skipBlanks();
    return token;
}

std::string TokenReader::readUntil(char stop) {
    // `substr` throws for a start beyond the text, hence the clamp.
    const std::size_t start = std::min(position, text.size());
    position = std::min(text.find(stop, start), text.size());
    return text.substr(start, position - start);
}

bool TokenReader::isConstKeyword(const std::string& word) {
    return word == "const";
}

bool TokenReader::isParameterQualifier(const std::string& word) {
    return word == "in" || word == "out" || word == "inout";
}

bool TokenReader::isPrecisionQualifier(const std::string& word) {
    return word == "lowp" || word == "mediump" || word == "highp";
}

} // namespace Mirath::EngineModel::CodeGenerator
