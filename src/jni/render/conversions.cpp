/*
 * Appends to a vector the native vertex buffers behind a Java array of proxies.
 */
#include "jni/render/conversions.h"

#include "jni/java_lookup.h"
#include "jni/java_proxies.h"

namespace Qenx::JavaWrapper {

bool readVertexBuffers(JNIEnv* env, jobjectArray array, std::vector<VertexBuffer>& buffers) noexcept {
    static constinit JavaClass type("com/corvane/android/sdk/zel/render/QEVertexBuffer");
    return guard(env, [&] {
        const auto length = jsize(getLength(env, array));
        for (jsize index = 0; index < length; ++index) {
            const auto proxy = checkedRef(env, env->GetObjectArrayElement(array, index));
            // Stores a copy, so the vector does not point into the proxy's memory. Buffers
            // appended before a bad element stay in the vector.
            buffers.push_back(
                *static_cast<VertexBuffer*>(getProxyAddress(env, proxy.get(), type, "Array element null")));
        }
    });
}

} // namespace Qenx::JavaWrapper
