// Shaders, programs, and the material that holds them with the other properties.

%{
#include "api/render/material.h"
%}

%typemap(javacode) Qenx::ShaderProperty %{
  public static final int SHADER_TYPE_VERTEX = 0;
  public static final int SHADER_TYPE_FRAGMENT = 1;

  public static final int SHADER_DATA_TYPE_SOURCE_TEXT = 0;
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
    /** From GLSL ES source. */
    StringShaderProperty(unsigned int shaderType, const std::string& source);
};

/** A shader whose source is built in or comes from the render data provider. */
class ResourceShaderProperty : public ShaderProperty {
public:
    /** From the name of its source. */
    ResourceShaderProperty(unsigned int shaderType, const std::string& resourceName);
};

/** A vertex and a fragment shader, which other programs may share. */
class ShaderProgramProperty : public Property {
public:
    /** A shader's place counts, not its type. */
    ShaderProgramProperty(ShaderProperty& vertex, ShaderProperty& fragment);
    /** The vertex shader for 0, the fragment shader for 1, else null. */
    Property getShader(int index) const;
};

/** A program whose vertex shader's outputs are captured. */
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

/** The properties with which something is drawn; their names are those of the shaders' uniforms. */
class Material {
public:
    /** Without properties, and with an empty technic name: no default camera draws it yet. */
    Material();
    GET_HANDLE
    /** Unique in the process. */
    unsigned int getId() const;
    /** A camera draws the materials whose technic name is its own. */
    std::string getTechnicName() const;
    /** Set it before a layer gets the material: the render side keeps the first one. */
    void setTechnicName(const std::string& name);
    /** Replaces the property of that name, or adds one. */
    void setProperty(const std::string& name, Property& property);
    /** Removes it if it is there; the last property takes its index. */
    void removeProperty(const std::string& name);
    /** Removes it; the last property takes its index. */
    void removeProperty(unsigned int index);
    /** A new object of the property's own class, or null. */
    Property getProperty(const std::string& name) const;
    /** A new object of the property's own class. */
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
