#pragma once

// For short lists that keep their order and hold nothing twice.

#include <algorithm>
#include <vector>

namespace Mirath::System {

template <typename T>
void addOnce(std::vector<T>& list, const typename std::vector<T>::value_type& element) {
    if (std::ranges::find(list, element) == list.end())
        list.push_back(element);
}

} // namespace Mirath::System
