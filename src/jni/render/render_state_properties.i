// The render states. Codes are stored unchecked; the renderer leaves out what has one that it does not know.

%{
#include "api/render/properties/render_state_properties.h"
%}

%typemap(javacode) Qenx::AlphaBlendProperty %{
  /** Times 0. */
  public static final int BLEND_FACTOR_ZERO = 0;
  /** Times 1. */
  public static final int BLEND_FACTOR_ONE = 1;
  /** Times the colour that is drawn. */
  public static final int BLEND_FACTOR_SOURCE_COLOR = 2;
  /** Times 1 minus the colour that is drawn. */
  public static final int BLEND_FACTOR_ONE_MINUS_SOURCE_COLOR = 3;
  /** Times the colour that is there. */
  public static final int BLEND_FACTOR_DESTINATION_COLOR = 4;
  /** Times 1 minus the colour that is there. */
  public static final int BLEND_FACTOR_ONE_MINUS_DESTINATION_COLOR = 5;
  /** Times the alpha that is drawn. */
  public static final int BLEND_FACTOR_SOURCE_ALPHA = 6;
  /** Times 1 minus the alpha that is drawn. */
  public static final int BLEND_FACTOR_ONE_MINUS_SOURCE_ALPHA = 7;
  /** Times the alpha that is there. */
  public static final int BLEND_FACTOR_DESTINATION_ALPHA = 8;
  /** Times 1 minus the alpha that is there. */
  public static final int BLEND_FACTOR_ONE_MINUS_DESTINATION_ALPHA = 9;
  /** Times the colour of {@link #setBlendColor}. */
  public static final int BLEND_FACTOR_CONSTANT_COLOR = 10;
  /** Times 1 minus the colour of {@link #setBlendColor}. */
  public static final int BLEND_FACTOR_ONE_MINUS_CONSTANT_COLOR = 11;
  /** Times the alpha of {@link #setBlendColor}. */
  public static final int BLEND_FACTOR_CONSTANT_ALPHA = 12;
  /** Times 1 minus the alpha of {@link #setBlendColor}. */
  public static final int BLEND_FACTOR_ONE_MINUS_CONSTANT_ALPHA = 13;
  /** Times the alpha that is drawn, but at most 1 minus the alpha that is there. */
  public static final int BLEND_FACTOR_SOURCE_ALPHA_SATURATE = 14;

  /** What is drawn plus what is there, each times its factor. */
  public static final int BLEND_EQUATION_ADD = 0;
  /** What is drawn minus what is there, each times its factor. */
  public static final int BLEND_EQUATION_SUBTRACT = 1;
  /** What is there minus what is drawn, each times its factor. */
  public static final int BLEND_EQUATION_REVERSE_SUBTRACT = 2;
  /** The smaller of the two. The renderer refuses it. */
  public static final int BLEND_EQUATION_MINIMUM = 3;
  /** The larger of the two. The renderer refuses it. */
  public static final int BLEND_EQUATION_MAXIMUM = 4;
%}

%typemap(javacode) Qenx::CullFaceProperty %{
  /** Triangles that are seen from behind are left out. */
  public static final int CULL_TYPE_BACK = 0;
  /** Triangles that are seen from the front are left out. */
  public static final int CULL_TYPE_FRONT = 1;
  /** All triangles are left out; points and lines are drawn. */
  public static final int CULL_TYPE_FRONT_AND_BACK = 2;

  /** Seen from the front, the corners run counter-clockwise. */
  public static final int FRONT_TYPE_COUNTER_CLOCKWISE = 0;
  /** Seen from the front, the corners run clockwise. */
  public static final int FRONT_TYPE_CLOCKWISE = 1;
%}

%typemap(javacode) Qenx::StencilProperty %{
  /** Every pixel passes. */
  public static final int STENCIL_FUNCTION_ALWAYS = 0;
  /** No pixel passes. */
  public static final int STENCIL_FUNCTION_NEVER = 1;
  /** Passes where the reference is less than the stencil. */
  public static final int STENCIL_FUNCTION_LESS = 2;
  /** Passes where the reference is at most the stencil. */
  public static final int STENCIL_FUNCTION_LESS_OR_EQUAL = 3;
  /** Passes where the reference is greater than the stencil. */
  public static final int STENCIL_FUNCTION_GREATER = 4;
  /** Passes where the reference is at least the stencil. */
  public static final int STENCIL_FUNCTION_GREATER_OR_EQUAL = 5;
  /** Passes where the stencil is the reference. */
  public static final int STENCIL_FUNCTION_EQUAL = 6;
  /** Passes where the stencil is not the reference. */
  public static final int STENCIL_FUNCTION_NOT_EQUAL = 7;

  /** The stencil stays. */
  public static final int STENCIL_OPERATION_KEEP = 0;
  /** The stencil becomes 0. */
  public static final int STENCIL_OPERATION_ZERO = 1;
  /** The stencil becomes the reference. */
  public static final int STENCIL_OPERATION_REPLACE = 2;
  /** The stencil rises by 1, up to its largest value. */
  public static final int STENCIL_OPERATION_INCREMENT = 3;
  /** The stencil rises by 1, and from its largest value to 0. */
  public static final int STENCIL_OPERATION_INCREMENT_WRAP = 4;
  /** The stencil falls by 1, down to 0. */
  public static final int STENCIL_OPERATION_DECREMENT = 5;
  /** The stencil falls by 1, and from 0 to its largest value. */
  public static final int STENCIL_OPERATION_DECREMENT_WRAP = 6;
  /** Each bit of the stencil is flipped. */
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
    /** Sets the BLEND_FACTORs of the colour; those of alpha become one and one minus source alpha. */
    void setFactors(unsigned int source, unsigned int destination);
    /** Sets all four BLEND_FACTORs. */
    void setFactorsSeparate(unsigned int sourceColor, unsigned int destinationColor, unsigned int sourceAlpha,
                            unsigned int destinationAlpha);
    /** The BLEND_EQUATION of the colour. */
    unsigned int getBlendEquationColor() const;
    /** The BLEND_EQUATION of alpha. */
    unsigned int getBlendEquationAlpha() const;
    /** Sets the BLEND_EQUATION of the colour and that of alpha. */
    void setBlendEquation(unsigned int color, unsigned int alpha);
    /** Red, green, blue and alpha of the constant factors. */
    Vector4f getBlendColor() const;
    /** Sets red, green, blue and alpha of the constant factors. */
    void setBlendColor(const Vector4f& color);
};

/**
 * Marks the layers that may be drawn in one call. Enable it, give it to each of them under the name "QEBatchingGroup",
 * and set the camera's "QEBatchingEnabled" to a {@link QEBoolProperty} of true.
 *
 * <p>A group is drawn after everything that is in none, in the order of the ids, and all of it with the colour, opacity
 * and program of its first member. Members that do not show the same part of the same texture as the first, those that
 * are clipped and those with a geometry generator are drawn one by one as ever. A text layer also uses the next id. The
 * setters of this class tell nobody, so call them before a layer gets the property.
 */
class BatchingGroupProperty : public Property {
public:
    /** Of the group with this id, and not enabled. */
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
    /** Sets which faces are left out: a CULL_TYPE. */
    void setCullType(unsigned int type);
    /** The FRONT_TYPE: how the corners of a front face run. */
    unsigned int getFrontType() const;
    /** Sets how the corners of a front face run: a FRONT_TYPE. */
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
    /** The width of lines in pixels. */
    float getWidth() const;
    /** Sets the width of lines in pixels, which must be positive. */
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
    /** Enabled or not. */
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
    /** Sets the STENCIL_FUNCTION, the value that it compares the stencil with, and the bits that count. */
    void setFunction(unsigned int function, unsigned int reference, unsigned int mask);
    /** The STENCIL_OPERATION where the stencil test fails. */
    unsigned int getOperationStencilFail() const;
    /** The STENCIL_OPERATION where the depth test fails. */
    unsigned int getOperationDepthFail() const;
    /** The STENCIL_OPERATION where both tests pass. */
    unsigned int getOperationDepthPass() const;
    /** Sets the STENCIL_OPERATION for each outcome of the stencil and the depth test. */
    void setStencilOperation(unsigned int stencilFail, unsigned int depthFail, unsigned int depthPass);
};

} // namespace Qenx
