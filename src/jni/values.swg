// How values cross: vectors, matrices, rays, texts, and sequences of them. All are copied; only a reference
// that is not constant is copied back.

namespace std {
%naturalvar string;
class string;
template <typename T> class vector {};
}

// The Java types of a value in all its forms. CROSSING is the type in which it passes through QEJNI.
%define JAVA_TYPES(T, JNI, CROSSING, JAVA)
%typemap(jni) T, T &, const T & "JNI"
%typemap(jtype) T, T &, const T & "CROSSING"
%typemap(jstype) T, T &, const T & "JAVA"
%enddef

// Its native side, through `bool READ(env, object, value)` and `object CREATE(env, value)`.
%define CONVERSIONS(T, DESCRIPTOR, READ, CREATE)
%typemap(in) T %{ if (!READ(jenv, $input, $1)) return $null; %}
%typemap(in) T & (T value), const T & (T value) %{ $1 = &value; if (!READ(jenv, $input, value)) return $null; %}
%typemap(out) T %{ $result = CREATE(jenv, $1); %}
%typemap(out) const T & %{ $result = CREATE(jenv, *$1); %}
%typemap(directorin, descriptor=DESCRIPTOR) T, const T & %{
  $input = CREATE(jenv, $1);
  const Swig::UpcallArgument $1_owner(jenv, $input, swigjobj); %}
%typemap(directorout) T %{
  const Swig::LocalRefGuard resultOwner(jenv, $input);
  READ(jenv, $input, $result); %}
%enddef

// A value that crosses as the Java object that the application sees.
%define OBJECT(T, JNI, JAVA, DESCRIPTOR, READ, CREATE)
JAVA_TYPES(T, JNI, JAVA, JAVA)
CONVERSIONS(T, DESCRIPTOR, READ, CREATE)
%typemap(javain) T, T &, const T & "$javainput"
%typemap(javaout) T, const T & {
    return $jnicall;
  }
%typemap(javadirectorin) T, const T & "$jniinput"
%typemap(javadirectorout) T "$javacall"
%enddef

// The same for a std::vector, which swig would put into a wrapper of its own unless it knows the class.
%define SEQUENCE(T, JNI, JAVA, DESCRIPTOR, READ, CREATE)
%template() std::vector<T>;
OBJECT(std::vector<T>, JNI, JAVA, DESCRIPTOR, READ, CREATE)
%enddef

// A value class of the base package, which crosses as the array of its components.
%define COMPONENTS(T, JAVA, NUMBER)
JAVA_TYPES(T, j##NUMBER##Array, NUMBER[], JAVA)
CONVERSIONS(T, "Lcom/corvane/android/sdk/zel/base/JAVA;", readValue, createValue)
%typemap(argout) T & %{ writeValue(jenv, $input, *$1); %}
%typemap(argout) const T & ""
%typemap(javain) T, T &, const T & "JAVA.dataOf($javainput)"
%typemap(javaout) T, const T & {
    return new JAVA($jnicall);
  }
%typemap(javadirectorin) T, const T & "new JAVA($jniinput)"
%typemap(javadirectorout) T "JAVA.dataOf($javacall)"
%enddef

// Qenx::NAME as QE##NAME, and a vector of them as an array.
%define VALUE_CLASS(NAME, NUMBER)
namespace Qenx { struct NAME; }
COMPONENTS(Qenx::NAME, QE##NAME, NUMBER)
%{
inline jobjectArray create##NAME##Array(JNIEnv* env, const std::vector<Qenx::NAME>& values) {
  return createValueArray(env, values, #NAME);
}
%}
VALUE_ARRAY(Qenx::NAME, QE##NAME, create##NAME##Array)
%enddef

%define VALUE_ARRAY(T, JAVA, CREATE)
SEQUENCE(T, jobjectArray, JAVA[], "[Lcom/corvane/android/sdk/zel/base/JAVA;", readValueArray, CREATE)
%enddef

VALUE_CLASS(Vector2f, float)
VALUE_CLASS(Vector3f, float)
VALUE_CLASS(Vector4f, float)
VALUE_CLASS(Vector2i, int)
VALUE_CLASS(Vector3i, int)
VALUE_CLASS(Vector4i, int)
VALUE_CLASS(Matrix2f, float)
VALUE_CLASS(Matrix3f, float)
VALUE_CLASS(Matrix4f, float)
VALUE_CLASS(Quaternion, float)

namespace Qenx { struct Box3f; struct Ray; }
COMPONENTS(Qenx::Box3f, QEBox3f, float)
OBJECT(Qenx::Ray, jobject, QERay, "Lcom/corvane/android/sdk/zel/base/QERay;", readRay, createRay)
%typemap(argout) Qenx::Ray & %{ writeRay(jenv, $input, *$1); %}
%typemap(argout) const Qenx::Ray & ""

SEQUENCE(float, jfloatArray, float[], "[F", readValue, createValue)
SEQUENCE(int, jintArray, int[], "[I", readValue, createValue)
OBJECT(std::string, jstring, String, "Ljava/lang/String;", readString, createString)
SEQUENCE(std::string, jobjectArray, String[], "[Ljava/lang/String;", readStringArray, createStringArray)
