// What the packages vi and ui both include, after frame.swg and before they import anything.

%include "platform_types.swg"

%{
#include "api/ui/widget.h"
#include "api/vi/layer.h"
#include "api/vi/surface.h"
#include "jni/render/conversions.h"

using JavaCanvas = jobject;
using JavaNode = jobject;
using JavaCanvasFormat = int;
%}

%pragma(java) jniclassimports=%{
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
%}
%typemap(javaimports) SWIGTYPE %{
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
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

%typemap(javabase, notderived="1") Qenx::VISurface, Qenx::VILayer, Qenx::Widget "QENode"

PASSED_OBJECT(JavaNode, QENode, "Lcom/corvane/android/sdk/zel/base/QENode;")
%javamethodmodifiers tellOfEngineEnd "private";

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

// A removal of CHILD, which is the child or, in the other form, its index. The engine is asked afterwards, also after
// an exception: what it calls meanwhile may move nodes, and throw halfway.
%define REMOVES(METHOD, CHILD)
%typemap(javaout) void METHOD {
    QENode removed = getChild(CHILD);
    try {
      $jnicall;
    } finally {
      QENode.disownIfGone(removed);
    }
  }
%enddef
%javamethodmodifiers getChild "private";

%typemap(in) const Qenx::Recti &region (Qenx::Recti value) %{
  if (!$input) {
    throwNullPointerException(jenv, "parameter Rect is null");
    return $null;
  }
  $1 = &value;
  if (!readRect(jenv, $input, value)) return $null; %}

PASSED_OBJECT(JavaCanvas, android.graphics.Canvas, "Landroid/graphics/Canvas;")

JAVA_TYPES(JavaCanvasFormat, jstring, String, android.graphics.Bitmap.Config)
%typemap(in) JavaCanvasFormat %{ if (!guard(jenv, [&] { $1 = getBitmapFormat(jenv, $input); })) return $null; %}
%typemap(out) JavaCanvasFormat "$result = getBitmapFormatName(jenv, $1);"
%typemap(javain) JavaCanvasFormat "$javainput == null ? null : $javainput.name()"
%typemap(javaout) JavaCanvasFormat {
    return android.graphics.Bitmap.Config.valueOf($jnicall);
  }

// Inside the class of a layer or a widget that shows a picture.
%define CONTENT_RECT(THING)
    /**
     * The part of the picture that is shown, as fractions of it; at first all. A program of the application's must
     * read it from the uniform "QETextureRect".
     */
    void setContentRect(const Rect& rect);
    /** The part of the picture that is shown. */
    Rect getContentRect() const;
    /** The point about which the shown part is scaled, as fractions; at first its centre. */
    void setContentRectPivot(const Vector2f& pivot);
    /** The point about which the shown part is scaled. */
    Vector2f getContentRectPivot() const;
    /** Scales the shown part about its pivot: with 0.5, half of the picture fills the THING. */
    void setContentRectScale(const Vector2f& scale);
    /** The scale of the shown part; at first 1 by 1. */
    Vector2f getContentRectScale() const;
%enddef

// Inside the class of a layer or a widget.
%define VECTOR_SETTERS(NAME, WHAT, Z, MEANING)
    /** Sets x and y of the WHAT; its z becomes Z. MEANING. */
    void set##NAME(const Vector2f& value);
    /** Sets the WHAT. MEANING. */
    void set##NAME(const Vector3f& value);
    /** Sets x and y of the WHAT; its z becomes Z. MEANING. */
    void set##NAME(float x, float y);
    /** Sets the WHAT. MEANING. */
    void set##NAME(float x, float y, float z);
%enddef

%define VECTOR(NAME, WHAT, Z, MEANING)
    VECTOR_SETTERS(NAME, WHAT, Z, MEANING)
    /** The x and y of the WHAT. MEANING. */
    Vector2f get##NAME() const;
    /** The WHAT with its z. */
    Vector3f get##NAME##3f() const;
%enddef

// Inside the class of a layer or a decorator.
%define APPEARANCE(THING)
    /** Adds or replaces a property, which the THING shares. A built-in one keeps its type. */
    void setProperty(const std::string& name, const Property& property);
    /** How many properties it has, the built-in ones included. */
    unsigned int getPropertyCount() const;
    /** The name of the property at this index. */
    std::string getPropertyName(unsigned int index) const;
    /** The property at this index, as a new object of its own class. */
    Property getProperty(unsigned int index) const;
    /** The property of this name, or null. */
    Property getProperty(const std::string& name) const;
    /** Removes the property at this index, unless it is built in. */
    void removeProperty(unsigned int index);
    /** Removes the property of this name, unless it is built in. */
    void removeProperty(const std::string& name);
    /** Draws it with a program of the application's; null returns to its own. */
    void setProgramProperty(const ShaderProgramProperty* program);
    /** The application's program, or null. */
    Property getProgramProperty() const;

    /**
     * Has its shape drawn once more with this material, by the cameras of the material's technic. The THING follows the
     * material's changes. The material does not get "QEOpacity" from the THING. Nothing is drawn on a plain THING, on
     * texts and on skeletons.
     */
    void addMaterial(const Material& material);
    /** A new object that shares the material at this index. */
    Material getMaterial(unsigned int index) const;
    /** How many materials were added. */
    unsigned int getMaterialsCount() const;
    /** Removes this material. */
    void removeMaterial(const Material& material);
    /** Removes the material at this index, if there is one. */
    void removeMaterial(unsigned int index);
    /** Removes all materials that were added. */
    void removeAllMaterials();

    /** Appends a filter for the picture of its subtree, whose changes the THING follows. */
    void addFilter(const Filter& filter);
    /** A new object that shares the filter at this index. */
    Filter getFilter(unsigned int index) const;
    /** How many filters were added. */
    unsigned int getFilterCount() const;
    /** Removes this filter. */
    void removeFilter(const Filter& filter);
    /** Removes the filter at this index, if there is one. */
    void removeFilter(unsigned int index);
    /** Removes all filters. */
    void removeAllFilters();
    /** The size in pixels of what its filters draw into. */
    void setFilterFrameBufferSize(float width, float height);
    /** Lets the size of what its filters draw into follow that of the THING again. */
    void resetFilterFrameBufferSize();
%enddef

// Inside a class that derives from Qenx::Capturable.
%define SCREEN_SHOTS(THING)
    /** Draws the THING into the bitmap, which must be ARGB_8888. It must be on a surface that draws. */
    void makeScreenShot(JavaBitmap bitmap);
    /** Draws a region of the THING, in its own pixels, into the bitmap. */
    void makeScreenShot(JavaBitmap bitmap, const Recti& region);
    /**
     * Draws the THING into a new texture of its size; null after the surface was destroyed. Whoever takes one in each
     * frame should {@code delete()} it as soon as a layer has it.
     */
    Property makeScreenShot();
    /** Draws the THING into a new texture of this size, at most its own. A negative side is its own. */
    Property makeScreenShot(const Vector2i& size);
    /** Draws a region into a new texture of the size of the whole THING. */
    Property makeScreenShot(const Recti& region);
    /** Draws a region into a new texture of this size. With a side below 1 the size is that of the THING. */
    Property makeScreenShot(const Recti& region, const Vector2i& size);
    /** Fills the bitmap and tells the listener, which is kept until then: later, or without a render thread at once. */
    void makeScreenShot(JavaBitmap bitmap, AsyncScreenshotGraphicBufferListener& listener);
    /** Fills the bitmap with a region and tells the listener: later, or without a render thread at once. */
    void makeScreenShot(JavaBitmap bitmap, const Recti& region, AsyncScreenshotGraphicBufferListener& listener);
    /** Gives the listener, which is kept until then, a new texture: later, or without a render thread at once. */
    void makeScreenShot(AsyncScreenshotPropertyListener& listener);
    /** Gives the listener a new texture of this size. A negative side is that of the THING. */
    void makeScreenShot(const Vector2i& size, AsyncScreenshotPropertyListener& listener);
    /** Gives the listener a new texture of this size, which shows a region. */
    void makeScreenShot(const Recti& region, const Vector2i& size, AsyncScreenshotPropertyListener& listener);
    /** Which buffers a screenshot is drawn with; at first both. Clipping needs the stencil buffer. */
    void setScreenShotOptions(bool depth, bool stencil);
    /** Whether screenshots are drawn with a depth buffer. */
    bool isScreenShotAttachDepthBuffer() const;
    /** Whether screenshots are drawn with a stencil buffer. */
    bool isScreenShotAttachStencilBuffer() const;
%enddef
