#pragma once

// An EGL image of a platform buffer. A texture that it is bound to shows the buffer's pixels without a copy;
// the image keeps the pixels alive. Owned by a cache; used on that cache's thread.

#include "core/system/non_copyable.h"

#include <cstdint>

namespace Mirath::EngineModel {
class GraphicBuffer;
}

namespace Mirath::GraphicsEngine {

class NativeBufferImage : private System::NonCopyable {
public:
    ~NativeBufferImage() { reset(); }

    // Replaces the image held before. Returns EGL_SUCCESS, or why there is none now.
    [[nodiscard]] std::int32_t create(const EngineModel::GraphicBuffer& buffer);
    void reset();
    [[nodiscard]] explicit operator bool() const { return image != nullptr; }

    // Makes the image the content of the texture bound to the target. Returns EGL_SUCCESS, or the error code
    // of EGL or OpenGL ES.
    [[nodiscard]] std::int32_t showIn(std::uint32_t target) const;

private:
    void* image = nullptr;
};

} // namespace Mirath::GraphicsEngine
