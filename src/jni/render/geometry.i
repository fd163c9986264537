// Buffers of vertices and indices, and the geometry that is made of them.

%{
#include "api/render/geometry/composite_vertex_buffer_builder.h"
%}

%typemap(javacode) Qenx::Buffer %{
  /** Signed, 8 bits. */
  public static final int BUFFER_DATA_TYPE_BYTE = 0;
  /** Unsigned, 8 bits. */
  public static final int BUFFER_DATA_TYPE_UNSIGNED_BYTE = 1;
  /** Signed, 16 bits. */
  public static final int BUFFER_DATA_TYPE_SHORT = 2;
  /** Unsigned, 16 bits. */
  public static final int BUFFER_DATA_TYPE_UNSIGNED_SHORT = 3;
  /** Signed, 32 bits. */
  public static final int BUFFER_DATA_TYPE_INT = 4;
  /** Unsigned, 32 bits. */
  public static final int BUFFER_DATA_TYPE_UNSIGNED_INT = 5;
  /** A float of 32 bits: the usual type of vertices. */
  public static final int BUFFER_DATA_TYPE_FLOAT = 6;
  /** A double of 64 bits, which OpenGL ES cannot draw. */
  public static final int BUFFER_DATA_TYPE_DOUBLE = 7;

  /** Written once, used a few times: filled by the application, for drawing. */
  public static final int BUFFER_USAGE_STREAM_DRAW = 0;
  /** Written once, used a few times: filled by the GPU, for reading back. */
  public static final int BUFFER_USAGE_STREAM_READ = 1;
  /** Written once, used a few times: filled by the GPU, for drawing. */
  public static final int BUFFER_USAGE_STREAM_COPY = 2;
  /** Written once, used often: filled by the application, for drawing. */
  public static final int BUFFER_USAGE_STATIC_DRAW = 3;
  /** Written once, used often: filled by the GPU, for reading back. */
  public static final int BUFFER_USAGE_STATIC_READ = 4;
  /** Written once, used often: filled by the GPU, for drawing. */
  public static final int BUFFER_USAGE_STATIC_COPY = 5;
  /** Written often, used often: filled by the application, for drawing. */
  public static final int BUFFER_USAGE_DYNAMIC_DRAW = 6;
  /** Written often, used often: filled by the GPU, for reading back. */
  public static final int BUFFER_USAGE_DYNAMIC_READ = 7;
  /** Written often, used often: filled by the GPU, for drawing. */
  public static final int BUFFER_USAGE_DYNAMIC_COPY = 8;
%}

%typemap(javacode) Qenx::Geometry %{
  /** A point at each vertex. */
  public static final int PRIMITIVE_TYPE_POINTS = 0;
  /** One line through all vertices. */
  public static final int PRIMITIVE_TYPE_LINE_STRIP = 1;
  /** One line through all vertices and back to the first. */
  public static final int PRIMITIVE_TYPE_LINE_LOOP = 2;
  /** A line for every two vertices. */
  public static final int PRIMITIVE_TYPE_LINES = 3;
  /** A triangle of each vertex and the two before it. */
  public static final int PRIMITIVE_TYPE_TRIANGLE_STRIP = 4;
  /** A triangle of each vertex, the one before it and the first. */
  public static final int PRIMITIVE_TYPE_TRIANGLE_FAN = 5;
  /** A triangle for every three vertices. */
  public static final int PRIMITIVE_TYPE_TRIANGLES = 6;
  /** Not in OpenGL ES: such a geometry is left out. */
  public static final int PRIMITIVE_TYPE_QUAD_STRIP = 7;
  /** Not in OpenGL ES: such a geometry is left out. */
  public static final int PRIMITIVE_TYPE_QUADS = 8;
  /** Not in OpenGL ES: such a geometry is left out. */
  public static final int PRIMITIVE_TYPE_POLYGON = 9;
%}

namespace Qenx {

class Geometry;

/**
 * Vertices or indices in the engine's memory. A part of a composite buffer answers only getDataType, a
 * composite buffer all but that.
 */
class Buffer {
public:
    /** Stands for no buffer. */
    Buffer();
    /**
     * The bytes, to be written in place, in {@code ByteOrder.nativeOrder()}, before {@link #invalidate()}. The result
     * does not keep this object alive, and is void after a resize.
     */
    DirectBytes getBuffer() const;
    /** The BUFFER_USAGE. */
    unsigned int getUsageType() const;
    /** The BUFFER_DATA_TYPE of one component. */
    unsigned int getDataType() const;
    /** The two trade what the GPU has of them; their own bytes stay. */
    void swap(const Buffer& other);
    /** Everything changed. Call the geometry's invalidate too. */
    void invalidate();
    /** Only the first elements changed, or all for a negative count. Call the geometry's invalidate too. */
    void invalidate(int count);
    GET_HANDLE
};

/** One attribute of every vertex. */
class VertexBuffer : public Buffer {
public:
    /** Filled with zeros. A vertex has 1 to 4 components of a BUFFER_DATA_TYPE; the usage is a BUFFER_USAGE. */
    VertexBuffer(unsigned int componentsPerElement, unsigned int dataType, unsigned int usageType,
                 int vertexCount);
    /** The components of one vertex. */
    unsigned int getComponentsPerElement() const;
    /** How many vertices there are. */
    unsigned int getVertexCount() const;
    /** Resizes it. Keeps the bytes that still fit; new ones are zero. */
    void setVertexCount(int count);
};

/** Unsigned 16-bit indices of vertices. They are not compared with the lengths of the vertex buffers. */
class IndexBuffer : public Buffer {
public:
    /** That many zeros, for a PRIMITIVE_TYPE of {@link QEGeometry} and a BUFFER_USAGE. */
    IndexBuffer(unsigned int primitiveType, unsigned int usageType, int size);
    /** What the indices describe. */
    unsigned int getPrimitiveType() const;
    /** Sets the number of indices. Keeps the indices that still fit; new ones are zero. */
    void setSize(int size);
};

/** Several attributes interleaved in one block. */
class CompositeVertexBuffer : public Buffer {};

/** One attribute inside a composite buffer. */
class PartVertexBuffer : public Buffer {
public:
    /** The bytes from one vertex to the next. */
    unsigned int getStride() const;
    /** The bytes from the start of a vertex to this attribute. */
    unsigned int getOffset() const;
    /** The components of one vertex. */
    unsigned int getComponentsPerElement() const;
    /** The buffer that holds the bytes. */
    CompositeVertexBuffer getCompositeBuffer() const;
};

/** Interleaves vertex buffers once: later changes of them do not reach the composite buffer. */
class CompositeVertexBufferBuilder {
public:
    /** As many vertices as the longest buffer has; the others are filled up with zeros. */
    CompositeVertexBufferBuilder(const std::vector<std::string>& names,
                                 const std::vector<Qenx::VertexBuffer>& buffers, unsigned int usageType);
    /** How many parts there are. */
    unsigned int getBuffersCount() const;
    /** The name of a part. */
    std::string getBufferName(unsigned int index) const;
    /** A part, in the order of the inputs. */
    PartVertexBuffer getBuffer(unsigned int index) const;
    /** The buffer that holds the bytes. */
    CompositeVertexBuffer getCompositeVertexBuffer() const;
    /** Adds each part to the geometry under its name. */
    void exportBuffers(Geometry& geometry) const;
};

/**
 * A mesh: vertex buffers under the names of the attributes that they feed. Their lengths are not compared. A layer
 * shows it through {@code QEGeometryGeneratorFactory.createStaticGeometryGenerator}.
 */
class Geometry {
public:
    /** Drawn in the order of the indices. */
    Geometry(IndexBuffer& indexBuffer);
    /** Of a PRIMITIVE_TYPE, drawn in the order of the vertices. */
    Geometry(unsigned int primitiveType);
    /**
     * Adds an attribute, such as "QEPositions", under a name that is new and not empty. Call {@link #invalidate()}
     * afterwards.
     */
    void addBuffer(const std::string& name, Buffer& buffer);
    /** How many named buffers there are. */
    unsigned int getBuffersCount() const;
    /** The name of the buffer at that index. */
    std::string getBufferName(unsigned int index) const;
    /** The buffer of this name. Throws for a missing name and for a part of a composite buffer. */
    VertexBuffer getVertexBuffer(const std::string& name) const;
    /** The buffer at this index. Throws for a part of a composite buffer. */
    VertexBuffer getVertexBuffer(unsigned int index) const;
    /** Its indices; throws when it has none. */
    IndexBuffer getIndexBuffer() const;
    /** The PRIMITIVE_TYPE; that of the index buffer if there is one. */
    unsigned int getPrimitiveType() const;
    /** Replaces the computed box from now on. */
    void setBoundingBox(const Box3f& box);
    /** The box that was set, else that of the buffer QEPositions. */
    Box3f getBoundingBox() const;
    /** The buffers changed; the next frame draws them whole. {@code QEGeometryGenerator.invalidate()} asks for it. */
    void invalidate();
    /** The buffers changed; only the first indices or vertices are drawn until the next call. */
    void invalidate(unsigned int count);
    GET_HANDLE
};

} // namespace Qenx
