#pragma once

// Reads GLSL text token by token, as far as function signatures need it. The text belongs to the caller and
// must outlive the reader.

#include <cstddef>
#include <string>

namespace Mirath::EngineModel::CodeGenerator {

class TokenReader {
public:
    explicit TokenReader(const std::string& text, std::size_t position = 0)
        : text(text), position(position) {}
    explicit TokenReader(std::string&&, std::size_t = 0) = delete;

    [[nodiscard]] std::size_t getPosition() const { return position; }

    // The character at the position; 0 at the end of the text.
    [[nodiscard]] char peekChar() const { return atEnd() ? '\0' : text[position]; }
    // The same, and moves past it.
    char getChar() { return atEnd() ? '\0' : text[position++]; }

    // Whether a name may hold the character at the position.
    [[nodiscard]] bool isIdentifierChar() const;

    // Moves past blanks and comments.
    void skipBlanks();

    // One character, whatever it is, with the identifier characters that follow it, and the blanks around.
    std::string readToken();

    // What comes before `stop`, or the rest of the text where there is none. `stop` stays unread.
    std::string readUntil(char stop);

    [[nodiscard]] static bool isConstKeyword(const std::string& word);
    [[nodiscard]] static bool isParameterQualifier(const std::string& word);
    [[nodiscard]] static bool isPrecisionQualifier(const std::string& word);

private:
    [[nodiscard]] bool atEnd() const { return position >= text.size(); }
    void skipComment(const char* end, const char* unterminated);

    const std::string& text;
    std::size_t position;
};

} // namespace Mirath::EngineModel::CodeGenerator
