/*
 * Builds the engine's composite buffer from named vertex buffers and adds its parts to a geometry
 * under their names. Names and buffers are paired by index.
 */
#include "api/render/geometry/composite_vertex_buffer_builder.h"

#include <cstddef>
#include <stdexcept>
#include <utility>

namespace Qenx {

CompositeVertexBufferBuilder::CompositeVertexBufferBuilder(const std::vector<std::string>& names,
                                                           const std::vector<VertexBuffer>& buffers,
                                                           std::uint32_t usageType) {
    if (names.size() != buffers.size())
        throw std::invalid_argument("Array size mismatch");
    std::vector<Native::Input> inputs;
    for (std::size_t i = 0; i < names.size(); ++i)
        inputs.emplace_back(names[i], toNative<EngineModel::VertexBuffer>(buffers[i]));
    // The layout is measured and its size checked before create, so an oversized result is refused
    // first.
    const Native::Layout layout = Native::measure(inputs);
    checkBlockSize(std::int64_t(layout.vertexCount), layout.stride);

    Handle::operator=(makeHandle(Native::create(inputs, usageType)));
    // Moved only after create has read them; the body then keeps the names and the shares of the
    // source buffers.
    requireBody<Native>(*this).inputs = std::move(inputs);
}

void CompositeVertexBufferBuilder::exportBuffers(Geometry& geometry) const {
    for (std::uint32_t i = 0; i < getBuffersCount(); ++i)
        geometry.addBuffer(getBufferName(i), getBuffer(i));
}

} // namespace Qenx
