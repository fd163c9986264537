/*
 * Answers the engine's requests for shader sources and stored programs. A source is looked up
 * among the built-in ones first, and the application is asked only for what is missing there;
 * programs come from the application alone. RenderDataProviderImpl passes a request to its owner,
 * and QERenderDataProvider turns it into a Java call and copies the byte arrays across. Without a
 * provider, a plain BuiltinDataProvider serves, which finds no program and stores none.
 */
#include "api/base/log_failure.h"
#include "api/base/upcall_scope.h"
#include "api/render/render_callbacks.h"
#include "core/runtime/java_reference.h"
#include "image/image.h"
#include "shader_generation/builtin_programs/shader_sources.h"

#include <span>
#include <string_view>

namespace Qenx {

namespace {

using Bytes = std::vector<char>;
using Mirath::EngineModel::BuiltinShaderSources;
using Mirath::GraphicsEngine::RenderDataProvider;
using Mirath::Runtime::JavaMachine;
using Mirath::System::SmartPtr;
using LocalBytes = Mirath::Runtime::JavaLocalRef<jbyteArray>;

// Null, with Java's error pending, when there is no memory.
jbyteArray createByteArray(JNIEnv* env, std::span<const char> bytes) {
    const jbyteArray array = env->NewByteArray(jsize(bytes.size()));
    if (array != nullptr)
        env->SetByteArrayRegion(array, 0, jsize(bytes.size()), reinterpret_cast<const jbyte*>(bytes.data()));
    return array;
}

// Copies the array that `load` answers, unless that is null or shorter than `leastSize`.
template <typename Load>
bool readFromJava(Bytes& bytes, jsize leastSize, Load load) {
    // A thread without a JNI environment cannot call Java, so this is settled before the scope is
    // opened. `bytes` stays as it was, as on the other path that answers false.
    if (JavaMachine::getEnv() == nullptr)
        return false;
    const UpcallScope scope;
    // Declared after the scope and therefore destroyed before it: the local reference is given
    // back while the scope still stands.
    const LocalBytes array(load());
    // Null counts as -1, so one comparison covers both refusals. With a least size of 0, null
    // fails and an empty array passes with 0; with a least size of 1, the empty array fails as
    // well.
    const jsize size = array ? scope.getEnv()->GetArrayLength(array.get()) : -1;
    if (size < leastSize)
        return false;
    // GetByteArrayRegion writes into storage that must already be there, so the vector gets its
    // length first.
    bytes.resize(size);
    scope.getEnv()->GetByteArrayRegion(array.get(), 0, size, reinterpret_cast<jbyte*>(bytes.data()));
    return true;
}

// What the library can answer without the application.
class BuiltinDataProvider : public RenderDataProvider {
public:
    bool loadShaderData(const std::string& name, Bytes& bytes) override {
        const std::string_view source = BuiltinShaderSources::find(name);
        // An empty view means that the name is not built in; `bytes` is left alone, so that a
        // derived class can go on to ask elsewhere.
        if (source.empty())
            return false;
        bytes.assign(source.begin(), source.end());
        return true;
    }

    bool loadProgram(const std::string&, const std::string&, Bytes&) override { return false; }
    void saveProgram(const std::string&, const std::string&, const Bytes&) override {}
    bool query() override { return false; }
    void update() override {}
    bool isProgramBinaryCacheEnabled() override { return false; }
    SmartPtr<Mirath::Image::Image> loadImage(const std::string&) override { return {}; }
};

// Stored programs only save time: a store that fails is logged, and the picture is drawn all the same.
class RenderDataProviderImpl final : public AdapterOf<IRenderDataProvider>, public BuiltinDataProvider {
public:
    using AdapterOf::AdapterOf;

    bool loadShaderData(const std::string& name, Bytes& bytes) override {
        // The application gets no say over a name that is built in: its provider is asked only
        // after this lookup has failed. Unlike the two program methods below, the call is not
        // wrapped in logFailureOf.
        bool isFound = BuiltinDataProvider::loadShaderData(name, bytes);
        if (!isFound)
            callInsideFrame(
                [&](IRenderDataProvider& owner) { isFound = owner.readShaderSource(name, bytes); });
        return isFound;
    }

    bool loadProgram(const std::string& firstKey, const std::string& secondKey, Bytes& bytes) override {
        // Set only once readProgram has returned. If that throws, the failure is logged and the
        // program counts as not found.
        bool isFound = false;
        logFailureOf("RenderDataProvider::loadProgram", [&] {
            callInsideFrame(
                [&](IRenderDataProvider& owner) { isFound = owner.readProgram(firstKey, secondKey, bytes); });
        });
        return isFound;
    }

    void saveProgram(const std::string& firstKey, const std::string& secondKey, const Bytes& bytes) override {
        logFailureOf("RenderDataProvider::saveProgram", [&] {
            callInsideFrame(
                [&](IRenderDataProvider& owner) { owner.writeProgram(firstKey, secondKey, bytes); });
        });
    }

    bool isProgramBinaryCacheEnabled() override { return true; }
};

} // namespace

bool QERenderDataProvider::readShaderSource(const std::string& name, Bytes& bytes) {
    return readFromJava(bytes, 1, [&] { return loadShaderData(name); });
}

bool QERenderDataProvider::readProgram(const std::string& firstKey, const std::string& secondKey,
                                       Bytes& bytes) {
    return readFromJava(bytes, 0, [&] { return loadProgram(firstKey, secondKey); });
}

void QERenderDataProvider::writeProgram(const std::string& firstKey, const std::string& secondKey,
                                        const Bytes& bytes) {
    if (JavaMachine::getEnv() == nullptr)
        return;
    const UpcallScope scope;
    // A null array skips the call, so saveProgram is not entered with Java's memory error pending.
    // The reference lives until the end of this statement, which covers the whole call.
    if (const LocalBytes array{createByteArray(scope.getEnv(), bytes)})
        saveProgram(firstKey, secondKey, array.get());
}

jbyteArray QERenderDataProvider::loadBuiltinShaderData(const std::string& name) {
    const std::string_view source = BuiltinShaderSources::find(name);
    JNIEnv* const env = JavaMachine::getEnv();
    // The raw reference is returned, not held in a LocalBytes, which would delete it before the
    // caller could use it.
    return source.empty() || env == nullptr ? nullptr : createByteArray(env, source);
}

SmartPtr<RenderDataProvider> toEngineProvider(IRenderDataProvider* provider) {
    if (provider == nullptr)
        return SmartPtr<RenderDataProvider>(new BuiltinDataProvider);
    // The engine sees only its own interface, but the object behind it is the provider's adapter,
    // so calls arrive at the overrides of RenderDataProviderImpl.
    return provider->getAdapter<RenderDataProviderImpl>(*provider).share<RenderDataProvider>();
}

} // namespace Qenx
