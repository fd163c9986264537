#pragma once

// The trees of layers, widgets and bones are walked by recursion, so they may be only as deep as a thread's
// stack allows.

#include "ui/base/exception.h"

#include <cstddef>

namespace Mirath::UIEngine {

// `childrenOf(node)` gives a range of pointers.
template <typename Node, typename ChildrenOf>
void checkTreeLevels(const Node& subtree, std::size_t levelsAbove, const ChildrenOf& childrenOf) {
    constexpr std::size_t mostLevels = 512;
    if (levelsAbove >= mostLevels)
        throw Exception("The tree would be deeper than 512 levels");
    for (const auto& child : childrenOf(subtree))
        checkTreeLevels(*child, levelsAbove + 1, childrenOf);
}

} // namespace Mirath::UIEngine
