#pragma once

// The scene model's own codes for states, textures and buffers. Applications bring them as plain numbers, the
// model stores any number unchecked, and only the renderer gives them a meaning in OpenGL ES and refuses
// those it does not know.

#include <cstddef>
#include <cstdint>

namespace Mirath::EngineModel {

struct BlendFactor {
    enum Code : uint32_t {
        Zero = 0,
        One = 1,
        SourceColor = 2,
        OneMinusSourceColor = 3,
        DestinationColor = 4,
        OneMinusDestinationColor = 5,
        SourceAlpha = 6,
        OneMinusSourceAlpha = 7,
        DestinationAlpha = 8,
        OneMinusDestinationAlpha = 9,
        ConstantColor = 10,
        OneMinusConstantColor = 11,
        ConstantAlpha = 12,
        OneMinusConstantAlpha = 13,
        SourceAlphaSaturate = 14,
    };
};

struct BlendEquation {
    enum Code : uint32_t { Add = 0, Subtract = 1, ReverseSubtract = 2, Minimum = 3, Maximum = 4 };
};

struct StencilFunction {
    enum Code : uint32_t {
        Always = 0,
        Never = 1,
        Less = 2,
        LessOrEqual = 3,
        Greater = 4,
        GreaterOrEqual = 5,
        Equal = 6,
        NotEqual = 7,
    };
};

struct StencilOperation {
    enum Code : uint32_t {
        Keep = 0,
        Zero = 1,
        Replace = 2,
        Increment = 3,
        IncrementWrap = 4,
        Decrement = 5,
        DecrementWrap = 6,
        Invert = 7,
    };
};

struct CullType {
    enum Code : uint32_t { Back = 0, Front = 1, FrontAndBack = 2 };
};

struct FrontType {
    enum Code : uint32_t { CounterClockwise = 0, Clockwise = 1 };
};

struct ShaderType {
    enum Code : uint32_t { Vertex = 0, Fragment = 1 };
};

// What the data of a shader property is.
struct ShaderDataType {
    enum Code : uint32_t { SourceText = 0, ExternalResource = 2 };
};

// How a texture stores its texels.
struct InternalFormat {
    enum Code : uint32_t {
        Luminance = 0,
        LuminanceAlpha = 1,
        Depth = 2,
        Depth16 = 3,
        Depth24 = 4,
        Depth32 = 5,
        Stencil = 6,
        Stencil8 = 7,
        Depth24Stencil8 = 8,
        RGB = 9,
        RGBA = 10,
        Red = 11,
        RedGreen = 12,
        RGBA32F = 13,
        RGB32F = 14,
    };
};

// The components of client pixels, in order.
struct DataFormat {
    enum Code : uint32_t {
        RGB = 0,
        BGR = 1,
        RGBA = 2,
        BGRA = 3,
        Luminance = 4,
        LuminanceAlpha = 5,
        Depth = 6,
        DepthStencil = 7,
        Red = 8,
        RedGreen = 9,
    };
};

// The type of one component of client pixels, or of a packed pixel.
struct DataType {
    enum Code : uint32_t {
        UnsignedByte = 0,
        Byte = 1,
        UnsignedShort = 2,
        Short = 3,
        UnsignedInt = 4,
        Int = 5,
        Float = 6,
        Packed565 = 7,
        Packed4444 = 8,
        Packed24_8 = 9,
    };
};

struct TextureFilter {
    enum Code : uint32_t {
        Nearest = 0,
        Linear = 1,
        NearestMipmapNearest = 2,
        LinearMipmapNearest = 3,
        NearestMipmapLinear = 4,
        LinearMipmapLinear = 5,
    };
};

struct TextureWrap {
    enum Code : uint32_t { Clamp = 0, ClampToBorder = 1, ClampToEdge = 2, MirroredRepeat = 3, Repeat = 4 };
};

// Any other value of a compressed type is the format code that OpenGL ES knows.
struct CompressedType {
    enum Code : uint32_t {
        None = 0,
        Placeholder = 65535, // the driver cannot show the format: one black texel stands in
    };
};

// The type of one scalar of a vertex or index buffer.
struct BufferDataType {
    enum Code : uint32_t {
        Byte = 0,
        UnsignedByte = 1,
        Short = 2,
        UnsignedShort = 3,
        Int = 4,
        UnsignedInt = 5,
        Float = 6,
        Double = 7,
    };

    // 0 for codes outside the list.
    static constexpr std::size_t getSize(uint32_t code) {
        constexpr uint8_t sizes[] = {1, 1, 2, 2, 4, 4, 4, 8};
        return code <= Double ? sizes[code] : 0;
    }
};

struct BufferUsage {
    enum Code : uint32_t {
        StreamDraw = 0,
        StreamRead = 1,
        StreamCopy = 2,
        StaticDraw = 3,
        StaticRead = 4,
        StaticCopy = 5,
        DynamicDraw = 6,
        DynamicRead = 7,
        DynamicCopy = 8,
    };
};

struct PrimitiveType {
    enum Code : uint32_t {
        Points = 0,
        LineStrip = 1,
        LineLoop = 2,
        Lines = 3,
        TriangleStrip = 4,
        TriangleFan = 5,
        Triangles = 6,
        QuadStrip = 7,
        Quads = 8,
        Polygon = 9,
    };
};

// Where an attachment sits in a render target. 0 to 7 are the colour attachments; operations ignore every
// value outside 0 to 10.
enum AttachmentPoint : int {
    ColorAttachment0 = 0,
    DepthAttachment = 8,
    StencilAttachment = 9,
    DepthStencilAttachment = 10,
    AttachmentPointCount = 11,
};

} // namespace Mirath::EngineModel
