/*
 * Builds a group with one textured quad and backs its texture with a Java bitmap. The constructor
 * wires material, texture and geometry once; afterwards `place` sizes the buffer and moves the
 * node, and the texture gets the buffer only through `showBitmap`.
 */
#include "api/vi/fps_overlay.h"

#include "core/math/saturate.h"
#include "core/math/transform.h"
#include "image/color_config.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/property_names.h"
#include "scene_model/properties/resource_program.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

namespace Qenx {

namespace {

namespace Math = Mirath::Math;
using Mirath::Image::ColorConfig;

SmartPtr<EngineModel::ProgramProperty> makeProgram() {
    return SmartPtr<EngineModel::ProgramProperty>(
        EngineModel::createResourceProgram("RectUVTransform.vert", "TextureOpacityPremult.frag"));
}

} // namespace

FpsOverlay::FpsOverlay(float opacity) {
    const SmartPtr<UIEngine::UIMaterial> material(new UIEngine::UIMaterial(makeProgram()));
    material->setProperty(EngineModel::PROPERTY_NAME_TEXTURE, texture);
    material->setAlphaBlendingEnabled(true);
    material->setPremultiplied(true); // as all of Java's bitmaps are
    material->setTextureRect({0, 0, 1, 1});
    material->setOpacity(opacity);

    const SmartPtr<EngineModel::Drawable> drawable(new EngineModel::Drawable);
    drawable->addMaterial(material);
    drawable->setGeometry(UIEngine::VisualLogic::createQuadGeometry(false));
    node->addChild(drawable);
}

void FpsOverlay::place(const Vector2f& position, const Vector2f& size) {
    // The bitmap has whole pixels, while the scaling below keeps the fraction: widths of 200.1 and
    // 200.2 share one buffer but differ in their transformation.
    const Vector2i pixels(Math::saturate<int>(size.x), Math::saturate<int>(size.y));
    if (!buffer || pixels != bufferSize) {
        buffer.reset(
            new EngineModel::GraphicBufferOnBitmap(pixels.x, pixels.y, ColorConfig::RGBA, ColorConfig::Byte));
        bufferSize = pixels;
    }
    // Scales first and then moves, so the position is not multiplied by the size: with position
    // (10, 20) and size (200, 50) the point (1, 1) lands on (210, 70).
    const Matrix4f transformation = Math::translation({position, 0}) * Math::scaling({size, 1});
    // An overlay that stays where it is leaves the node untouched.
    if (transformation != node->getLocalTransformation())
        node->setLocalTransformation(transformation);
}

} // namespace Qenx
