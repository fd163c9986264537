#pragma once

// One renderer's turn to bring a shared cache up to date, or to make sure that it comes after the one that
// did. Others wait for the turn, and their contexts for the GPU to have what was uploaded; a renderer that
// must not wait leaves the drawable out of its frame and draws again. Render thread, context current.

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

    // From now on it takes its time: those who must not wait go on without the cache.
    void begin();
    // Something was uploaded.
    void finish();

private:
    explicit FillTurn(RenderOpenGL& render) : render(render) {}

    void take(RenderCacheImpl& shared) const;
    void comeAfterUpload();

    RenderCacheImpl* cache = nullptr;
    RenderOpenGL& render;
};

} // namespace Mirath::GraphicsEngine
