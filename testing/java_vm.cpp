#include "testing/java_vm.h"

#include "core/runtime/java_machine.h"
#include "core/runtime/java_reference.h"
#include "core/runtime/java_text.h"
#include "testing/jni_warnings.h"

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <mutex>
#include <vector>

// The engine's own entry point, in programs that hold it.
extern "C" [[gnu::weak]] jint JNI_OnLoad(JavaVM* machine, void* reserved);

// The VM takes this program for the engine's library when it finds this function.
extern "C" [[gnu::visibility("default")]] jint JNI_OnLoad_Zel(JavaVM* machine, void* reserved) {
    if (JNI_OnLoad) {
        JNI_OnLoad(machine, reserved);
    } else {
        Mirath::Runtime::JavaMachine::setJavaVM(machine, JNI_VERSION_1_2);
    }
    return JNI_VERSION_1_8;
}

namespace zel_testing {

namespace {

// Never destroyed: the VM's threads print until the process is gone.
std::mutex& textMutex = *new std::mutex;
std::string& text = *new std::string;

// A test program exits with the VM still running, unlike the java command. The VM's library then frees its
// record of the signal handlers, and its periodic check, reading on, reports them as modified.
std::atomic<bool> librariesEnd = false;
[[gnu::destructor]] void noteEndOfLibraries() {
    librariesEnd = true;
}

// Receives all that the VM prints, but for the report of a crash.
jint keepText(FILE* stream, const char* format, va_list arguments) {
    if (librariesEnd)
        return 0;
    va_list copy;
    va_copy(copy, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, copy);
    va_end(copy);
    std::string part(static_cast<size_t>(std::max(length, 0)), '\0');
    std::vsnprintf(part.data(), part.size() + 1, format, arguments);
    std::fputs(part.c_str(), stream);
    const std::lock_guard lock(textMutex);
    text += part;
    return length;
}

std::string takeText() {
    const std::lock_guard lock(textMutex);
    return std::exchange(text, {});
}

// What the tests need of Java, looked up once.
struct Machine {
    JavaVM* vm = nullptr;
    JNIEnv* env = nullptr;
    jobject context = nullptr;
    jobject looper = nullptr;
    jmethodID runNext = nullptr;

    explicit Machine(JavaVm::Checks checks) {
        start(checks);
        loadEngine();
        prepareLooper();
        createContext();
    }

    // A broken class path or VM leaves no test anything to do.
    template <typename T>
    T need(T value, const char* what) const {
        if (env && env->ExceptionCheck()) {
            env->ExceptionDescribe();
            value = nullptr;
        }
        if (!value) {
            std::fprintf(stderr, "The tests' Java VM lacks %s.\n", what);
            std::abort();
        }
        return value;
    }

    void start(JavaVm::Checks checks) {
        std::string classPath = "-Djava.class.path=";
        for (const std::string owner :
             {"platform", "zel", "testing", static_cast<const char*>(program_invocation_short_name)})
            classPath += ZEL_CLASSES_FOLDER "/" + owner + "_classes:";
        classPath.pop_back();
        char check[] = "-Xcheck:jni";
        char headless[] = "-Djava.awt.headless=true";
        char noSharedFile[] = "-XX:-UsePerfData";
        char print[] = "vfprintf";
        std::vector<JavaVMOption> options = {{classPath.data(), nullptr},
                                             {headless, nullptr},
                                             {noSharedFile, nullptr},
                                             {print, reinterpret_cast<void*>(&keepText)}};
        if (checks == JavaVm::Checks::On)
            options.push_back({check, nullptr});
#ifdef __SANITIZE_ADDRESS__
        char stack[] = "-Xss8m"; // frames are several times their real size
        options.push_back({stack, nullptr});
#endif
        JavaVMInitArgs arguments{JNI_VERSION_1_8, static_cast<jint>(options.size()), options.data(),
                                 JNI_FALSE};
        JNIEnv* started = nullptr;
        JNI_CreateJavaVM(&vm, reinterpret_cast<void**>(&started), &arguments);
        env = need(started, "the means to start");
    }

    void loadEngine() const {
        const jclass loader = need(env->FindClass("testing/NativeLibrary"), "testing.NativeLibrary");
        env->CallStaticVoidMethod(loader, need(env->GetStaticMethodID(loader, "load", "()V"), "load"));
        need(loader, "the engine's native methods");
        env->DeleteLocalRef(loader);
    }

    void prepareLooper() {
        const jclass type = need(env->FindClass("android/os/Looper"), "android.os.Looper");
        env->CallStaticVoidMethod(
            type, need(env->GetStaticMethodID(type, "prepareMainLooper", "()V"), "prepareMainLooper"));
        need(type, "a message loop");
        const jobject local = need(
            env->CallStaticObjectMethod(
                type, need(env->GetStaticMethodID(type, "myLooper", "()Landroid/os/Looper;"), "myLooper")),
            "a looper");
        looper = env->NewGlobalRef(local);
        runNext = need(env->GetMethodID(type, "runNext", "(J)Z"), "runNext");
        env->DeleteLocalRef(local);
        env->DeleteLocalRef(type);
    }

    void createContext() {
        const jclass type = need(env->FindClass("android/app/Application"), "android.app.Application");
        const jobject local = need(
            env->NewObject(type, need(env->GetMethodID(type, "<init>", "()V"), "<init>")), "an application");
        context = env->NewGlobalRef(local);
        env->DeleteLocalRef(local);
        env->DeleteLocalRef(type);
    }
};

// Never destroyed: the VM lives as long as the process.
Machine& machineOfProcess(JavaVm::Checks checks = JavaVm::Checks::On) {
    static auto* const instance = new Machine(checks);
    return *instance;
}

} // namespace

JavaVm::JavaVm(Checks checks) {
    machineOfProcess(checks);
}

JavaVm::~JavaVm() {
    for (const std::string& warning : jniWarnings(takeText())) {
        ADD_FAILURE() << "The Java VM warns:\n" << warning;
    }
}

JNIEnv* JavaVm::env() const {
    return machineOfProcess().env;
}

JavaVM* JavaVm::machine() const {
    return machineOfProcess().vm;
}

jobject JavaVm::applicationContext() const {
    return machineOfProcess().context;
}

bool JavaVm::runUntil(const std::function<bool()>& condition, std::chrono::milliseconds timeout) const {
    const Machine& machine = machineOfProcess();
    const auto end = std::chrono::steady_clock::now() + timeout;
    while (!condition()) {
        if (std::chrono::steady_clock::now() >= end) {
            return false;
        }
        machine.env->CallBooleanMethod(machine.looper, machine.runNext, jlong{1});
        if (machine.env->ExceptionCheck()) {
            // On a device this ends the process; here the test may look at the exception.
            return condition();
        }
    }
    return true;
}

void JavaVm::runFor(std::chrono::milliseconds time) const {
    const auto end = std::chrono::steady_clock::now() + time;
    auto turnsLeft = time.count() / 5; // for a machine that stands still until the time is over
    const auto isOver = [&] { return turnsLeft-- <= 0 && std::chrono::steady_clock::now() >= end; };
    static_cast<void>(runUntil(isOver, std::chrono::hours(1)));
}

void JavaVm::run(const char* className, const char* method) const {
    JNIEnv* const env = this->env();
    const Mirath::Runtime::JavaLocalRef<jclass> type(env->FindClass(className));
    if (const jmethodID id = type ? env->GetStaticMethodID(type.get(), method, "()V") : nullptr)
        env->CallStaticVoidMethod(type.get(), id);
    const Mirath::Runtime::JavaLocalRef<jthrowable> thrown(env->ExceptionOccurred());
    if (!thrown)
        return;
    env->ExceptionDescribe(); // prints the stack, and clears it
    env->Throw(thrown.get());
    ADD_FAILURE() << className << '.' << method << ": " << takeException();
}

std::string JavaVm::takeException() const {
    JNIEnv* const env = this->env();
    const jthrowable exception = env->ExceptionOccurred();
    if (!exception) {
        return {};
    }
    env->ExceptionClear();
    const jclass type = env->GetObjectClass(exception);
    const auto words = static_cast<jstring>(
        env->CallObjectMethod(exception, env->GetMethodID(type, "toString", "()Ljava/lang/String;")));
    if (env->ExceptionCheck()) {
        env->ExceptionClear();
        return "an exception without a text";
    }
    std::string result = Mirath::Runtime::readJavaText(*env, words);
    env->DeleteLocalRef(words);
    env->DeleteLocalRef(type);
    env->DeleteLocalRef(exception);
    return result;
}

} // namespace zel_testing
