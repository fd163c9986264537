// The base package: the object registry, mathematics, and the library's settings.

%module(directors="1", jniclassname="QEJNI") QEBaseModule
#define ZEL_BASE_PACKAGE
%include "frame.swg"

%include "base/registrator.i"
%include "base/mathematics.i"
%include "base/configuration.i"
