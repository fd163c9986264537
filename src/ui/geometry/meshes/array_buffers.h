#pragma once

// Vertex and index buffers that are one growable array, for the meshes of layers and of page transitions. One
// thread at a time changes a buffer; the renderer may read it meanwhile.

#include "scene_model/codes.h"
#include "scene_model/geometry/buffer.h"
#include "ui/base/fwd.h"

#include <span>
#include <vector>

namespace Mirath::UIEngine {

// `Base` is the scene model's vertex or index buffer.
template <typename Base, typename Element, uint32_t dataType>
class ArrayBuffer : public Base {
public:
    [[nodiscard]] void* getBuffer() override { return elements.empty() ? nullptr : elements.data(); }
    [[nodiscard]] const void* getBuffer() const override {
        return elements.empty() ? nullptr : elements.data();
    }
    [[nodiscard]] std::size_t getBufferSize() const override { return elements.size() * sizeof(Element); }
    [[nodiscard]] uint32_t getUsageType() const override { return EngineModel::BufferUsage::StaticDraw; }
    [[nodiscard]] uint32_t getDataType() const override { return dataType; }

    // Whoever writes through it calls `invalidate` afterwards.
    [[nodiscard]] std::span<Element> getElements() { return elements; }

    // New elements are zero. The renderer is not told.
    void resize(std::size_t count) {
        const auto lock = this->lockData();
        elements.resize(count);
    }

    // No elements leave the buffer as it is.
    void setData(std::size_t count, const void* data) {
        if (count == 0 || data == nullptr || data == getBuffer())
            return;
        {
            const auto lock = this->lockData();
            const auto* const first = static_cast<const Element*>(data);
            elements.assign(first, first + count);
        }
        this->invalidate();
    }

protected:
    std::vector<Element> elements;
};

template <typename Element, std::size_t components>
class VertexBuffer final
    : public ArrayBuffer<EngineModel::VertexBuffer, Element, EngineModel::BufferDataType::Float> {
public:
    static_assert(sizeof(Element) == components * sizeof(float));

    ~VertexBuffer() override { this->closeAccess(); }

    [[nodiscard]] std::size_t getComponentsPerElement() const override { return components; }
    [[nodiscard]] std::size_t getVertexCount() const override { return this->elements.size(); }
};

class GIndexBuffer final
    : public ArrayBuffer<EngineModel::IndexBuffer, uint16_t, EngineModel::BufferDataType::UnsignedShort> {
public:
    explicit GIndexBuffer(uint32_t primitiveType) : primitiveType(primitiveType) {}
    ~GIndexBuffer() override { closeAccess(); }

    [[nodiscard]] std::size_t getIndexCount() const override { return elements.size(); }
    [[nodiscard]] uint32_t getPrimitiveType() const override { return primitiveType; }

private:
    const uint32_t primitiveType;
};

} // namespace Mirath::UIEngine
