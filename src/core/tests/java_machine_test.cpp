/*
 * Runs JavaMachine against a VM supplied by the test support: finding classes, throwing into Java,
 * attaching threads and keeping objects under native keys. JavaMachine is used through static
 * functions, and the application context and registry set there outlast a single call. So the test
 * of the first start runs in a process of its own, a test that looks up classes sets the context
 * first, and the one that installs a registry takes it out again.
 */
#include "core/runtime/java_machine.h"
#include "core/runtime/java_reference.h"
#include "testing/engine/refusal.h"
#include "testing/java_vm.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <thread>
#include <unistd.h>

namespace Mirath::Runtime {

using System::refusalOf;

namespace {

// The order of the members matters: env is initialized from java, which must exist by then.
struct JavaMachineTest : testing::Test {
    zel_testing::JavaVm java;
    JNIEnv* const env = java.env();
};

// Walks through a start in order: lookup before any context, a context that is refused, a good
// one, and the refused one again. It needs a JavaMachine that has not been given a context, hence
// the separate process.
void startWithAContextThatIsNotReady() {
    const zel_testing::JavaVm java;
    JNIEnv* const env = java.env();
    const auto findString = [&] {
        return JavaLocalRef<jclass>(JavaMachine::findClass("java/lang/String", env));
    };
    EXPECT_EQ(refusalOf(findString), "JavaMachine::findClass(const std::string& aClassName, JNIEnv *aEnv), "
                                     "ClassLoader is NULL. JavaMachine is used before initialization!");

    const JavaLocalRef<jclass> type(env->FindClass("testing/ContextWithoutClassLoader"));
    // AllocObject creates the object without running a constructor.
    const JavaLocalRef<> unready(env->AllocObject(type.get()));
    EXPECT_EQ(refusalOf([&] { JavaMachine::setApplicationContext(unready.get()); }),
              "JavaMachine::setApplicationContext(jobject aApplicationContext), "
              "Can not get get ClassLoader instance from application context");

    JavaMachine::setApplicationContext(java.applicationContext());
    EXPECT_TRUE(findString());
    // After a successful start the same unready context is no longer refused, and classes are
    // still found.
    JavaMachine::setApplicationContext(unready.get());
    EXPECT_TRUE(findString());
}

} // namespace

TEST(JavaMachineDeathTest, FailedStartIsTriedAgain) {
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a process whose VM has seen no context yet
    // Expectations that fail in the child process are not counted in the parent, so the exit code
    // carries them over. _exit ends the child without running exit handlers or static destructors.
    EXPECT_EXIT(
        {
            startWithAContextThatIsNotReady();
            _exit(testing::Test::HasFailure() ? 1 : 0);
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(JavaMachineTest, MissingClassLeavesItsExceptionToTheCaller) {
    JavaMachine::setApplicationContext(java.applicationContext());
    // The lookup must work without an environment from the caller too. A missing class gives an
    // empty reference and leaves the Java exception pending for the caller to take.
    EXPECT_TRUE(JavaLocalRef<jclass>(JavaMachine::findClass("android/content/Context", nullptr)));
    EXPECT_FALSE(JavaLocalRef<jclass>(JavaMachine::findClass("com/corvane/Missing", env)));
    EXPECT_EQ(java.takeException(), "java.lang.ClassNotFoundException: com.corvane.Missing");
}

TEST_F(JavaMachineTest, NativeExceptionReplacesAPendingJavaException) {
    JavaMachine::throwJavaException(env, std::runtime_error("first"));
    // The percent signs must arrive untouched, not be read as a format. The last four bytes are
    // U+1F600, which Java's modified UTF-8 would write as two surrogates of three bytes each, so
    // the text needs converting on the way.
    JavaMachine::throwJavaException(nullptr, std::runtime_error("100% %s \xF0\x9F\x98\x80"));
    EXPECT_EQ(java.takeException(), "java.lang.RuntimeException: 100% %s \xF0\x9F\x98\x80");
}

TEST_F(JavaMachineTest, AttachesEachThreadFromItsFirstNeedToItsEnd) {
    // A global reference, because local ones are valid only in the thread that made them and the
    // class is used in the new thread.
    const auto type =
        JavaGlobalRef<jclass>::create(env, JavaLocalRef<>(env->FindClass("java/lang/Thread")).get());
    const jmethodID getCurrent = env->GetStaticMethodID(type.get(), "currentThread", "()Ljava/lang/Thread;");
    JavaGlobalRef<> ended;
    std::thread([&] {
        void* attached = nullptr;
        // The second round shows that a detached thread can be attached again. GetEnv only asks
        // and does not attach, so it proves the detached state each time.
        for (int round = 0; round < 2; ++round) {
            EXPECT_EQ(java.machine()->GetEnv(&attached, JNI_VERSION_1_2), JNI_EDETACHED);
            JNIEnv* const first = JavaMachine::getEnv();
            ASSERT_NE(first, nullptr);
            EXPECT_EQ(JavaMachine::getEnv(), first);
            JavaMachine::detachCurrentThread();
        }
        // Attached once more and deliberately not detached: the end of the thread has to do that.
        JNIEnv* const last = JavaMachine::getEnv();
        const JavaLocalRef<> thread(last->CallStaticObjectMethod(type.get(), getCurrent));
        EXPECT_FALSE(last->ExceptionCheck());
        ended = JavaGlobalRef<>::create(last, thread.get());
    }).join();
    // A failed ASSERT in the thread returns only from its lambda, so this stops the test if no
    // Thread object was stored.
    ASSERT_TRUE(ended);
    EXPECT_FALSE(env->CallBooleanMethod(ended.get(), env->GetMethodID(type.get(), "isAlive", "()Z")))
        << "it would keep the VM from exiting";
    EXPECT_FALSE(env->ExceptionCheck());
}

TEST_F(JavaMachineTest, DefaultRegistryKeepsOneObjectForEachKey) {
    const int key = 0;
    const auto registered = [&] { return JavaMachine::getObject(&key); };
    {
        const JavaLocalRef<> object(env->NewStringUTF("kept by the registry"));
        const JavaLocalRef<> other(env->NewStringUTF("refused"));
        // Nothing has been registered under this key yet; removing it must pass quietly.
        JavaMachine::unregisterObject(&key, true);
        JavaMachine::registerObject(&key, object.get(), true);
        // A taken key is refused even with the other flag, and the first object stays.
        EXPECT_EQ(
            refusalOf([&] { JavaMachine::registerObject(&key, other.get(), false); }),
            "GlobalRefObjectRegistry::registerObject(void* aKey, jobject aObject), object with specified "
            "key is already exists");
        EXPECT_TRUE(env->IsSameObject(registered().get(), object.get()));
    }
    // The local references of the block are gone by now, so only what the registry holds keeps the
    // object reachable.
    JavaMachine::SharedLocalRef kept = registered();
    // Assigning a copy of itself must not release the reference. The text read through it
    // afterwards has 20 characters.
    kept = JavaMachine::SharedLocalRef(kept);
    EXPECT_EQ(env->GetStringUTFLength(static_cast<jstring>(kept.get())), 20);
    // Registered with true and removed with false: the entry must go all the same.
    JavaMachine::unregisterObject(&key, false);
    EXPECT_EQ(registered().get(), nullptr);
}

TEST_F(JavaMachineTest, InstalledRegistryGetsEveryCallInOrder) {
    struct Recorder : JavaMachine::ObjectRegistry {
        std::string calls;
        // Reports success each time, so that JavaMachine goes on to the next step of a call.
        bool record(char call) {
            calls += call;
            return true;
        }
        bool registerObject(const void*, jobject) override { return record('r'); }
        bool unregisterObject(const void*) override { return record('u'); }
        bool addToManagementList(const void*) override { return record('+'); }
        bool removeFromManagementList(const void*) override { return record('-'); }
        jobject getObject(const void*) override {
            record('g');
            return nullptr;
        }
    } recorder;
    JavaMachine::setObjectRegistry(&recorder);
    JavaMachine::registerObject(&recorder, nullptr, true);
    EXPECT_EQ(JavaMachine::getObject(&recorder).get(), nullptr);
    JavaMachine::unregisterObject(&recorder, true);
    JavaMachine::registerObject(&recorder, nullptr, false);
    JavaMachine::unregisterObject(&recorder, false);
    // The recorder is a local object, so JavaMachine must let go of it before the test ends.
    JavaMachine::setObjectRegistry(nullptr);
    // With true, registering adds to the management list afterwards (r+) and unregistering first
    // takes it off (-u). With false the list is left alone, which gives the final r and u.
    EXPECT_EQ(recorder.calls, "r+g-uru");
}

} // namespace Mirath::Runtime
