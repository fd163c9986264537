// The plain layer, with all that its kinds inherit.

PROXY_RESULT(Qenx::VILayer *getChild, QELayer, getJavaObject)
PROXY_RESULT(Qenx::VILayer *getParent, QELayer, getJavaObject)
PROXY_RESULT(Qenx::Base *getParentWidget, QEWidget, getJavaObject)
PROXY_RESULT(Qenx::VILayer *findLayerByName, QELayer, getJavaObject)
PROXY_RESULT(Qenx::VILayer *findLayerById, QELayer, getJavaObject)
PROXY_RESULT(Qenx::VILayer *getLayerAtPoint, QELayer, getJavaObject)
PROXY_RESULT(Qenx::VISurface *getSurface, QESurface, getJavaObject)

KEEPS(setLayerAnimationListener, listener)
%rename(setGeometryGeneratorNative) Qenx::VILayer::setGeometryGenerator;
%javamethodmodifiers Qenx::VILayer::setGeometryGenerator "private";

%typemap(javaout) unsigned int addL {
    try {
      int id = $jnicall;
      adopt(child);
      return id;
    } catch (RuntimeException failure) {
      adoptIfAdded(this, child);
      throw failure;
    }
  }
REMOVES(removeL, child)
%typemap(javaout) void removeAllL {
    try {
      $jnicall;
    } finally {
      disownGone(this, QELayer.class);
    }
  }

%typemap(javacode) Qenx::VILayer %{
  /** The layer's transformation is used as it is. */
  public static final int HINT_NONE = 0;
  /** The layer is seen as if the camera stood before its centre. */
  public static final int HINT_WIDGET_CENTER = 1;
  /** The layer is moved to whole pixels. */
  public static final int HINT_PIXEL_ALIGN = 2;

  /** Set for the root layer and the default camera. */
  private QESurface owningSurface;

  /** Gives the layer its shape, in place of its rectangle. The layer keeps the generator; null removes it. */
  public void setGeometryGenerator(QEGeometryGenerator generator) {
    setGeometryGeneratorNative(generator);
    keep("setGeometryGenerator", generator);
  }

  /**
   * A layer that is still in a tree stays on show, but loses its listeners and its renderer, and no search finds
   * it. For a root layer and a default camera this does nothing: they end with their surface.
   */
  @Override
  public void delete() {
    if (owningSurface == null) {
      super.delete();
    }
  }

  final void belongTo(QESurface surface) {
    owningSurface = surface;
    registerBorrowed(this);
  }

  final void endWithSurface() {
    swigCPtr = 0;
    getAdopted(QELayer.class).forEach(QENode::leave);
  }

  /** @hidden */
  @Override
  protected final boolean isEngineParentOf(QENode child) {
    return QEJNI.QELayer_getParent(getCPtr(child), (QELayer) child) == this;
  }

  /** @hidden */
  @Override
  protected final void tellOfEngineEnd(long address) {
    QEJNI.QELayer_tellOfEngineEnd(address, this, this);
  }

  private static QELayer getChild(QELayer child) {
    return child;
  }
%}

namespace Qenx {

/**
 * A node of the tree that a surface shows. It draws nothing itself; its kinds do. Lengths are pixels, x runs to the
 * right and y down, and later children lie in front of earlier ones.
 *
 * <p>A layer and its children keep each other alive. Any attached thread may build layers and hand them over; what is
 * on show is touched on the UI thread alone. A layer that has been on one surface cannot go to another while that one
 * lives. Before the first {@link QEContext} every constructor throws "Thread isn't attached to any Surface".
 *
 * <p>Its settings are properties too, which shaders and animations find by name: "QEPosition", "QERotation", "QEScale",
 * "QESize", "QEOpacity" and the others that {@link #getPropertyName} lists.
 */
class VILayer {
public:
    /** Of size 1 by 1, at the origin. */
    VILayer();
    /** With the position and size of the rectangle. */
    VILayer(const Rect& bounds);
    virtual ~VILayer();
    void tellOfEngineEnd(JavaNode node);
    VILayer* getChild(unsigned int index) const;

    /** Makes it the front-most child, takes it from where it was, and gives its id. A camera takes no children. */
    unsigned int addL(const VILayer& child);
    /** Makes it the child at this index, 0 being the back, takes it from where it was, and gives its id. */
    unsigned int addL(const VILayer& child, unsigned int index);
    /** Moves this layer before its siblings. Nothing happens to one without a parent layer. */
    void bringToF();
    /** Makes the child at this index the front-most. */
    void bringLayerToF(unsigned int index);
    /** Makes this child the front-most. */
    void bringLayerToF(const VILayer& child);
    /** Moves this layer behind its siblings. Nothing happens to one without a parent layer. */
    void sendToB();
    /** Makes the child at this index the back-most. */
    void sendLayerToB(unsigned int index);
    /** Makes this child the back-most. */
    void sendLayerToB(const VILayer& child);
    /** Removes a child, which ends the animations of its subtree. */
    void removeL(const VILayer& child);
    /** Removes the child at this index. */
    void removeL(unsigned int child);
    /** Removes all children. On a root layer that takes all widgets off the window too: their screen is child 0. */
    void removeAllL();
    /** Two children change places. Unlike the other moves it does not refuse the default camera. */
    void swapL(const VILayer& a, const VILayer& b);
    /** The children at two indices change places. */
    void swapL(unsigned int i, unsigned int j);
    /** Its parent. Null without one, for one that is deleted, and for a layer that a decorator has put on a widget. */
    VILayer* getParent() const;
    /** The widget on which a decorator has put it; null for none, and for one that is deleted. */
    Qenx::Base* getParentWidget() const;
    /** Searches depth first, beginning with this layer. A match that has no Java object ends the search with null. */
    VILayer* findLayerByName(const std::string& name) const;
    /** Searches depth first for the id that addL gave. A match that has no Java object ends the search with null. */
    VILayer* findLayerById(unsigned int id) const;
    /** The surface that it is on or was on last, or null. */
    VISurface* getSurface() const;
    /** Whether it is in a surface's tree now. */
    bool isAddedToSurface() const;

    /** Names it for findLayerByName. */
    void setName(const std::string& name);
    /** Its name; empty at first. */
    std::string getName() const;
    /** Sets a HINT constant; any other number means none. */
    void setTransformationHint(unsigned int hint);
    /** The HINT constant; HINT_NONE at first. */
    unsigned int getTransformationHint() const;
    /** Sets width and height. */
    void setSize(const Vector2f& size);
    /** Sets width and height. */
    void setSize(float width, float height);
    /** Width and height. */
    Vector2f getSize() const;
    VECTOR(Position, position, 0, It is where the position pivot lies in the parent)

    /** Sets the rotation about the rotation pivot. The quaternion is taken as it is. */
    void setRotation(const Quaternion& rotation);
    /** Sets the rotation from radians about x, then y, then z. */
    void setRotation(float x, float y, float z);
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

    VECTOR(Scale, scale, 1, These are factors about the scale pivot)
    VECTOR(PositionPivot, position pivot, 0, These are fractions of the size)
    VECTOR(RotationPivot, rotation pivot, 0, These are fractions of the size)
    VECTOR(ScalePivot, scale pivot, 0, These are fractions of the size)
    VECTOR_SETTERS(Pivots, pivots of position and rotation and scale and content, 0, These are fractions of the size)

    /** Sets its opacity from 0, unseen, to 1. */
    void setOpacity(float opacity);
    /** Its own opacity, without its parent's. */
    float getOpacity() const;
    /** Whether its opacity is multiplied with its parent's. */
    void setInheritOpacity(bool inherit);
    /** Whether its opacity is multiplied with its parent's. */
    bool isInheritOpacity() const;
    /** Shows or hides it with its subtree. */
    void setVisibility(bool visible);
    /** Its own visibility, whatever its parent's is. */
    bool getVisibility() const;
    /** A camera or a ray meets it when their masks share a bit. What its filters make of it is drawn all the same. */
    void setVisibilityMask(long long mask);
    /** The 64 bits of which a camera or a ray must share one to meet it; at first all. */
    long long getVisibilityMask() const;
    /** Cuts its children to its shape. The window needs a stencil buffer for that. */
    void setChildrenClipping(bool enabled);
    /** Whether it cuts its children to its shape. */
    bool isChildrenClippingEnabled() const;

    /** A transformation on top of position, rotation and scale. */
    void setLocalTransform(const Matrix4f& transform);
    /** What setLocalTransform was given. */
    Matrix4f getLocalTransform() const;
    /** From its coordinates to its parent's. */
    Matrix4f getFullTransform() const;
    /** From its coordinates to an ancestor's; with null, to the world's. */
    Matrix4f getRelativeTransform(const VILayer* ancestor) const;
    /** The local transform with which it would keep its place as a child of the other layer. */
    Matrix4f getRelativeToAnotherParentTransform(const VILayer& other) const;
    /**
     * The front-most visible layer of its subtree under a point of the window, also one of opacity 0; null also if that
     * has no Java object.
     */
    VILayer* getLayerAtPoint(const Vector2f& point) const;
    /** Maps a point from the window to this layer, in spite of its name. */
    Vector2f getLocationInWindow(const Vector2f& point) const;
    /** Maps a point from the window to this layer, in spite of its name. */
    Vector2f getLocationInWindow(float x, float y) const;
    /** What it covers of the window, seen through the default camera. */
    Rect getScreenBounds() const;
    /** What it covers of its parent. */
    Rect getParentBounds() const;

    APPEARANCE(layer)
    /** Which buffers its filters draw with; at first both. */
    void setFiltersOptions(bool depth, bool stencil);
    /** Whether its filters draw with a depth buffer. */
    bool isFiltersAttachDepthBuffer() const;
    /** Whether its filters draw with a stencil buffer. */
    bool isFiltersAttachStencilBuffer() const;

    void setGeometryGenerator(const GeometryGenerator* generator);
    /** The number that its generator is asked with, such as a radius. It can be animated. */
    void setGeometryGeneratorParam(float param);
    /** The number that its generator is asked with. */
    float getGeometryGeneratorParam() const;

    /**
     * Starts a copy of the animation on a property of its own, and gives an id for removeAnimation. Without a listener,
     * or in a group, it wins over a value that is set after it in the same turn of the message loop, or while nothing
     * can be drawn. A member of a sequence does so until it begins.
     */
    unsigned int addAnimation(const Animation& animation);
    /** Starts a copy of the animation on a property of a pass of one of its filters, and gives its id. */
    unsigned int addAnimation(const FilterPass& pass, const Animation& animation);
    /** Starts a copy of the animation on a property of its material or filter pass with this id, and gives its id. */
    unsigned int addAnimation(const Animation& animation, unsigned int targetId);
    /** Stops the animation with this id. If it has begun, {@link QEAnimation#setFillAfterMode} says what is shown. */
    void removeAnimation(unsigned int id);
    /** Stops all its animations, but not those of its children. */
    void removeAllAnimations();
    /** Who hears when it begins and ends to have animations. The layer keeps the listener; null removes it. */
    void setLayerAnimationListener(LayerAnimationListener* listener);

    SCREEN_SHOTS(layer)

    /** Reports now the layers of its subtree that a ray of the world hits, parents first, not by distance. */
    void traceRay(const Ray& ray, TraceRayListenerBase& listener);
    /** As {@link #traceRay}, without waiting for the render thread. The listener is kept until it has been told. */
    void asyncTraceRay(const Ray& ray, AsyncPickListener& listener);
};

} // namespace Qenx

%clear unsigned int addL, void removeL, void removeAllL;
