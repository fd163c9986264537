/*
 * Copies rays between a native struct and the fields of a Java object, walks a Java map into a
 * native processor, and wraps native memory in a direct ByteBuffer. The lookup objects at the top
 * hold names and signatures, and give the JNI ids once a function asks for them with an env.
 * Readers run inside guard and return its answer, while makers run inside createGuarded and
 * release their local reference to the caller only at the end. Rays are written through one shared
 * helper, so a new object and an existing one are filled alike.
 */
#include "jni/java_objects.h"

#include "jni/java_arrays.h"
#include "jni/java_lookup.h"
#include "jni/java_text.h"

#include <array>
#include <limits>
#include <stdexcept>

namespace Qenx::JavaWrapper {

using Mirath::Runtime::JavaLocalRef;

namespace {

constinit JavaClass rayClass("com/corvane/android/sdk/zel/base/QERay");
constinit JavaMethod rayConstructor(rayClass, "<init>", "()V");
constinit JavaField rayData(rayClass, "data", "[F");
constinit JavaField rayMask(rayClass, "mObjectVisibilityMask", "J");
constinit JavaField rayFlag(rayClass, "mIsGeometryIntersect", "Z");

// On the interfaces: the maps' own classes declare these with other types, or not at all.
constinit JavaClass mapClass("java/util/Map");
constinit JavaClass setClass("java/util/Set");
constinit JavaClass iteratorClass("java/util/Iterator");
constinit JavaClass entryClass("java/util/Map$Entry");
constinit JavaClass stringClass("java/lang/String");
constinit JavaMethod entrySet(mapClass, "entrySet", "()Ljava/util/Set;");
constinit JavaMethod iteratorOf(setClass, "iterator", "()Ljava/util/Iterator;");
constinit JavaMethod hasNext(iteratorClass, "hasNext", "()Z");
constinit JavaMethod next(iteratorClass, "next", "()Ljava/lang/Object;");
constinit JavaMethod getKey(entryClass, "getKey", "()Ljava/lang/Object;");
constinit JavaMethod getValue(entryClass, "getValue", "()Ljava/lang/Object;");

constinit JavaClass byteOrderClass("java/nio/ByteOrder");
constinit JavaClass byteBufferClass("java/nio/ByteBuffer");
constinit JavaStaticMethod nativeOrder(byteOrderClass, "nativeOrder", "()Ljava/nio/ByteOrder;");
constinit JavaMethod setOrder(byteBufferClass, "order", "(Ljava/nio/ByteOrder;)Ljava/nio/ByteBuffer;");

void setRayFields(JNIEnv* env, jobject object, const Ray& ray) {
    // Origin first, then direction: readRay takes elements 0 to 2 and 3 to 5 in this same order,
    // so the two have to change together.
    const std::array data{ray.origin.x,    ray.origin.y,    ray.origin.z,
                          ray.direction.x, ray.direction.y, ray.direction.z};
    const auto array = checkedRef(env, createValue(env, data));
    env->SetObjectField(object, rayData.get(env), array.get());
    // Java has no unsigned long, so the 64 bits travel as they are: a mask with all bits set shows
    // up in Java as -1, and readRay casts it back to the full mask.
    env->SetLongField(object, rayMask.get(env), static_cast<jlong>(ray.visibilityMask));
    env->SetBooleanField(object, rayFlag.get(env), ray.isGeometryIntersect);
}

// Handles one step of readMap's walk. The references to key and value end with this call, so a
// large map does not pile up local references.
void processEntry(JNIEnv* env, jobject entry, JavaMapProcessor& processor) {
    requireNotNull(env, entryClass.isInstance(env, entry), "Map element is null");
    const auto key = callObjectMethod<jstring>(env, entry, getKey);
    const auto value = callObjectMethod(env, entry, getValue);
    // The cast to jstring above checked nothing, so the class has to be tested before the key is
    // read as text.
    requireNotNull(env, stringClass.isInstance(env, key.get()), "Map key is null");
    requireNotNull(env, value.get() != nullptr, "Map value is null");
    if (std::string text; readString(env, key.get(), text))
        processor.process(text, value.get());
    // The processor may return with a Java exception pending, and a key that could not be read
    // leaves one too. The walk has to end here, since JNI does not allow the next hasNext call in
    // that state.
    throwIfJavaExceptionPending(env);
}

} // namespace

bool readRay(JNIEnv* env, jobject object, Ray& ray) noexcept {
    return guard(env, [&] {
        requireNotNull(env, object != nullptr, "Object is null");
        const JavaLocalRef<jfloatArray> array(env->GetObjectField(object, rayData.get(env)));
        std::array<float, 6> data{};
        if (!readElements(env, array.get(), data.data(), data.size()))
            return;
        // Assigned only after the array has been read, so the caller's ray keeps its old value
        // when readElements answers false.
        ray = {.origin = {data[0], data[1], data[2]},
               .direction = {data[3], data[4], data[5]},
               .visibilityMask = static_cast<std::uint64_t>(env->GetLongField(object, rayMask.get(env))),
               .isGeometryIntersect = env->GetBooleanField(object, rayFlag.get(env)) != JNI_FALSE};
    });
}

void writeRay(JNIEnv* env, jobject object, const Ray& ray) noexcept {
    // JNI allows hardly any calls while an exception is pending, so the object then stays
    // untouched.
    if (!env->ExceptionCheck())
        guard(env, [&] { setRayFields(env, object, ray); });
}

jobject createRay(JNIEnv* env, const Ray& ray) noexcept {
    return createGuarded<jobject>(env, [&] {
        auto object = checkedRef(env, env->NewObject(rayClass.get(env), rayConstructor.get(env)));
        setRayFields(env, object.get(), ray);
        // Until here the wrapper owns the reference, and drops the new object if filling it
        // throws.
        return object.release();
    });
}

bool readMap(JNIEnv* env, jobject map, JavaMapProcessor& processor) noexcept {
    return guard(env, [&] {
        requireNotNull(env, map != nullptr, "Map is null");
        const auto entries = callObjectMethod(env, map, entrySet);
        requireNotNull(env, entries.get() != nullptr, "Map is null");
        const auto iterator = callObjectMethod(env, entries.get(), iteratorOf);
        requireNotNull(env, iterator.get() != nullptr, "Map is null");
        // The exception check comes before the answer of hasNext is used. The entry is a temporary
        // that lives until processEntry returns, so its bare reference is valid there and is gone
        // before the next round.
        while (checked(env, env->CallBooleanMethod(iterator.get(), hasNext.get(env))))
            processEntry(env, callObjectMethod(env, iterator.get(), next).get(), processor);
    });
}

jobject createDirectByteBuffer(JNIEnv* env, void* address, std::size_t capacity) {
    // A ByteBuffer counts in Java ints, so 2147483647 bytes is the most it can cover. This test
    // stands outside the guard, so its exception reaches the native caller.
    if (capacity > static_cast<std::size_t>(std::numeric_limits<jint>::max()))
        throw std::length_error("Memory block is too large for a ByteBuffer");
    static char nothing; // an empty block has no address, but a buffer needs one
    if (capacity == 0)
        address = &nothing;
    if (env == nullptr)
        env = Mirath::Runtime::JavaMachine::getEnv();
    return createGuarded<jobject>(env, [&]() -> jobject {
        const auto order =
            checkedRef(env, env->CallStaticObjectMethod(byteOrderClass.get(env), nativeOrder.get(env)));
        // The buffer only refers to the memory and does not own it: the block has to outlive every
        // use from Java.
        const auto buffer = checkedRef(env, env->NewDirectByteBuffer(address, static_cast<jlong>(capacity)));
        // A new ByteBuffer is big-endian on any machine, hence the call of order. That method
        // returns the same buffer, so the reference released here is a second one to it and the
        // first can go. NewDirectByteBuffer may also answer null, when the VM has no direct
        // buffers.
        return buffer ? callObjectMethod(env, buffer.get(), setOrder, order.get()).release() : nullptr;
    });
}

} // namespace Qenx::JavaWrapper
