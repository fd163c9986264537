// The context, with which everything begins.

%{
#include "api/vi/context.h"

#include <android/native_window_jni.h>
%}

JAVA_TYPES(JavaContext, jobject, android.content.Context, android.content.Context)
%typemap(javain) JavaContext "requireLooper($javainput)"
%typemap(in) JavaContext %{
  if (!($1 = $input)) {
    throwNullPointerException(jenv, "Object is null");
    return $null;
  } %}

// Taking the window takes a reference, so it comes after all other arguments.
%typemap(jni) ANativeWindow * "jobject"
%typemap(jtype) ANativeWindow * "android.view.Surface"
%typemap(jstype) ANativeWindow * "android.view.Surface"
%typemap(javain) ANativeWindow * "$javainput"
%typemap(in) ANativeWindow * ""
%typemap(check) ANativeWindow * %{
  if ($input) $1 = ANativeWindow_fromSurface(jenv, $input);
  if (jenv->ExceptionCheck()) return $null; %}

%typemap(javaconstruct) Qenx::VIContext {
    this($imcall, true);
    setUiLooper(android.os.Looper.myLooper());
  }
%typemap(javaout) bool attachToNativeWindow {
    boolean attached = $jnicall;
    if (attached) {
      surface.setShown(true);
    }
    return attached;
  }
%typemap(javaout) void detachFromNativeWindow {
    $jnicall;
    surface.setShown(false);
  }

%typemap(javacode) Qenx::VIContext %{
  /** Starts the engine with the built-in shaders alone, and without stored programs. */
  public QEContext(android.content.Context applicationContext) {
    this(applicationContext, null);
  }

  private static android.content.Context requireLooper(android.content.Context applicationContext) {
    if (getUiLooper() == null && android.os.Looper.myLooper() == null) {
      throw new IllegalStateException("The first QEContext needs a thread with a Looper, which becomes the UI thread");
    }
    return applicationContext;
  }
%}

namespace Qenx {

/**
 * The start of the engine. The thread of the first context, which needs a Looper, is the UI thread for the life of
 * the process; a later context is made there or on an attached thread. Deleting a context stops nothing.
 */
class VIContext {
public:
    /** Starts the engine. The provider, which may be null, serves the surfaces that this thread makes from now on. */
    VIContext(JavaContext applicationContext, QERenderDataProvider* provider);
    ~VIContext();

    /**
     * Lets the calling thread build surfaces, layers and widgets, and hand them over. What is on show is touched on
     * the UI thread alone, where all call-backs come and all objects end.
     */
    void attachCurrentThread();
    /** Undoes {@link #attachCurrentThread}; call it before the thread ends. Nothing happens on the UI thread. */
    void detachCurrentThread();
    /**
     * Gives the surface a window. It draws after its next setSize; without a render thread, the next change is enough
     * for the first window. The library keeps the surface until it is detached, destroyed or deleted. False for a
     * window that is null or released, and for a surface that is destroyed.
     */
    bool attachToNativeWindow(VISurface& surface, ANativeWindow* window, const SurfaceConfiguration& configuration);
    /** Lets a surface draw off-screen, sharing the textures of another. It can be done once. */
    void attachToSurface(VISurface& surface, const VISurface& sharing, int width, int height,
                         const SurfaceConfiguration& configuration);
    /** Takes the window away. The surface keeps its textures for the next one. */
    void detachFromNativeWindow(VISurface& surface);
};

} // namespace Qenx
