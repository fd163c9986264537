// The two roots of the property classes, and the properties of one value.

%{
#include "api/render/properties/value_properties.h"
%}

%rename(toFloatArray) Qenx::VectorfProperty::getComponents;
%rename(toIntArray) Qenx::VectoriProperty::getComponents;
%rename(toFloatArray) Qenx::MatrixfProperty::getComponents;

namespace Qenx {

/**
 * A value that materials, filter passes and layers hold by name, and share with this object: setting it later changes
 * what they draw. A uniform of that name receives it.
 */
class Property {
public:
    /** Stands for no property, and is of no use: make one of a subclass. */
    Property();
    GET_HANDLE
};

/** A property of an array of values. */
class ArrayProperty : public Property {
public:
    /** Stands for no property, and is of no use: make one of a subclass. */
    ArrayProperty();
    /** The elements in use, which may be fewer than are stored. */
    int getNumElements() const;
    /** Tells its holders of what was written through a buffer, or of a new size. */
    void invalidate();
};

/** A property of a flag. */
class BoolProperty : public Property {
public:
    /** Starts as false. */
    BoolProperty();
    /** Starts as the value. */
    BoolProperty(bool value);
    /** Changes the value, which its holders follow. */
    void set(bool value);
    /** The value. */
    bool get() const;
};

/** A property of an integer. */
class IntProperty : public Property {
public:
    /** Starts as 0. */
    IntProperty();
    /** Starts as the value. */
    IntProperty(int value);
    /** Changes the value, which its holders follow. */
    void set(int value);
    /** The value. */
    int get() const;
};

/** A property of 64 bits. */
class ULongProperty : public Property {
public:
    /** Starts as 0. */
    ULongProperty();
    /** Starts as the value. */
    ULongProperty(long long value);
    /** Changes the value, which its holders follow. */
    void set(long long value);
    /** The value. */
    long long get() const;
};

/** A property of a number. */
class FloatProperty : public Property {
public:
    /** Starts as 0. */
    FloatProperty();
    /** Starts as the value. */
    FloatProperty(float value);
    /** Changes the value, which its holders follow. */
    void set(float value);
    /** The value. */
    float get() const;
};

/** A property of a quaternion. */
class QuaternionProperty : public Property {
public:
    /** Starts as four zeros, not as the identity. */
    QuaternionProperty();
    /** Starts as the value. */
    QuaternionProperty(const Quaternion& value);
    /** Changes the value, which its holders follow. */
    void set(const Quaternion& value);
    /** Changes the value, which its holders follow. */
    void set(float x, float y, float z, float w);
    /** The value. */
    Quaternion get() const;
};

/** A property of a vector of 2, 3 or 4 floats. Its dimension is fixed; its holders follow every setter. */
class VectorfProperty : public Property {
public:
    /** Zeros of dimension 2, 3 or 4. */
    VectorfProperty(int dimension);
    /** Of the dimension that is the length of the array. */
    VectorfProperty(FloatComponents components);
    /** Starts as this vector of dimension 4. */
    VectorfProperty(const Vector4f& value);
    /** Starts as this vector of dimension 3. */
    VectorfProperty(const Vector3f& value);
    /** Starts as this vector of dimension 2. */
    VectorfProperty(const Vector2f& value);
    /** Takes as many components as the dimension says. */
    void set(FloatComponents components);
    /** Sets a vector of dimension 4; throws for another. */
    void set(float x, float y, float z, float w);
    /** Sets a vector of dimension 4; throws for another. */
    void set(const Vector4f& value);
    /** Sets a vector of dimension 3; throws for another. */
    void set(float x, float y, float z);
    /** Sets a vector of dimension 3; throws for another. */
    void set(const Vector3f& value);
    /** Sets a vector of dimension 2; throws for another. */
    void set(float x, float y);
    /** Sets a vector of dimension 2; throws for another. */
    void set(const Vector2f& value);
    /** The components. */
    FloatSpan getComponents() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/** A property of a vector of 2, 3 or 4 ints. Its dimension is fixed; its holders follow every setter. */
class VectoriProperty : public Property {
public:
    /** Zeros of dimension 2, 3 or 4. */
    VectoriProperty(int dimension);
    /** Of the dimension that is the length of the array. */
    VectoriProperty(IntComponents components);
    /** Takes as many components as the dimension says. */
    void set(IntComponents components);
    /** Sets a vector of dimension 4; throws for another. */
    void set(int x, int y, int z, int w);
    /** Sets a vector of dimension 4; throws for another. */
    void set(const Vector4i& value);
    /** Sets a vector of dimension 3; throws for another. */
    void set(int x, int y, int z);
    /** Sets a vector of dimension 3; throws for another. */
    void set(const Vector3i& value);
    /** Sets a vector of dimension 2; throws for another. */
    void set(int x, int y);
    /** Sets a vector of dimension 2; throws for another. */
    void set(const Vector2i& value);
    /** The components. */
    IntSpan getComponents() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/** A property of a square matrix of dimension 2, 3 or 4. Shaders take its elements column by column. */
class MatrixfProperty : public Property {
public:
    /** The identity of dimension 2, 3 or 4. */
    MatrixfProperty(int dimension);
    /** From 4, 9 or 16 elements. */
    MatrixfProperty(FloatComponents elements);
    /** Takes as many elements as the matrix has, which its holders follow. */
    void set(FloatComponents elements);
    /** The elements. */
    FloatSpan getComponents() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/** A view that reads a property of this type which was made elsewhere. */
class Vector2fProperty {
public:
    /** The value. */
    Vector2f get() const;
};

/** A view that reads a property of this type which was made elsewhere. */
class Vector3fProperty {
public:
    /** The value. */
    Vector3f get() const;
};

/** A view that reads a property of this type which was made elsewhere. */
class Vector4fProperty {
public:
    /** The value. */
    Vector4f get() const;
};

/** A view that reads a property of this type which was made elsewhere. */
class Matrix4fProperty {
public:
    /** The value. */
    Matrix4f get() const;
};

} // namespace Qenx
