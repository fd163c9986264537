#pragma once

// For tests in C++ of what a Java application finds: the engine as a QEContext starts it, on the UI thread.

#include "testing/java_vm.h"

namespace zel_testing {

struct JavaEngine {
    JavaEngine() { java.run("testing/Screen", "startEngine"); }

    const JavaVm java;
};

} // namespace zel_testing
