/*
 * Turns a set of features into a material and a geometry, runs the program generator on them and
 * hands back the two shader texts. FeatureInputs fills both holders in its constructor, partly by
 * the flags and partly whatever they say. generateShaders then passes the holders to a generator
 * and copies the sources out. Nothing is drawn here, so the vertex buffers are made without any
 * vertex data.
 */
#pragma once

// Materials and geometries for tests of generated programs, and the texts that come of them.

#include "core/math/matrix.h"
#include "core/math/vector.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "shader_generation/generated_programs/cached_program_generator.h"

#include <string>
#include <vector>

namespace Mirath::EngineModel {

struct ProgramInputs {
    Material material;
    GeometryHolder geometry{PrimitiveType::Triangles};

    // Wraps the raw pointer in a SmartPtr, so callers pass a newly created property and leave its
    // deletion to that pointer.
    void setProperty(const std::string& name, Property* property) {
        material.setProperty(name, SmartPtr<Property>(property));
    }
    // The type of the property follows from the argument: 1.0f makes a float property, so a plain
    // 1 would make one of another type.
    template <class T>
    void setValue(const std::string& name, const T& value) {
        setProperty(name, new TypedPropertyHolder<T>(value));
    }
    // T can't be deduced and has to be named. The count is in elements of T, so six of Vector4f
    // hold two bones of three rows each.
    template <class T>
    void setArray(const std::string& name, std::size_t count) {
        setProperty(name, new TypedArrayPropertyHolder<TypedArrayProperty<T>>(count));
    }
    void addBuffer(const std::string& name, std::size_t components,
                   uint32_t dataType = BufferDataType::Float) {
        geometry.addBuffer(
            name, SmartPtr<Buffer>(new VertexBufferHolder(components, dataType, BufferUsage::StaticDraw)));
    }
};

// What has just these features, and what the programs for them ask for besides.
struct FeatureInputs : ProgramInputs {
    explicit FeatureInputs(const UIEngine::CachedProgramGenerator::Features& features) {
        setValue("QEPremultiplied", features.premultiplied);
        setValue("QEBlendMode", features.blendMode);
        // The external texture is asked for first because both flags may be set. The video case of
        // the pixel test sets both and has to get the video property.
        if (features.hasExternalTexture)
            setProperty("QETexture", new Texture2DVideoProperty(0, 0, 0, 0));
        else if (features.hasTexture)
            setTexture("QETexture");
        if (features.hasTextureRect)
            setValue("QETextureRect", Math::Vector4f());
        if (features.hasTextureCoords)
            addBuffer("QETextureCoords", 2);
        if (features.hasColor)
            setValue("QEColor", Math::Vector4f());
        if (features.hasOpacity)
            setValue("QEOpacity", 1.0f);
        if (features.hasSkinning)
            setArray<Math::Vector4f>("QEMatrixes", 6);
        if (features.hasZFar)
            setValue("QEZFar", 1.0f);
        if (features.hasMaxView)
            setValue("QEMaxView", 1.0f);
        // This one flag brings the whole set for lighting: matrices, light vectors and maps.
        if (features.hasInvMVPMatrix)
            setLights();
        if (features.hasPixelSizeX)
            setValue("QEPixelSizeX", Math::Vector2f());
        if (features.hasPixelSizeY)
            setValue("QEPixelSizeY", Math::Vector2f());
        // No flag is asked from here on. QEBones and QEWeights are there without skinning too, so
        // only QEMatrixes tells a skinned case from the others.
        for (const char* map : {"QEShadowMap", "QEDepthBlurredY", "QEDepthBlurredSquaredY"})
            setTexture(map);
        for (const char* vectors : {"QEPositions", "QENormals"})
            addBuffer(vectors, 3);
        for (const char* quadruples : {"QEBones", "QEWeights"})
            addBuffer(quadruples, 4);
    }

private:
    void setTexture(const std::string& name) {
        setProperty(name, new Texture2DAttachmentProperty(false, 0, 0, 0, 0, 0, 0, 0));
    }
    void setLights() {
        for (const char* matrix : {"QEInvMVPMatrix", "QEViewLight", "QEProjLight", "QEViewSceneInversed"})
            setValue(matrix, Math::Matrix4f());
        for (const char* vector : {"QELightVec", "QEAmbientLight"})
            setValue(vector, Math::Vector3f());
        for (const char* map :
             {"QEColorMap", "QENormalMap", "QEDepthMap", "QEDepthBlurred", "QEDepthBlurredSquared"})
            setTexture(map);
    }
};

// Copies by pointer and size, so the text needs no terminating zero and outlives the shader.
inline std::string getSource(const ProgramProperty& program, ShaderType::Code type) {
    const SmartPtr<ShaderProperty> shader = program.getShader(type);
    return {shader->getData(), shader->getDataSize()};
}

struct ShaderTexts {
    std::string vertex;
    std::string fragment;
};

inline ShaderTexts generateShaders(const UIEngine::CachedProgramGenerator::Features& features,
                                   bool gles30 = false) {
    FeatureInputs inputs(features);
    // Has to come before getProgramProperty, which is given this material.
    inputs.material.setGLES30Required(gles30);
    UIEngine::CachedProgramGenerator generator{GraphicsEngine::GLConnectionInfo()};
    const auto program = generator.getProgramProperty(inputs.material, inputs.geometry);
    return {getSource(*program, ShaderType::Vertex), getSource(*program, ShaderType::Fragment)};
}

} // namespace Mirath::EngineModel
