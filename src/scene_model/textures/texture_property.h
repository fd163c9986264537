#pragma once

// What all textures share: the sampler state (filters and wrap modes) and, for the two-dimensional ones, how
// the renderer fetches their pixels: `lock` each level, upload, `unlock`, then the patches, then
// `discardData`. One thread at a time, as every property.

#include "scene_model/codes.h"
#include "scene_model/properties/cachable_property.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::EngineModel {

class TextureProperty : public CachableProperty {
public:
    struct Wrap {
        uint32_t s;
        uint32_t t;
        uint32_t r;

        bool operator==(const Wrap&) const = default;
    };
    struct Sampler {
        uint32_t minFilter;
        uint32_t magFilter;
        Wrap wrap;
    };

    TextureProperty(uint32_t minFilter, uint32_t magFilter, uint32_t wrapS, uint32_t wrapT, uint32_t wrapR)
        : minFilter(minFilter), magFilter(magFilter), wrap{wrapS, wrapT, wrapR} {}

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }

    // Whether the renderer makes the lower levels from level 0.
    [[nodiscard]] virtual bool isGenerateMipmapsEnabled() const = 0;
    virtual void setGenerateMipmapsEnabled(bool enabled) = 0;

    // These throw for kinds without one single format.
    [[nodiscard]] virtual uint32_t getInternalFormat() const;
    [[nodiscard]] virtual uint32_t getDataFormat() const;
    [[nodiscard]] virtual uint32_t getDataType() const;

    [[nodiscard]] virtual uint32_t getMinFilter() const { return minFilter; }
    [[nodiscard]] virtual uint32_t getMagFilter() const { return magFilter; }
    [[nodiscard]] virtual uint32_t getWrapS() const { return wrap.s; }
    [[nodiscard]] virtual uint32_t getWrapT() const { return wrap.t; }
    [[nodiscard]] virtual uint32_t getWrapR() const { return wrap.r; }
    // Does nothing on a texture that is not copyable.
    virtual void setWrapType(uint32_t wrapS, uint32_t wrapT, uint32_t wrapR);

    void setMinFilter(uint32_t filter);
    void setMagFilter(uint32_t filter);

    // Bytes of one component, and of one texel. Both throw for unknown codes.
    [[nodiscard]] static std::size_t getDataTypeSize(uint32_t dataType);
    [[nodiscard]] static std::size_t getFormatSize(uint32_t internalFormat, uint32_t dataType);

    // What renderers upload and hang their cache on. Copyable textures share it with their twins.
    [[nodiscard]] virtual TextureProperty& getPicture() { return *this; }
    // For a picture and the renderer that is to upload it: brings it up to date.
    virtual void takeChanges() {}

protected:
    // Without listeners, twin and cache.
    TextureProperty(const TextureProperty& source)
        : CachableProperty(source),
          minFilter(source.minFilter.load()),
          magFilter(source.magFilter.load()),
          wrap(source.wrap) {}

    [[nodiscard]] Sampler getSampler() const { return {minFilter, magFilter, wrap}; }
    // Tells nobody yet.
    void takeSampler(const Sampler& sampler) {
        minFilter = sampler.minFilter;
        magFilter = sampler.magFilter;
        wrap = sampler.wrap;
    }

private:
    // The renderer reads those of the kinds that are not copied while the application sets them.
    std::atomic<uint32_t> minFilter;
    std::atomic<uint32_t> magFilter;
    Wrap wrap;
};

class Texture2DProperty : public TextureProperty {
public:
    // Some pixels of a buffer and their place in a texture. Nothing is copied without a width and height.
    struct Region {
        int64_t x = 0; // in the texture
        int64_t y = 0;
        int32_t left = 0; // in the buffer
        int32_t top = 0;
        int32_t width = 0;
        int32_t height = 0;

        [[nodiscard]] bool isEmpty() const { return width <= 0 || height <= 0; }
        // Whether nothing remains to be seen of what was copied to the other's place before.
        [[nodiscard]] bool covers(const Region& other) const;
    };

    // A region of a graphic buffer to be copied into level 0 of a texture. Copies share the buffer.
    struct Patch {
        SmartPtr<GraphicBuffer> buffer;
        // Where the region's upper left corner goes.
        int32_t originX = 0;
        int32_t originY = 0;
        // The region, in texels of the buffer. The renderer takes an empty one for the whole buffer.
        int32_t sourceLeft = 0;
        int32_t sourceTop = 0;
        int32_t sourceRight = 0;
        int32_t sourceBottom = 0;

        // What the renderer uploads: as much of the region as the buffer holds.
        [[nodiscard]] Region getUploadRegion() const;
    };

    struct Pixels {
        void* data = nullptr;    // null: the client has no pixels (any more)
        std::size_t size = 0;    // bytes
        std::size_t rowSize = 0; // bytes from one row to the next; 0 for compressed pixels
    };

    using TextureProperty::TextureProperty;

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::Texture2DProperty";
    }

    // How many levels the client supplies.
    virtual void setNumMipmaps(std::size_t count) = 0;
    [[nodiscard]] virtual std::size_t getNumMipmaps() const = 0;
    [[nodiscard]] virtual Pixels lock(std::size_t level) = 0;
    virtual void unlock(std::size_t level) = 0;
    [[nodiscard]] virtual std::size_t getWidth(std::size_t level) const = 0;
    [[nodiscard]] virtual std::size_t getHeight(std::size_t level) const = 0;
    [[nodiscard]] virtual uint32_t getCompressedType() const { return CompressedType::None; }
    // Everything is uploaded: the client's pixels may go.
    virtual void discardData() {}
    virtual void addPatch(const Patch& patch) = 0;
    // Whether the renderer can copy the patch: it has the texture's format and does not reach beyond it.
    [[nodiscard]] bool canHold(const Patch& patch) const;
    // What still has to be copied. Some kinds hand their patches over and keep none.
    [[nodiscard]] virtual std::vector<Patch> getPatches() = 0;
};

// Two kinds that nothing creates; visitors know them.
class ReservedTextureProperty : public TextureProperty {
public:
    using TextureProperty::TextureProperty;
    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
};

class PixelBufferProperty : public Texture2DProperty {
public:
    using Texture2DProperty::Texture2DProperty;
    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
};

} // namespace Mirath::EngineModel
