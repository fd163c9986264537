/*
 * Gives each layer property one shared constant for the text by which it is looked up, so that C++
 * code and applications name the same property. The using declarations bring the engine's shared
 * names into this namespace, and the rest are defined here, grouped by the layers or materials
 * that have them. The constants are inline, so all translation units share one string object for
 * each. They are built at program start: a namespace-scope object that uses one in its initializer
 * has to be defined after this header is included.
 */
#pragma once

// The names of the properties that layers have, beside those that the engine shares with its shaders.
// Applications address them by these texts.

#include "scene_model/properties/property_names.h"

namespace Mirath::UIEngine {

using EngineModel::PROPERTY_NAME_ALPHA_BLEND;
using EngineModel::PROPERTY_NAME_COLOR;
using EngineModel::PROPERTY_NAME_DEPTH_TEXTURE;
using EngineModel::PROPERTY_NAME_OPACITY;
using EngineModel::PROPERTY_NAME_PROGRAM;
using EngineModel::PROPERTY_NAME_TEXTURE;
using EngineModel::PROPERTY_NAME_TEXTURE_RECT;

// Every layer
inline const std::string PROPERTY_NAME_POSITION = "QEPosition";
// A pivot is a property of its own with its own text, here and for rotation, scale and texture
// scale. Animating "QEPosition" does not address "QEPositionPivot".
inline const std::string PROPERTY_NAME_POSITION_PIVOT = "QEPositionPivot";
inline const std::string PROPERTY_NAME_ROTATION = "QERotation";
inline const std::string PROPERTY_NAME_ROTATION_PIVOT = "QERotationPivot";
inline const std::string PROPERTY_NAME_SCALE = "QEScale";
inline const std::string PROPERTY_NAME_SCALE_PIVOT = "QEScalePivot";
inline const std::string PROPERTY_NAME_SIZE = "QESize";
inline const std::string PROPERTY_NAME_LOCAL_TRANSFORM = "QELocalTransform";
inline const std::string PROPERTY_NAME_BASE_RECT = "QEBaseRect";
inline const std::string PROPERTY_NAME_TEXTURE_SCALE = "QETextureScale";
inline const std::string PROPERTY_NAME_TEXTURE_SCALE_PIVOT = "QETextureScalePivot";
inline const std::string PROPERTY_NAME_GEOMETRY_GENERATOR_PARAM = "QEGeometryGeneratorParam";
inline const std::string PROPERTY_NAME_VISIBILITY = "QEVisibility";
inline const std::string PROPERTY_NAME_CLIP_CHILDREN = "QEClipChildren";
inline const std::string PROPERTY_NAME_INHERIT_OPACITY = "QEInheritOpacity";
// The text is spelt otherwise than the constant. Lookups go by the text, so it has to stay as it
// is, letter for letter, or callers that pass it would no longer find the property.
inline const std::string PROPERTY_NAME_LIGHT_RECEIVING = "QELightRecieving";
inline const std::string PROPERTY_NAME_SHADOW_CASTING = "QEShadowCasting";
inline const std::string PROPERTY_NAME_CAMERA_VISIBILITY_MASK = "QECameraVisibilityMask";
inline const std::string PROPERTY_NAME_BATCHING_GROUP = "QEBatchingGroup";

// Materials of layers
inline const std::string PROPERTY_NAME_ALPHA_BLEND_ENABLED = "QEAlphaBlendEnabled";
inline const std::string PROPERTY_NAME_BLEND_MODE = "QEBlendMode";
inline const std::string PROPERTY_NAME_PREMULTIPLIED = "QEPremultiplied";
inline const std::string PROPERTY_NAME_LIGHT_COLOR = "QELightColor";
inline const std::string PROPERTY_NAME_LIGHT_FACTOR = "QELightFactor";
inline const std::string PROPERTY_NAME_MATRIXES = "QEMatrixes";
// This text and the next have no "QE" in front and use lower case, so a text cannot be derived
// from its constant by a rule; take it from here.
inline const std::string PROPERTY_NAME_STENCIL_TEST = "stencil_test";
inline const std::string PROPERTY_NAME_COLOR_MASK = "color_mask";

// Camera layers
inline const std::string PROPERTY_NAME_PROJECTION = "QEProjection";
inline const std::string PROPERTY_NAME_FOV_Y = "QEFovY";
inline const std::string PROPERTY_NAME_ASPECT = "QEAspect";
inline const std::string PROPERTY_NAME_Z_NEAR = "QEZNear";
inline const std::string PROPERTY_NAME_Z_FAR = "QEZFar";
inline const std::string PROPERTY_NAME_LEFT = "QELeft";
inline const std::string PROPERTY_NAME_RIGHT = "QERight";
inline const std::string PROPERTY_NAME_TOP = "QETop";
inline const std::string PROPERTY_NAME_BOTTOM = "QEBottom";
// The viewport is addressed in two parts, position and size, and so is the scissor below. Moving
// and resizing either one goes through two names, unlike "QEBaseRect", which is a single property.
inline const std::string PROPERTY_NAME_VIEWPORT_POSITION = "QEViewportPosition";
inline const std::string PROPERTY_NAME_VIEWPORT_SIZE = "QEViewportSize";
inline const std::string PROPERTY_NAME_SCISSOR_POSITION = "QEScissorPosition";
inline const std::string PROPERTY_NAME_SCISSOR_SIZE = "QEScissorSize";
inline const std::string PROPERTY_NAME_ENABLE_SCISSOR_TEST = "QEEnableScissorTest";
inline const std::string PROPERTY_NAME_CLEAR_COLOR = "QEClearColor";
inline const std::string PROPERTY_NAME_ENABLE_CLEAR_COLOR = "QEEnableClearColor";
inline const std::string PROPERTY_NAME_ENABLE_CLEAR_DEPTH = "QEEnableClearDepth";
inline const std::string PROPERTY_NAME_ENABLE_CLEAR_STENCIL = "QEEnableClearStencil";
inline const std::string PROPERTY_NAME_STENCIL_CLEAR_VALUE = "QEStencilClearValue";
inline const std::string PROPERTY_NAME_ENABLE_CLEAR_COLOR_PREMULTIPLY = "QEEnableClearColorPremultiply";
inline const std::string PROPERTY_NAME_SURFACE_ALPHA = "QESurfaceAlpha";
// Has no "QE" either, though its neighbour "QESurfaceAlpha" does. Code that tells layer properties
// by that prefix would miss it.
inline const std::string PROPERTY_NAME_SURFACE_ALPHA_APPLY_MODE = "SurfaceAlphaApplyMode";
inline const std::string PROPERTY_NAME_ENABLE_FRUSTUM_CULLING = "QEEnableFrustumCulling";
inline const std::string PROPERTY_NAME_PRIORITY = "QEPriority";
inline const std::string PROPERTY_NAME_BATCHING_ENABLED = "QEBatchingEnabled";

} // namespace Mirath::UIEngine
