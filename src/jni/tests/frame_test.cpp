// The frame as Java meets it, through the package of probe.i. The tests themselves are in the Java classes of
// this folder; each needs a process of its own.

#include "core/system/exception_base.h"
#include "jni/java_wrapper.h"
#include "jni/tests/probe.h"
#include "platform/log/log_capture.h"
#include "testing/java_vm.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

using zel_testing::JavaVm;

ZEL_JAVA_TEST(Crossings, Crossings, valuesComeBackAsTheyWent)
ZEL_JAVA_TEST(Crossings, Crossings, anyBytesBecomeAString)
ZEL_JAVA_TEST(Crossings, Crossings, textsArriveInUtf8)
ZEL_JAVA_TEST(Crossings, Crossings, everyKindOfMapIsRead)
ZEL_JAVA_TEST(Crossings, Crossings, badArgumentsAreRefused)
ZEL_JAVA_TEST(Crossings, Crossings, nativeExceptionsReplaceAPendingOne)

ZEL_JAVA_TEST(Upcalls, Upcalls, failuresReachTheCallerOfTheExport)
ZEL_JAVA_TEST(Upcalls, Upcalls, floatsCostNoAllocationAndNoLookUp)

TEST(Lifetimes, aCollectionIsDueWhenTheMemoryHasDoubled) {
    JavaVm().runWhole("com/corvane/android/sdk/zel/base/Populations",
                      "aCollectionIsDueWhenTheMemoryHasDoubled");
}

TEST(Upcalls, connectOnceAndChangeOwnership) {
    JavaVm().runWhole("com/corvane/android/sdk/zel/probe/Directors", "connectOnceAndChangeOwnership");
}

// The capture starts before the VM does, so it holds all that the run logs. The Java test judges
// what the calls return, and the counts below judge what they leave in the log.
TEST(UpcallsThreads, failuresOnANativeThreadSpareTheNextCall) {
    const platform::LogCapture log;
    JavaVm().runWhole("Upcalls", "failuresOnANativeThreadSpareTheNextCall");
    EXPECT_EQ(log.countWith("Attempted to invoke pure virtual method Qenx::Callback::onFloat."), 1);
    EXPECT_EQ(log.countWith("NullPointerException: Array is null"), 1);
    // Engine::callInTurn makes one last throwing call outside its rounds, and this line comes from
    // there. The rounds catch their own exception in checkOneRound and log nothing under that
    // name.
    EXPECT_EQ(log.countWith("callInTurn: java.lang.IllegalStateException: no"), 1);
}

ZEL_JAVA_TEST(LifetimesThreads, Lifetimes, callbackLivesAsLongAsTheEngineHoldsIt)
ZEL_JAVA_TEST(LifetimesThreads, Lifetimes, deletingWaitsForACallOnAnotherThread)
ZEL_JAVA_TEST(LifetimesThreads, Lifetimes, callbackDeletesItself)
ZEL_JAVA_TEST(LifetimesThreads, Lifetimes, proxiesEndOnTheUiThread)
ZEL_JAVA_TEST(LifetimesThreads, Lifetimes, aCallUnderWayPutsOffTheEnd)
ZEL_JAVA_TEST(Lifetimes, Lifetimes, proxiesEndAfterTheLooperHasQuit)
ZEL_JAVA_TEST(Lifetimes, Lifetimes, firstContextNamesTheUiThread)
ZEL_JAVA_TEST(Lifetimes, Lifetimes, ownRegistratorCountsAdditions)

ZEL_JAVA_TEST(Lifetimes, Lifetimes, applicationsRegistratorTakesOver)

TEST(Lifetimes, readyMadeProxyOwnsItsCellAndAFailureKeepsNone) {
    using namespace Qenx::JavaWrapper;
    // Named, unlike the temporary VMs above, because the proxy and the environment are used until
    // the end of the test.
    const JavaVm vm;
    // The Token is a temporary that dies with this call, so afterwards only a proxy that took a
    // share can keep its body alive.
    const auto create = [](const char* name, int id) {
        return createJavaObject((std::string("com/corvane/android/sdk/zel/probe/") + name).c_str(),
                                Qenx::Token(id));
    };
    // Has to come before setApplicationContext, since the missing context is what makes it throw.
    EXPECT_THROW(create("QEToken", 1), Mirath::System::ExceptionBase); // there has been no context
    Mirath::Runtime::JavaMachine::setApplicationContext(vm.applicationContext());
    EXPECT_EQ(create("QEMissing", 2), nullptr);
    // Takes the pending Java exception away before the next create calls into the VM again.
    EXPECT_TRUE(vm.takeException().starts_with("java.lang.ClassNotFoundException"));
    const jobject proxy = create("QEToken", 3);
    // Tokens 1 and 2 ended with their failed calls, while 3 is absent because its proxy still
    // holds it. Taking the ids also empties the list, so the last check sees only what delete
    // ended. Positive ids mean that they ended on this thread.
    EXPECT_EQ(Qenx::Token::takeEndedIds(), std::vector({1, 2}));
    vm.env()->CallVoidMethod(proxy, getMethodID(vm.env(), proxy, "delete", "()V"));
    EXPECT_EQ(vm.takeException(), "");
    EXPECT_EQ(Qenx::Token::takeEndedIds(), std::vector({3}));
}

} // namespace
