#pragma once

// The arguments and results that only the render package has. They fail as those of jni/java_wrapper.h do.

#include "api/base/value_types.h"
#include "api/render/geometry/buffers.h"
#include "jni/call_frame.h"
#include "jni/java_arrays.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <jni.h>
#include <span>
#include <vector>

namespace Qenx::JavaWrapper {

// The components of one vector or matrix, from an array of any length, without allocating.
template <typename T>
class Components {
public:
    bool read(JNIEnv* env, auto array) noexcept {
        if (array == nullptr) {
            throwNullPointerException(env, "Array is null");
            return false;
        }
        count = std::min<std::size_t>(env->GetArrayLength(array), values.size());
        return readElements(env, array, values.data(), count);
    }

    operator std::span<const T>() const { return {values.data(), count}; }

private:
    std::array<T, Matrix4f::size() + 1>
        values; // one more than any value has: a longer array is still too long
    std::size_t count = 0;
};

using FloatComponents = Components<float>;
using IntComponents = Components<int>;
using FloatSpan = std::span<const float>;
using IntSpan = std::span<const int>;
using NativeAddress = void*;

bool readVertexBuffers(JNIEnv* env, jobjectArray array, std::vector<VertexBuffer>& buffers) noexcept;

} // namespace Qenx::JavaWrapper
