#pragma once

// The arguments and results that only the vi package has. They fail as those of jni/java_wrapper.h do.

#include "api/base/handle.h"
#include "api/vi/surface_configuration.h"

#include <jni.h>
#include <vector>

namespace Qenx {
class VILayer;
}

namespace Qenx::JavaWrapper {

using JavaContext = jobject;
using GraphicBufferHandle = Handle;

bool readConfiguration(JNIEnv* env, jobject object, SurfaceConfiguration& configuration) noexcept;

// As their addresses.
bool readLayers(JNIEnv* env, jlongArray array, std::vector<VILayer*>& layers) noexcept;
[[nodiscard]] jlongArray createLayers(JNIEnv* env, const std::vector<VILayer*>& layers) noexcept;

// A local reference to the bitmap behind the buffer; null for an empty handle.
[[nodiscard]] jobject createBitmapReference(JNIEnv* env, const GraphicBufferHandle& buffer) noexcept;

} // namespace Qenx::JavaWrapper
