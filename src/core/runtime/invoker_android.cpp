#include "core/runtime/invoker_android.h"

namespace Mirath::Runtime {

InvokerAndroid::InvokerAndroid()
    : peer("InvokerAndroid", "()V", static_cast<Invoker*>(this), [this] { notifyListener(); }) {}

void InvokerAndroid::invokeImpl() {
    peer.invoke("InvokerAndroid::invokeImpl(), Can not get enviroment");
}

void InvokerAndroid::forceInvokeImpl() {
    peer.forceInvoke("InvokerAndroid::forceInvokeImpl(), Can not get environment");
}

} // namespace Mirath::Runtime

extern "C" JNIEXPORT void JNICALL
Java_com_corvane_android_sdk_zel_runtime_QEInvokerAndroid_nativeInvokeCallback(JNIEnv* env,
                                                                               jobject /*receiver*/,
                                                                               jlong invoker) {
    Mirath::Runtime::JavaPeer::onCallback(env, invoker);
}
