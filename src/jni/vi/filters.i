// Filters and their passes.

%{
#include "api/vi/filter.h"
%}

// As a result it must not be default-constructed first: that would make an engine object.
%feature("valuewrapper") Qenx::FilterPass;
%typemap(out) Qenx::FilterPass "$result = newCell<$1_ltype>(jenv, $1);"

%typemap(javacode) Qenx::Filter %{
  /** Whether both stand for one filter. A deleted one equals only itself. */
  @Override
  public boolean equals(Object other) {
    if (other == this) {
      return true;
    }
    return other instanceof QEFilter && swigCPtr != 0 && getCPtr((QEFilter) other) != 0
        && getHandle() == ((QEFilter) other).getHandle();
  }

  /** That of its handle; 0 once it is deleted. */
  @Override
  public int hashCode() {
    return swigCPtr == 0 ? 0 : Long.hashCode(getHandle());
  }
%}

namespace Qenx {

/**
 * One step of a filter: a program, and properties for its uniforms. The program gets the picture so far as the
 * sampler2D "QETexture", and the layer's shape in the attributes "QEPositions" and "QETextureCoords", which the uniform
 * "QEWorldViewProjection" places. The effect is the application's shader: no blur is built in.
 */
class FilterPass {
public:
    /** Without properties. */
    FilterPass();
    /** With or without alpha blending: see {@link #setAlphaBlendingEnabled}. */
    FilterPass(bool alphaBlending);
    /**
     * Sets the property QEAlphaBlend to a new default one, or removes it. The default one darkens what is translucent,
     * since the picture is premultiplied. Right is a {@link QEAlphaBlendProperty} with the factors BLEND_FACTOR_ONE and
     * BLEND_FACTOR_ONE_MINUS_SOURCE_ALPHA, set under that name.
     */
    void setAlphaBlendingEnabled(bool enabled);
    /** Whether it has a property QEAlphaBlend. */
    bool isAlphaBlendingEnabled() const;
    /**
     * Whether the picture of the layer gets mipmaps. Counts only for the first pass, and on a layer that has the pass
     * already only when its filters change the next time.
     */
    void setMipmapGeneration(bool enabled);
    /** Whether the picture of the layer gets mipmaps; at first false. */
    bool isMipmapGenerationEnabled() const;
    /**
     * Whether the picture of the layer is drawn once and kept. Counts only for the first pass, and on a layer that has
     * the pass already only when its filters change the next time.
     */
    void setStaticContentEnabled(bool enabled);
    /** Whether the picture of the layer is drawn once and kept; at first false. */
    bool isStaticContentEnabled() const;
    /** Adds or replaces a property, which the pass shares. Its name is that of the program's uniform. */
    void setProperty(const std::string& name, Property& property);
    /** Removes the property of this name, if there is one. */
    void removeProperty(const std::string& name);
    /** Removes the property at this index, which the last one takes. */
    void removeProperty(unsigned int index);
    /** The property of this name as a new object of its own class, or null. */
    Property getProperty(const std::string& name) const;
    /** The property at this index, as a new object of its own class. */
    Property getProperty(unsigned int index) const;
    /** How many properties it has, the program and the alpha blending included. */
    unsigned int getPropertyCount() const;
    /** The name of the property at this index. */
    std::string getPropertyName(unsigned int index) const;
    /** Gives the pass its program, the property QEProgram; null removes it. */
    void setProgramProperty(const Property* program);
    /** Its program, or null. */
    Property getProgramProperty() const;
};

/**
 * Passes through which the picture of a layer and its subtree goes: see {@link QELayer#addFilter}. Several layers may
 * have one filter. On one surface they share its passes: an animation of a pass moves the pictures of them all.
 */
class Filter {
public:
    /** Without passes. */
    Filter();
    /** Appends the pass, unless it is there already. */
    void addFilterPass(const FilterPass& pass);
    /** Removes this pass, if it is there. */
    void removeFilterPass(const FilterPass& pass);
    /** Removes the pass at this index, if there is one. */
    void removeFilterPass(unsigned int index);
    /** A new object that shares the pass at this index. */
    FilterPass getFilterPass(unsigned int index) const;
    /** How many passes it has. */
    unsigned int getFilterPassCount() const;
    /**
     * A filter with copies of the passes and of their properties; textures are shared. All clones of one filter are
     * the same filter, and each call discards what was changed in it.
     */
    Filter clone() const;
    GET_HANDLE
};

} // namespace Qenx
