#pragma once

// Textures that Java knows count what their pictures take until nobody has them any more, whether a layer, a
// material or a filter is the last. Any thread.

#include "api/base/native_memory.h"
#include "api/render/handles.h"

#include <cstdint>

namespace Qenx {

// One that the application makes, and gives its pictures.
template <typename Texture>
class CountedTexture final : public Texture {
public:
    using Texture::Texture;

    // Does nothing for one that the engine has made.
    static void setPictureSize(Texture& texture, std::uint64_t bytes) {
        if (auto* const counted = dynamic_cast<CountedTexture*>(&texture))
            counted->memory.set(std::int64_t(bytes));
    }

private:
    NativeMemory memory;
};

// One that the engine has made, with its picture. Empty for an empty pointer.
[[nodiscard]] SmartPtr<EngineModel::Property> countTexture(const SmartPtr<EngineModel::Property>& texture);

} // namespace Qenx
