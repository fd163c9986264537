// The vi package: the context, surfaces, and the layers that they show.

%module(directors="1", jniclassname="QEJNI") QEViModule
%include "frame.swg"
%include "vi/shared.swg"

%import "render/render.i"
%import "animation/animation.i"
%import "ui/ui.i"

%{
#include "jni/vi/conversions.h"
%}

%include "vi/filters.i"
%include "vi/geometry_generators.i"
%include "vi/fps_indicator.i"
%include "vi/typeface.i"
%include "vi/listeners.i"
%include "vi/layer.i"
%include "vi/layer_image.i"
%include "vi/layer_text.i"
%include "vi/layer_camera.i"
%include "vi/layer_canvas.i"
%include "vi/layer_skeleton.i"
%include "vi/layer_ogl.i"
%include "vi/surface.i"
%include "vi/context.i"
%include "vi/data_readers.i"
%include "vi/scene_import.i"
