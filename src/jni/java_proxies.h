#pragma once

// The Java objects that stand for native ones: finding a registered proxy, making one of the right class, and
// reading a proxy's address. All of these may throw, and belong inside a guard.

#include "api/base/handle.h"

#include <jni.h>

namespace Qenx::JavaWrapper {

class JavaClass;

// The proxy that the object registry has for this address, as a local reference, or null.
[[nodiscard]] jobject getJavaObject(const void* address);

// A new proxy that owns the cell. After null, or an exception, the cell is still the caller's. The class is
// found through the application's class loader, so there must have been a context.
[[nodiscard]] jobject createJavaObject(const char* className, Handle* cell);
// The same around a new cell that shares the handle.
[[nodiscard]] jobject createJavaObject(const char* className, const Handle& handle);

// A new proxy of the render package's class for this kind of property; null for an empty handle.
[[nodiscard]] jobject createJavaProperty(const Handle& property);
// The same for an animation, in the animation package.
[[nodiscard]] jobject createJavaAnimation(const Handle& animation);

// For a proxy inside an array or a map, where Java's types promise nothing. Null, an object of another class
// and a deleted proxy raise a NullPointerException with this text.
[[nodiscard]] void* getProxyAddress(JNIEnv* env, jobject proxy, JavaClass& type,
                                    const char* refusal = "Object is null");

} // namespace Qenx::JavaWrapper
