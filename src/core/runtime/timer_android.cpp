/*
 * Connects Timer to its Java peer: requests go out through the peer, and the Java call-back
 * returns through JavaPeer to fire(), which notifies the listener.
 */
#include "core/runtime/timer_android.h"

#include <algorithm>

namespace Mirath::Runtime {

TimerAndroid::TimerAndroid()
    : peer("TimerAndroid", "(J)V", static_cast<Timer*>(this), [this] { fire(System::DateTime::now()); }) {}

void TimerAndroid::invokeImpl(const System::Duration& delay) {
    // invokeAt() with a time already past gives a negative delay, which goes out as 0.
    peer.invoke("TimerAndroid::invokeImpl(), Can not get environment",
                std::max<jlong>(delay.toMilliseconds(), 0));
}

void TimerAndroid::cancelImpl() {
    peer.release("TimerAndroid::cancelImpl(), Can not get environment");
}

void TimerAndroid::forceInvokeImpl() {
    peer.forceInvoke("TimerAndroid::forceInvokeImpl(), Can not get environment");
}

} // namespace Mirath::Runtime

// JNI finds this function by its name, which spells out the Java package, class and method;
// renaming one side alone breaks the link.
extern "C" JNIEXPORT void JNICALL
Java_com_corvane_android_sdk_zel_runtime_QETimerAndroid_nativeInvokeCallback(JNIEnv* env,
                                                                             jobject /*receiver*/,
                                                                             jlong timer) {
    Mirath::Runtime::JavaPeer::onCallback(env, timer);
}
