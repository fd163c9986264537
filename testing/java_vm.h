#pragma once

// A real Java VM inside the test program, with the engine's classes, the platform's and -Xcheck:jni. The
// first JavaVm starts it (a process can have but one), and the thread that does so is the UI thread from then
// on. A test that needs Java keeps a JavaVm as long as it uses Java; its end fails the test for every warning
// of the VM.

#include <chrono>
#include <functional>
#include <jni.h>
#include <string>

namespace zel_testing {

class JavaVm {
public:
    // The checks cost more than a call into Java does, so a benchmark goes without. The first JavaVm decides.
    enum class Checks { On, Off };

    JavaVm() : JavaVm(Checks::On) {}
    explicit JavaVm(Checks checks);
    ~JavaVm();
    JavaVm(const JavaVm&) = delete;
    JavaVm& operator=(const JavaVm&) = delete;

    // Of the UI thread. Other threads attach themselves.
    [[nodiscard]] JNIEnv* env() const;
    [[nodiscard]] JavaVM* machine() const;
    // An android.app.Application, as a global reference.
    [[nodiscard]] jobject applicationContext() const;

    // Turns the UI thread's message loop until the condition holds; false when time runs out before.
    // The condition is asked again after each message and at least every millisecond.
    [[nodiscard]] bool runUntil(const std::function<bool()>& condition,
                                std::chrono::milliseconds timeout = std::chrono::seconds(60)) const;
    // Turns the message loop for this long, to show that something does not happen.
    void runFor(std::chrono::milliseconds time) const;

    // Runs a test that is written in Java, a static method without arguments or result, in a class of this
    // program's folder. What it throws fails the test; see testing.Check.
    void run(const char* className, const char* method) const;

    // The same for a test that is over when the method returns: the proxies that it has dropped end.
    void runWhole(const char* className, const char* method) const {
        run(className, method);
        run("testing/Check", "endDroppedProxies");
    }

    // The text and class of the pending Java exception as "class: text", which is cleared; empty without one.
    [[nodiscard]] std::string takeException() const;
};

} // namespace zel_testing

// A test that is the static method of this name in a Java class without a package.
#define ZEL_JAVA_TEST(suite, javaClass, method)                                                              \
    TEST(suite, method) {                                                                                    \
        zel_testing::JavaVm().runWhole(#javaClass, #method);                                                 \
    }
