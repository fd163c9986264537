/*
 * Defines each name as an inline constant, so all translation units that include it share one
 * std::string object. The strings are built during static initialisation, and a global defined
 * below the include in its own source file is initialised after them. A constant converts to a
 * PropertyName, whose constructor looks up the kept text, so after that two names compare by
 * pointer. Renaming a constant touches C++ code only, while changing its text breaks the match
 * with shaders that declare the old one.
 */
#pragma once

// The names that the engine and its shaders share: under one of them a material holds a property or a
// geometry a vertex buffer, and a uniform or attribute of the same name receives it. Applications' shaders
// rely on them.

#include <string>

namespace Mirath::EngineModel {

inline const std::string PROPERTY_NAME_PROGRAM = "QEProgram";
inline const std::string PROPERTY_NAME_FILTER = "QEFilter";
inline const std::string PROPERTY_NAME_LAYER = "QELayer";
inline const std::string PROPERTY_NAME_DEPTH_TEXTURE = "QEDepthTexture";
inline const std::string PROPERTY_NAME_CENTER = "QECenter";
inline const std::string PROPERTY_NAME_RATIO = "QERatio";
inline const std::string PROPERTY_NAME_WIDGET_RATIO = "QEWidgetRatio";
inline const std::string PROPERTY_NAME_CAMERA_WORLD_POSITION = "QECameraWorldPosition";
inline const std::string PROPERTY_NAME_MATERIAL_SPECULAR_INTENSITY = "QEMaterialSpecularIntensity";
inline const std::string PROPERTY_NAME_MATERIAL_SPECULAR_POWER = "QEMaterialSpecularPower";
inline const std::string PROPERTY_NAME_TIME = "QETime";
inline const std::string PROPERTY_NAME_WIZZLE = "QEWizzle";
inline const std::string PROPERTY_NAME_WORLD_INVERSE_TRANSPOSE = "QEWorldInverseTranspose";
inline const std::string PROPERTY_NAME_SHADOW_WIDTH = "QEShadowWidth";
inline const std::string PROPERTY_NAME_SHININESS = "QEShininess";
inline const std::string PROPERTY_NAME_VIEW = "QEView";
// The constant splits the word but the text has a small p. Shader identifiers are case-sensitive,
// so a uniform must be spelled QEViewport.
inline const std::string PROPERTY_NAME_VIEW_PORT = "QEViewport";
inline const std::string PROPERTY_NAME_WORLD = "QEWorld";
inline const std::string PROPERTY_NAME_WORLD_SCALE = "QEWorldScale";
inline const std::string PROPERTY_NAME_WORLD_VIEW_INVERSE = "QEWorldViewInverse";
inline const std::string PROPERTY_NAME_ALPHA_BLEND = "QEAlphaBlend";
inline const std::string PROPERTY_NAME_SWIPE = "QESwipe";
inline const std::string PROPERTY_NAME_COLORS = "QEColors";
inline const std::string PROPERTY_NAME_WORLD_VIEW_PROJECTION = "QEWorldViewProjection";
inline const std::string PROPERTY_NAME_OPACITY = "QEOpacity";
inline const std::string PROPERTY_NAME_TEXTURE_RECT = "QETextureRect";
inline const std::string PROPERTY_NAME_NORMALS = "QENormals";
inline const std::string PROPERTY_NAME_TEXTURE = "QETexture";
inline const std::string PROPERTY_NAME_COLOR = "QEColor";
inline const std::string PROPERTY_NAME_TEXTURE_COORDS = "QETextureCoords";
inline const std::string PROPERTY_NAME_POSITIONS = "QEPositions";
inline const std::string PROPERTY_NAME_TANGENTS = "QETangents";
inline const std::string PROPERTY_NAME_BITANGENTS = "QEBitangents";
inline const std::string PROPERTY_NAME_BONES = "QEBones";
// A further name goes into this list with a text of its own: two constants with equal text would
// become the same PropertyName and so name the same property.
inline const std::string PROPERTY_NAME_WEIGHTS = "QEWeights";

} // namespace Mirath::EngineModel
