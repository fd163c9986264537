#pragma once

// The general texture: one graphic buffer for each level, which the renderer uploads and then lets go. Only
// what changed since the last copy travels to the render side: new levels and new patches, each once. Owners
// and threads as for Property.

#include "core/system/native_memory.h"
#include "scene_model/textures/texture_picture.h"

#include <map>

namespace Mirath::EngineModel {

// The formats and sizes are those of level 0.
struct GraphicBufferTextureState {
    bool generateMipmaps = false;
    uint32_t internalFormat = 0;
    uint32_t dataFormat = 0;
    uint32_t dataType = 0;
    uint64_t width = 0;
    uint64_t height = 0;
    uint32_t compressedType = 0;
    bool hasBuffer = false;
    uint64_t mipmapCount = 1;
};

struct GraphicBufferTextureChanges : PatchedTextureChanges {
    void add(GraphicBufferTextureChanges& newer);

    std::optional<GraphicBufferTextureState> state;
    std::map<std::size_t, SmartPtr<GraphicBuffer>> levels;
    bool levelsChanged = false; // false for a buffer that was refused
};

class GraphicBufferTexture2DProperty
    : public PicturedTexture<Texture2DProperty, GraphicBufferTexture2DProperty, GraphicBufferTextureChanges> {
public:
    GraphicBufferTexture2DProperty()
        : GraphicBufferTexture2DProperty(TextureWrap::ClampToEdge, TextureWrap::ClampToEdge) {}
    GraphicBufferTexture2DProperty(uint32_t wrapS, uint32_t wrapT)
        : PicturedTexture(TextureFilter::Linear, TextureFilter::Linear, wrapS, wrapT,
                          TextureWrap::ClampToEdge) {}
    // Takes the pending changes over from the source.
    GraphicBufferTexture2DProperty(const GraphicBufferTexture2DProperty& source)
        : PicturedTexture(source), state(source.state), memory(source.memory) {}
    GraphicBufferTexture2DProperty(const GraphicBufferTexture2DProperty& source, Sharing sharing)
        : PicturedTexture(source, sharing), state(source.state) {}

    [[nodiscard]] SmartPtr<Property> clone() const override;
    [[nodiscard]] bool isCopyable() const override { return userModifiable; }
    void copyTo(Property& target) const override;
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::GraphicBufferTexture2DProperty";
    }
    [[nodiscard]] bool isGenerateMipmapsEnabled() const override { return state.generateMipmaps; }
    void setGenerateMipmapsEnabled(bool enabled) override;
    // These throw until level 0 has had a buffer.
    [[nodiscard]] uint32_t getInternalFormat() const override;
    [[nodiscard]] uint32_t getDataFormat() const override;
    [[nodiscard]] uint32_t getDataType() const override;
    [[nodiscard]] uint32_t getCompressedType() const override;

    void setNumMipmaps(std::size_t count) override;
    [[nodiscard]] std::size_t getNumMipmaps() const override { return state.mipmapCount; }
    // Null when the texture has no client pixels; throws for a level beyond those that it has.
    [[nodiscard]] Pixels lock(std::size_t level) override;
    void unlock(std::size_t level) override;
    [[nodiscard]] std::size_t getWidth(std::size_t level) const override;
    [[nodiscard]] std::size_t getHeight(std::size_t level) const override;
    void discardData() override;
    // Drops the waiting patches that the new one covers.
    void addPatch(const Patch& patch) override;
    [[nodiscard]] std::vector<Patch> getPatches() override;

    void setGraphicBuffer(const SmartPtr<GraphicBuffer>& buffer, std::size_t level = 0);
    [[nodiscard]] SmartPtr<GraphicBuffer> getGraphicBuffer(std::size_t level) const;
    // A texture that only its maker fills.
    [[nodiscard]] static SmartPtr<GraphicBufferTexture2DProperty>
    createReadOnly(const SmartPtr<GraphicBuffer>& buffer);
    void makeReadOnly();
    void textureUpdated() { valueChanged(); }

protected:
    [[nodiscard]] SmartPtr<Property> makeTwin() const override;
    // The picture takes what has changed.
    void follow(Changes& changes);

private:
    void takeFormats(const GraphicBuffer& buffer);
    void stateChanged();
    // Empty when the texture has no client pixels; throws for a level beyond those that it has.
    [[nodiscard]] SmartPtr<GraphicBuffer> findLevel(std::size_t level) const;
    void requireBuffer(const char* operation) const;
    [[nodiscard]] std::size_t getLevelSize(uint64_t size, std::size_t level) const;

    GraphicBufferTextureState state;
    // Counts on when the renderer has the pixels. Twins, which end with a later frame, have none.
    SmartPtr<const System::NativeMemory> memory;
    bool userModifiable = true;
};

} // namespace Mirath::EngineModel
