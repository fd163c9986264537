// Buffers of vertices and indices, and the geometry that is made of them.

%{
#include "api/render/geometry/composite_vertex_buffer_builder.h"
%}

%typemap(javacode) Qenx::Buffer %{
  public static final int BUFFER_DATA_TYPE_BYTE = 0;
  public static final int BUFFER_DATA_TYPE_UNSIGNED_BYTE = 1;
  public static final int BUFFER_DATA_TYPE_SHORT = 2;
  public static final int BUFFER_DATA_TYPE_UNSIGNED_SHORT = 3;
  public static final int BUFFER_DATA_TYPE_INT = 4;
  public static final int BUFFER_DATA_TYPE_UNSIGNED_INT = 5;
  public static final int BUFFER_DATA_TYPE_FLOAT = 6;
  public static final int BUFFER_DATA_TYPE_DOUBLE = 7;

  public static final int BUFFER_USAGE_STREAM_DRAW = 0;
  public static final int BUFFER_USAGE_STREAM_READ = 1;
  public static final int BUFFER_USAGE_STREAM_COPY = 2;
  public static final int BUFFER_USAGE_STATIC_DRAW = 3;
  public static final int BUFFER_USAGE_STATIC_READ = 4;
  public static final int BUFFER_USAGE_STATIC_COPY = 5;
  public static final int BUFFER_USAGE_DYNAMIC_DRAW = 6;
  public static final int BUFFER_USAGE_DYNAMIC_READ = 7;
  public static final int BUFFER_USAGE_DYNAMIC_COPY = 8;
%}

%typemap(javacode) Qenx::Geometry %{
  public static final int PRIMITIVE_TYPE_POINTS = 0;
  public static final int PRIMITIVE_TYPE_LINE_STRIP = 1;
  public static final int PRIMITIVE_TYPE_LINE_LOOP = 2;
  public static final int PRIMITIVE_TYPE_LINES = 3;
  public static final int PRIMITIVE_TYPE_TRIANGLE_STRIP = 4;
  public static final int PRIMITIVE_TYPE_TRIANGLE_FAN = 5;
  public static final int PRIMITIVE_TYPE_TRIANGLES = 6;
  public static final int PRIMITIVE_TYPE_QUAD_STRIP = 7;
  public static final int PRIMITIVE_TYPE_QUADS = 8;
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
     * The bytes, to be written in place before invalidate. The result does not keep this object alive, and
     * is void after a resize.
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
    /** Filled with zeros. */
    VertexBuffer(unsigned int componentsPerElement, unsigned int dataType, unsigned int usageType,
                 int vertexCount);
    /** The components of one vertex. */
    unsigned int getComponentsPerElement() const;
    /** How many vertices there are. */
    unsigned int getVertexCount() const;
    /** Keeps the bytes that still fit; new ones are zero. */
    void setVertexCount(int count);
};

/** Unsigned 16-bit indices of vertices. They are not compared with the lengths of the vertex buffers. */
class IndexBuffer : public Buffer {
public:
    /** That many zeros, for a PRIMITIVE_TYPE of QEGeometry. */
    IndexBuffer(unsigned int primitiveType, unsigned int usageType, int size);
    /** What the indices describe. */
    unsigned int getPrimitiveType() const;
    /** Keeps the indices that still fit; new ones are zero. */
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

/** Vertex buffers under the names of the attributes that they feed. Their lengths are not compared. */
class Geometry {
public:
    /** Drawn in the order of the indices. */
    Geometry(IndexBuffer& indexBuffer);
    /** Drawn in the order of the vertices. */
    Geometry(unsigned int primitiveType);
    /** Under a name that is new and not empty. Call invalidate afterwards. */
    void addBuffer(const std::string& name, Buffer& buffer);
    /** How many named buffers there are. */
    unsigned int getBuffersCount() const;
    /** The name of the buffer at that index. */
    std::string getBufferName(unsigned int index) const;
    /** Throws for a missing name and for a part of a composite buffer. */
    VertexBuffer getVertexBuffer(const std::string& name) const;
    /** Throws for a part of a composite buffer. */
    VertexBuffer getVertexBuffer(unsigned int index) const;
    /** Throws when there is none. */
    IndexBuffer getIndexBuffer() const;
    /** The PRIMITIVE_TYPE; that of the index buffer if there is one. */
    unsigned int getPrimitiveType() const;
    /** Replaces the computed box from now on. */
    void setBoundingBox(const Box3f& box);
    /** The box that was set, else that of the buffer QEPositions. */
    Box3f getBoundingBox() const;
    /** The buffers changed; everything is drawn. */
    void invalidate();
    /** The buffers changed; only the first indices or vertices are drawn until the next call. */
    void invalidate(unsigned int count);
    GET_HANDLE
};

} // namespace Qenx
