/*
 * Copies numbers between native memory and Java, as plain number arrays or as object arrays whose
 * elements each wrap a short number array. ArrayOf supplies the JNI functions and the value class
 * for float or int, so each template is written once; the macro and the instantiations further
 * down make them callable from outside. The noexcept functions report failure through a pending
 * Java exception, whereas getLength, forEachElement and buildObjectArray throw
 * JavaExceptionPending and therefore need a guard around them.
 */
#include "jni/java_arrays.h"

#include "jni/java_lookup.h"

#include <string>

namespace Qenx::JavaWrapper {

using Mirath::Runtime::JavaLocalRef;

namespace {

// What JNI and the value classes have for each kind of number.
template <typename Number>
struct ArrayOf;

template <>
struct ArrayOf<float> {
    using Type = jfloatArray;
    // Pointers to members of JNIEnv, called as (env->*create)(length); this lets one template
    // serve both number types.
    static constexpr auto create = &JNIEnv::NewFloatArray;
    static constexpr auto read = &JNIEnv::GetFloatArrayRegion;
    static constexpr auto write = &JNIEnv::SetFloatArrayRegion;
    static constexpr auto constructorSignature = "([F)V";
    // Looked up on first use, which happens only when value objects are read; plain arrays do not
    // need the class.
    static inline constinit JavaClass valueClass{"com/corvane/android/sdk/zel/base/QEFloatValue"};
    static inline constinit JavaMethod getData{valueClass, "getData", "()[F"};
};

template <>
struct ArrayOf<int> {
    using Type = jintArray;
    static constexpr auto create = &JNIEnv::NewIntArray;
    static constexpr auto read = &JNIEnv::GetIntArrayRegion;
    static constexpr auto write = &JNIEnv::SetIntArrayRegion;
    static constexpr auto constructorSignature = "([I)V";
    static inline constinit JavaClass valueClass{"com/corvane/android/sdk/zel/base/QEIntValue"};
    static inline constinit JavaMethod getData{valueClass, "getData", "()[I"};
};

// Copies exactly `count` numbers from index 0 and ignores the rest of a longer array. Asking for 4
// from an array of 3 raises the exception and returns false.
template <typename Number>
bool readNumbers(JNIEnv* env, typename ArrayOf<Number>::Type array, Number* destination, std::size_t count) {
    if (array == nullptr) {
        throwNullPointerException(env, "Array is null");
        return false;
    }
    (env->*ArrayOf<Number>::read)(array, 0, static_cast<jsize>(count), destination);
    // The region functions return nothing, so the pending exception is the only sign of failure.
    return !env->ExceptionCheck();
}

template <typename Number>
bool readAllNumbers(JNIEnv* env, typename ArrayOf<Number>::Type array, std::vector<Number>& values) {
    // Needed because getLength throws for a null array and resize can run out of memory.
    return guard(env, [&] {
        values.resize(getLength(env, array));
        // The result can be ignored: a failed read leaves an exception pending, which makes the
        // guard return false.
        readNumbers(env, array, values.data(), values.size());
    });
}

template <typename Number>
void writeNumbers(JNIEnv* env, typename ArrayOf<Number>::Type array, const Number* source,
                  std::size_t count) {
    // Keeps an earlier failure as it is, since JNI forbids this call while an exception is
    // pending.
    if (!env->ExceptionCheck())
        (env->*ArrayOf<Number>::write)(array, 0, static_cast<jsize>(count), source);
}

template <typename Number>
typename ArrayOf<Number>::Type createNumbers(JNIEnv* env, const Number* source, std::size_t count) {
    if (env->ExceptionCheck())
        return nullptr;
    const auto array = (env->*ArrayOf<Number>::create)(static_cast<jsize>(count));
    // Null means that the VM could not make the array and has raised its own exception; nothing
    // may be written then.
    if (array != nullptr)
        (env->*ArrayOf<Number>::write)(array, 0, static_cast<jsize>(count), source);
    return array;
}

template <typename Number>
void readValueObjects(JNIEnv* env, jobjectArray array, Number* destination, std::size_t components) {
    using Array = ArrayOf<Number>;
    // Element `index` fills its own stretch of the destination: with 3 components, element 2
    // writes numbers 6 to 8.
    forEachElement(env, array, [&](std::size_t index, jobject element) {
        // Also stops objects of another class, for which calling getData by this method ID would
        // be undefined.
        requireNotNull(env, Array::valueClass.isInstance(env, element), "Array element is null");
        const auto data = callObjectMethod<typename Array::Type>(env, element, Array::getData);
        // Throws to leave the loop at the first bad element; the elements before it have already
        // been copied.
        if (!readNumbers(env, data.get(), destination + index * components, components))
            throw JavaExceptionPending();
    });
}

template <typename Number>
jobjectArray createValueObjects(JNIEnv* env, const Number* data, jsize count, const char* className,
                                jsize components) {
    using Array = ArrayOf<Number>;
    return createGuarded<jobjectArray>(env, [&] {
        // Looked up on each call because the name varies: "Vector3f" asks for the class whose
        // simple name is QEVector3f.
        const auto type =
            JavaClass::find(env, (std::string("com/corvane/android/sdk/zel/base/QE") + className).c_str());
        const jmethodID constructor =
            checked(env, env->GetMethodID(type.get(), "<init>", Array::constructorSignature));
        // One array serves all: the constructors copy it.
        const auto scratch = checkedRef<typename Array::Type>(env, (env->*Array::create)(components));
        // For index 2 and 3 components the callback copies numbers 6 to 8 into the scratch array,
        // then constructs the object from it.
        return buildObjectArray(env, type.get(), count, [&](std::size_t index) {
            (env->*Array::write)(scratch.get(), 0, components, data + index * components);
            // A failed copy must end here, as NewObject may not be called with an exception
            // pending.
            throwIfJavaExceptionPending(env);
            return env->NewObject(type.get(), constructor, scratch.get());
        });
    });
}

} // namespace

// The functions that take an array are overloads told apart by its type. The create functions have
// no array parameter, so each gets its own name.
#define ZEL_ARRAY_FUNCTIONS(Number, Array, createArray)                                                      \
    bool readElements(JNIEnv* env, Array array, Number* destination, std::size_t count) noexcept {           \
        return readNumbers(env, array, destination, count);                                                  \
    }                                                                                                        \
    bool readValue(JNIEnv* env, Array array, std::vector<Number>& values) noexcept {                         \
        return readAllNumbers(env, array, values);                                                           \
    }                                                                                                        \
    void writeElements(JNIEnv* env, Array array, const Number* source, std::size_t count) noexcept {         \
        writeNumbers(env, array, source, count);                                                             \
    }                                                                                                        \
    Array createArray(JNIEnv* env, const Number* source, std::size_t count) noexcept {                       \
        return createNumbers(env, source, count);                                                            \
    }                                                                                                        \
    jobjectArray createValueObjectArray(JNIEnv* env, const Number* data, jsize count, const char* className, \
                                        jsize components) noexcept {                                         \
        return createValueObjects(env, data, count, className, components);                                  \
    }
ZEL_ARRAY_FUNCTIONS(float, jfloatArray, createFloatArray)
ZEL_ARRAY_FUNCTIONS(int, jintArray, createIntArray)
#undef ZEL_ARRAY_FUNCTIONS

bool readFloatArray(JNIEnv* env, jfloatArray array, float* destination, jsize count) noexcept {
    // Takes over the caller's reference and deletes it on return, also after a failure; the caller
    // must not use the array again.
    const JavaLocalRef<> consumed(array);
    return readNumbers(env, array, destination, count);
}

// Treats the vector as one flat run of numbers, so two Vector3f are filled as 6 floats. This
// relies on T holding exactly T::size() numbers without padding.
template <FixedValue T>
bool readValueArray(JNIEnv* env, jobjectArray array, std::vector<T>& values) noexcept {
    return guard(env, [&] {
        values.resize(getLength(env, array));
        readValueObjects(env, array, reinterpret_cast<typename T::value_type*>(values.data()), T::size());
    });
}

// The template body is visible only in this source file, so a further value type needs its own
// line here or callers fail to link.
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Vector2f>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Vector3f>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Vector4f>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Vector2i>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Vector3i>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Vector4i>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Matrix2f>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Matrix3f>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Matrix4f>&) noexcept;
template bool readValueArray(JNIEnv*, jobjectArray, std::vector<Quaternion>&) noexcept;

std::size_t getLength(JNIEnv* env, jarray array) {
    requireNotNull(env, array != nullptr, "Array is null");
    return static_cast<std::size_t>(env->GetArrayLength(array));
}

void forEachElement(JNIEnv* env, jobjectArray array, const std::function<void(std::size_t, jobject)>& visit) {
    const std::size_t length = getLength(env, array);
    for (std::size_t index = 0; index < length; ++index) {
        // The reference is deleted at the end of each pass, which keeps long arrays from filling
        // the local reference table. `visit` must not keep the object beyond its call.
        const auto element = checkedRef(env, env->GetObjectArrayElement(array, static_cast<jsize>(index)));
        requireNotNull(env, element.get() != nullptr, "Array element is null");
        visit(index, element.get());
    }
}

jobjectArray buildObjectArray(JNIEnv* env, jclass type, std::size_t count,
                              const std::function<jobject(std::size_t)>& create) {
    // Starts filled with nulls. The owner deletes the array if a later step throws.
    auto array = checkedRef<jobjectArray>(env, env->NewObjectArray(static_cast<jsize>(count), type, nullptr));
    for (std::size_t index = 0; index < count; ++index) {
        const auto element = checkedRef(env, create(index));
        env->SetObjectArrayElement(array.get(), static_cast<jsize>(index), element.get());
        // Storing an object that is not of `type` raises an ArrayStoreException.
        throwIfJavaExceptionPending(env);
    }
    return array.release();
}

} // namespace Qenx::JavaWrapper
