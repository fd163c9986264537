// What an application does most with the render package, from Java and beside the same from C++.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "jni/java_lookup.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/typed_property.h"
#include "testing/java_vm.h"

#include <functional>
#include <string>

namespace benchmark {

namespace {

using namespace Mirath::EngineModel;
using namespace Qenx::JavaWrapper;
using Mirath::Math::Matrix4f;

// Serves both as the length of the loops and as the units of a step, so the table shows the time
// of a single call.
constexpr int callCount = 2'000;
constexpr int vertexCount = 100'000;

constinit JavaClass callsClass("RenderCalls");

// The same as RenderCalls.java, on the engine's objects.
class EngineCalls {
public:
    EngineCalls() {
        material.setProperty(name, matrix);
        vertices.setVertexCount(vertexCount);
    }

    void setMatrix() {
        Matrix4f elements;
        for (int i = 0; i < callCount; ++i) {
            // Another value each time, so no two sets in a row pass the same matrix.
            elements[3] = float(i);
            matrix->set(elements);
        }
    }

    // Looks up by name the property that the constructor has set. The result goes into a member,
    // so it is kept beyond the loop.
    void getProperty() {
        for (int i = 0; i < callCount; ++i)
            found = material.getProperty(name);
    }

    // Fetches the buffer once and writes 3 x 100,000 floats through the pointer; invalidate
    // follows when all of them are in place.
    void rewriteVertices() {
        auto* const floats = static_cast<float*>(vertices.getBuffer());
        for (int i = 0; i < 3 * vertexCount; ++i)
            floats[i] = float(i);
        vertices.invalidate();
    }

private:
    const std::string name = "matrix";
    Material material;
    const SmartPtr<TypedPropertyHolder<Matrix4f>> matrix{new TypedPropertyHolder<Matrix4f>};
    SmartPtr<Property> found;
    VertexBufferHolder vertices{3, BufferDataType::Float, BufferUsage::DynamicDraw};
};

// The Java machine is made first and, as a local, destroyed last, after the reference to the Java
// object and the engine's objects.
const Group group("render", "the render package from Java, beside the same from C++", [] {
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    Mirath::Runtime::JavaMachine::setApplicationContext(vm.applicationContext());
    JNIEnv* const env = vm.env();
    const jmethodID constructor = JavaMethod(callsClass, "<init>", "(I)V").get(env);
    const auto java = checkedRef(env, env->NewObject(callsClass.get(env), constructor, vertexCount));
    EngineCalls engine;

    // Measures a pair of rows with C++ first, which makes it the reference: Java's ratio is its
    // time divided by that of C++. Only Java is told the count; the C++ methods use the constants,
    // so the caller must pass the matching one. With 2,000 units the time is for one call, with 1
    // unit for the whole rewriting.
    const auto compare = [&](const char* title, void (EngineCalls::*native)(), const char* method, int count,
                             double units) {
        // The method is looked up once, when the lambda is made, so the timed step holds one call
        // into Java and the check for an exception.
        const auto callJava = [&, id = JavaMethod(callsClass, method, "(I)V").get(env)] {
            env->CallVoidMethod(java.get(), id, count);
            throwIfJavaExceptionPending(env);
        };
        measure(title, {{.name = "C++", .step = std::bind_front(native, &engine), .units = units},
                        {.name = "Java", .step = callJava, .units = units}});
    };
    compare("Setting a 4 x 4 matrix", &EngineCalls::setMatrix, "setMatrix", callCount, callCount);
    compare("Getting a material's property", &EngineCalls::getProperty, "getProperty", callCount, callCount);
    compare("Rewriting 100,000 vertices", &EngineCalls::rewriteVertices, "rewriteVertices", vertexCount, 1);
});

} // namespace

} // namespace benchmark
