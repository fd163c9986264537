// What the binding adds to a call from Java and to one into Java, beside bare JNI that does the same.

#include "benchmark/binding/measured.h"
#include "benchmark/group.h"
#include "benchmark/table.h"
#include "jni/java_lookup.h"
#include "jni/java_proxies.h"
#include "testing/java_vm.h"

#include <thread>

// The name binds this to the static native method setValue of the Java class Crossing. `dial`
// carries the address of a Dial as a number and is used unchecked, so it must belong to a living
// object.
extern "C" JNIEXPORT void JNICALL Java_Crossing_setValue(JNIEnv*, jclass, jlong dial, jfloat value) {
    reinterpret_cast<Qenx::Dial*>(dial)->setValue(value);
}

namespace benchmark {

namespace {

using namespace Qenx::JavaWrapper;

constexpr int callCount = 10'000;

constinit JavaClass crossingClass("Crossing");
constinit JavaMethod constructor(crossingClass, "<init>", "()V");
constinit JavaMethod setBare(crossingClass, "setBare", "(I)V");
constinit JavaMethod setThroughProxy(crossingClass, "setThroughProxy", "(I)V");
constinit JavaMethod getValue(crossingClass, "getValue", "(F)F");

void measureSetter(JNIEnv* env, jobject crossing) {
    const auto makeRow = [&](const char* name, JavaMethod& method) {
        // The id is looked up once, outside the measured step. Java gets the count as an argument,
        // so one call into Java is spread over the 10,000 setter calls.
        const auto loop = [env, crossing, id = method.get(env)] {
            env->CallVoidMethod(crossing, id, callCount);
            throwIfJavaExceptionPending(env);
        };
        return Row{.name = name, .step = loop, .units = callCount};
    };
    measure("A setter, called from Java", {makeRow("bare JNI", setBare), makeRow("proxy", setThroughProxy)});
}

void measureTimingFunction(jobject crossing) {
    // A JNIEnv belongs to one thread, so this thread asks for its own instead of taking the
    // caller's.
    JNIEnv* const env = Mirath::Runtime::JavaMachine::getEnv();
    auto& curve = *static_cast<Qenx::Curve*>(getProxyAddress(env, crossing, crossingClass));
    // Fetched before the loop, so the row measures calls through the adapter without the search
    // for it.
    auto& adapter = curve.getAdapter<Qenx::AdapterOf<Qenx::Curve>>(curve);
    const auto makeRow = [](const char* name, auto call) {
        const auto loop = [call] {
            for (int i = 0; i < callCount; ++i)
                call();
        };
        return Row{.name = name, .step = loop, .units = callCount};
    };
    const jmethodID method = getValue.get(env);
    // Both rows call the same Java object with 0.5 and return to C++ after each call, unlike the
    // setter's loop, which runs in Java.
    measure("A Java timing function, called from a native thread",
            {makeRow("bare JNI", [&] { checked(env, env->CallFloatMethod(crossing, method, 0.5F)); }),
             makeRow("adapter and director",
                     [&] { adapter.call([](Qenx::Curve& owner) { owner.getValue(0.5F); }); })});
}

const Group group("binding", "calls from and into Java, beside bare JNI", [] {
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    JNIEnv* const env = vm.env();
    const auto made = checkedRef(env, env->NewObject(crossingClass.get(env), constructor.get(env)));
    // A local reference is valid just in the thread that made it; the global one can be used by
    // the second thread.
    const auto crossing = Mirath::Runtime::JavaGlobalRef<>::create(env, made.get());
    measureSetter(env, crossing.get());
    // Joining at once keeps `crossing` and the machine alive for as long as the thread uses them.
    std::thread(measureTimingFunction, crossing.get()).join();
});

} // namespace

} // namespace benchmark
