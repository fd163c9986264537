/*
 * Keeps the buffers of the mip levels and the patches as pending changes, and beside them a state
 * with the formats and sizes of level 0. setGraphicBuffer and addPatch fill the pending changes
 * inside edit, and add merges a later set into an earlier one. The state outlives the buffers:
 * after discardData the formats and sizes can still be asked for, while lock returns null pixels.
 * Buffers that are replaced or discarded move into locals first, so that they are let go after
 * edit has returned. makeReadOnly closes the texture to further buffers and patches.
 */
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

#include "core/runtime/exception.h"
#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/texture_format.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <string>

namespace Mirath::EngineModel {

void GraphicBufferTextureChanges::add(GraphicBufferTextureChanges& newer) {
    if (newer.sampler)
        sampler = newer.sampler;
    if (newer.state)
        state = newer.state;
    if (newer.levelsChanged) {
        // The swaps hand the older levels and patches to `newer`, so their buffers are not let go
        // here.
        levels.swap(newer.levels);
        levelsChanged = true;
        patches.swap(newer.patches); // the others were for the picture before
    } else {
        // The levels stay, so the new patches join those that wait. The ones they cover come back
        // and leave with `newer`.
        newer.patches = addPatches(newer.patches);
    }
}

SmartPtr<Property> GraphicBufferTexture2DProperty::clone() const {
    return SmartPtr<Property>(new GraphicBufferTexture2DProperty(*this));
}

SmartPtr<Property> GraphicBufferTexture2DProperty::makeTwin() const {
    return share(
        SmartPtr<GraphicBufferTexture2DProperty>(new GraphicBufferTexture2DProperty(*this, Sharing())));
}

void GraphicBufferTexture2DProperty::copyTo(Property& target) const {
    // Only this kind and those derived from it are visited as a Texture2DProperty.
    auto& texture = static_cast<GraphicBufferTexture2DProperty&>(castCopyTarget<Texture2DProperty>(target));
    texture.state = state;
    edit([this](Changes& changes) { changes.state = state; }); // an earlier copy may have taken it
    copyPictureTo(texture);
}

void GraphicBufferTexture2DProperty::follow(Changes& changes) {
    // The sampler must be present in the changes given here, whereas the state may be missing.
    takeSampler(*changes.sampler);
    if (changes.state)
        state = *changes.state;
    // Levels and patches are merged and not assigned, since earlier ones may still be waiting in
    // `news`.
    news.add(changes);
}

void GraphicBufferTexture2DProperty::stateChanged() {
    // The state travels as a whole, so a changed mipmap flag takes the formats and sizes along.
    edit([this](Changes& changes) { changes.state = state; });
    valueChanged();
}

void GraphicBufferTexture2DProperty::setGenerateMipmapsEnabled(bool enabled) {
    if (!userModifiable)
        throw Exception("GraphicBufferTexture2DProperty::setGenerateMipmaps(): "
                        "graphic buffer is not user modifiable");
    if (state.generateMipmaps == enabled)
        return;
    state.generateMipmaps = enabled;
    stateChanged();
}

uint32_t GraphicBufferTexture2DProperty::getInternalFormat() const {
    // This asks the state and not the pending levels, so the format stays readable after
    // discardData.
    requireBuffer("getInternalFormat");
    return state.internalFormat;
}

uint32_t GraphicBufferTexture2DProperty::getDataFormat() const {
    requireBuffer("getDataFormat");
    return state.dataFormat;
}

uint32_t GraphicBufferTexture2DProperty::getDataType() const {
    requireBuffer("getDataType");
    return state.dataType;
}

uint32_t GraphicBufferTexture2DProperty::getCompressedType() const {
    requireBuffer("getCompressedType");
    return state.compressedType;
}

void GraphicBufferTexture2DProperty::setNumMipmaps(std::size_t count) {
    state.mipmapCount = count;
    // Sampler and state are recorded together. Unlike stateChanged, this does not call
    // valueChanged.
    edit([this](Changes& changes) {
        changes.sampler = getSampler();
        changes.state = state;
    });
}

std::size_t GraphicBufferTexture2DProperty::getWidth(std::size_t level) const {
    (void)findLevel(level);
    requireBuffer("getWidth");
    return getLevelSize(state.width, level);
}

std::size_t GraphicBufferTexture2DProperty::getHeight(std::size_t level) const {
    (void)findLevel(level);
    requireBuffer("getHeight");
    return getLevelSize(state.height, level);
}

std::size_t GraphicBufferTexture2DProperty::getLevelSize(uint64_t size, std::size_t level) const {
    // Without generated mipmaps and with fewer than two levels, the size of level 0 is the answer
    // for each level.
    if (level == 0 || (!state.generateMipmaps && state.mipmapCount < 2))
        return size;
    // Each level halves the size, rounded down but at least 1: 256 at level 3 gives 32, and 5 at
    // level 4 gives 1. Shifting a 64-bit value by 64 or more is undefined, so such levels answer 1
    // directly.
    return level < std::numeric_limits<uint64_t>::digits ? std::max<uint64_t>(size >> level, 1) : 1;
}

void GraphicBufferTexture2DProperty::requireBuffer(const char* operation) const {
    if (!state.hasBuffer)
        throw Runtime::NullPointerException(std::string("GraphicBufferTexture2DProperty::") + operation +
                                            ": NULL GraphicBuffer");
}

SmartPtr<GraphicBuffer> GraphicBufferTexture2DProperty::findLevel(std::size_t level) const {
    SmartPtr<GraphicBuffer> found;
    edit([&](const Changes& changes) {
        // After discardData there is nothing to compare the level with, so any level passes and
        // the result is empty.
        if (changes.levels.empty())
            return;
        // The level is compared with the number of buffers, so levels must be filled from 0
        // without gaps: three buffers allow levels 0 to 2.
        if (level >= changes.levels.size())
            throw Exception("GraphicBufferTexture2DProperty::lock(): aMipNumber is not allowed!");
        found = changes.levels.at(level);
    });
    return found;
}

Texture2DProperty::Pixels GraphicBufferTexture2DProperty::lock(std::size_t level) {
    const SmartPtr<GraphicBuffer> buffer = findLevel(level);
    if (!buffer)
        return {};
    const bool isCompressed = buffer->getCompressedType() != CompressedType::None;
    // Compressed pixels are reported with a row size of 0.
    return {buffer->lock(), buffer->getSize(), isCompressed ? 0 : buffer->getRowSize()};
}

void GraphicBufferTexture2DProperty::unlock(std::size_t level) {
    // The buffer is looked up anew, so it must not be replaced between lock and unlock.
    if (const SmartPtr<GraphicBuffer> buffer = findLevel(level))
        buffer->unlock();
}

void GraphicBufferTexture2DProperty::discardData() {
    decltype(Changes::levels) levels;
    std::vector<Patch> patches;
    edit([&](Changes& changes) {
        levels.swap(changes.levels);
        // The flag must go with the levels: left set, it would make `add` replace older levels
        // with an empty map.
        changes.levelsChanged = false;
        patches.swap(changes.patches);
    });
}

std::vector<Texture2DProperty::Patch> GraphicBufferTexture2DProperty::getPatches() {
    std::vector<Patch> patches;
    // The caller gets a copy, and the patches go on waiting.
    edit([&patches](const Changes& changes) { patches = changes.patches; });
    return patches;
}

void GraphicBufferTexture2DProperty::addPatch(const Patch& patch) {
    // A read-only texture is shared with the render thread, which reads and clears the list.
    if (!userModifiable)
        throw Exception("GraphicBufferTexture2DProperty::addPatch(): graphic buffer is not user modifiable");
    std::vector<Patch> outdated; // buffers must not end in `edit`
    edit([&](Changes& changes) { outdated = changes.addPatches({patch}); });
    valueChanged();
}

void GraphicBufferTexture2DProperty::setGraphicBuffer(const SmartPtr<GraphicBuffer>& buffer,
                                                      std::size_t level) {
    if (!userModifiable)
        throw Exception("GraphicBufferTexture2DProperty::setGraphicBuffer(): "
                        "graphic buffer is not user modifiable");
    if (!buffer)
        throw Runtime::NullPointerException(
            "GraphicBufferTexture2DProperty::setGraphicBuffer: NULL GraphicBuffer");
    SmartPtr<GraphicBuffer> replaced = buffer;
    std::vector<Patch> outdated; // they were for the picture before
    // In one step: whoever uploads or copies the picture meanwhile must find all of it or nothing.
    edit([&](Changes& changes) {
        // The buffer goes in before takeFormats, which may throw. Because levelsChanged is set
        // last, a refused buffer does not set it.
        changes.levels[level].swap(replaced);
        if (level == 0) {
            // Other levels leave the formats and the waiting patches alone, since the state
            // describes level 0.
            takeFormats(*buffer);
            changes.state = state;
            outdated.swap(changes.patches);
        }
        changes.levelsChanged = true;
    });
    if (level == 0)
        valueChanged(); // the formats
    valueChanged();
}

void GraphicBufferTexture2DProperty::takeFormats(const GraphicBuffer& buffer) {
    constexpr auto operationName = "GraphicBufferTexture2DProperty::setGraphicBuffer";
    state.internalFormat = requireInternalFormat(buffer.getSpace(), operationName);
    state.dataFormat = requireDataFormat(buffer.getSpace(), operationName);
    state.dataType = requireDataType(buffer.getFormat(), operationName);
    state.width = buffer.getWidth();
    state.height = buffer.getHeight();
    state.compressedType = buffer.getCompressedType();
    // Set after the three conversions: if one throws for the first buffer, the format getters go
    // on throwing.
    state.hasBuffer = true;
    memory = buffer.getMemory();
}

SmartPtr<GraphicBuffer> GraphicBufferTexture2DProperty::getGraphicBuffer(std::size_t level) const {
    SmartPtr<GraphicBuffer> found = findLevel(level);
    // This also happens after discardData, when the formats are still known but the buffers have
    // gone.
    if (!found)
        throw std::out_of_range("GraphicBufferTexture2DProperty::getGraphicBuffer: no buffer");
    return found;
}

void GraphicBufferTexture2DProperty::makeReadOnly() {
    userModifiable = false;
    (void)getPicture(); // renderers are given this texture itself, and may ask for it on several threads
}

SmartPtr<GraphicBufferTexture2DProperty>
GraphicBufferTexture2DProperty::createReadOnly(const SmartPtr<GraphicBuffer>& buffer) {
    SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty);
    // The buffer must be set before makeReadOnly, after which setGraphicBuffer throws.
    texture->setGraphicBuffer(buffer);
    texture->makeReadOnly();
    return texture;
}

} // namespace Mirath::EngineModel
