#pragma once

// All that the generated glue of the five packages calls. An export runs on the Java thread that called it.
//
// The conversions report bad input with a Java exception and answer false or null; those that make Java
// objects make nothing while an exception is pending. Only the few that say so throw native exceptions, and
// belong inside the guard.

#include "api/base/base.h"
#include "jni/call_frame.h"
#include "jni/director.h"
#include "jni/java_arrays.h"
#include "jni/java_objects.h"
#include "jni/java_proxies.h"
#include "jni/java_text.h"
