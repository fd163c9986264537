// How the platform's objects cross: bitmaps, rectangles, configurations, assets, streams and byte buffers. For any
// package to include, after frame.swg.

%{
#include "jni/platform_types.h"
%}

// An object that the glue does not look into.
%define PASSED_OBJECT(T, JAVA, DESCRIPTOR)
JAVA_TYPES(T, jobject, JAVA, JAVA)
%typemap(in) T "$1 = $input;"
%typemap(out) T "$result = $1;"
%typemap(directorin, descriptor=DESCRIPTOR) T "$input = $1;"
%typemap(javain) T "$javainput"
%typemap(javaout) T {
    return $jnicall;
  }
%typemap(javadirectorin) T "$jniinput"
%enddef

PASSED_OBJECT(JavaBitmap, android.graphics.Bitmap, "Landroid/graphics/Bitmap;")
PASSED_OBJECT(JavaAssetManager, android.content.res.AssetManager, "Landroid/content/res/AssetManager;")
PASSED_OBJECT(JavaAssetStream, java.io.InputStream, "Ljava/io/InputStream;")
PASSED_OBJECT(JavaDescriptorSource, java.io.Closeable, "Ljava/io/Closeable;")
PASSED_OBJECT(JavaByteBuffer, java.nio.ByteBuffer, "Ljava/nio/ByteBuffer;")

JAVA_TYPES(JavaBitmapConfig, jstring, String, android.graphics.Bitmap.Config)
%typemap(in) JavaBitmapConfig "$1 = $input;"
%typemap(javain) JavaBitmapConfig "$javainput == null ? null : $javainput.name()"

JAVA_TYPES(DirectBytes, jobject, java.nio.ByteBuffer, java.nio.ByteBuffer)
%typemap(out) DirectBytes "$result = createByteBuffer(jenv, $1);"
%typemap(javaout) DirectBytes {
    return $jnicall;
  }

namespace Qenx { struct Rect; struct Recti; }
OBJECT(Qenx::Rect, jobject, android.graphics.RectF, "Landroid/graphics/RectF;", readRect, createRect)
OBJECT(Qenx::Recti, jobject, android.graphics.Rect, "Landroid/graphics/Rect;", readRect, createRect)

// A value that may be null, declared as `const T*`.
%define OPTIONAL_VALUE(T, JNI, CROSSING, JAVA, CONVERSION, READ)
%typemap(jni) const T * "JNI"
%typemap(jtype) const T * "CROSSING"
%typemap(jstype) const T * "JAVA"
%typemap(javain) const T * CONVERSION
%typemap(in) const T * (T value) %{
  if ($input) {
    if (!READ(jenv, $input, value)) return $null;
    $1 = &value;
  } %}
%enddef

OPTIONAL_VALUE(Qenx::Recti, jobject, android.graphics.Rect, android.graphics.Rect, "$javainput", readRect)
OPTIONAL_VALUE(Qenx::Vector2i, jintArray, int[], QEVector2i, "QEVector2i.dataOf($javainput)", readValue)
