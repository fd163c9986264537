#pragma once

// Remembers what is bound in the renderer's context, so that binding it again costs no GL call. Part of the
// renderer; used on the thread whose context is current.

#include "renderer/gl_loader/gl.h"

#include <cstdint>
#include <vector>

namespace Mirath::GraphicsEngine {

// No object has this name: a binding remembered as unknown always reaches GL.
inline constexpr std::uint32_t unknownGLName = 0xFFFFFFFF;

struct VertexAttributeState {
    bool enabled = false;
    std::uint32_t buffer = unknownGLName; // the array buffer that `pointer` is an offset into
    std::int32_t size = 0;
    std::uint32_t type = 0x13FF;
    std::uint8_t normalized = 2;
    std::int32_t stride = -1;
    const void* pointer = nullptr;

    bool operator==(const VertexAttributeState&) const = default;
};

class GLBindings {
public:
    void useProgram(std::uint32_t program);
    void bindElementArrayBuffer(std::uint32_t buffer);
    void bindArrayBuffer(std::uint32_t buffer);
    // One target a unit: the record does not hold the target.
    void bindTexture(std::uint32_t unit, std::uint32_t target, std::uint32_t texture);

    void vertexAttribPointer(std::uint32_t index, std::int32_t size, std::uint32_t type, bool normalized,
                             std::int32_t stride, const void* pointer);
    void enableVertexAttribArray(std::uint32_t index);
    // Does nothing: arrays stay enabled between draws.
    void disableVertexAttribArray(std::uint32_t) {}
    // Really disables an array that the coming draw has no buffer for, and gives its attribute a constant
    // value.
    void useConstantVertexAttrib(std::uint32_t index);

    void deleteBuffers(std::int32_t count, const std::uint32_t* names);
    void deleteTextures(std::int32_t count, const std::uint32_t* names);
    void deleteProgram(std::uint32_t program);

    // For whoever changed GL state without these operations.
    void forgetBufferBindings();
    void forgetTextureBindings();
    void forgetVertexAttributes();
    // Before GL code that is not the engine's: unbinds everything, forgets all records and switches the tests
    // and blending off. The caller puts the fixed-function state back afterwards.
    void resetGLBindings();

protected:
    // Once, in the context: asks how many texture units and attributes there are.
    void sizeBindingRecords();

    std::uint32_t currentProgram = 0;
    std::uint32_t boundElementArrayBuffer = 0;
    std::uint32_t boundArrayBuffer = 0;
    std::uint32_t activeTextureUnit = 0;
    std::vector<std::uint32_t> boundTextures;
    std::vector<VertexAttributeState> vertexAttributes;
};

} // namespace Mirath::GraphicsEngine
