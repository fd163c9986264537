#pragma once

// The render cache of a program property: the linked program and its active attributes and uniforms. Programs
// of named shaders are kept between runs in the form that the driver compiled, where the render data provider
// stores it. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "scene_model/properties/program_property.h"

#include <array>
#include <cstddef>
#include <string>
#include <vector>

namespace Mirath::GraphicsEngine {

// An active attribute or uniform.
struct ProgramVariable {
    std::int32_t location = -1;
    std::int32_t size = 0; // elements of an array
    std::uint32_t type = 0;
    std::string name;         // of an array, without "[0]": as materials and geometries call it
    std::string reportedName; // as OpenGL ES calls it
};

class RenderProgramCache : public ModelCache<EngineModel::ProgramProperty> {
public:
    using ModelCache::ModelCache;

    // Throws when a shader does not compile. A program that does not link is only logged: its cache is valid,
    // and nothing can be drawn with it.
    void validate(RenderOpenGL& render) override;
    void invalidate() override;
    void forgetObjects() override;
    void release(RenderOpenGL& render) override;

    void use(RenderOpenGL& render);
    void enableAttributes(RenderOpenGL& render);
    void disableAttributes(RenderOpenGL& render);

    [[nodiscard]] bool isLinked() const { return linked; }
    // Grows whenever the variables were read anew: references to them and their locations hold only as long
    // as it stays.
    [[nodiscard]] std::uint64_t getLinkGeneration() const { return linkGeneration; }

    [[nodiscard]] std::size_t getAttributeCount() const { return attributes.size(); }
    [[nodiscard]] const ProgramVariable& getAttribute(std::size_t index) const { return attributes[index]; }
    [[nodiscard]] std::size_t getUniformCount() const { return uniforms.size(); }
    [[nodiscard]] const ProgramVariable& getUniform(std::size_t index) const { return uniforms[index]; }
    // By its bare name.
    [[nodiscard]] bool findUniformLocation(const std::string& name, int& location) const;

protected:
    std::vector<std::string> varyings; // what a transform feedback program writes

private:
    using Shader = System::SmartPtr<EngineModel::ShaderProperty>;

    // By EngineModel::ShaderType; the second may be empty.
    using Shaders = std::array<Shader, 2>;

    [[nodiscard]] bool isStoredBetweenRuns(RenderOpenGL& render, const Shaders& shaders) const;
    void create();
    [[nodiscard]] bool loadBinary(RenderOpenGL& render, const Shaders& shaders);
    void saveBinary(RenderOpenGL& render, const Shaders& shaders) const;
    [[nodiscard]] bool linkFromSource(RenderOpenGL& render, const Shaders& shaders);
    void attachShader(std::uint32_t& attached, std::uint32_t shader) const;
    [[nodiscard]] bool checkLink() const;
    void readVariables();

    std::vector<ProgramVariable> attributes;
    std::vector<ProgramVariable> uniforms;
    std::uint32_t program = 0;
    std::array<std::uint32_t, 2> attachedShaders{};
    std::uint64_t linkGeneration = 0;
    bool linked = false;
};

template <>
struct CacheOf<EngineModel::ProgramProperty> : CacheKind<RenderProgramCache> {};

} // namespace Mirath::GraphicsEngine
