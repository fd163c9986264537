#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

#include "core/runtime/exception.h"
#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/texture_format.h"

#include <algorithm>
#include <limits>
#include <string>
#include <utility>

namespace Mirath::EngineModel {

GraphicBufferTexture2DProperty::GraphicBufferTexture2DProperty(const GraphicBufferTexture2DProperty& source)
    : Texture2DProperty(source), state(source.state), levels(source.levels) {
    takePendingChanges(source);
}

SmartPtr<Property> GraphicBufferTexture2DProperty::clone() const {
    return SmartPtr<Property>(new GraphicBufferTexture2DProperty(*this));
}

void GraphicBufferTexture2DProperty::copyTo(Property& target) const {
    // Only this kind and those derived from it are visited as a Texture2DProperty.
    auto& texture = static_cast<GraphicBufferTexture2DProperty&>(castCopyTarget<Texture2DProperty>(target));
    copySamplerTo(texture);
    texture.state = state;
    texture.takePendingChanges(*this);
    texture.valueChanged();
}

void GraphicBufferTexture2DProperty::takePendingChanges(const GraphicBufferTexture2DProperty& source) {
    if (this == &source)
        return;
    if (source.levelsChanged) {
        levels = std::exchange(source.levels, {});
        levelsChanged = std::exchange(source.levelsChanged, false);
        patches.clear(); // they were for the picture before
    }
    if (source.patchesPending) {
        patches.insert(patches.end(), source.patches.begin(), source.patches.end());
        source.patches.clear();
        patchesPending = std::exchange(source.patchesPending, false);
    }
}

void GraphicBufferTexture2DProperty::setGenerateMipmapsEnabled(bool enabled) {
    if (!userModifiable)
        throw Exception("GraphicBufferTexture2DProperty::setGenerateMipmaps(): "
                        "graphic buffer is not user modifiable");
    if (state.generateMipmaps == enabled)
        return;
    state.generateMipmaps = enabled;
    valueChanged();
}

uint32_t GraphicBufferTexture2DProperty::getInternalFormat() const {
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

std::size_t GraphicBufferTexture2DProperty::getWidth(std::size_t level) const {
    checkLevel(level);
    requireBuffer("getWidth");
    return getLevelSize(state.width, level);
}

std::size_t GraphicBufferTexture2DProperty::getHeight(std::size_t level) const {
    checkLevel(level);
    requireBuffer("getHeight");
    return getLevelSize(state.height, level);
}

std::size_t GraphicBufferTexture2DProperty::getLevelSize(uint64_t size, std::size_t level) const {
    if (level == 0 || (!state.generateMipmaps && state.mipmapCount < 2))
        return size;
    return level < std::numeric_limits<uint64_t>::digits ? std::max<uint64_t>(size >> level, 1) : 1;
}

void GraphicBufferTexture2DProperty::requireBuffer(const char* operation) const {
    if (!state.hasBuffer)
        throw Runtime::NullPointerException(std::string("GraphicBufferTexture2DProperty::") + operation +
                                            ": NULL GraphicBuffer");
}

// A texture whose pixels are uploaded has no levels left and answers for all.
void GraphicBufferTexture2DProperty::checkLevel(std::size_t level) const {
    if (!levels.empty() && level >= levels.size())
        throw Exception("GraphicBufferTexture2DProperty::lock(): aMipNumber is not allowed!");
}

Texture2DProperty::Pixels GraphicBufferTexture2DProperty::lock(std::size_t level) {
    if (levels.empty())
        return {};
    checkLevel(level);
    GraphicBuffer& buffer = *levels.at(level);
    const bool isCompressed = buffer.getCompressedType() != CompressedType::None;
    return {buffer.lock(), buffer.getSize(), isCompressed ? 0 : buffer.getRowSize()};
}

void GraphicBufferTexture2DProperty::unlock(std::size_t level) {
    if (levels.empty())
        return;
    checkLevel(level);
    levels.at(level)->unlock();
}

void GraphicBufferTexture2DProperty::discardData() {
    levels.clear();
    patches.clear();
}

void GraphicBufferTexture2DProperty::addPatch(const Patch& patch) {
    // A read-only texture is shared with the render thread, which reads and clears the list.
    if (!userModifiable)
        throw Exception("GraphicBufferTexture2DProperty::addPatch(): graphic buffer is not user modifiable");
    patches.push_back(patch);
    patchesPending = true;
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
    levels[level] = buffer;
    if (level == 0) {
        takeFormats(*buffer);
        patches.clear(); // they were for the picture before
        patchesPending = false;
        valueChanged();
    }
    levelsChanged = true;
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
    state.hasBuffer = true;
}

const SmartPtr<GraphicBuffer>& GraphicBufferTexture2DProperty::getGraphicBuffer(std::size_t level) const {
    checkLevel(level);
    return levels.at(level);
}

SmartPtr<GraphicBufferTexture2DProperty>
GraphicBufferTexture2DProperty::createReadOnly(const SmartPtr<GraphicBuffer>& buffer) {
    SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty);
    texture->setGraphicBuffer(buffer);
    texture->makeReadOnly();
    return texture;
}

} // namespace Mirath::EngineModel
