#include "jni/vi/generator_conversions.h"

#include "jni/java_lookup.h"
#include "jni/java_wrapper.h"

#include <stdexcept>
#include <utility>
#include <vector>

namespace Qenx::JavaWrapper {

namespace {

constinit JavaClass geometryClass("com/corvane/android/sdk/zel/render/QEGeometry");
constinit JavaClass floatClass("java/lang/Float");
constinit JavaMethod newFloat(floatClass, "<init>", "(F)V");
constinit JavaMethod floatValue(floatClass, "floatValue", "()F");
constinit JavaClass hashMapClass("java/util/HashMap");
constinit JavaMethod newHashMap(hashMapClass, "<init>", "()V");
constinit JavaMethod put(hashMapClass, "put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;");

template <typename Visit>
bool forEachEntry(JNIEnv* env, jobject map, Visit visit) noexcept {
    struct Processor final : JavaMapProcessor {
        explicit Processor(Visit& visit) : visit(visit) {}
        void process(const std::string& key, jobject value) override { visit(key, value); }

        Visit& visit;
    } processor(visit);
    return readMap(env, map, processor);
}

// `readRow(array, row)` is a conversion.
template <typename Element, typename ReadRow>
void readRows(JNIEnv* env, jobjectArray array, std::vector<std::vector<Element>>& rows, const char* nullRow,
              ReadRow readRow) {
    rows.resize(getLength(env, array));
    for (std::size_t index = 0; index < rows.size(); ++index) {
        const auto row = checkedRef(env, env->GetObjectArrayElement(array, jsize(index)));
        requireNotNull(env, row.get() != nullptr, nullRow);
        if (!readRow(row.get(), rows[index]))
            throw JavaExceptionPending();
        if (rows[index].size() < rows.front().size())
            throw std::range_error("Array is too short");
        rows[index].resize(rows.front().size());
    }
}

} // namespace

bool readCorners(JNIEnv* env, jfloatArray array, Rect& rect) noexcept {
    Vector4f corners;
    if (!readValue(env, array, corners))
        return false;
    rect = {corners.x, corners.y, corners.z, corners.w};
    return true;
}

bool readWideString(JNIEnv* env, jstring string, std::wstring& text) noexcept {
    return guard(env, [&] {
        requireNotNull(env, string != nullptr, "null string");
        std::vector<jchar> units(std::size_t(env->GetStringLength(string)));
        env->GetStringRegion(string, 0, jsize(units.size()), units.data());
        text.assign(units.begin(), units.end());
    });
}

bool readControlPoints(JNIEnv* env, jobjectArray array, ControlPointRows& rows) noexcept {
    return guard(env, [&] {
        readRows(env, array, rows, "Array element null", [env](jobject row, std::vector<Vector3f>& points) {
            return readValueArray(env, static_cast<jobjectArray>(row), points);
        });
        if (rows.empty() || rows.front().empty())
            throw std::range_error("Array is empty");
    });
}

bool readWeights(JNIEnv* env, jobjectArray array, WeightRows& rows) noexcept {
    return guard(env, [&] {
        readRows(env, array, rows, "Array element is null", [env](jobject row, std::vector<float>& weights) {
            return readValue(env, static_cast<jfloatArray>(row), weights);
        });
        if (!rows.empty() && rows.front().empty())
            rows.clear();
    });
}

bool readPoses(JNIEnv* env, jobject map, PoseGeometryMap& poses) noexcept {
    return forEachEntry(env, map, [&](const std::string& name, jobject pose) {
        poses.try_emplace(
            name, *static_cast<Geometry*>(getProxyAddress(env, pose, geometryClass, "Map value is null")));
    });
}

bool readParameters(JNIEnv* env, jobject map, GeneratorParameters& parameters) noexcept {
    return map == nullptr || forEachEntry(env, map, [&](const std::string& name, jobject value) {
               requireNotNull(env, floatClass.isInstance(env, value), "Map value is null");
               parameters[name] = checked(env, env->CallFloatMethod(value, floatValue.get(env)));
           });
}

jobject createParameters(JNIEnv* env, const GeneratorParameters& parameters) noexcept {
    return createGuarded<jobject>(env, [&] {
        auto map = checkedRef(env, env->NewObject(hashMapClass.get(env), newHashMap.get(env)));
        for (const auto& [name, number] : parameters) {
            const auto key = checkedRef(env, createString(env, name));
            const auto value =
                checkedRef(env, env->NewObject(floatClass.get(env), newFloat.get(env), number));
            callObjectMethod(env, map.get(), put, key.get(), value.get());
        }
        return map.release();
    });
}

} // namespace Qenx::JavaWrapper
