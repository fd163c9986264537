// The properties of an array of values.

%{
#include "api/render/properties/array_properties.h"
%}

%rename(getIntBuffer) Qenx::IntArrayProperty::getBuffer;

namespace Qenx {

/** A property of an array of floats. */
class FloatArrayProperty : public ArrayProperty {
public:
    /** That many zeros. */
    FloatArrayProperty(int count);
    /** Replaces the elements, uses all of them and tells its holders. */
    void set(const std::vector<float>& elements);
    /** All stored elements, used or not. */
    std::vector<float> get() const;
    /** Uses that many of the stored elements, at most all. It shows after {@link #invalidate}. */
    void setSize(unsigned int count);
    /**
     * The used elements, to be written in place before invalidate. The buffer does not keep this property
     * alive, and is void after a set with more elements.
     */
    DirectBytes getBuffer() const;
};

/** A property of an array of ints. */
class IntArrayProperty : public ArrayProperty {
public:
    /** With a copy of the elements. */
    IntArrayProperty(const std::vector<int>& elements);
    /** Replaces the elements, uses all of them and tells its holders. */
    void set(const std::vector<int>& elements);
    /** All stored elements, used or not. */
    std::vector<int> get() const;
    /** Uses that many of the stored elements, at most all. It shows after {@link #invalidate}. */
    void setSize(unsigned int count);
    /**
     * The used elements, to be written in place before invalidate. The buffer does not keep this property
     * alive, and is void after a set with more elements.
     */
    DirectBytes getBuffer() const;
};

/**
 * A property of an array of float vectors of dimension 2, 3 or 4. Every setter replaces the elements, uses
 * all of them and tells its holders.
 */
class VectorfArrayProperty : public ArrayProperty {
public:
    /** With copies of these elements of dimension 2. */
    VectorfArrayProperty(const std::vector<Qenx::Vector2f>& elements);
    /** With copies of these elements of dimension 3. */
    VectorfArrayProperty(const std::vector<Qenx::Vector3f>& elements);
    /** With copies of these elements of dimension 4. */
    VectorfArrayProperty(const std::vector<Qenx::Vector4f>& elements);
    /** From the components of one element after the other; a rest is ignored. */
    VectorfArrayProperty(const std::vector<float>& components, int dimension);
    /** From the components of one element after the other; a rest is ignored. */
    void set(const std::vector<float>& components);
    /** Replaces the elements of an array of dimension 4; throws for another. */
    void set(const std::vector<Qenx::Vector4f>& elements);
    /** Replaces the elements of an array of dimension 3; throws for another. */
    void set(const std::vector<Qenx::Vector3f>& elements);
    /** Replaces the elements of an array of dimension 2; throws for another. */
    void set(const std::vector<Qenx::Vector2f>& elements);
    /** The components of the used elements. */
    FloatSpan get() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/**
 * A property of an array of int vectors of dimension 2, 3 or 4. Every setter replaces the elements, uses
 * all of them and tells its holders.
 */
class VectoriArrayProperty : public ArrayProperty {
public:
    /** With copies of these elements of dimension 2. */
    VectoriArrayProperty(const std::vector<Qenx::Vector2i>& elements);
    /** With copies of these elements of dimension 3. */
    VectoriArrayProperty(const std::vector<Qenx::Vector3i>& elements);
    /** With copies of these elements of dimension 4. */
    VectoriArrayProperty(const std::vector<Qenx::Vector4i>& elements);
    /** From the components of one element after the other; a rest is ignored. */
    VectoriArrayProperty(const std::vector<int>& components, int dimension);
    /** From the components of one element after the other; a rest is ignored. */
    void set(const std::vector<int>& components);
    /** Replaces the elements of an array of dimension 4; throws for another. */
    void set(const std::vector<Qenx::Vector4i>& elements);
    /** Replaces the elements of an array of dimension 3; throws for another. */
    void set(const std::vector<Qenx::Vector3i>& elements);
    /** Replaces the elements of an array of dimension 2; throws for another. */
    void set(const std::vector<Qenx::Vector2i>& elements);
    /** The components of the used elements. */
    IntSpan get() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/**
 * A property of an array of square matrices of dimension 2, 3 or 4. Every setter replaces the elements,
 * uses all of them and tells its holders.
 */
class MatrixfArrayProperty : public ArrayProperty {
public:
    /** With copies of these elements of dimension 2. */
    MatrixfArrayProperty(const std::vector<Qenx::Matrix2f>& elements);
    /** With copies of these elements of dimension 3. */
    MatrixfArrayProperty(const std::vector<Qenx::Matrix3f>& elements);
    /** With copies of these elements of dimension 4. */
    MatrixfArrayProperty(const std::vector<Qenx::Matrix4f>& elements);
    /** From the components of one element after the other; a rest is ignored. */
    MatrixfArrayProperty(const std::vector<float>& components, int dimension);
    /** From the components of one element after the other; a rest is ignored. */
    void set(const std::vector<float>& components);
    /** Replaces the elements of an array of dimension 4; throws for another. */
    void set(const std::vector<Qenx::Matrix4f>& elements);
    /** Replaces the elements of an array of dimension 3; throws for another. */
    void set(const std::vector<Qenx::Matrix3f>& elements);
    /** Replaces the elements of an array of dimension 2; throws for another. */
    void set(const std::vector<Qenx::Matrix2f>& elements);
    /** The components of the used elements. */
    FloatSpan get() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/** A property of an array of quaternions. */
class QuaternionArrayProperty : public ArrayProperty {
public:
    /** With copies of the elements. */
    QuaternionArrayProperty(const std::vector<Qenx::Quaternion>& elements);
    /** Replaces the elements, uses all of them and tells its holders. */
    void set(const std::vector<Qenx::Quaternion>& elements);
    /** All stored elements. */
    std::vector<Qenx::Quaternion> get() const;
};

/** A property of an array of vectors of three floats. */
class Vector3fArrayProperty : public ArrayProperty {
public:
    /** With copies of the elements. */
    Vector3fArrayProperty(const std::vector<Qenx::Vector3f>& elements);
    /** Replaces the elements, uses all of them and tells its holders. */
    void set(const std::vector<Qenx::Vector3f>& elements);
    /** All stored elements. */
    std::vector<Qenx::Vector3f> get() const;
};

} // namespace Qenx
