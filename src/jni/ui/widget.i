// The plain widget, with all that its kinds inherit.

%feature("director") Qenx::Widget;

PROXY_RESULT(Qenx::Widget *getChild, QEWidget, getJavaObject)
PROXY_RESULT(Qenx::Widget *getParent, QEWidget, getJavaObject)
PROXY_RESULT(Qenx::Widget *getWidgetAtPoint, QEWidget, getJavaObject)

KEEPS(setWidgetTransformationListener, listener)
KEEPS(setKeyEventListener, listener)
KEEPS(setWidgetAnimationListener, listener)

// The engine is asked afterwards, also after an exception: overrides may move widgets, and throw halfway.
%typemap(javaout) int addW {
    try {
      return $jnicall;
    } finally {
      adoptIfAdded(this, child);
    }
  }
REMOVES(removeW, child)
%typemap(javaout) void removeAllW {
    try {
      $jnicall;
    } finally {
      disownGone(this, QEWidget.class);
    }
  }

%typemap(javacode) Qenx::Widget %{
  /** It is shown, and can be found and focused. */
  public static final int VISIBLE = 0;
  /** It is hidden with its subtree. */
  public static final int INVISIBLE = 1;
  /** It is hidden with its subtree, and a layout of the application's may give it no room. */
  public static final int GONE = 2;

  /** @hidden Not through getParent, which a subclass may have replaced. The layers are those of its decorators. */
  @Override
  protected final boolean isEngineParentOf(QENode child) {
    return child instanceof QELayer
        ? ((QELayer) child).getParentWidget() == this
        : QEJNI.QEWidget_getParent(getCPtr(child), (QEWidget) child) == this;
  }

  /** @hidden */
  @Override
  protected final void tellOfEngineEnd(long address) {
    QEJNI.QEWidget_tellOfEngineEnd(address, this, this);
  }

  private static QEWidget getChild(QEWidget child) {
    return child;
  }
%}

namespace Qenx {

/**
 * A node of the tree that takes keys. It draws nothing itself; its kinds and a {@link QEWidgetDecorator} do. It is
 * placed as a {@link QELayer} is, and like that needs a {@link QEContext} first. A widget and its children keep each
 * other alive, and are touched on the UI thread alone.
 *
 * <p>The engine calls the overrides of invalidate and of the methods for keys and the focus. One that does not call
 * super replaces the engine's behaviour, for the children too. Overrides and listeners may remove or delete their
 * widget. A deleted widget that is still in a tree stays on show, without overrides and listeners, and searches answer
 * null for it. Touches never reach Java: find the widget under one with {@link #getWidgetAtPoint}.
 */
class Widget {
public:
    /** Of this size, at the origin. */
    Widget(const Vector2f& size);
    virtual ~Widget();
    void tellOfEngineEnd(JavaNode node);
    Widget* getChild(unsigned int index) const;

    /** Has it drawn again. Every canvas below it is redrawn whole. */
    virtual void invalidate();
    /** Only a canvas looks at the area; any other widget calls invalidate(). */
    virtual void invalidate(const Rect& area);
    /** A key that no listener has consumed, while it has the focus. True consumes it. The event is only lent. */
    virtual bool onKeyEvent(const KeyEvent& event);
    /** Hands a key down the path to the focus, and moves the focus for an arrow key that nobody consumes. */
    virtual bool dispatchKeyEvent(const KeyEvent& event);
    /** Whether it or a visible descendant can have the focus. */
    virtual bool isFocusable();
    /** Whether it can have the focus; at first not. */
    virtual void setFocusable(bool focusable);
    /** Whether it or a descendant has the focus. */
    virtual bool isInFocus();
    /** Takes the focus from it or its descendant. */
    virtual void clearFocus();
    /**
     * It has itself gained or lost the focus; its ancestors are not told. A widget that can have it only for the sake of
     * a child gets it in the child's place, and keeps it unless it hands it on here, with the child's setFocus.
     */
    virtual void onFocusChanged();
    /** Asks for the focus, and says whether it has it. It must be focusable, visible and on a surface. */
    bool setFocus();
    /** Whether a touch gives it or a visible descendant the focus. */
    bool isTouchFocusable() const;
    /** Whether a touch gives it the focus. */
    void setTouchFocusable(bool focusable);

    /** Gives it a name, which means nothing to the engine. */
    void setName(const std::string& name);
    /** Its name; empty at first. */
    std::string getName() const;
    /** Makes it the front-most child and takes it from where it was. Gives its id, or -1 if it was there already. */
    int addW(Widget& child);
    /**
     * Makes it the child at this position, 0 being the back, and takes it from where it was. Gives its id, or -1 if it
     * was there already.
     */
    int addW(Widget& child, unsigned int position);
    /** Removes a child. Nothing happens to another widget. */
    void removeW(Widget& child);
    /** Removes the child at this index. */
    void removeW(unsigned int child);
    /** Removes all children, but no layer of a decorator. */
    void removeAllW();
    /** Two children change places. */
    void swapW(Widget& a, Widget& b);
    /** Moves this widget before its siblings. Nothing happens to one without a parent. */
    void bringToF();
    /** Makes the child at this index the front-most. */
    void bringWToF(unsigned int index);
    /** Makes this child the front-most. */
    void bringWToF(const Widget& child);
    /** Moves this widget behind its siblings. Nothing happens to one without a parent. */
    void sendToB();
    /** Makes the child at this index the back-most. */
    void sendWToB(unsigned int index);
    /** Makes this child the back-most. */
    void sendWToB(const Widget& child);
    /** Its parent. Null without one, for one that is deleted, and for a widget that was added to the surface itself. */
    Widget* getParent() const;
    /** The surface that it is on or was on last, or null. No other surface takes it while that one lives. */
    VISurface* getSurface() const;
    /** Whether it is in a surface's tree now. */
    bool isAddedToSurface() const;
    /**
     * The front-most visible widget of its subtree under a point of the window, also one of opacity 0; null also if
     * that is deleted.
     */
    Widget* getWidgetAtPoint(const Vector2f& point) const;

    /** Sets width and height; a negative one becomes 0. */
    void setSize(const Vector2f& size);
    /** Sets width and height; a negative one becomes 0. */
    void setSize(float width, float height);
    /** Width and height. */
    Vector2f getSize() const;
    VECTOR(Position, position, 0, It is where the position pivot lies in the parent)
    VECTOR(Scale, scale, 1, These are factors about the scale pivot)
    VECTOR(PositionPivot, position pivot, 0, These are fractions of the size)
    VECTOR(RotationPivot, rotation pivot, 0, These are fractions of the size)
    VECTOR(ScalePivot, scale pivot, 0, These are fractions of the size)
    VECTOR_SETTERS(Pivots, pivots of position and rotation and scale, 0, These are fractions of the size)

    /** Sets the rotation about the rotation pivot. The quaternion is taken as it is. */
    void setRotation(const Quaternion& rotation);
    /** Sets the rotation from radians about x, then y, then z. */
    void setRotation(float x, float y, float z);
    /** Sets the rotation from radians about x, then y, then z. */
    void setRotation(const Vector3f& angles);
    /** Replaces the whole rotation by one about x, in radians. */
    void setRotationX(float angle);
    /** Replaces the whole rotation by one about y, in radians. */
    void setRotationY(float angle);
    /** Replaces the whole rotation by one about z, in radians. */
    void setRotationZ(float angle);
    /** The rotation. */
    Quaternion getRotation() const;
    /** The rotation as radians about x, then y, then z. */
    Vector3f getRotation3f() const;
    /** A transformation on top of position, rotation and scale. */
    void setLocalTransform(const Matrix4f& transform);
    /** What setLocalTransform was given. */
    Matrix4f getLocalTransform() const;
    /** From its coordinates to its parent's. */
    Matrix4f getFullTransform() const;
    /** From its coordinates to an ancestor's; with null, to those above the top of its tree. */
    Matrix4f getRelativeTransform(const Widget* ancestor) const;
    /** The local transform with which it would keep its place as a child of the other widget. */
    Matrix4f getRelativeToAnotherParentTransform(const Widget& other) const;
    /** A HINT of {@link QELayer}; any other number means none. */
    void setTransformationHint(unsigned int hint);
    /** The HINT of {@link QELayer}. */
    unsigned int getTransformationHint() const;

    /** Maps a point from the window to this widget, in spite of its name. Planar ignores rotations and the camera. */
    Vector2f getLocationInWindow(const Vector2f& point, bool planar) const;
    /** Maps a point from the window to this widget, in spite of its name. Unless planar, it needs a surface. */
    Vector2f getLocationInWindow(float x, float y, bool planar) const;
    /** Whether a point of the window lies on it. Planar ignores rotations and the camera. */
    bool isRawPointOnWidget(const Vector2f& point, bool planar) const;
    /** Whether a point of the window lies on it. Unless planar, it needs a surface. */
    bool isRawPointOnWidget(float x, float y, bool planar) const;
    /** Whether a point in its own coordinates lies on its shape. */
    bool isLocalPointOnWidget(const Vector2f& point) const;
    /** Whether a point in its own coordinates lies on its shape. */
    bool isLocalPointOnWidget(float x, float y) const;

    /** Sets its opacity from 0, unseen, to 1; it is limited to these. */
    void setOpacity(float opacity);
    /** Its own opacity, without its parent's. */
    float getOpacity() const;
    /** Whether its opacity is multiplied with its parent's. */
    void setInheritOpacity(bool inherit);
    /** Whether its opacity is multiplied with its parent's. */
    bool isInheritOpacity() const;
    /** VISIBLE, INVISIBLE or GONE. A hidden widget keeps the focus and gets its keys: {@link #clearFocus} ends that. */
    void setVisibility(unsigned int visibility);
    /** Its own visibility, whatever its parent's is. */
    unsigned int getVisibility() const;
    /** Whether its own visibility is VISIBLE. */
    bool isVisible() const;
    /** A camera or a ray meets it when their masks share a bit. What its filters make of it is drawn all the same. */
    void setVisibilityMask(long long mask);
    /** The 64 bits of which a camera or a ray must share one to meet it; at first all. */
    long long getVisibilityMask() const;
    /** Cuts its children to its shape. The window needs a stencil buffer for that. */
    void setChildrenClipping(bool enabled);
    /** Whether it cuts its children to its shape. */
    bool isChildrenClippingEnabled() const;
    /** Which buffers the filters of its decorator draw with; at first both. */
    void setFiltersOptions(bool depth, bool stencil);
    /** Whether its filters draw with a depth buffer. */
    bool isFiltersAttachDepthBuffer() const;
    /** Whether its filters draw with a stencil buffer. */
    bool isFiltersAttachStencilBuffer() const;

    SCREEN_SHOTS(widget)

    /**
     * Starts a copy of the animation on a property of its own, and gives an id for removeAnimation. Without a listener,
     * it wins over a value that is set after it in the same turn of the message loop, or while nothing can be drawn.
     */
    unsigned int addAnimation(const Animation& animation);
    /** Starts a copy of the animation on a property of a pass of one of its filters, and gives its id. */
    unsigned int addAnimation(const FilterPass& pass, const Animation& animation);
    /** Starts a copy of the animation on a property of its material or filter pass with this id, and gives its id. */
    unsigned int addAnimation(unsigned int targetId, const Animation& animation);
    /** Stops the animation with this id. If it has begun, {@link QEAnimation#setFillAfterMode} says what is shown. */
    void removeAnimation(unsigned int id);
    /** Stops all its animations, but not those of its children. */
    void removeAllAnimations();

    /** Shows a blinking text cursor in its coordinates whenever it has the focus. The colour is 0xAARRGGBB. */
    void showCursor(const Vector2f& position, const Vector2f& size, unsigned int color);
    /** Changes the cursor; its colour only together with its place or size. Nothing happens before showCursor. */
    void moveCursor(const Vector2f& position, const Vector2f& size, unsigned int color);
    /** Hides the cursor until the next showCursor. */
    void hideCursor();

    /** Who hears of its size, place and opacity as they are set. The widget keeps the listener; null removes it. */
    void setWidgetTransformationListener(WidgetListener* listener);
    /** Who gets keys before onKeyEvent. The widget keeps the listener; null removes it. */
    void setKeyEventListener(WidgetListener* listener);
    /** Who hears when it begins and ends to have animations. The widget keeps the listener; null removes it. */
    void setWidgetAnimationListener(WidgetListener* listener);
};

} // namespace Qenx

%clear int addW, void removeW, void removeAllW;
