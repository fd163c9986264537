#pragma once

// The trees of layers, widgets, bones and animations are walked by recursion, so they may be only as deep as
// a thread's stack allows.

#include "ui/base/exception.h"

#include <cstddef>

namespace Mirath::UIEngine {

inline void checkTreeLevel(std::size_t levelsAbove) {
    constexpr std::size_t mostLevels = 512;
    if (levelsAbove >= mostLevels)
        throw Exception("The tree would be deeper than 512 levels");
}

// `childrenOf(node)` gives a range of pointers.
template <typename Node, typename ChildrenOf>
void checkTreeLevels(const Node& subtree, std::size_t levelsAbove, const ChildrenOf& childrenOf) {
    checkTreeLevel(levelsAbove);
    for (const auto& child : childrenOf(subtree))
        checkTreeLevels(*child, levelsAbove + 1, childrenOf);
}

} // namespace Mirath::UIEngine
