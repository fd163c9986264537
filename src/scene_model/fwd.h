/*
 * Declares the classes without defining them and brings SmartPtr and WeakPtr into the namespace.
 * That is enough for pointers, references and function signatures; whoever creates an object,
 * derives from a class or calls its members needs the header that defines it.
 */
#pragma once

// Names every class of the scene model, so that its headers and their users need to include only what they
// look into.

#include "core/system/smart_ptr.h"

namespace Mirath::EngineModel {

using System::SmartPtr;
using System::WeakPtr;

// Properties
class Cache;
// Buffers hold a slot by value, so their header includes cache.h and does not rely on this line.
class CacheSlot;
class Property;
class CachableProperty;
class PropertyHolder;
// The template parameters must match those of the definition.
template <typename T>
class TypedProperty;
class ArrayProperty;
template <typename T>
class TypedArrayProperty;
class IPropertyVisitor;

class AlphaBlendProperty;
class StencilProperty;
class ColorMaskProperty;
class DepthProperty;
class CullFaceProperty;
class LineWidthProperty;
class DitherProperty;
class DiscardRasterizerProperty;
class BatchingGroupProperty;
class PreMultiplyProperty;

class ShaderProperty;
class ProgramProperty;
class TransformFeedbackProgramProperty;
class ProgramPropertyStorage;

// Textures
class GraphicBuffer;
class GraphicBufferFactory;
class TextureProperty;
class ReservedTextureProperty;
class Texture2DProperty;
class PixelBufferProperty;
class GraphicBufferTexture2DProperty;
class ImageTexture2DProperty;
class Texture2DDirectProperty;
class Texture2DNativeProperty;
class Texture2DVideoProperty;
class Texture2DAttachmentProperty;
class ExternalTexture2DProperty;
class CubeMapTextureProperty;
class TextureAtlas;
class RectanglePacker;
class RectanglePackerFactory;

// Scene
class Node;
class Group;
class GateGroup;
class Scene;
class Camera;
class Frustum;
class Drawable;
class LightSource;
class DirectionalLightSource;
class PointLightSource;
class SpotLightSource;
class Visitor;
class Material;
class TransformationModification;

// Targets
class RenderTarget;
class RenderTargetToTexture;
class RenderTargetExternalRender;
class ExternalRenderInterface;
class RenderTargetVisitor;
class TextureAttachment;
class StubAttachment;

// Geometry
class Buffer;
// Breaks a circle: `Cache::onSwapped` takes a reference to this class, whose own header includes
// cache.h.
class SolidBufferStrategy;
class VertexBuffer;
class IndexBuffer;
class CompositeVertexBuffer;
class PartVertexBuffer;
// The inline `accept` methods of the buffers call `visit`, for which this line is not enough.
class BufferVisitor;
class Geometry;
class GeometryHolder;

} // namespace Mirath::EngineModel
