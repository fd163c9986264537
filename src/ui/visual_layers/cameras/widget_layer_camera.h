#pragma once

// A layer that is a camera: its position and rotation place it, and its properties say how it projects and
// clears. Each surface has one for its window, and applications add more. UI thread only.

#include "core/math/precise_inverse.h"
#include "ui/frame/picking.h"
#include "ui/visual_layers/cameras/layer_camera_base.h"
#include "ui/widget_layers/widget_layer.h"

namespace Mirath::UIEngine {

class WidgetLayerCamera : public WidgetLayer, public LayerCameraBase {
public:
    WidgetLayerCamera();

    // Lets `screen`, in the plane z = 0 with y growing downwards, fill the viewport exactly.
    static void setupScreenCamera(const SmartPtr<WidgetLayerCamera>& camera, const Math::Rectangle& screen,
                                  const Math::Rectangle& viewport, float distance);
    static void setupScreenCamera(const SmartPtr<WidgetLayerCamera>& camera, const Vector2f& screenSize,
                                  const Vector2f& viewportSize, float distance);

    // From the world to the viewport's -1 to 1.
    [[nodiscard]] Math::Matrix4d getViewProjection() const;
    // The ray through a pixel of the viewport, from the near plane on. Its choice of test stays as it is.
    void getRay(float x, float y, Ray& ray) const;

    using WidgetLayer::getProperty;
    using WidgetLayer::invalidate;
    using WidgetLayer::isRawPointOnLayer;
    // One override serves both bases.
    [[nodiscard]] const SmartPtr<Property>& getProperty(const std::string& name) const override {
        return WidgetLayer::getProperty(name);
    }
    [[nodiscard]] Matrix4f getFullTransform() const override { return WidgetLayer::getFullTransform(); }
    // Also the name of the technic that it draws.
    void setName(const std::string& newName) override;
    bool isRawPointOnLayer(const Vector2f& /*point*/, Vector3f& /*local*/, bool /*use2D*/) const override {
        return false;
    }
    bool hitsRawPoint(const Vector2f& /*point*/, Vector3f& /*local*/) const override { return false; }
    [[nodiscard]] SmartPtr<VisualLayer> getVisualLayer() override;
    void syncWithVisualModel() override;
    void invalidateTransformCache() override;
    void onTransformationChanged() override { invalidateTransformCache(); }
    void setAddedToSurface(bool added) override;
    [[nodiscard]] Vector2f getSize() const override { return getViewportSize(); }
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetLayerCamera"; }

protected:
    using WidgetLayer::onNotify;
    void onNotify(Property* property) override;

private:
    void registerCameraProperties();
    void updateLinkedProperties(const Property& changed);
    void followOpacity();
    void writeProjectionParameters();
    template <typename Write>
    void writeUnlinked(Write write);

    const SmartPtr<VisualLayerCamera> visualLayerCamera;
    bool propertySyncGuard = false; // the layer itself is writing linked properties
    float linkedOpacity = 1;        // that the clear colour has followed
};

} // namespace Mirath::UIEngine
