#pragma once

// Rays, maps and direct byte buffers on their way to and from Java.

#include "api/base/value_types.h"

#include <cstddef>
#include <jni.h>
#include <string>

namespace Qenx::JavaWrapper {

bool readRay(JNIEnv* env, jobject object, Ray& ray) noexcept;
// The object gets a new array of components.
void writeRay(JNIEnv* env, jobject object, const Ray& ray) noexcept;
[[nodiscard]] jobject createRay(JNIEnv* env, const Ray& ray) noexcept;

// Receives the entries of a map. What it throws or raises ends the walk and reaches Java.
class JavaMapProcessor {
public:
    virtual void process(const std::string& key, jobject value) = 0;

protected:
    ~JavaMapProcessor() = default;
};

// A key that is no String counts as null. Entries before a failure stay processed.
bool readMap(JNIEnv* env, jobject map, JavaMapProcessor& processor) noexcept;

// A ByteBuffer over native memory, in the machine's byte order. Throws std::length_error for more than a
// ByteBuffer can cover; `env` may be null.
[[nodiscard]] jobject createDirectByteBuffer(JNIEnv* env, void* address, std::size_t capacity);

} // namespace Qenx::JavaWrapper
