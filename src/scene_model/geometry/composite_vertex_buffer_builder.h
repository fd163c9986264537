#pragma once

// Interleaves several vertex buffers into one composite buffer, once: later changes of the originals do not
// reach it. It belongs to its maker's thread.

#include "scene_model/fwd.h"

#include <cstddef>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::EngineModel {

class CompositeVertexBufferBuilder {
public:
    using Input = std::pair<std::string, SmartPtr<VertexBuffer>>;

    struct Layout {
        std::size_t stride = 0; // bytes
        std::size_t vertexCount = 0;
    };

    // What `create` would make of the inputs.
    [[nodiscard]] static Layout measure(const std::vector<Input>& inputs);
    [[nodiscard]] static SmartPtr<CompositeVertexBufferBuilder> create(const std::vector<Input>& inputs,
                                                                       uint32_t usage);

    [[nodiscard]] SmartPtr<CompositeVertexBuffer> getCompositeVertexBuffer() const { return composite; }
    // The parts come in the order of the inputs. An index beyond them throws std::out_of_range.
    [[nodiscard]] std::size_t getBuffersCount() const { return parts.size(); }
    [[nodiscard]] std::string getBufferName(std::size_t index) const { return parts.at(index).first; }
    [[nodiscard]] SmartPtr<PartVertexBuffer> getBuffer(std::size_t index) const {
        return parts.at(index).second;
    }

private:
    CompositeVertexBufferBuilder() = default;

    SmartPtr<CompositeVertexBuffer> composite;
    std::vector<std::pair<std::string, SmartPtr<PartVertexBuffer>>> parts;
};

} // namespace Mirath::EngineModel
