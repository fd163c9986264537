#pragma once

// A small table of things known by name. It lists them in the order in which they were added, so that a
// generated text is the same on every run and a constant may build on an earlier one. Part of a generator, on
// its thread.

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::EngineModel::CodeGenerator {

template <class T>
class NameTable {
public:
    [[nodiscard]] const T* find(const std::string& name) const {
        const auto entry = locate(entries, name);
        return entry == entries.end() ? nullptr : &entry->second;
    }

    // Adds the name, or replaces what it stood for.
    void set(const std::string& name, T value) {
        const auto entry = locate(entries, name);
        if (entry == entries.end())
            entries.emplace_back(name, std::move(value));
        else
            entry->second = std::move(value);
    }

    [[nodiscard]] auto begin() const { return entries.begin(); }
    [[nodiscard]] auto end() const { return entries.end(); }

private:
    static auto locate(auto& entries, const std::string& name) {
        return std::find_if(entries.begin(), entries.end(),
                            [&](const auto& entry) { return entry.first == name; });
    }

    std::vector<std::pair<std::string, T>> entries;
};

} // namespace Mirath::EngineModel::CodeGenerator
