#pragma once

// One renderer's turn to bring a shared cache up to date. Others that need it wait until the GPU has what was
// uploaded; one that must not wait leaves the drawable out of its frame and draws again. Render thread,
// context current.

#include "core/system/non_copyable.h"
#include "renderer/exception.h"

namespace Mirath::GraphicsEngine {

class RenderCacheImpl;
class RenderOpenGL;

class FillTurn : private System::NonCopyable {
public:
    // What it throws in a renderer that must not wait.
    class Taken : public Exception {
    public:
        Taken() : Exception(IllegalState, "Another surface is uploading what it uses") {}
    };

    // Does nothing for a cache that no other renderer knows.
    FillTurn(RenderCacheImpl& cache, RenderOpenGL& render);
    ~FillTurn();

    // Something was uploaded.
    void finish();

private:
    RenderCacheImpl* cache = nullptr;
    RenderOpenGL& render;
};

} // namespace Mirath::GraphicsEngine
