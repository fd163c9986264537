#pragma once

// Opens the platform's OpenGL ES library and fills the table behind the exported gl... functions. The first
// context does so before any thread draws; from then on the table is only read.

namespace Mirath::GraphicsEngine {

// 0 when a library is loaded after the call, 1 when this one can't be opened. A loaded library stays.
[[nodiscard]] int loadGLESLibrary(const char* path);
[[nodiscard]] bool isGLESLibraryLoaded();

// Only when no thread can call an entry point any more.
void unloadGLESLibrary();

} // namespace Mirath::GraphicsEngine
