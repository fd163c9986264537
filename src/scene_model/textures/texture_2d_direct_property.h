#pragma once

// A texture whose storage is one platform buffer that the client writes itself. The first copy takes the
// buffer over; the texture then is a proxy, which still answers and gives access to the pixels, and whose
// patches wait until the next copy carries them to the owner. Twins share the buffer.

#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/texture_picture.h"

namespace Mirath::EngineModel {

struct DirectTextureChanges : PatchedTextureChanges {
    void add(DirectTextureChanges& newer);

    SmartPtr<GraphicBuffer> buffer; // another texture's
};

class Texture2DDirectProperty
    : public PicturedTexture<Texture2DProperty, Texture2DDirectProperty, DirectTextureChanges> {
public:
    Texture2DDirectProperty(uint32_t width, uint32_t height, uint32_t space, uint32_t format,
                            uint32_t minFilter, uint32_t magFilter, uint32_t wrapS, uint32_t wrapT,
                            uint32_t wrapR);
    // Begins with a copy of the source's pixels.
    Texture2DDirectProperty(const SmartPtr<GraphicBuffer>& source, uint32_t minFilter, uint32_t magFilter,
                            uint32_t wrapS, uint32_t wrapT, uint32_t wrapR);
    // Begins filled with one colour, 0xAARRGGBB.
    Texture2DDirectProperty(uint32_t color, uint32_t width, uint32_t height, uint32_t space, uint32_t format,
                            uint32_t minFilter, uint32_t magFilter, uint32_t wrapS, uint32_t wrapT,
                            uint32_t wrapR);
    Texture2DDirectProperty(const std::vector<Patch>& patches, uint32_t width, uint32_t height,
                            uint32_t space, uint32_t format, uint32_t minFilter, uint32_t magFilter,
                            uint32_t wrapS, uint32_t wrapT, uint32_t wrapR);
    // Takes buffer and patches over from the source.
    Texture2DDirectProperty(const Texture2DDirectProperty& source);
    Texture2DDirectProperty(const Texture2DDirectProperty& source, Sharing sharing);

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override;
    void copyTo(Property& target) const override;
    [[nodiscard]] bool isGenerateMipmapsEnabled() const override { return false; }
    void setGenerateMipmapsEnabled(bool /*enabled*/) override {}
    [[nodiscard]] uint32_t getInternalFormat() const override;
    [[nodiscard]] uint32_t getDataFormat() const override;
    [[nodiscard]] uint32_t getDataType() const override;
    void setNumMipmaps(std::size_t /*count*/) override {}
    [[nodiscard]] std::size_t getNumMipmaps() const override { return 1; }
    [[nodiscard]] Pixels lock(std::size_t level) override;
    void unlock(std::size_t level) override;
    [[nodiscard]] std::size_t getWidth(std::size_t level) const override;
    [[nodiscard]] std::size_t getHeight(std::size_t level) const override;
    // Copied at once by an owner; else drops the waiting patches that the new one covers. Throws for a patch
    // that does not fit or has another format.
    void addPatch(const Patch& patch) override;
    [[nodiscard]] std::vector<Patch> getPatches() override { return {}; }

    [[nodiscard]] uint32_t getStride() const;
    [[nodiscard]] ANativeWindowBuffer* getBuffer() const;
    [[nodiscard]] uint64_t getSize() const;
    [[nodiscard]] uint32_t getSpace() const;
    [[nodiscard]] uint32_t getFormat() const;
    // Empty for a proxy.
    [[nodiscard]] SmartPtr<GraphicBuffer> getGraphicBuffer() const {
        return hasTwin() ? SmartPtr<GraphicBuffer>() : buffer;
    }

    // The client has written into the buffer.
    void textureUpdated();
    void applyPatches();
    void applyPatch(const Patch& patch);
    void checkPatch(const Patch& patch) const;
    void checkPatches(const std::vector<Patch>& list) const;
    // Whether the patch replaces whole rows.
    [[nodiscard]] bool canBlockCopy(const Patch& patch) const;
    static void fillBuffer(GraphicBuffer& target, uint32_t color);

protected:
    [[nodiscard]] SmartPtr<Property> makeTwin() const override;
    // The picture takes what has changed.
    void follow(Changes& changes);

private:
    mutable SmartPtr<GraphicBuffer> buffer; // a copy takes it over, although its source is const
    // The same buffer, also after it was handed over.
    SmartPtr<GraphicBuffer> view;
};

} // namespace Mirath::EngineModel
