#pragma once

#include <cstdint>

namespace Mirath::Runtime {

// A thread as a key of maps: the low half of its platform handle. The platform gives the keys of ended
// threads to new ones. 0 stands for no thread.
using ThreadKey = std::uint32_t;

} // namespace Mirath::Runtime
