// What every package's interface file includes first: how exports, proxies and directors are written.
//
//     %module(directors="1", jniclassname="QEJNI") QERenderModule
//     %include "frame.swg"
//
// A class Qenx::Name becomes QEName. The file then declares only what Java sees, each with a line of Javadoc;
// the order of overloads numbers their exports.

%{
#include "jni/java_wrapper.h"

using namespace Qenx::JavaWrapper;
#define SWIG_JavaThrowException Swig::throwJavaException
%}

%rename("QE%s", %$isclass) "";
%feature("doxygen:notranslate"); // the comments are Javadoc already
%nodefaultctor;
%feature("novaluewrapper");
%apply int { unsigned int };

%pragma(java) jniclassclassmodifiers="final class"
%pragma(java) moduleclassmodifiers="final class"
%pragma(java) jniclassimports="import com.corvane.android.sdk.zel.base.*;"
%typemap(javaimports) SWIGTYPE "import com.corvane.android.sdk.zel.base.*;"

#ifdef ZEL_BASE_PACKAGE
%pragma(java) jniclasscode=%{ static { System.loadLibrary("Zel"); } %}
#else
%pragma(java) jniclasscode=%{ static { QEProxy.prepare(); } %}
#endif

// Exports: all arguments are checked first, then the guard runs the operation.

%exception %{ if (!guard(jenv, [&] { $action })) return $null; %}
%feature("unref") "Qenx::destroy($this);"

%typemap(in) SWIGTYPE *self %{
  if (!($1 = ($1_ltype)$input)) {
    if constexpr (!Swig::isDeleteExport("$symname")) throwNullPointerException(jenv, "Object is null");
    return $null;
  } %}
// Where null is allowed it has a meaning, such as "remove it". A deleted object is not taken for it.
%typemap(in) SWIGTYPE * %{
  if (!($1 = ($1_ltype)$input) && $input_ != nullptr) {
    throwNullPointerException(jenv, "Object is null");
    return $null;
  } %}
%typemap(in) SWIGTYPE & %{
  if (!($1 = ($1_ltype)$input)) {
    throwNullPointerException(jenv, "$1_type reference is null");
    return $null;
  } %}

// A handle as a result gets a new proxy of the declared class, or null when it is empty.
%typemap(out) SWIGTYPE %{ $result = newCell(jenv, $1); %}
%typemap(javaout) SWIGTYPE {
    long cPtr = $jnicall;
    return cPtr == 0 ? null : new $&javaclassname(cPtr, true);
  }

// A result whose proxy is found or made natively, bound to the function's name:
//     PROXY_RESULT(Qenx::Property getProperty, QEProperty, createJavaProperty)
//     PROXY_RESULT(Qenx::AnimationListener *getAnimationListener, QEAnimationListener, getJavaObject)
%define PROXY_RESULT(DECLARATION, JAVA, FUNCTION)
%typemap(jni) DECLARATION "jobject"
%typemap(jtype) DECLARATION "Object"
%typemap(jstype) DECLARATION "JAVA"
%typemap(out) DECLARATION %{ if (!guard(jenv, [&] { $result = FUNCTION($1); })) return $null; %}
%typemap(javaout) DECLARATION {
    return (JAVA) $jnicall;
  }
%enddef

// Proxies: QEProxy has the address, the ownership and the ending.

%typemap(javabase, notderived="1") SWIGTYPE "QEProxy"
%typemap(javafinalize) SWIGTYPE ""
%typemap(javabody) SWIGTYPE %{
  /** @hidden For the library: the proxy of the native object at this address. */
  public $javaclassname(long address, boolean owns) {
    super(address, owns);
  }
%}
%typemap(javabody_derived) SWIGTYPE %{
  /** @hidden For the library: the proxy of the native object at this address. */
  public $javaclassname(long address, boolean owns) {
    super($imclassname.$javaclazznameSWIGUpcast(address), owns);
  }
%}
%typemap(javadestruct, methodname="destroy", methodmodifiers="protected", parameters="long swigCPtr") SWIGTYPE {
    $jnicall;
  }
%typemap(javadestruct_derived, methodname="destroy", methodmodifiers="protected", parameters="long swigCPtr") SWIGTYPE {
    $jnicall;
  }

// A method that a renderer may call in a frame while the UI thread deletes the object, with its result if it has one:
//     CALLED_IN_FRAMES(bool updateTextureMatrix, return)
%define CALLED_IN_FRAMES(DECLARATION, RETURN)
%typemap(javaout) DECLARATION {
    beginCall();
    try {
      RETURN $jnicall;
    } finally {
      endCall();
    }
  }
%enddef

// Directors: always owned by their proxies. A directorin or directorout typemap never returns early, and
// leaves no local reference behind.

%typemap(directordisconnect, methodname="unused") SWIGTYPE " "
%typemap(directorowner_release, methodname="unused") SWIGTYPE " "
%typemap(directorowner_take, methodname="unused") SWIGTYPE " "
%feature("director:except") %{ if (jenv->ExceptionCheck()) Swig::DirectorException::raisePending(jenv, swigjobj); %}

%include "values.swg"
