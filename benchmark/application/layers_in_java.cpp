/*
 * Drives a Java object of class MovingLayers through JNI and reads back what its window shows. The
 * constructor creates the object, then takes the native window from its Surface; rows made here
 * call drawFrame with a rising frame number, and the picture and frame count come from that
 * window. The object is held by a local reference, so an instance belongs to the thread that made
 * it.
 */
#include "benchmark/application/layers_in_java.h"

#include <android/native_window_jni.h>

namespace benchmark {

using namespace Qenx::JavaWrapper;

namespace {

// Constant initialisation needs no JNIEnv; the class and method ids are asked for with one at each
// use.
constinit JavaClass layersClass("MovingLayers");
constinit JavaMethod constructor(layersClass, "<init>", "(IIIZZ)V");
constinit JavaMethod addMethod(layersClass, "add", "(I)V");
constinit JavaMethod drawMethod(layersClass, "drawFrame", "(II)V");
constinit JavaMethod windowMethod(layersClass, "getWindow", "()Landroid/view/Surface;");
constinit JavaMethod closeMethod(layersClass, "close", "()V");
constinit JavaStaticMethod restMethod(layersClass, "rest", "(I)I");
constinit JavaStaticMethod heapMethod(layersClass, "getUsedHeap", "()J");

} // namespace

// The members are initialised in the order of their declaration: the window is asked of the Java
// object, so `layers` has to come before it.
LayersInJava::LayersInJava(const zel_testing::JavaVm& vm, const Settings& settings)
    : env(vm.env()),
      layers(checkedRef(env, env->NewObject(layersClass.get(env), constructor.get(env), settings.windowWidth,
                                            settings.windowHeight, settings.count, settings.batching,
                                            settings.partialRedraw))),
      window(ANativeWindow_fromSurface(env, callObjectMethod(env, layers.get(), windowMethod).get())) {}

LayersInJava::~LayersInJava() {
    env->CallVoidMethod(layers.get(), closeMethod.get(env));
    // Gives back the reference that ANativeWindow_fromSurface acquired for the caller.
    window->release();
}

void LayersInJava::add(int count) {
    env->CallVoidMethod(layers.get(), addMethod.get(env), count);
    throwIfJavaExceptionPending(env);
}

Row LayersInJava::makeRow(const std::string& name, int movingCount, const std::string& reference) {
    // Captures `this`, so a row must not outlive its object. `frame` is raised before it is
    // passed, so the first step draws frame 1, and rows of one object share the count.
    const auto draw = [this, movingCount] {
        env->CallVoidMethod(layers.get(), drawMethod.get(env), movingCount, ++frame);
        throwIfJavaExceptionPending(env);
    };
    return {.name = name, .step = draw, .reference = reference};
}

zel_testing::Picture LayersInJava::getPicture() const {
    platform::WindowFrame shown = window->lastFrame();
    zel_testing::Picture picture(shown.width, shown.height);
    picture.rgba = std::move(shown.rgba);
    return picture;
}

int LayersInJava::rest(std::chrono::milliseconds time) const {
    return checked(env,
                   env->CallStaticIntMethod(layersClass.get(env), restMethod.get(env), jint(time.count())));
}

std::int64_t LayersInJava::getUsedJavaHeap() const {
    return checked(env, env->CallStaticLongMethod(layersClass.get(env), heapMethod.get(env)));
}

} // namespace benchmark
