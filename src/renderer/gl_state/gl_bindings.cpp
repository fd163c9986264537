/*
 * Skips GL calls that would bind what the records already show as bound. The records change
 * together with GL, so they hold only while changes go through these methods; after other GL code
 * the matching records must be forgotten. Deleting an object also wipes its records, because GL
 * may give the same name to a new object, which would then pass for bound.
 */
#include "renderer/gl_state/gl_bindings.h"

#include <algorithm>
#include <span>

namespace Mirath::GraphicsEngine {

namespace {

// A negative count gives an empty span here; GL still receives the count and reports the error.
std::span<const std::uint32_t> makeSpan(std::int32_t count, const std::uint32_t* names) {
    return {names, static_cast<std::size_t>(std::max(count, 0))};
}

void forgetIf(std::uint32_t& record, std::uint32_t name) {
    if (record == name)
        record = unknownGLName;
}

} // namespace

// Must run before textures and attributes are used, as the other methods index both vectors
// without a check. New texture records are 0, which matches a new context.
void GLBindings::sizeBindingRecords() {
    GLint count = 0;
    glGetIntegerv(GL_MAX_COMBINED_TEXTURE_IMAGE_UNITS, &count);
    boundTextures.resize(static_cast<std::size_t>(count));
    glGetIntegerv(GL_MAX_VERTEX_ATTRIBS, &count);
    vertexAttributes.resize(static_cast<std::size_t>(count));
}

void GLBindings::useProgram(std::uint32_t program) {
    if (program == currentProgram)
        return;
    currentProgram = program;
    glUseProgram(program);
}

void GLBindings::bindElementArrayBuffer(std::uint32_t buffer) {
    if (buffer == boundElementArrayBuffer)
        return;
    boundElementArrayBuffer = buffer;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
}

void GLBindings::bindArrayBuffer(std::uint32_t buffer) {
    if (buffer == boundArrayBuffer)
        return;
    boundArrayBuffer = buffer;
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
}

void GLBindings::bindTexture(std::uint32_t unit, std::uint32_t target, std::uint32_t texture) {
    // The unit is switched even if the texture is already bound there, so that later calls on the
    // active unit reach this texture.
    if (unit != activeTextureUnit) {
        activeTextureUnit = unit;
        glActiveTexture(GL_TEXTURE0 + unit);
    }
    if (texture != boundTextures[unit]) {
        boundTextures[unit] = texture;
        glBindTexture(target, texture);
    }
}

void GLBindings::vertexAttribPointer(std::uint32_t index, std::int32_t size, std::uint32_t type,
                                     bool normalized, std::int32_t stride, const void* pointer) {
    VertexAttributeState& record = vertexAttributes[index];
    // The bound buffer is part of the comparison, because GL ties it to the attribute in this
    // call: offset 0 in buffer 5 and then in buffer 6 needs a second call. `enabled` is copied, so
    // it never causes a difference.
    const VertexAttributeState wanted{
        record.enabled, boundArrayBuffer, size, type, static_cast<std::uint8_t>(normalized ? 1 : 0),
        stride,         pointer};
    if (record == wanted)
        return;
    record = wanted;
    glVertexAttribPointer(index, size, type, wanted.normalized, stride, pointer);
}

void GLBindings::enableVertexAttribArray(std::uint32_t index) {
    if (vertexAttributes[index].enabled)
        return;
    vertexAttributes[index].enabled = true;
    glEnableVertexAttribArray(index);
}

void GLBindings::useConstantVertexAttrib(std::uint32_t index) {
    // An array that counts as disabled may still be enabled in GL: its buffer was deleted or foreign code
    // ran.
    vertexAttributes[index].enabled = false;
    glDisableVertexAttribArray(index);
    glVertexAttrib4f(index, 0, 0, 0, 1);
}

void GLBindings::deleteBuffers(std::int32_t count, const std::uint32_t* names) {
    for (const std::uint32_t name : makeSpan(count, names)) {
        forgetIf(boundElementArrayBuffer, name);
        forgetIf(boundArrayBuffer, name);
        for (VertexAttributeState& record : vertexAttributes) {
            // The reset also clears `enabled`, so the next enableVertexAttribArray() reaches GL.
            if (record.buffer == name)
                record = {};
        }
    }
    glDeleteBuffers(count, names);
}

void GLBindings::deleteTextures(std::int32_t count, const std::uint32_t* names) {
    for (const std::uint32_t name : makeSpan(count, names)) {
        for (std::size_t unit = 0; unit < boundTextures.size(); ++unit) {
            if (boundTextures[unit] != name)
                continue;
            boundTextures[unit] = unknownGLName;
            forgetIf(activeTextureUnit, static_cast<std::uint32_t>(unit));
        }
    }
    glDeleteTextures(count, names);
}

void GLBindings::deleteProgram(std::uint32_t program) {
    forgetIf(currentProgram, program);
    glDeleteProgram(program);
}

void GLBindings::forgetBufferBindings() {
    boundElementArrayBuffer = unknownGLName;
    boundArrayBuffer = unknownGLName;
}

void GLBindings::forgetTextureBindings() {
    activeTextureUnit = unknownGLName;
    std::ranges::fill(boundTextures, unknownGLName);
}

// Keeps whether an array is enabled. The default `normalized` of 2 matches no call, since calls
// record 0 or 1, so the next pointer for each attribute reaches GL.
void GLBindings::forgetVertexAttributes() {
    for (VertexAttributeState& record : vertexAttributes)
        record = {.enabled = record.enabled};
}

void GLBindings::resetGLBindings() {
    useProgram(0);
    bindElementArrayBuffer(0);
    bindArrayBuffer(0);
    // Comes after the unbinding, which records 0: if other code then binds a buffer, a later bind
    // of 0 must not be skipped.
    forgetBufferBindings();
    forgetTextureBindings();
    // Called directly, so the record stays unknown and the next bindTexture() selects its unit
    // again.
    glActiveTexture(GL_TEXTURE0);
    std::ranges::fill(vertexAttributes, VertexAttributeState());

    for (const GLenum capability : {GL_STENCIL_TEST, GL_DEPTH_TEST, GL_BLEND, GL_CULL_FACE})
        glDisable(capability);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

} // namespace Mirath::GraphicsEngine
