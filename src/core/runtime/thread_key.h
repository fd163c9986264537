#pragma once

// A thread as a key of maps: the low half of its platform handle. The platform gives the keys of ended
// threads to new ones. 0 stands for no thread.

#include <cstdint>

namespace Mirath::Runtime {

using ThreadKey = std::uint32_t;

} // namespace Mirath::Runtime
