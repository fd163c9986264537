// The names that the engine and its shaders share. Java reads them from QERenderModuleConstants.

%{
#include "scene_model/properties/property_names.h"
%}

#define PROPERTY_NAME(NAME) %constant std::string PROPERTY_NAME_##NAME = Mirath::EngineModel::PROPERTY_NAME_##NAME;

/** "QEProgram": the QEShaderProgramProperty with which something is drawn. */
PROPERTY_NAME(PROGRAM)
/** "QEFilter": a name for applications. The engine gives it no meaning. */
PROPERTY_NAME(FILTER)
/** "QELayer": a name for applications. The engine gives it no meaning. */
PROPERTY_NAME(LAYER)
/** "QEDepthTexture": in a filter pass the sampler2D with the depths of the picture. */
PROPERTY_NAME(DEPTH_TEXTURE)
/** "QECenter": the vec2 from which the rings of the wave transition spread. */
PROPERTY_NAME(CENTER)
/** "QERatio": the float for how strong the rings of the wave transition are. */
PROPERTY_NAME(RATIO)
/** "QEWidgetRatio": the vec2 that scales the rings of the wave transition along x and y. */
PROPERTY_NAME(WIDGET_RATIO)
/** "QECameraWorldPosition": the vec3 at which the camera stands. The engine fills it. */
PROPERTY_NAME(CAMERA_WORLD_POSITION)
/** "QEMaterialSpecularIntensity": a name for applications. No built-in shader reads it. */
PROPERTY_NAME(MATERIAL_SPECULAR_INTENSITY)
/** "QEMaterialSpecularPower": a name for applications. No built-in shader reads it. */
PROPERTY_NAME(MATERIAL_SPECULAR_POWER)
/** "QETime": the float for the phase of the waves in transition shaders. It is no clock. */
PROPERTY_NAME(TIME)
/** "QEWizzle": the vec3 whose x and y are frequency and height of the ripples in "TransitionWizzle.frag". */
PROPERTY_NAME(WIZZLE)
/** "QEWorldInverseTranspose": the mat4 that takes normals into the world. The engine fills it. */
PROPERTY_NAME(WORLD_INVERSE_TRANSPOSE)
/** "QEShadowWidth": a property of transition materials. No built-in shader reads it. */
PROPERTY_NAME(SHADOW_WIDTH)
/** "QEShininess": the float for the least brightness of a turned page in transition shaders. */
PROPERTY_NAME(SHININESS)
/** "QEView": the mat4 from the world to the camera. The engine fills it. */
PROPERTY_NAME(VIEW)
/** "QEViewport": the vec2 with the size of the viewport in pixels. The engine fills it. */
PROPERTY_NAME(VIEW_PORT)
/** "QEWorld": the mat4 from the geometry to the world. The engine fills it. */
PROPERTY_NAME(WORLD)
/** "QEWorldScale": the vec3 with the scale of the world matrix along each axis. The engine fills it. */
PROPERTY_NAME(WORLD_SCALE)
/** "QEWorldViewInverse": the mat4 that is the inverse of world times view. The engine fills it. */
PROPERTY_NAME(WORLD_VIEW_INVERSE)
/** "QEAlphaBlend": the QEAlphaBlendProperty of a material or a filter pass. */
PROPERTY_NAME(ALPHA_BLEND)
/** "QESwipe": the vec3 with place, softness and side of the edge in wiping shaders. */
PROPERTY_NAME(SWIPE)
/** "QEColors": the vec4 attribute with the colour of each vertex. */
PROPERTY_NAME(COLORS)
/** "QEWorldViewProjection": the mat4 from the geometry to gl_Position. The engine fills it. */
PROPERTY_NAME(WORLD_VIEW_PROJECTION)
/** "QEOpacity": the float from 0 to 1 that every layer has. */
PROPERTY_NAME(OPACITY)
/** "QETextureRect": the vec4 with two corners of the part of the texture that is shown. */
PROPERTY_NAME(TEXTURE_RECT)
/** "QENormals": the vec3 attribute with the normal of each vertex. */
PROPERTY_NAME(NORMALS)
/** "QETexture": the sampler with the picture of a layer; in a filter pass with the picture so far. */
PROPERTY_NAME(TEXTURE)
/** "QEColor": the vec4 with red, green, blue and alpha of an image layer. */
PROPERTY_NAME(COLOR)
/** "QETextureCoords": the vec2 attribute with the place of each vertex in the texture. */
PROPERTY_NAME(TEXTURE_COORDS)
/** "QEPositions": the vec3 attribute with the place of each vertex. Boxes and picks go by it. */
PROPERTY_NAME(POSITIONS)
/** "QETangents": the vec3 attribute with the tangent of each vertex of an imported mesh. */
PROPERTY_NAME(TANGENTS)
/** "QEBitangents": the vec3 attribute with the bitangent of each vertex of an imported mesh. */
PROPERTY_NAME(BITANGENTS)
/** "QEBones": the vec4 attribute with the ids of the four bones that move a vertex. */
PROPERTY_NAME(BONES)
/** "QEWeights": the vec4 attribute with the shares of the four bones that move a vertex. */
PROPERTY_NAME(WEIGHTS)
