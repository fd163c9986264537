// The animation package: descriptions of how a layer's values change in time, and who hears of it.

%module(directors="1", jniclassname="QEJNI") QEAnimationModule
%include "frame.swg"
%import "render/render.i"

%pragma(java) jniclassimports="import com.corvane.android.sdk.zel.base.*; import com.corvane.android.sdk.zel.render.*;"

%{
#include "jni/render/conversions.h"
%}

%include "animation/callbacks.i"
%include "animation/settings.i"
%include "animation/skeleton.i"
%include "animation/kinds.i"
%include "animation/factories.i"
