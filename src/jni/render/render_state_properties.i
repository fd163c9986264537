// The render states. Codes are stored unchecked; the renderer leaves out what has one that it does not know.

%{
#include "api/render/properties/render_state_properties.h"
%}

%typemap(javacode) Qenx::AlphaBlendProperty %{
  public static final int BLEND_FACTOR_ZERO = 0;
  public static final int BLEND_FACTOR_ONE = 1;
  public static final int BLEND_FACTOR_SOURCE_COLOR = 2;
  public static final int BLEND_FACTOR_ONE_MINUS_SOURCE_COLOR = 3;
  public static final int BLEND_FACTOR_DESTINATION_COLOR = 4;
  public static final int BLEND_FACTOR_ONE_MINUS_DESTINATION_COLOR = 5;
  public static final int BLEND_FACTOR_SOURCE_ALPHA = 6;
  public static final int BLEND_FACTOR_ONE_MINUS_SOURCE_ALPHA = 7;
  public static final int BLEND_FACTOR_DESTINATION_ALPHA = 8;
  public static final int BLEND_FACTOR_ONE_MINUS_DESTINATION_ALPHA = 9;
  public static final int BLEND_FACTOR_CONSTANT_COLOR = 10;
  public static final int BLEND_FACTOR_ONE_MINUS_CONSTANT_COLOR = 11;
  public static final int BLEND_FACTOR_CONSTANT_ALPHA = 12;
  public static final int BLEND_FACTOR_ONE_MINUS_CONSTANT_ALPHA = 13;
  public static final int BLEND_FACTOR_SOURCE_ALPHA_SATURATE = 14;

  public static final int BLEND_EQUATION_ADD = 0;
  public static final int BLEND_EQUATION_SUBTRACT = 1;
  public static final int BLEND_EQUATION_REVERSE_SUBTRACT = 2;
  public static final int BLEND_EQUATION_MINIMUM = 3;
  public static final int BLEND_EQUATION_MAXIMUM = 4;
%}

%typemap(javacode) Qenx::CullFaceProperty %{
  public static final int CULL_TYPE_BACK = 0;
  public static final int CULL_TYPE_FRONT = 1;
  public static final int CULL_TYPE_FRONT_AND_BACK = 2;

  public static final int FRONT_TYPE_COUNTER_CLOCKWISE = 0;
  public static final int FRONT_TYPE_CLOCKWISE = 1;
%}

%typemap(javacode) Qenx::StencilProperty %{
  public static final int STENCIL_FUNCTION_ALWAYS = 0;
  public static final int STENCIL_FUNCTION_NEVER = 1;
  public static final int STENCIL_FUNCTION_LESS = 2;
  public static final int STENCIL_FUNCTION_LESS_OR_EQUAL = 3;
  public static final int STENCIL_FUNCTION_GREATER = 4;
  public static final int STENCIL_FUNCTION_GREATER_OR_EQUAL = 5;
  public static final int STENCIL_FUNCTION_EQUAL = 6;
  public static final int STENCIL_FUNCTION_NOT_EQUAL = 7;

  public static final int STENCIL_OPERATION_KEEP = 0;
  public static final int STENCIL_OPERATION_ZERO = 1;
  public static final int STENCIL_OPERATION_REPLACE = 2;
  public static final int STENCIL_OPERATION_INCREMENT = 3;
  public static final int STENCIL_OPERATION_INCREMENT_WRAP = 4;
  public static final int STENCIL_OPERATION_DECREMENT = 5;
  public static final int STENCIL_OPERATION_DECREMENT_WRAP = 6;
  public static final int STENCIL_OPERATION_INVERT = 7;
%}

namespace Qenx {

/** How what a material draws is mixed with what is there. */
class AlphaBlendProperty : public Property {
public:
    /** Enabled; mixes by the source's alpha. */
    AlphaBlendProperty();
    /** Whether colours are mixed. */
    bool isAlphaBlendingEnabled() const;
    /** Sets whether colours are mixed. */
    void setAlphaBlendingEnabled(bool enabled);
    /** The same as getSourceFactorColor. */
    unsigned int getSourceFactor() const;
    /** The same as getDestinationFactorColor. */
    unsigned int getDestinationFactor() const;
    /** The BLEND_FACTOR of the colour that is drawn. */
    unsigned int getSourceFactorColor() const;
    /** The BLEND_FACTOR of the colour that is there. */
    unsigned int getDestinationFactorColor() const;
    /** The BLEND_FACTOR of the alpha that is drawn. */
    unsigned int getSourceFactorAlpha() const;
    /** The BLEND_FACTOR of the alpha that is there. */
    unsigned int getDestinationFactorAlpha() const;
    /** Sets the factors of the colour; those of alpha become one and one minus source alpha. */
    void setFactors(unsigned int source, unsigned int destination);
    /** Sets all four factors. */
    void setFactorsSeparate(unsigned int sourceColor, unsigned int destinationColor, unsigned int sourceAlpha,
                            unsigned int destinationAlpha);
    /** The BLEND_EQUATION of the colour. */
    unsigned int getBlendEquationColor() const;
    /** The BLEND_EQUATION of alpha. */
    unsigned int getBlendEquationAlpha() const;
    /** Sets both equations. */
    void setBlendEquation(unsigned int color, unsigned int alpha);
    /** Red, green, blue and alpha of the constant factors. */
    Vector4f getBlendColor() const;
    /** Sets red, green, blue and alpha of the constant factors. */
    void setBlendColor(const Vector4f& color);
};

/** Under the name QEBatchingGroup, marks what the renderer may draw together. Its setters tell nobody. */
class BatchingGroupProperty : public Property {
public:
    /** Not enabled. */
    BatchingGroupProperty(unsigned int id);
    /** Whether the group counts. */
    bool isBatchingGroupEnabled() const;
    /** Sets whether the group counts. */
    void setBatchingGroupEnabled(bool enabled);
    /** What the members of a group have in common. */
    unsigned int getId() const;
    /** Moves to another group. */
    void setId(unsigned int id);
};

/** Which channels a material writes. */
class ColorMaskProperty : public Property {
public:
    /** Not enabled; writes all channels. */
    ColorMaskProperty();
    /** Whether the mask applies. */
    bool isColorMaskingEnabled() const;
    /** Sets whether the mask applies. */
    void setColorMaskingEnabled(bool enabled);
    /** Whether red is written. */
    bool getWriteStateR() const;
    /** Whether green is written. */
    bool getWriteStateG() const;
    /** Whether blue is written. */
    bool getWriteStateB() const;
    /** Whether alpha is written. */
    bool getWriteStateA() const;
    /** Sets which channels are written. */
    void setWriteState(bool r, bool g, bool b, bool a);
};

/** Which side of its triangles a material leaves out. */
class CullFaceProperty : public Property {
public:
    /** Not enabled; culls the back, and the front runs counter-clockwise. */
    CullFaceProperty();
    /** Whether faces are left out. */
    bool isFaceCullingEnabled() const;
    /** Sets whether faces are left out. */
    void setFaceCullingEnabled(bool enabled);
    /** The CULL_TYPE: which faces are left out. */
    unsigned int getCullType() const;
    /** Sets which faces are left out. */
    void setCullType(unsigned int type);
    /** The FRONT_TYPE: how the corners of a front face run. */
    unsigned int getFrontType() const;
    /** Sets how the corners of a front face run. */
    void setFrontType(unsigned int type);
};

/** How a material uses the depth buffer. */
class DepthProperty : public Property {
public:
    /** Writes, but does not test. */
    DepthProperty();
    /** Whether nearer things hide what is drawn. */
    bool isDepthTestEnabled() const;
    /** Sets whether nearer things hide what is drawn. */
    void setDepthTestEnabled(bool enabled);
    /** Whether depth is written. */
    bool isWriteEnabled() const;
    /** Sets whether depth is written. */
    void setWriteEnabled(bool enabled);
};

/** Whether a material's colours are dithered. */
class DitherProperty : public Property {
public:
    /** Not enabled. */
    DitherProperty();
    /** Whether colours are dithered. */
    bool isDitherEnabled() const;
    /** Sets whether colours are dithered. */
    void setDitherEnabled(bool enabled);
};

/** Lets a material's vertices be processed without drawing anything. */
class DiscardRasterizerProperty : public Property {
public:
    /** Not enabled. */
    DiscardRasterizerProperty();
    /** Whether nothing is drawn. */
    bool isDiscardRasterizerEnabled() const;
    /** Sets whether nothing is drawn. */
    void setDiscardRasterizerEnabled(bool enabled);
};

/** How wide a material draws lines. */
class LineWidthProperty : public Property {
public:
    /** Enabled; one pixel. */
    LineWidthProperty();
    /** Enabled; the width must be positive. */
    LineWidthProperty(float width);
    /** In pixels. */
    float getWidth() const;
    /** In pixels; must be positive. */
    void setWidth(float width);
    /** Whether the width applies. */
    bool isLineWidthPropertyEnabled() const;
    /** Sets whether the width applies. */
    void setLineWidthPropertyEnabled(bool enabled);
};

/** Says whether a material's colours are multiplied by their alpha. Its setter tells nobody. */
class PreMultiplyProperty : public Property {
public:
    /** Enabled. */
    PreMultiplyProperty();
    /** As given. */
    PreMultiplyProperty(bool enabled);
    /** Whether colours are premultiplied. */
    bool isPremultiplyEnabled() const;
    /** Sets whether colours are premultiplied. */
    void setPremultiplyEnabled(bool enabled);
};

/** How a material tests and writes the stencil buffer. */
class StencilProperty : public Property {
public:
    /** Not enabled; always passes and keeps what is there. */
    StencilProperty();
    /** Whether the test applies. */
    bool isStencilPropertyEnabled() const;
    /** Sets whether the test applies. */
    void setStencilPropertyEnabled(bool enabled);
    /** The bits that may be written. */
    unsigned int getGlobalMask() const;
    /** Sets the bits that may be written. */
    void setGlobalMask(unsigned int mask);
    /** The STENCIL_FUNCTION that compares. */
    unsigned int getFunction() const;
    /** The value to compare with. */
    unsigned int getReference() const;
    /** The bits that are compared. */
    unsigned int getMask() const;
    /** Sets the comparison. */
    void setFunction(unsigned int function, unsigned int reference, unsigned int mask);
    /** The STENCIL_OPERATION where the stencil test fails. */
    unsigned int getOperationStencilFail() const;
    /** The STENCIL_OPERATION where the depth test fails. */
    unsigned int getOperationDepthFail() const;
    /** The STENCIL_OPERATION where both tests pass. */
    unsigned int getOperationDepthPass() const;
    /** Sets the three operations. */
    void setStencilOperation(unsigned int stencilFail, unsigned int depthFail, unsigned int depthPass);
};

} // namespace Qenx
