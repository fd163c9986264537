// swig finds this file before its own of the same name: all packages share one director runtime.
#include "jni/director.h"
