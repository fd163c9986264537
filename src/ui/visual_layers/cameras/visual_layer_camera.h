#pragma once

// The partner of a camera layer: it keeps one camera of the scene model equal to the layer's properties. Used
// under the model lock, as every visual layer.

#include "ui/visual_layers/cameras/layer_camera_base.h"
#include "ui/visual_layers/visual_layer.h"

namespace Mirath::UIEngine {

class VisualLayerCamera : public VisualLayer, public LayerCameraBase {
public:
    VisualLayerCamera();

    [[nodiscard]] const SmartPtr<EngineModel::Camera>& getCamera() const { return camera; }

    // One override serves both bases.
    void registerPropertyValue(const std::string& name, const SmartPtr<Property>& value,
                               uint32_t ownerId) override {
        VisualLayer::registerPropertyValue(name, value, ownerId);
    }
    [[nodiscard]] const SmartPtr<Property>& getProperty(const std::string& name) const override {
        return VisualLayer::getProperty(name);
    }

    void synchronize() override;
    SmartPtr<Group>& getGroupNode() override;
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::VisualLayerCamera"; }
    void onTransformationChanged() override { invalidateFrustum(); }
    [[nodiscard]] Matrix4f getFullTransform() const override { return getFinalTransform(); }

protected:
    void applyCameraVisibilityMask() override;
    // The camera hangs in the content node, and a layer's size must not stretch it.
    [[nodiscard]] Matrix4f getContentTransformation() const override { return Matrix4f::identity(); }

private:
    void updateModelData();
    void applyCameraProperty(const std::string& name);
    void updateProjection();
    [[nodiscard]] bool hasFaded();
    void updateClearColor();

    const SmartPtr<EngineModel::Camera> camera;
    bool projectionDirty = false;
    bool clearColorDirty = false;
    float clearedOpacity = 1; // that the clear colour has followed
};

} // namespace Mirath::UIEngine
