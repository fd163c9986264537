#pragma once

// The list of yes-or-no states that each widget owns. UI thread only.

#include <cstdint>
#include <vector>

namespace Mirath::UIEngine {

class StatesItem {
public:
    // The kinds that widgets set; applications may use any other.
    enum Kind : uint32_t { Hovered = 2, Created = 6 };

    StatesItem(uint32_t kind, bool flag) : kind(kind), flag(flag) {}
    StatesItem(const StatesItem&) = default;
    StatesItem& operator=(const StatesItem&) = default;
    virtual ~StatesItem() = default;

    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::UIEngine::StatesItem"; }

    uint32_t kind;
    bool flag;
};

class States {
public:
    virtual ~States() = default;

    [[nodiscard]] const std::vector<StatesItem>& getStates() const { return items; }
    // Answers whether the list has changed. The same items in another order are no change.
    bool setStates(const std::vector<StatesItem>& newItems);

    virtual void onStatesChanged(const std::vector<StatesItem>& /*items*/) {}
    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::UIEngine::States"; }

private:
    std::vector<StatesItem> items;
};

} // namespace Mirath::UIEngine
