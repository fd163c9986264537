/*
 * Checks how a layer keeps its properties and how it listens to them and to its materials, filters
 * and geometry generator. The helper hears empties the layer's invalidation mask, makes a change
 * and looks whether a bit was set, which is how the tests tell a live connection from a dropped
 * one. Default properties can be replaced but not removed. Transforms and frame buffer sizes have
 * to follow a change, whether a value is written in place, a property is replaced or a setter is
 * called.
 */
#include "ui/widget_layers/tests/layer_kit.h"

#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/widget_layers/property_kinds.h"

namespace Mirath::UIEngine {
namespace {

// Whether the layer has heard of what `change` does.
bool hears(WidgetLayer& layer, const std::function<void()>& change) {
    layer.setInvalidationMask(0, false);
    change();
    return layer.getInvalidationMask() != 0;
}

TEST(LayerProperties, AreBornInTheOrderAndWithTheTypesThatApplicationsRelyOn) {
    const WidgetLayer layer;
    std::string listed;
    for (std::size_t i = 0; i < layer.getPropertyCount(); ++i) {
        EXPECT_TRUE(layer.isDefaultProperty(layer.getPropertyName(i)));
        const std::string type = getPropertyCompatibleTypeName(layer.getProperty(i));
        // "FloatProperty" is listed as "Float": the name is cut at the last "Property" and stays
        // whole without one.
        listed += layer.getPropertyName(i) + ":" + type.substr(0, type.rfind("Property")) + " ";
    }
    EXPECT_EQ(listed,
              "QEOpacity:Float QEPosition:Vector3f QEScale:Vector3f QERotation:Quatf "
              "QEPositionPivot:Vector3f QEScalePivot:Vector3f QERotationPivot:Vector3f QESize:Vector2f "
              "QETextureScale:Vector2f QETextureScalePivot:Vector2f QETextureRect:Vector4f "
              "QEGeometryGeneratorParam:Float QEVisibility:Bool QEClipChildren:Bool QEInheritOpacity:Bool "
              "QELocalTransform:Matrix4f QELightRecieving:Bool QEShadowCasting:Bool "
              "QECameraVisibilityMask:ULong QEBatchingGroup:BatchingGroup ");
    EXPECT_EQ(WidgetLayer().getId(), layer.getId() + 1);
}

TEST(LayerProperties, AreReplacedInPlaceAndOnlyCustomOnesRemoved) {
    WidgetLayer layer;
    const SmartPtr<Property> old = layer.getProperty("QEOpacity");
    layer.setProperty("QEOpacity", makeProperty(0.25F));
    layer.setProperty("a", makeProperty(1));
    layer.setProperty("b", makeProperty(2));
    // An empty pointer does not remove "b", which keeps its 2. The next two calls leave the
    // defaults alone, and the last one takes "a" at index 20, behind the 20 defaults, so "b" moves
    // up into its place.
    layer.setProperty("b", {});
    layer.removeProperty("QEOpacity");
    layer.removeProperty(std::size_t(1));
    layer.removeProperty(layer.getPropertyName(20));

    EXPECT_EQ(layer.getPropertyName(0), "QEOpacity");
    EXPECT_EQ(layer.getOpacity(), 0.25F);
    EXPECT_EQ(layer.getPropertyCount(), 21U);
    EXPECT_EQ(*findValue<int>(layer.getProperty(20)), 2);
    EXPECT_FALSE(hears(layer, [&] { old->notifyListeners(); }));
}

TEST(LayerProperties, AnyFlatTextureMayReplaceADefaultOneButNoExternalOne) {
    struct Textured : WidgetLayer {
        Textured() { registerDefaultProperty("t", make<EngineModel::ImageTexture2DProperty>()); }
    } layer;
    EXPECT_NO_THROW(layer.setProperty("t", make<EngineModel::GraphicBufferTexture2DProperty>()));
    EXPECT_THROW(layer.setProperty("t", make<EngineModel::ExternalTexture2DProperty>("t")), Exception);
}

TEST(LayerProperties, OneObjectUnderTwoNamesIsHeardUntilItsLastUse) {
    LayerWindow stage;
    const Layer layer = stage.add({}, {1, 1});
    const SmartPtr<Property> shared = makeProperty(Vector3f());
    for (const char* name : {"mine", "QEPosition", "QEScale"})
        layer->setProperty(name, shared);
    stage.waitUntilDrawn();

    // One of three uses ends here. Were the listener dropped with it, the write below would reach
    // neither the position nor the scale.
    layer->removeProperty("mine");
    write(shared, Vector3f(2, 3, 4));
    stage.waitUntilDrawn();
    EXPECT_EQ(layer->getVisualLayer()->getPosition(), Vector3f(2, 3, 4));
    EXPECT_EQ(layer->getVisualLayer()->getScale(), Vector3f(2, 3, 4));
}

TEST(LayerProperties, HoweverThePlaceChangesTheTransformsAndFrameBuffersFollow) {
    WidgetLayer layer;
    const auto getX = [&] {
        // Takes the x shift from the matrix in space and from the flat transform, so each check
        // holds both to the same number.
        return Vector2f(layer.getFullTransform()(0, 3), layer.getFullTransform2D().translation.x);
    };
    EXPECT_EQ(getX(), Vector2f(0, 0));
    write(layer.getProperty("QEPosition"), Vector3f(5, 0, 0));
    EXPECT_EQ(getX(), Vector2f(5, 5));
    // The pivot is a share of the size: 5 - 1 * 1 is 4 at the first width of 1, and 5 - 1 * 20 is
    // -15 once the width is 20.
    layer.setProperty("QEPositionPivot", makeProperty(Vector3f(1, 0, 0)));
    EXPECT_EQ(getX(), Vector2f(4, 4));
    write(layer.getProperty("QESize"), Vector2f(20, 10));
    EXPECT_EQ(getX(), Vector2f(-15, -15));
    EXPECT_EQ(layer.getFilterFrameBufferSize(), Vector2f(20, 10));

    // A size set by hand stays whatever the layer's size does. After the reset the buffer follows
    // the layer again.
    layer.setFilterFrameBufferSize(8, 8);
    layer.setSize({30, 30});
    EXPECT_EQ(layer.getFilterFrameBufferSize(), Vector2f(8, 8));
    layer.resetFilterFrameBufferSize();
    layer.setSize({40, 30});
    EXPECT_EQ(layer.getFilterFrameBufferSize(), Vector2f(40, 30));
}

TEST(LayerProperties, TheHintIsCustomExactlyWhileThereIsAModification) {
    WidgetLayer layer;
    // With no modification, Custom leaves no trace. The empty modification further down takes back
    // the 2 set before it and leaves 0.
    EXPECT_FALSE(hears(layer, [&] { layer.setTransformationHint(TransformationHint::Custom); }));
    EXPECT_TRUE(hears(layer, [&] { layer.setTransformationHint(2); }));
    EXPECT_TRUE(hears(layer, [&] { layer.setTransformationModification({}); }));
    EXPECT_EQ(layer.getTransformationHint(), 0U);
}

// A listener that stayed behind is a use after free for the address sanitizer, and a count here.
TEST(LayerLife, WhatItHeldForgetsItWhenItIsRemovedOrTheLayerEnds) {
    const auto generator = make<CircleGeometryGenerator>(Vector2f(), 8, 1.0F);
    const auto material = make<Material>();
    const auto pass = make<FilterPass>(false);
    const auto filter = make<Filter>();
    const SmartPtr<Property> property = makeProperty(1.0F);
    filter->addFilterPass(pass);
    const std::function<void()> changes[] = {
        [&] { generator->notifyGeometryChanged(); },
        [&] { material->setProperty("p", makeProperty(1)); },
        [&] { pass->setProperty("p", makeProperty(1)); },
        [&] { filter->addFilterPass(make<FilterPass>(false)); },
        [&] { property->notifyListeners(); },
    };
    // Each change is tried separately, so the count says how many of the five objects still reach
    // the layer.
    const auto countHeard = [&](WidgetLayer& layer) {
        return std::ranges::count_if(changes, [&](const auto& change) { return hears(layer, change); });
    };
    std::optional<WidgetLayer> layer(std::in_place);
    const auto equip = [&] {
        layer->setGeometryGenerator(generator);
        layer->addMaterial(material);
        layer->addFilter(filter);
        layer->setProperty("p", property);
    };
    equip();
    EXPECT_EQ(countHeard(*layer), 5);
    layer->setGeometryGenerator({});
    layer->removeMaterialsByTechnicName("default");
    layer->removeFilter(std::size_t(0));
    layer->removeProperty("p");
    EXPECT_EQ(countHeard(*layer), 0);

    equip();
    // The old layer ends and a new one is built in the same storage, so a listener left on one of
    // the objects would point at the new layer and be counted.
    layer.emplace(); // another layer at the same address
    EXPECT_EQ(countHeard(*layer), 0);
}

} // namespace
} // namespace Mirath::UIEngine
