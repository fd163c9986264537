#pragma once

// The texture of a canvas: its owner hands it a fresh graphic buffer for every drawing, and the renderer
// takes the buffer out again. Between the two threads the buffer travels with the render-side copy.

#include "core/system/native_memory.h"
#include "scene_model/textures/texture_picture.h"

namespace Mirath::EngineModel {

struct NativeTextureChanges : PatchedTextureChanges {
    void add(NativeTextureChanges& newer);

    SmartPtr<GraphicBuffer> buffer;
};

class Texture2DNativeProperty
    : public PicturedTexture<Texture2DProperty, Texture2DNativeProperty, NativeTextureChanges> {
public:
    Texture2DNativeProperty(bool generateMipmaps, uint32_t minFilter, uint32_t magFilter, uint32_t wrapS,
                            uint32_t wrapT);
    // Takes buffer and patches over from the source.
    Texture2DNativeProperty(const Texture2DNativeProperty& source) = default;
    Texture2DNativeProperty(const Texture2DNativeProperty& source, Sharing sharing);

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override;
    void copyTo(Property& target) const override;
    [[nodiscard]] bool isGenerateMipmapsEnabled() const override { return generateMipmaps; }
    void setGenerateMipmapsEnabled(bool enabled) override;
    void setNumMipmaps(std::size_t /*count*/) override {}
    [[nodiscard]] std::size_t getNumMipmaps() const override { return 1; }
    // Both throw: the pixels are in the buffer that the renderer takes.
    [[nodiscard]] Pixels lock(std::size_t level) override;
    void unlock(std::size_t level) override;
    // Of the last buffer handed in.
    [[nodiscard]] std::size_t getWidth(std::size_t /*level*/) const override { return width; }
    [[nodiscard]] std::size_t getHeight(std::size_t /*level*/) const override { return height; }
    // Drops the waiting patches that the new one covers.
    void addPatch(const Patch& patch) override;
    // Hands the waiting patches over.
    [[nodiscard]] std::vector<Patch> getPatches() override;

    // Replaces what waits, patches too.
    void setGraphicBuffer(const SmartPtr<GraphicBuffer>& newBuffer);
    // Empty when there is no new buffer since the last call.
    [[nodiscard]] SmartPtr<GraphicBuffer> takeGraphicBuffer();
    // What was taken could not be shown and waits again, unless there is a newer buffer.
    void putBack(const SmartPtr<GraphicBuffer>& taken, const std::vector<Patch>& takenPatches);

protected:
    [[nodiscard]] SmartPtr<Property> makeTwin() const override;
    // The picture takes what has changed.
    void follow(Changes& changes);

private:
    uint32_t width = 0;
    uint32_t height = 0;
    bool generateMipmaps;
    SmartPtr<const System::NativeMemory> memory; // counts on when the renderer has the pixels
};

// The cache of a native texture. Both operations are refused.
class Texture2DNativePropertyCache : public Cache {
public:
    virtual void lock() = 0;
    virtual void unlock() = 0;
};

} // namespace Mirath::EngineModel
