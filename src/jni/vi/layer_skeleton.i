// The skeleton layer and its listener.

%{
#include "api/vi/layer_kinds/layer_skeleton.h"
%}

%rename(QELayerSkeleton) Qenx::VILayerSkeleton;
%rename(QEBoneParamsChangeListenerBase) Qenx::BoneParamsChangeListener;
%feature("director") Qenx::BoneParamsChangeListener;
%rename(_setBoneParamsChangeListener) Qenx::VILayerSkeleton::setBoneParamsChangeListener;
%javamethodmodifiers Qenx::VILayerSkeleton::setBoneParamsChangeListener "private";

%typemap(javacode) Qenx::VILayerSkeleton %{
  /**
   * Sets who hears of each pose, a {@link QEBoneParamsChangeListener}, which the layer keeps; null removes it. The old
   * one gets no new call after this returns.
   */
  public void setBoneParamsChangeListener(QEBoneParamsChangeListenerBase listener) {
    _setBoneParamsChangeListener(listener);
    keep("setBoneParamsChangeListener", listener);
  }
%}

namespace Qenx {

/** The type that the engine calls, with native addresses. Extend {@link QEBoneParamsChangeListener} instead. */
class BoneParamsChangeListener {
public:
    /** For subclasses. */
    BoneParamsChangeListener();
    /** @hidden The root bone is at this address during the call. */
    virtual void onBoneParamsChanged(const Bone& address) = 0;
    virtual ~BoneParamsChangeListener();
};

/**
 * A layer whose bones bend the geometry of its direct children, by their attributes "QEBones" and "QEWeights".
 * Animations pose a copy, never the application's bones.
 */
class VILayerSkeleton : public VILayer {
public:
    /** Without bones. */
    VILayerSkeleton();
    /** The root of its bones, which it shares and whose changes it follows. */
    void setSkeleton(const Bone& root);
    /** A new object that shares the root bone, or null. */
    Bone getSkeleton() const;
    void setBoneParamsChangeListener(BoneParamsChangeListener* listener);
};

} // namespace Qenx
