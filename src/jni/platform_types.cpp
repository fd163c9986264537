/*
 * Converts rectangles to and from the two Android rectangle classes, and hands native memory to
 * Java as a ByteBuffer. One template does the work for float and int, with the JNI getter as a
 * template argument, and the public overloads only pick the instance that fits the rectangle's
 * type.
 */
#include "jni/platform_types.h"

#include "jni/java_lookup.h"
#include "jni/java_objects.h"

namespace Qenx::JavaWrapper {

namespace {

template <typename T, T (JNIEnv::*getField)(jobject, jfieldID)>
class RectClass {
public:
    // The constructor and the edges are built from type, so type has to stay declared before them.
    constexpr RectClass(const char* name, const char* number, const char* constructorSignature)
        : type(name),
          constructor(type, "<init>", constructorSignature),
          edges{{type, "left", number},
                {type, "top", number},
                {type, "right", number},
                {type, "bottom", number}} {}

    bool read(JNIEnv* env, jobject object, BasicRect<T>& rect) noexcept {
        return guard(env, [&] {
            requireNotNull(env, object != nullptr, "Object is null");
            // Fields are matched by position, so the edges must stay in the order in which
            // rect.data() stores them.
            for (std::size_t edge = 0; edge < rect.size(); ++edge)
                rect.data()[edge] = (env->*getField)(object, edges[edge].get(env));
        });
    }

    jobject create(JNIEnv* env, const BasicRect<T>& rect) noexcept {
        return createGuarded<jobject>(env, [&] {
            // The order is that of the Java constructor: left, top, right, bottom. Floats widen to
            // double in this variadic call, which is what JNI expects for F.
            return env->NewObject(type.get(env), constructor.get(env), rect.x1, rect.y1, rect.x2, rect.y2);
        });
    }

private:
    JavaClass type;
    JavaMethod constructor;
    JavaField edges[4];
};

constinit RectClass<float, &JNIEnv::GetFloatField> floatRect("android/graphics/RectF", "F", "(FFFF)V");
constinit RectClass<int, &JNIEnv::GetIntField> intRect("android/graphics/Rect", "I", "(IIII)V");

} // namespace

jobject createByteBuffer(JNIEnv* env, DirectBytes bytes) noexcept {
    // The outer guard is needed because a block that is too large throws before the inner guard
    // starts, and this function is noexcept.
    return createGuarded<jobject>(env,
                                  [&] { return createDirectByteBuffer(env, bytes.data(), bytes.size()); });
}

bool readRect(JNIEnv* env, jobject object, Rect& rect) noexcept {
    return floatRect.read(env, object, rect);
}

bool readRect(JNIEnv* env, jobject object, Recti& rect) noexcept {
    return intRect.read(env, object, rect);
}

jobject createRect(JNIEnv* env, const Rect& rect) noexcept {
    return floatRect.create(env, rect);
}

jobject createRect(JNIEnv* env, const Recti& rect) noexcept {
    return intRect.create(env, rect);
}

} // namespace Qenx::JavaWrapper
