// What surfaces and all kinds of layer tell the application. Those with addresses have a subclass in java/ that
// takes objects.

%{
#include "api/vi/listeners.h"
%}

%rename(QESurfaceListenerBase) Qenx::SurfaceListener;
%rename(QESurfaceChangesDrawnListenerBase) Qenx::SurfaceChangesDrawnListener;
%rename(QEAsyncPickListenerBase) Qenx::AsyncPickListener;
%rename(QELayerAnimationListenerBase) Qenx::LayerAnimationListener;
%feature("director") Qenx::SurfaceListener;
%feature("director") Qenx::SurfaceChangesDrawnListener;
%feature("director") Qenx::BackgroundPropertyListenerBase;
%feature("director") Qenx::AsyncScreenshotPropertyListener;
%feature("director") Qenx::AsyncScreenshotGraphicBufferListener;
%feature("director") Qenx::AsyncPickListener;
%feature("director") Qenx::TraceRayListenerBase;
%feature("director") Qenx::LayerAnimationListener;

// The receiver owns a copy.
%typemap(directorin, descriptor="J") Qenx::Property &address "$input = (jlong)new Qenx::Property($1);"
%typemap(directorin, descriptor="J") Qenx::Property *address, Qenx::Bone *address, Qenx::Geometry *address,
                                     Qenx::AnimationClip *address "$input = (jlong)Qenx::Offered<$*1_ltype>::take($1);"

JAVA_TYPES(GraphicBufferHandle, jobject, android.graphics.Bitmap, android.graphics.Bitmap)
%typemap(in) GraphicBufferHandle & (GraphicBufferHandle empty) "$1 = &empty;"
%typemap(javain) GraphicBufferHandle & "$javainput"
%typemap(javadirectorin) GraphicBufferHandle & "$jniinput"
%typemap(directorin, descriptor="Landroid/graphics/Bitmap;") GraphicBufferHandle & %{
  $input = createBitmapReference(jenv, $1);
  const Swig::UpcallArgument $1_owner(jenv, $input, swigjobj); %}

%define LAYER_LIST std::vector<Qenx::VILayer *> %enddef
OBJECT(LAYER_LIST, jlongArray, long[], "[J", readLayers, createLayers)

// The operations take the interface that the director's class implements.
%typemap(in) Qenx::TraceRayListenerBase &listener %{
  if (!($1 = ($1_ltype)$input)) {
    throwNullPointerException(jenv, "Qenx::TraceRayListener & reference is null");
    return $null;
  } %}

namespace Qenx {

/** Hears of a surface's size and frames, on the UI thread. Override those that it is installed for, without super. */
class SurfaceListener {
public:
    /** For subclasses. */
    SurfaceListener();
    virtual ~SurfaceListener();
    /** Comes inside setSize when the size has changed, and inside resume. */
    virtual void onResize(const Vector2f& size) = 0;
    /** Comes after a frame. With a render thread, several frames may give one call. */
    virtual void onFrameEnd() = 0;
};

/** Hears once, on the UI thread, that changes are in the window. Override without calling super. */
class SurfaceChangesDrawnListener {
public:
    /** For subclasses. */
    SurfaceChangesDrawnListener();
    virtual ~SurfaceChangesDrawnListener();
    /** What was changed before this listener was added has been drawn. */
    virtual void onChangesDrawn() = 0;
};

/** The type that the engine calls, with native addresses. Extend {@link QEBackgroundPropertyListener} instead. */
class BackgroundPropertyListenerBase {
public:
    /** For subclasses. */
    BackgroundPropertyListenerBase();
    virtual ~BackgroundPropertyListenerBase();
    /** @hidden The receiver owns the texture at this address. */
    virtual void onFinish(Property* address, unsigned int id) = 0;
};

/** The type that the engine calls, with native addresses. Extend {@link QEScreenshotPropertyListener} instead. */
class AsyncScreenshotPropertyListener {
public:
    /** For subclasses. */
    AsyncScreenshotPropertyListener();
    virtual ~AsyncScreenshotPropertyListener();
    /** @hidden The receiver owns the texture at this address. */
    virtual void onCompleted(Property& address) = 0;
};

/** Hears on the UI thread that a screenshot is in its bitmap. Override without calling super. */
class AsyncScreenshotGraphicBufferListener {
public:
    /** For subclasses. */
    AsyncScreenshotGraphicBufferListener();
    virtual ~AsyncScreenshotGraphicBufferListener();
    /** Gets the bitmap that the request was made with. */
    virtual void onCompleted(GraphicBufferHandle& bitmap) = 0;
};

/** The type that the engine calls, with native addresses. Extend {@link QEAsyncPickListener} instead. */
class AsyncPickListener {
public:
    /** For subclasses. */
    AsyncPickListener();
    virtual ~AsyncPickListener();
    /** @hidden Gets the addresses of the layers that were hit; 0 for one without a Java object. */
    virtual void onCompleted(const std::vector<Qenx::VILayer *>& addresses) = 0;
};

/** The type that the engine calls, with native addresses. Extend {@link QETraceRayListener} instead. */
class TraceRayListenerBase {
public:
    /** For subclasses. */
    TraceRayListenerBase();
    virtual ~TraceRayListenerBase();
    /** @hidden The layer at this address was hit. False ends the trace. */
    virtual bool onLayer(VILayer* address) = 0;
    /** @hidden No trace calls it. */
    virtual bool onWidget(Widget* address) = 0;
    /** No trace calls it. */
    virtual void onCompleted() = 0;
};

/** The type that the engine calls, with native addresses. Extend {@link QELayerAnimationListener} instead. */
class LayerAnimationListener {
public:
    /** For subclasses. */
    LayerAnimationListener();
    virtual ~LayerAnimationListener();
    /** @hidden The layer at this address has begun to have animations. */
    virtual void onStarted(VILayer* address);
    /** @hidden The layer at this address has no animations left. */
    virtual void onFinished(VILayer* address);
};

} // namespace Qenx
