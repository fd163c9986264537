#pragma once

// While it lives, every OpenGL ES entry point returns at once: what is left of a frame is the engine's own.

#include "renderer/context/gles_library.h"
#include "renderer/gl_loader/gles_loader.h"

namespace benchmark {

class EmptiedFunctions {
public:
    EmptiedFunctions() { Mirath::GraphicsEngine::unloadGLESLibrary(); }
    ~EmptiedFunctions() {
        Mirath::GraphicsEngine::setLoadedVersion(Mirath::GraphicsEngine::GLESNotLoaded);
        Mirath::GraphicsEngine::loadLibrary();
    }
};

} // namespace benchmark
