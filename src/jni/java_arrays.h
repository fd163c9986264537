#pragma once

// Values and sequences as Java arrays. Arrays are copied, never pinned. A null array raises a
// NullPointerException, a short one the VM's ArrayIndexOutOfBoundsException, and the destination is as
// before.

#include "api/base/value_types.h"

#include <cstddef>
#include <functional>
#include <jni.h>
#include <type_traits>
#include <vector>

namespace Qenx::JavaWrapper {

// The first `count` elements.
bool readElements(JNIEnv* env, jfloatArray array, float* destination, std::size_t count) noexcept;
bool readElements(JNIEnv* env, jintArray array, int* destination, std::size_t count) noexcept;
void writeElements(JNIEnv* env, jfloatArray array, const float* source, std::size_t count) noexcept;
void writeElements(JNIEnv* env, jintArray array, const int* source, std::size_t count) noexcept;
[[nodiscard]] jfloatArray createFloatArray(JNIEnv* env, const float* source, std::size_t count) noexcept;
[[nodiscard]] jintArray createIntArray(JNIEnv* env, const int* source, std::size_t count) noexcept;

// All elements.
bool readValue(JNIEnv* env, jfloatArray array, std::vector<float>& values) noexcept;
bool readValue(JNIEnv* env, jintArray array, std::vector<int>& values) noexcept;

template <typename Array, FixedValue T>
bool readValue(JNIEnv* env, Array array, T& value) noexcept {
    return readElements(env, array, value.data(), T::size());
}

template <typename Array, FixedValue T>
void writeValue(JNIEnv* env, Array array, const T& value) noexcept {
    writeElements(env, array, value.data(), T::size());
}

// Of a value of fixed length, or of a vector of numbers.
template <typename T>
[[nodiscard]] auto createValue(JNIEnv* env, const T& value) noexcept {
    if constexpr (std::is_same_v<typename T::value_type, float>)
        return createFloatArray(env, value.data(), value.size());
    else
        return createIntArray(env, value.data(), value.size());
}

// For the result of an upcall: also deletes the array's local reference.
bool readFloatArray(JNIEnv* env, jfloatArray array, float* destination, jsize count) noexcept;

// An array of the base package's value objects. The vector gets its length, also when an element fails.
// Instantiated for the vectors, the matrices and the quaternion.
template <FixedValue T>
bool readValueArray(JNIEnv* env, jobjectArray array, std::vector<T>& values) noexcept;

// `className` is that of the value class without "QE", as in "Vector3f".
[[nodiscard]] jobjectArray createValueObjectArray(JNIEnv* env, const float* data, jsize count,
                                                  const char* className, jsize components) noexcept;
[[nodiscard]] jobjectArray createValueObjectArray(JNIEnv* env, const int* data, jsize count,
                                                  const char* className, jsize components) noexcept;

template <FixedValue T>
[[nodiscard]] jobjectArray createValueArray(JNIEnv* env, const std::vector<T>& values,
                                            const char* className) noexcept {
    return createValueObjectArray(env, reinterpret_cast<const typename T::value_type*>(values.data()),
                                  static_cast<jsize>(values.size()), className, T::size());
}

// For other conversions, inside a guard. These refuse a null array and a null element, and throw.
[[nodiscard]] std::size_t getLength(JNIEnv* env, jarray array);
void forEachElement(JNIEnv* env, jobjectArray array, const std::function<void(std::size_t, jobject)>& visit);
// `create` returns a new local reference for each index.
[[nodiscard]] jobjectArray buildObjectArray(JNIEnv* env, jclass type, std::size_t count,
                                            const std::function<jobject(std::size_t)>& create);

} // namespace Qenx::JavaWrapper
