// The surface.

namespace Qenx { struct SurfaceConfiguration; }
JAVA_TYPES(Qenx::SurfaceConfiguration, jobject, QESurfaceConfiguration, QESurfaceConfiguration)
%typemap(in) const Qenx::SurfaceConfiguration & (Qenx::SurfaceConfiguration value) %{
  $1 = &value;
  if (!readConfiguration(jenv, $input, value)) return $null; %}
%typemap(javain) const Qenx::SurfaceConfiguration & "$javainput"

%rename(getRootNative) Qenx::VISurface::getRoot;
%rename(getDefaultCameraNative) Qenx::VISurface::getDefaultCamera;
%javamethodmodifiers Qenx::VISurface::getRoot "private";
%javamethodmodifiers Qenx::VISurface::getDefaultCamera "private";

PROXY_RESULT(Qenx::FpsIndicator *getFpsIndicator, QEFpsIndicator, getJavaObject)
KEEPS(setSizeChangeListener, listener)
KEEPS(setDrawFrameListener, listener)
// The engine is asked afterwards, also after an exception: overrides may move widgets, and throw halfway.
%typemap(javaout) bool addW {
    try {
      return $jnicall;
    } finally {
      adoptIfAdded(this, widget);
    }
  }
REMOVES(removeW, widget)
%typemap(javaout) void destroy {
    $jnicall;
    destroyed = true;
    setShown(false);
  }

%typemap(javacode) Qenx::VISurface %{
  /** For dumpProfilingInformation: the versions and extensions of the driver. */
  public static final int PROFILE_GL = 0;
  /** For dumpProfilingInformation: the tree of layers. */
  public static final int PROFILE_LAYERS = 1;
  /** For dumpProfilingInformation: everything. */
  public static final int PROFILE_ALL = 4;

  /** Those that have a window: a collection must not blank it. */
  private static final java.util.Set<QESurface> SHOWN =
      java.util.Collections.synchronizedSet(java.util.Collections.newSetFromMap(new java.util.IdentityHashMap<>()));

  private final QELayer root = own(new QELayer(getRootNative(), false));
  private final QELayerCamera defaultCamera = own(new QELayerCamera(getDefaultCameraNative(), false));
  private boolean destroyed;

  /** The layer below which everything is shown. It has the surface's size, and ends with the surface. */
  public QELayer getRoot() {
    return root;
  }

  /** The camera that shows the layers in pixels of the window. Unlike other cameras it takes children. */
  public QELayerCamera getDefaultCamera() {
    return defaultCamera;
  }

  /**
   * Also ends its root layer and its default camera. Called in a call-back, it may leave the window and the layers
   * taken until a later turn of the message loop; {@link #destroy()} frees the window at once.
   */
  @Override
  public void delete() {
    // They are null when the finalizer comes for a surface whose construction has failed.
    for (QELayer layer : new QELayer[] {root, defaultCamera}) {
      if (layer != null) {
        layer.endWithSurface();
      }
    }
    setShown(false);
    super.delete();
  }

  final void setShown(boolean shown) {
    if (shown && !destroyed) {
      SHOWN.add(this);
    } else {
      SHOWN.remove(this);
    }
  }

  /** @hidden */
  @Override
  protected final boolean isEngineParentOf(QENode child) {
    QEWidget widget = (QEWidget) child;
    return widget.isAddedToSurface() && widget.getSurface() == this && widget.getParent() == null;
  }

  /** @hidden For the library: the listener of a request is kept until that is answered. Null lets it go. */
  public final void keepPending(long request, Object listener) {
    keep(request, listener);
  }

  private static QEWidget getChild(QEWidget child) {
    return child;
  }

  private <T extends QELayer> T own(T layer) {
    layer.belongTo(this);
    return layer;
  }
%}

namespace Qenx {

/**
 * What draws a tree of layers and widgets into a window. It begins with the first setSize after {@link QEContext} has
 * attached it, or without a render thread with the first change. An attached thread may make one and hand it over; from
 * then on it is touched on the UI thread alone. A program ends by itself only after its surfaces are destroyed or
 * deleted.
 */
class VISurface {
public:
    /** Of this size, cut down to whole pixels. */
    VISurface(const Vector2f& size, const SurfaceConfiguration& configuration);
    virtual ~VISurface();

    /** Tells it the size of its window. It begins to draw then, also when the size is the same. */
    void setSize(const Vector2f& size);
    /** Its size in whole pixels. */
    Vector2f getSize() const;
    /** Its opacity, from 0 to 1. */
    float getOpacity() const;
    /** Fades its widgets and the clear colours of its cameras. */
    void setOpacity(float opacity);
    /**
     * At most so many frames a second, for a surface made without mVSync or without a render thread. Below 1 there is
     * no limit.
     */
    void setFpsLimit(int limit);
    /** The most frames in a second; 0 for no limit, and after destroy. */
    int getFpsLimit() const;
    /** Shows or hides the frame-rate indicator. */
    void setFpsIndicatorVisible(bool visible);
    /** Whether the frame-rate indicator is shown. */
    bool isFpsIndicatorVisible() const;
    /** Installs and shows an indicator, which is kept until it is replaced or the surface ends. Null removes it. */
    void setFpsIndicator(FpsIndicator* indicator);
    /** The installed indicator, or null. */
    FpsIndicator* getFpsIndicator() const;
    /** Stops drawing and animating. */
    void suspend();
    /** Goes on after suspend. */
    void resume();
    /** The processors, one bit each, on which the thread that draws may run. */
    void setAffinityMask(int mask);
    /** The processors on which the thread that draws may run; all bits after destroy, or when they cannot be read. */
    int getAffinityMask() const;
    /**
     * Has it draw only the rectangle around all that has changed in the last frames. That pays when the changes are
     * small and near each other. Call it before the first {@link #setSize}.
     */
    void setPartialUpdateEnabled(bool enabled);
    /** Whether it draws only what has changed; false at first. */
    bool isPartialUpdateEnabled() const;
    /** Asks the driver to keep the window's pixels from one frame to the next, in spite of its name. */
    void setContextPreservationEnabled(bool enabled);
    /** Whether the driver is asked to keep the window's pixels; false at first. */
    bool isContextPreservationEnabled() const;
    /** While a touch is signalled, frames begin 4 ms after the vertical sync, to show what the touch has changed. */
    void signalTouchEvent(bool touching);
    /**
     * Tells the time of a vertical sync, as of {@code System.nanoTime()}. This paces all surfaces that were made with
     * mVSync and have a render thread, if the display runs at about 60 Hz; without these calls nothing paces them. Any
     * one thread may call.
     */
    void onVsync(long long nanoseconds);
    /**
     * Holds all its animations still; with wait, it returns when they are. It needs a render thread. Afterwards only
     * those with {@link QEAnimation#ON_SUSPEND_PAUSE} go on where they stood. The time of all others, also by default,
     * runs on meanwhile, and they jump ahead. The listener of one that is removed meanwhile hears of it afterwards too.
     */
    void pauseAnimations(bool wait);
    /** Lets its animations go on after {@link #pauseAnimations}; with wait, it returns when they do. */
    void resumeAnimations(bool wait);
    /**
     * Ends its drawing, its threads and the animations of its layers for good, and lets go of its window and buffers.
     * The layers stay usable. Only {@link #delete} frees them, and lets them move on to another surface. Listeners of
     * screenshots, picks and uploads that are not answered yet may hear nothing more.
     */
    void destroy();
    /** Writes a PROFILE to the log, under the tag "Prof.Info", while debug information is enabled. */
    void dumpProfilingInformation(unsigned int kind);
    NativeAddress getRoot() const;
    NativeAddress getDefaultCamera() const;
    Widget* getChild(unsigned int index) const;

    /** Makes it the front-most widget and takes it from where it was. False if it was there already. */
    bool addW(Widget& widget);
    /** Makes it the widget at this position, 0 being the back. False if it was there already. */
    bool addW(Widget& widget, unsigned int position);
    /** Removes a widget that was added to the surface itself. Nothing happens to another. */
    void removeW(const Widget& widget);
    /** Removes the widget at this index. */
    void removeW(unsigned int widget);
    /** Makes this widget the front-most. */
    void bringWToF(const Widget& widget);
    /** Makes this widget the back-most. */
    void sendWToB(const Widget& widget);
    /**
     * The front-most visible widget under a point of the window, at any depth, also one of opacity 0; null also if that
     * is deleted.
     */
    Widget* getWidgetAtPoint(const Vector2f& point) const;
    /**
     * Hands a key to the widget that has the focus; an arrow key that nobody consumes moves it, at first to the
     * front-most widget. True if either.
     */
    bool onKeyEvent(const KeyEvent& event);
    /** How many widgets were added to the surface itself. */
    unsigned int getWidgetsCount() const;
    /** Tells it that its window has gained or lost the focus, which returns to the top widget that had it. */
    void setFocus(bool focused);

    /** Who gets onResize. The surface keeps the listener; null removes it. */
    void setSizeChangeListener(SurfaceListener* listener);
    /** Who gets onFrameEnd. The surface keeps the listener; null removes it. */
    void setDrawFrameListener(SurfaceListener* listener);
    /** Asks for a frame, and tells the listener once when all changes so far are drawn. It is kept until then. */
    void addChangesDrawnListener(SurfaceChangesDrawnListener& listener);

    SCREEN_SHOTS(surface)

    /** Reports now the layers that a ray of the world hits, parents first, not by distance; none while suspended. */
    void traceRay(const Ray& ray, TraceRayListenerBase& listener);
    /** As {@link #traceRay}, without waiting for the render thread. The listener is kept until it has been told. */
    void asyncTraceRay(const Ray& ray, AsyncPickListener& listener);
    /**
     * Has a bitmap uploaded in the background after the next pushQueue. The surface must be attached and have
     * background threads. With recycle the bitmap is recycled when the texture no longer needs it.
     */
    void enqueueTexture(JavaBitmap bitmap, bool recycle, BackgroundPropertyListenerBase& listener, unsigned int id);
    /** Hands the enqueued bitmaps to the background threads. */
    void pushQueue();
};

} // namespace Qenx

%clear void destroy, bool addW, void removeW;
