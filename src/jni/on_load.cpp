// The entry point that the Java VM calls when it has loaded this library.

#include "core/logging/profiling_logger.h"
#include "core/runtime/java_machine.h"

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* machine, void* /*reserved*/) {
    Mirath::Runtime::JavaMachine::setJavaVM(machine, JNI_VERSION_1_2);
    Mirath::Logging::ProfilingLogger::setLoadTime(Mirath::System::DateTime::now());
    return JNI_VERSION_1_2;
}
