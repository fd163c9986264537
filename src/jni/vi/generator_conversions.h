#pragma once

// The arguments of geometry generators and of their factory. They fail as those of jni/java_wrapper.h do.

#include "api/vi/geometry_generator_factory.h"

#include <jni.h>
#include <string>

namespace Qenx::JavaWrapper {

// From x1, y1, x2 and y2.
bool readCorners(JNIEnv* env, jfloatArray array, Rect& rect) noexcept;
// One character for each UTF-16 code unit.
bool readWideString(JNIEnv* env, jstring string, std::wstring& text) noexcept;

// The first row says how long all are: a longer one is cut, a shorter one refused. There may be no weights.
bool readControlPoints(JNIEnv* env, jobjectArray array, ControlPointRows& rows) noexcept;
bool readWeights(JNIEnv* env, jobjectArray array, WeightRows& rows) noexcept;

bool readPoses(JNIEnv* env, jobject map, PoseGeometryMap& poses) noexcept;
// Null is an empty map.
bool readParameters(JNIEnv* env, jobject map, GeneratorParameters& parameters) noexcept;
[[nodiscard]] jobject createParameters(JNIEnv* env, const GeneratorParameters& parameters) noexcept;

} // namespace Qenx::JavaWrapper
