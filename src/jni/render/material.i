// Shaders, programs, and the material that holds them with the other properties.

%{
#include "api/render/material.h"
%}

%typemap(javacode) Qenx::ShaderProperty %{
  /** The stage that places the vertices. */
  public static final int SHADER_TYPE_VERTEX = 0;
  /** The stage that colours the pixels. */
  public static final int SHADER_TYPE_FRAGMENT = 1;

  /** The shader holds its source: a {@link QEStringShaderProperty}. */
  public static final int SHADER_DATA_TYPE_SOURCE_TEXT = 0;
  /** The shader holds the name of its source: a {@link QEResourceShaderProperty}. */
  public static final int SHADER_DATA_TYPE_EXTERNAL_RESOURCE = 2;
%}

namespace Qenx {

/** One stage of a program. It is compiled when the renderer first draws with it. */
class ShaderProperty : public Property {
public:
    /** The SHADER_TYPE; whatever is no fragment shader is a vertex shader. */
    unsigned int getShaderType() const;
    /** The SHADER_DATA_TYPE: a source or the name of one. */
    unsigned int getDataType() const;
};

/** A shader that holds its source. */
class StringShaderProperty : public ShaderProperty {
public:
    /** Of a SHADER_TYPE, from GLSL ES source. An error in it is logged when it is drawn; nothing throws. */
    StringShaderProperty(unsigned int shaderType, const std::string& source);
};

/** A shader whose source is built in or comes from the render data provider. */
class ResourceShaderProperty : public ShaderProperty {
public:
    /**
     * Of a SHADER_TYPE, from the name of its source, such as the built-in "RectUVTransform.vert" or
     * "TextureOpacity.frag". {@link QERenderDataProvider#loadBuiltinShaderData} shows such a source.
     */
    ResourceShaderProperty(unsigned int shaderType, const std::string& resourceName);
};

/** A vertex and a fragment shader, which other programs may share. */
class ShaderProgramProperty : public Property {
public:
    /** Of these two stages. A shader's place counts, not its type. */
    ShaderProgramProperty(ShaderProperty& vertex, ShaderProperty& fragment);
    /** The vertex shader for 0, the fragment shader for 1, else null. */
    Property getShader(int index) const;
};

/**
 * A program whose vertex shader's outputs are captured, in the {@link QECompositeVertexBuffer} of which the geometry
 * has a part under the first output's name. The shader runs once for each vertex. The geometry must have no indices.
 */
class TransformFeedbackProgramProperty : public ShaderProgramProperty {
public:
    /** Captures the named outputs, interleaved in this order. */
    TransformFeedbackProgramProperty(const std::vector<std::string>& outputAttributes, ShaderProperty& vertex,
                                     ShaderProperty& fragment);
    /** The vertex shader for 0, the fragment shader for 1, else null. */
    Property getShader(int index) const;
    /** The names of the captured outputs. */
    std::vector<std::string> getOutputAttrsList() const;
};

/**
 * The properties with which something is drawn: a program, render states, and values and textures under the names of
 * the shaders' uniforms. {@link QERenderModuleConstants} lists the names that the engine knows.
 */
class Material {
public:
    /** Without properties, and with an empty technic name: no camera draws it before {@link #setTechnicName}. */
    Material();
    GET_HANDLE
    /** Its id, unique in the process, by which an animation is aimed at it. */
    unsigned int getId() const;
    /** A camera draws the materials whose technic name is its own. */
    std::string getTechnicName() const;
    /**
     * Names the cameras that draw it; theirs is "default" at first. Set it before a layer gets the material: the render
     * side keeps the first one.
     */
    void setTechnicName(const std::string& name);
    /** Replaces the property of that name, or adds one. */
    void setProperty(const std::string& name, Property& property);
    /** Removes the property of this name, if there is one; the last property takes its index. */
    void removeProperty(const std::string& name);
    /** Removes the property at this index, which the last one takes. */
    void removeProperty(unsigned int index);
    /** The property of this name as a new object of its own class, or null. That is slow: keep the result. */
    Property getProperty(const std::string& name) const;
    /** The property at this index, as a new object of its own class. */
    Property getProperty(unsigned int index) const;
    /** How many properties there are. */
    unsigned int getPropertyCount() const;
    /** The name of the property at that index. */
    std::string getPropertyName(unsigned int index) const;
    /** Sets the property QEProgram; null removes it. */
    void setProgramProperty(ShaderProgramProperty* program);
    /** The property QEProgram, or null. */
    Property getProgramProperty() const;
};

} // namespace Qenx
