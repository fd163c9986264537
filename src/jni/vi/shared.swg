// What the packages vi and ui both include, after frame.swg and before they import anything.

%include "platform_types.swg"

%{
#include "api/vi/layer.h"
#include "api/vi/surface.h"
#include "jni/render/conversions.h"
%}

%pragma(java) jniclassimports=%{
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
%}
%typemap(javaimports) SWIGTYPE %{
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
%}

%rename(QEContext) Qenx::VIContext;
%rename(QESurface) Qenx::VISurface;
%rename(QELayer) Qenx::VILayer;
%rename(QEScreenshotPropertyListenerBase) Qenx::AsyncScreenshotPropertyListener;
%rename(QEGraphicBufferScreenshotListenerBase) Qenx::AsyncScreenshotGraphicBufferListener;

namespace Qenx {
class VISurface;
class VILayer;
class Widget;
class Filter;
class FilterPass;
class GeometryGenerator;
class AsyncScreenshotPropertyListener;
class AsyncScreenshotGraphicBufferListener;
}

// As a result it must not be default-constructed first: that would make an engine object.
%feature("valuewrapper") Qenx::Filter;
%typemap(out) Qenx::Filter "$result = newCell<$1_ltype>(jenv, $1);"

// A parameter named `address` is a long in Java.
%typemap(jstype) SWIGTYPE *address, SWIGTYPE &address "long"
%typemap(javain, pgcppname="null") SWIGTYPE *address, SWIGTYPE &address "$javainput"
%typemap(javadirectorin) SWIGTYPE *address, SWIGTYPE &address "$jniinput"
%typemap(directorin, descriptor="J") SWIGTYPE *address "$input = (jlong)$1;"
%typemap(directorin, descriptor="J") SWIGTYPE &address "$input = (jlong)&$1;"

// A listener as a parameter whose owner's proxy keeps it once the export has succeeded.
%define KEEPS(METHOD, PARAMETER)
%typemap(javaout) void METHOD {
    $jnicall;
    keep("METHOD", PARAMETER);
  }
%enddef

%typemap(in) const Qenx::Recti &region (Qenx::Recti value) %{
  if (!$input) {
    throwNullPointerException(jenv, "parameter Rect is null");
    return $null;
  }
  $1 = &value;
  if (!readRect(jenv, $input, value)) return $null; %}

// Inside a class that derives from Qenx::Capturable.
%define SCREEN_SHOTS(THING)
    /** Draws the THING into the bitmap, which must be ARGB_8888. It must be on a surface that draws. */
    void makeScreenShot(JavaBitmap bitmap);
    /** Draws a region of the THING, in its own pixels, into the bitmap. */
    void makeScreenShot(JavaBitmap bitmap, const Recti& region);
    /** Draws the THING into a new texture of its size; null after the surface was destroyed. */
    Property makeScreenShot();
    /** The same into a texture of this size, at most its own. A negative side is its own. */
    Property makeScreenShot(const Vector2i& size);
    /** Draws a region into a new texture of the size of the whole THING. */
    Property makeScreenShot(const Recti& region);
    /** Draws a region into a new texture of this size. With a side below 1 the size is that of the THING. */
    Property makeScreenShot(const Recti& region, const Vector2i& size);
    /** Fills the bitmap and tells the listener, which is kept until then: later, or without a render thread at once. */
    void makeScreenShot(JavaBitmap bitmap, AsyncScreenshotGraphicBufferListener& listener);
    /** The same for a region. */
    void makeScreenShot(JavaBitmap bitmap, const Recti& region, AsyncScreenshotGraphicBufferListener& listener);
    /** Gives the listener, which is kept until then, a new texture: later, or without a render thread at once. */
    void makeScreenShot(AsyncScreenshotPropertyListener& listener);
    /** The same with a texture of this size. A negative side is its own. */
    void makeScreenShot(const Vector2i& size, AsyncScreenshotPropertyListener& listener);
    /** The same for a region. */
    void makeScreenShot(const Recti& region, const Vector2i& size, AsyncScreenshotPropertyListener& listener);
    /** Which buffers a screenshot is drawn with; at first both. Clipping needs the stencil buffer. */
    void setScreenShotOptions(bool depth, bool stencil);
    /** Whether screenshots are drawn with a depth buffer. */
    bool isScreenShotAttachDepthBuffer() const;
    /** Whether screenshots are drawn with a stencil buffer. */
    bool isScreenShotAttachStencilBuffer() const;
%enddef
