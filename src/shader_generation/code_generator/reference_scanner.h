#pragma once

// Finds the references in a function's source: "@{Name}" and "@{Name:type}". The text belongs to the caller
// and must outlive the scanner.

#include <cstddef>
#include <string>

namespace Mirath::EngineModel::CodeGenerator {

class ReferenceScanner {
public:
    explicit ReferenceScanner(const std::string& text) : text(text) {}
    explicit ReferenceScanner(std::string&&) = delete;

    // Moves to the next reference; false when there is none.
    bool next();

    // The reference found last. Its type text has a meaning only when it is typed.
    [[nodiscard]] std::size_t getStart() const { return start; }
    [[nodiscard]] std::size_t getEnd() const { return searchPosition; }
    [[nodiscard]] const std::string& getName() const { return name; }
    [[nodiscard]] const std::string& getTypeText() const { return typeText; }
    [[nodiscard]] bool isTyped() const { return typed; }

private:
    const std::string& text;
    std::size_t searchPosition = 0;
    std::size_t start = 0;
    std::string name;
    std::string typeText;
    bool typed = false;
};

} // namespace Mirath::EngineModel::CodeGenerator
