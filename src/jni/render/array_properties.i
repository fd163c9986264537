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
    /** Replaces the elements, uses all of them and tells the listeners. */
    void set(const std::vector<float>& elements);
    /** All stored elements, used or not. */
    std::vector<float> get() const;
    /** Uses that many of the stored elements, at most all. Tells nobody. */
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
    /** Replaces the elements, uses all of them and tells the listeners. */
    void set(const std::vector<int>& elements);
    /** All stored elements, used or not. */
    std::vector<int> get() const;
    /** Uses that many of the stored elements, at most all. Tells nobody. */
    void setSize(unsigned int count);
    /**
     * The used elements, to be written in place before invalidate. The buffer does not keep this property
     * alive, and is void after a set with more elements.
     */
    DirectBytes getBuffer() const;
};

/**
 * A property of an array of float vectors of dimension 2, 3 or 4. Every setter replaces the elements, uses
 * all of them and tells the listeners.
 */
class VectorfArrayProperty : public ArrayProperty {
public:
    /** Of dimension 2. */
    VectorfArrayProperty(const std::vector<Qenx::Vector2f>& elements);
    /** Of dimension 3. */
    VectorfArrayProperty(const std::vector<Qenx::Vector3f>& elements);
    /** Of dimension 4. */
    VectorfArrayProperty(const std::vector<Qenx::Vector4f>& elements);
    /** From the components of one element after the other; a rest is ignored. */
    VectorfArrayProperty(const std::vector<float>& components, int dimension);
    /** From the components of one element after the other; a rest is ignored. */
    void set(const std::vector<float>& components);
    /** For dimension 4 only. */
    void set(const std::vector<Qenx::Vector4f>& elements);
    /** For dimension 3 only. */
    void set(const std::vector<Qenx::Vector3f>& elements);
    /** For dimension 2 only. */
    void set(const std::vector<Qenx::Vector2f>& elements);
    /** The components of the used elements. */
    FloatSpan get() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/**
 * A property of an array of int vectors of dimension 2, 3 or 4. Every setter replaces the elements, uses
 * all of them and tells the listeners.
 */
class VectoriArrayProperty : public ArrayProperty {
public:
    /** Of dimension 2. */
    VectoriArrayProperty(const std::vector<Qenx::Vector2i>& elements);
    /** Of dimension 3. */
    VectoriArrayProperty(const std::vector<Qenx::Vector3i>& elements);
    /** Of dimension 4. */
    VectoriArrayProperty(const std::vector<Qenx::Vector4i>& elements);
    /** From the components of one element after the other; a rest is ignored. */
    VectoriArrayProperty(const std::vector<int>& components, int dimension);
    /** From the components of one element after the other; a rest is ignored. */
    void set(const std::vector<int>& components);
    /** For dimension 4 only. */
    void set(const std::vector<Qenx::Vector4i>& elements);
    /** For dimension 3 only. */
    void set(const std::vector<Qenx::Vector3i>& elements);
    /** For dimension 2 only. */
    void set(const std::vector<Qenx::Vector2i>& elements);
    /** The components of the used elements. */
    IntSpan get() const;
    /** 2, 3 or 4. */
    unsigned int getDimension() const;
};

/**
 * A property of an array of square matrices of dimension 2, 3 or 4. Every setter replaces the elements,
 * uses all of them and tells the listeners.
 */
class MatrixfArrayProperty : public ArrayProperty {
public:
    /** Of dimension 2. */
    MatrixfArrayProperty(const std::vector<Qenx::Matrix2f>& elements);
    /** Of dimension 3. */
    MatrixfArrayProperty(const std::vector<Qenx::Matrix3f>& elements);
    /** Of dimension 4. */
    MatrixfArrayProperty(const std::vector<Qenx::Matrix4f>& elements);
    /** From the components of one element after the other; a rest is ignored. */
    MatrixfArrayProperty(const std::vector<float>& components, int dimension);
    /** From the components of one element after the other; a rest is ignored. */
    void set(const std::vector<float>& components);
    /** For dimension 4 only. */
    void set(const std::vector<Qenx::Matrix4f>& elements);
    /** For dimension 3 only. */
    void set(const std::vector<Qenx::Matrix3f>& elements);
    /** For dimension 2 only. */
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
    /** Replaces the elements, uses all of them and tells the listeners. */
    void set(const std::vector<Qenx::Quaternion>& elements);
    /** All stored elements. */
    std::vector<Qenx::Quaternion> get() const;
};

/** A property of an array of vectors of three floats. */
class Vector3fArrayProperty : public ArrayProperty {
public:
    /** With copies of the elements. */
    Vector3fArrayProperty(const std::vector<Qenx::Vector3f>& elements);
    /** Replaces the elements, uses all of them and tells the listeners. */
    void set(const std::vector<Qenx::Vector3f>& elements);
    /** All stored elements. */
    std::vector<Qenx::Vector3f> get() const;
};

} // namespace Qenx
