/*
 * Reads from one drawable what merging needs and answers later questions from that. The
 * constructor goes from the material to the geometry and then sums both up in an outline; whatever
 * rules merging out leaves the triangle count at 0, which isMergeable checks first. Settings that
 * may change between frames, such as the group's switch, culling and stencil, are read anew
 * through kept pointers. Buffer changes show as a higher revision in the outline. Only
 * listVertices goes through the indices, to turn triangles and strips into separate triangles.
 */
#include "renderer/batching/merge_source.h"

#include "renderer/prefetch.h"
#include "renderer/serial.h"
#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/texture_property.h"

#include <algorithm>
#include <span>

namespace Mirath::GraphicsEngine {

using namespace EngineModel; // NOLINT: the source looks into most of a drawable

// In the order of MergedAttribute::Code, because readAttributes uses a position in this array as
// the code.
const std::array<MergedAttribute, MergedAttribute::Count> mergedAttributes{
    {{PROPERTY_NAME_POSITIONS, 3}, {PROPERTY_NAME_TEXTURE_COORDS, 2}, {PROPERTY_NAME_COLORS, 4}}};

namespace {

bool isTexture(const Property& property) {
    return dynamic_cast<const TextureProperty*>(&property) != nullptr ||
           dynamic_cast<const ExternalTexture2DProperty*>(&property) != nullptr;
}

// Finds the bytes of a vertex buffer. Only floats have any for merging.
class AttributeFinder final : public BufferVisitor {
public:
    // The visit happens during construction, so the result can be read at once. For a buffer of
    // another kind or data type it keeps an empty block, and hasRoomFor then refuses the geometry.
    explicit AttributeFinder(const SmartPtr<Buffer>& owner) : owner(owner) { owner->accept(*this); }

    using BufferVisitor::visit;
    // The floats are packed, so three components give a stride of 12 bytes.
    void visit(VertexBuffer& buffer) override {
        const std::size_t components = buffer.getComponentsPerElement();
        if (buffer.getDataType() == BufferDataType::Float)
            found = {SmartPtr<SolidBufferStrategy>(owner, &buffer), 0, components * sizeof(float),
                     components};
    }
    // One attribute within a larger block: the block is the composite buffer, and offset and
    // stride lead to this part.
    void visit(PartVertexBuffer& buffer) override {
        if (buffer.getDataType() == BufferDataType::Float)
            found = {buffer.getCompositeBuffer(), buffer.getOffset(), buffer.getStride(),
                     buffer.getComponentsPerElement()};
    }

    MergeSource::Attribute found;

private:
    const SmartPtr<Buffer>& owner;
};

// The number of components must match exactly, except that positions may have two instead of
// three.
bool hasRoomFor(const MergeSource::Attribute& attribute, std::size_t code) {
    const std::size_t components = mergedAttributes[code].components;
    const bool isFlat = code == MergedAttribute::Positions && attribute.components == 2;
    return attribute.block && attribute.stride != 0 && (attribute.components == components || isFlat);
}

template <typename Index>
void lookUp(const IndexBuffer& indices, std::span<std::uint32_t> places) {
    const auto* const data = static_cast<const Index*>(indices.getBuffer());
    // Counts whole indices only: 10 bytes of 16-bit indices make 5, and place 5 becomes `nowhere`
    // instead of being read past the end.
    const std::size_t count = indices.getBufferSize() / sizeof(Index);
    for (std::uint32_t& place : places)
        place = place < count ? std::uint32_t(data[place]) : MergeSource::nowhere;
}

void lookUp(const IndexBuffer& indices, std::span<std::uint32_t> places) {
    // Held until the chosen loop has finished reading, since the return expressions run before it
    // is released.
    const auto lock = indices.lockData();
    switch (indices.getDataType()) {
    case BufferDataType::UnsignedByte:
        return lookUp<std::uint8_t>(indices, places);
    case BufferDataType::UnsignedShort:
        return lookUp<std::uint16_t>(indices, places);
    case BufferDataType::UnsignedInt:
        return lookUp<std::uint32_t>(indices, places);
    default:
        std::ranges::fill(places, MergeSource::nowhere);
    }
}

} // namespace

MergeSource::MergeSource(const Drawable& drawable, const std::string& technicName)
    : technicName(technicName) {
    // Comes first because a drawable without a batching group needs nothing more; its triangle
    // count stays 0.
    readMaterial(drawable);
    if (group == nullptr)
        return;
    if (const SmartPtr<Geometry> geometry = drawable.getGeometry())
        readGeometry(*geometry);
    drawOutline();
}

void MergeSource::drawOutline() {
    outline = {.serial = makeSerial(), .vertexCount = getVertexCount(), .isTextured = !textures.empty()};
    for (std::size_t code = 0; code < attributes.size(); ++code) {
        blocks[code] = attributes[code].block.get();
        // One bit for each code: positions and colours without texture coordinates give 1 + 4 = 5.
        if (blocks[code] != nullptr)
            outline.attributeSet |= 1U << code;
    }
    // The extra last slot, so that a change of the indices raises the revision as well.
    blocks.back() = indices.get();
}

void MergeSource::readMaterial(const Drawable& drawable) {
    const auto isSeen = [this](const SmartPtr<Material>& one) {
        return one->getTechnicName() == technicName;
    };
    const Drawable::Materials& materials = drawable.getMaterials();
    // Only one material of this technic will do, as a merged drawable is drawn once with one
    // material.
    if (std::ranges::count_if(materials, isSeen) != 1)
        return; // drawn several times, or not at all
    material = std::ranges::find_if(materials, isSeen)->get();

    if (const SmartPtr<Property>& property = material->getProperty("QEBatchingGroup"))
        group = propertyCast<BatchingGroupProperty>(*property);
    // Without this property the rectangle stays the whole texture, so the pointer is never null
    // when hasTexturesOf compares what it points to.
    if (const SmartPtr<Property>& property = material->getProperty(PROPERTY_NAME_TEXTURE_RECT))
        if (const auto* const rect = propertyCast<TypedProperty<Math::Vector4f>>(*property))
            textureRect = &rect->get();
    for (const auto& [name, property] : *material) {
        if (!property)
            continue;
        if (isTexture(*property))
            textures.emplace_back(name, property.get());
        else if (const auto* const found = propertyCast<CullFaceProperty>(*property))
            culling = found;
        else if (const auto* const test = propertyCast<StencilProperty>(*property))
            stencil = test;
    }
    // Makes the lists of two materials comparable element by element, whatever order their
    // properties came in.
    std::ranges::sort(textures);
}

void MergeSource::readGeometry(const Geometry& geometry) {
    const std::uint32_t type = geometry.getPrimitiveType();
    isStrip = type == PrimitiveType::TriangleStrip;
    if ((!isStrip && type != PrimitiveType::Triangles) || !readAttributes(geometry))
        return;
    indices = geometry.getIndexBuffer();
    // The limit keeps element numbers below `nowhere`, so that they fit into 32 bits and can't be
    // mistaken for it.
    const std::size_t elementCount = std::min<std::size_t>(geometry.getCount(), nowhere);
    // A strip of 4 elements has 2 triangles, and one with fewer than 3 has none; raising the count
    // to 2 first keeps the subtraction from wrapping around. Of 7 elements in separate triangles
    // the last is dropped.
    triangleCount = isStrip ? std::max<std::size_t>(elementCount, 2) - 2 : elementCount / 3;
}

// False when the geometry has more to say than merged vertices can.
bool MergeSource::readAttributes(const Geometry& geometry) {
    for (std::size_t i = 0; i < geometry.getBuffersCount(); ++i) {
        const SmartPtr<Buffer> buffer = geometry.getBuffer(i);
        if (!buffer)
            continue;
        const auto* const merged = std::ranges::find_if(
            mergedAttributes, [&name = geometry.getBufferName(i)](const MergedAttribute& attribute) {
                return attribute.name == name;
            });
        // A buffer under another name would be lost in merging, so the whole drawable is refused.
        // Empty buffers were passed over above.
        if (merged == mergedAttributes.end())
            return false;
        const auto code = static_cast<std::size_t>(merged - mergedAttributes.begin());
        attributes[code] = AttributeFinder(buffer).found;
        if (!hasRoomFor(attributes[code], code))
            return false;
    }
    return bool(attributes[MergedAttribute::Positions].block);
}

// The triangles of a merged quad face different ways. What the stencil clips belongs between the masks of its
// ancestors.
bool MergeSource::isMergeable() const {
    // The triangle count has to be asked first: it is 0 whenever the group is null, and the next
    // condition reads the group.
    return triangleCount != 0 && group->isBatchingGroupEnabled() &&
           !(culling != nullptr && culling->isFaceCullingEnabled() && isQuadStrip()) &&
           !(stencil != nullptr && stencil->isStencilPropertyEnabled());
}

// May be called only when there is a group, which a true isMergeable ensures.
std::uint32_t MergeSource::getGroupId() const {
    return group->getId();
}

MergeSource::Outline MergeSource::getOutline() const {
    Outline current = outline;
    // Adds up the revisions, so that a change in one buffer is enough to change the sum. A block
    // that holds two attributes counts twice: at revision 3, with indices at 2, the sum is 8.
    for (const SolidBufferStrategy* const block : blocks)
        if (block != nullptr)
            current.revision += block->getRevision();
    return current;
}

void MergeSource::prefetchSelf() const {
    prefetch(this, 2 * cacheLineSize);
}

// A property's state and a buffer's revision are their last members.
void MergeSource::prefetchModel() const {
    // Reads this object's own pointers, which prefetchSelf should have brought near some items
    // earlier.
    if (group == nullptr)
        return;
    prefetchEnd(*group);
    for (const SolidBufferStrategy* const block : blocks)
        if (block != nullptr)
            prefetchEnd(*block);
}

void MergeSource::listVertices(std::vector<std::uint32_t>& places) const {
    places.resize(getVertexCount());
    // First the places hold element numbers in drawing order; with an index buffer, each is then
    // replaced by the index found there.
    for (std::size_t vertex = 0; vertex < places.size(); ++vertex)
        places[vertex] = static_cast<std::uint32_t>(getElement(vertex));
    if (indices)
        lookUp(*indices, places);
}

// Every other triangle of a strip swaps its first two vertices to face the same way; quads never did.
std::size_t MergeSource::getElement(std::size_t vertex) const {
    if (!isStrip)
        return vertex;
    const std::size_t triangle = vertex / 3;
    const std::size_t corner = vertex % 3;
    const bool isSwapped = triangle % 2 == 1 && corner < 2 && !isQuadStrip();
    // A strip of 5 vertices becomes 0 1 2, 2 1 3 and 2 3 4. A strip of 4 is a quad and becomes 0 1
    // 2 and 1 2 3, without the swap, which is why isMergeable refuses it when faces are culled.
    return triangle + (isSwapped ? 1 - corner : corner);
}

} // namespace Mirath::GraphicsEngine
