/*
 * Supplies layers with what they need for drawing: size limits, materials, programs, the glyph
 * atlas cache, render states and quad geometry. Most methods pass a request on to a storage or
 * generator that VisualLogic holds. The atlas cache, the default quad and the texture limit are
 * made or asked for on first use and then kept in members, so later calls get the same ones.
 */
#include "ui/frame/visual_logic.h"

#include "renderer/context/graphics_engine_manager.h"
#include "scene_model/properties/render_state_properties.h"
#include "shader_generation/generated_programs/cached_program_generator.h"
#include "ui/base/vi_engine_manager.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/frame/transformation_modifications.h"
#include "ui/geometry/meshes/widget_geometry.h"
#include "ui/text/atlas/glyph_atlas_cache.h"
#include "ui/text/text_factories.h"
#include "ui/visual_layers/cameras/visual_layer_camera.h"
#include "ui/visual_layers/materials/transition_material.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <algorithm>
#include <limits>

namespace Mirath::UIEngine {

using EngineModel::Geometry;
using EngineModel::ProgramProperty;

namespace {

constexpr uint32_t glyphAtlasSide = 1024;

} // namespace

Duration VisualLogic::getLastUIChangeTime() const {
    return surface->getLastUIChangeTime();
}

// The default camera is held weakly and may be gone, in which case the surface's constant distance
// stands in.
float VisualLogic::getViewingDistance() const {
    const SmartPtr<VisualLayerCamera> camera = defaultCamera.lock();
    return camera ? camera->getDistance() : LayersSurface::cameraDistance;
}

Vector2i VisualLogic::limitToTextureSize(const Vector2f& size) const {
    // Zero means that the limit is not known yet, and then only the pixel count below restricts
    // the size. Each side is at least 1, so an empty layer still gets a valid texture.
    const auto known = int(surface->getMaxTextureSize());
    const int largest = known > 0 ? known : std::numeric_limits<int>::max();
    const Vector2i pixels = toPixels(size);
    Vector2i limited(std::clamp(pixels.x, 1, largest), std::clamp(pixels.y, 1, largest));
    // A driver's largest square takes gigabytes with its depth buffer. This many pixels hold an 8K screen.
    constexpr int64_t mostPixels = 1 << 25;
    // Halves the longer side, or y when both are equal, until the product fits; the proportions
    // may change. 16384x16384 goes through 16384x8192 and 8192x8192 to 8192x4096, which is exactly
    // the limit. The product is taken in 64 bits because two large sides overflow an int.
    while (int64_t(limited.x) * limited.y > mostPixels)
        (limited.x > limited.y ? limited.x : limited.y) /= 2;
    return limited;
}

SmartPtr<UIMaterial> VisualLogic::createMaterial(uint32_t type) {
    return SmartPtr<UIMaterial>::make(uiProgramStorage.getProgramProperty(int32_t(type)),
                                      sharedStates.getBlending(false));
}

SmartPtr<UIMaterial> VisualLogic::createMaterial() {
    return SmartPtr<UIMaterial>::make(sharedStates.getBlending(false));
}

SmartPtr<TransitionMaterial> VisualLogic::createTransitionMaterial(uint32_t program) {
    return SmartPtr<TransitionMaterial>(
        new TransitionMaterial(transitionProgramStorage.getProgramProperty(int32_t(program))));
}

SmartPtr<ProgramProperty> VisualLogic::getProgram(Material& material, Geometry& geometry) {
    return programGenerator->getProgramProperty(material, geometry);
}

SmartPtr<ProgramProperty> VisualLogic::getGlyphAtlasProgram(bool luminance) {
    return programPropertyManager.getProgramProperty(
        "TextureGlyphAtlas.vert", luminance ? "TextureGlyphAtlas.frag" : "TextureGlyphAtlasRGBA.frag");
}

// Only a nonzero answer of the surface is kept. The fallback below is not stored, so the surface
// is asked again next time and its own value wins once it has one.
uint32_t VisualLogic::getMaxTextureSize() {
    if (maxTextureSize == 0)
        maxTextureSize = surface->getMaxTextureSize();
    if (maxTextureSize != 0)
        return maxTextureSize;
    // Text layers may come before the surface's context.
    return uint32_t(GraphicsEngine::GraphicsEngineManager::getInstance().getGLInfo().getMaxTextureSize());
}

// The texture limit is passed on when the cache is created and not again afterwards. If there is
// no factory, the member stays empty and the next call tries again. The caller gets a plain
// pointer, and the cache stays owned here.
GlyphAtlasCache* VisualLogic::getGlyphAtlasCache() {
    if (!glyphAtlasCache) {
        const uint32_t largest = getMaxTextureSize();
        const auto factory = VIEngineManager::getFactory<GlyphAtlasCacheFactory>();
        if (!factory)
            throw Exception("There is no glyph atlas cache factory for this thread");
        glyphAtlasCache = SmartPtr<GlyphAtlasCache>(factory->create(glyphAtlasSide, glyphAtlasSide, largest));
    }
    return glyphAtlasCache.get();
}

SmartPtr<EngineModel::ColorMaskProperty> VisualLogic::createColorMaskProperty() {
    SmartPtr<EngineModel::ColorMaskProperty> mask(new EngineModel::ColorMaskProperty);
    mask->setColorMaskingEnabled(true);
    // No colour channel is written, so what is drawn with this property can still change depth and
    // stencil but leaves the picture as it was.
    mask->setWriteState(false, false, false, false);
    return mask;
}

// `custom` counts only with the Custom hint. An unknown hint gives an empty modification, which
// the caller has to expect.
VisualLogic::Modification VisualLogic::createTransformationModification(uint32_t hint,
                                                                        const Modification& custom) {
    switch (hint) {
    case TransformationHint::Custom:
        return custom;
    case TransformationHint::WidgetCenter:
        return Modification(new WidgetCenterTransformationModification);
    case TransformationHint::PixelAlign:
        return Modification(new PixelAlignTransformationModification);
    default:
        return nullptr;
    }
}

// One quad serves all callers, so a change to it shows wherever it is used.
const SmartPtr<Geometry>& VisualLogic::getDefaultGeometry() {
    if (!defaultGeometry)
        defaultGeometry = createQuadGeometry(false);
    return defaultGeometry;
}

SmartPtr<Geometry> VisualLogic::createQuadGeometry(bool centred) {
    const float low = centred ? -1 : 0;
    // The corners are in strip order: the first three make one triangle and the last three the
    // other, with the diagonal from (1, 1) to (low, low) in common. Centred means from -1 to 1, a
    // side of 2, while the texture coordinates run from 0 to 1 in both cases.
    const Vector3f positions[] = {{low, 1, 0}, {1, 1, 0}, {low, low, 0}, {1, low, 0}};
    const Vector2f textureCoords[] = {{0, 1}, {1, 1}, {0, 0}, {1, 0}};
    WidgetGeometry quad;
    quad.setBufferData(std::size(positions), positions, EngineModel::PROPERTY_NAME_POSITIONS);
    quad.setBufferData(std::size(textureCoords), textureCoords, EngineModel::PROPERTY_NAME_TEXTURE_COORDS);
    return interleaveStrip(quad);
}

} // namespace Mirath::UIEngine
