// The ui package: widgets, their keys and their listeners.

%module(directors="1", jniclassname="QEJNI") QEUiModule
%include "frame.swg"
%include "vi/shared.swg"

// Before the import: the vi package imports this one too.
namespace Qenx { class KeyEvent; }

%import "render/render.i"
%import "animation/animation.i"
%import "vi/vi.i"

%include "ui/key_event.i"
%include "ui/widget_listener.i"
%include "ui/widget.i"
%include "ui/widget_kinds.i"
%include "ui/widget_decorator.i"

%clear bool onKeyEvent, bool dispatchKeyEvent;
