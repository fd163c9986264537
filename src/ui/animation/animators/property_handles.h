#pragma once

// Where animators and blenders put their values. Called under the draw controller's mutex. Each operation
// answers whether there was anybody to take the value.

#include "scene_model/fwd.h"
#include "ui/animation/fwd.h"

#include <string>

namespace Mirath::UIEngine::Animations {

class IBoneParamsPropertyHandle {
public:
    virtual ~IBoneParamsPropertyHandle() = default;

    virtual bool setBoneParams(const BoneParams& pose) = 0;
    // Nothing without a skeleton.
    virtual void getBoneParams(BoneParams& /*pose*/) const {}
};

class IPoseParamsPropertyHandle {
public:
    virtual ~IPoseParamsPropertyHandle() = default;

    virtual bool setPoseParams(const PoseWeights& weights) = 0;
};

class ICustomPropertyHandle {
public:
    virtual ~ICustomPropertyHandle() = default;

    virtual bool setCustomProperty(const std::string& name, const SmartPtr<EngineModel::Property>& value) = 0;
};

class IPropertyAnimationHandle : public IBoneParamsPropertyHandle,
                                 public IPoseParamsPropertyHandle,
                                 public ICustomPropertyHandle {};

// For animators whose values reach the layer only through a blender.
class AnimationHandlerDefault : public IPropertyAnimationHandle {
public:
    bool setBoneParams(const BoneParams&) override { return true; }
    bool setPoseParams(const PoseWeights&) override { return true; }
    bool setCustomProperty(const std::string&, const SmartPtr<EngineModel::Property>&) override {
        return true;
    }
};

} // namespace Mirath::UIEngine::Animations
