#pragma once

// Opens the platform's own libraries, whose functions the engine looks up by name. Any thread may call.

namespace Mirath::Runtime {

// A handle for `dlsym`, null when there is no such library; `flags` are those of `dlopen`. From release 7 on
// the platform forbids opening its libraries by name: the handle then stands for all that the process has
// loaded.
[[nodiscard]] void* openSystemLibrary(const char* filename, int flags);

} // namespace Mirath::Runtime
