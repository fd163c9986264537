// The render package: what is drawn, with what, and into what.

%module(directors="1", jniclassname="QEJNI") QERenderModule
%include "frame.swg"
%include "platform_types.swg"

%pragma(java) moduleimports=%{
/**
 * The names that the engine and shaders share. A uniform receives the property of its name, and an attribute the
 * vertex buffer of its name. Some uniforms the engine fills by itself: a shader only declares them.
 */%}

%{
#include "jni/render/conversions.h"
%}

%define FLAT_ARRAY(NAME, NUMBER)
JAVA_TYPES(NAME##Components, j##NUMBER##Array, NUMBER[], NUMBER[])
%typemap(in) NAME##Components %{ if (!$1.read(jenv, $input)) return $null; %}
%typemap(javain) NAME##Components "$javainput"

JAVA_TYPES(NAME##Span, j##NUMBER##Array, NUMBER[], NUMBER[])
%typemap(out) NAME##Span "$result = createValue(jenv, $1);"
%typemap(javaout) NAME##Span {
    return $jnicall;
  }
%enddef

FLAT_ARRAY(Float, float)
FLAT_ARRAY(Int, int)

JAVA_TYPES(NativeAddress, jlong, long, long)
%typemap(out) NativeAddress "$result = reinterpret_cast<jlong>($1);"
%typemap(javaout) NativeAddress {
    return $jnicall;
  }

namespace Qenx { class Property; class VertexBuffer; class SurfaceRenderer; }

JAVA_TYPES(std::vector<Qenx::VertexBuffer>, jobjectArray, QEVertexBuffer[], QEVertexBuffer[])
%typemap(in) const std::vector<Qenx::VertexBuffer> & (std::vector<Qenx::VertexBuffer> buffers) %{
  $1 = &buffers;
  if (!readVertexBuffers(jenv, $input, buffers)) return $null; %}
%typemap(javain) const std::vector<Qenx::VertexBuffer> & "$javainput"

// A property as a result is an object of its own class.
PROXY_RESULT(Qenx::Property, QEProperty, createJavaProperty)

// As results these must not be default-constructed first: that would make an engine object.
%feature("valuewrapper") Qenx::Material;
%feature("valuewrapper") Qenx::RenderTarget;
%typemap(out) Qenx::Material, Qenx::RenderTarget "$result = newCell<$1_ltype>(jenv, $1);"

%define GET_HANDLE
%extend {
    /** Tells whether two Java objects stand for the same object of the engine: then it is equal. 0 for none. */
    NativeAddress getHandle() const { return $self->get(); }
}
%enddef

%include "render/property_names.i"
%include "render/value_properties.i"
%include "render/array_properties.i"
%include "render/render_state_properties.i"
%include "render/material.i"
%include "render/callbacks.i"
%include "render/geometry.i"
%include "render/textures.i"
%include "render/camera.i"
%include "render/loaders.i"
