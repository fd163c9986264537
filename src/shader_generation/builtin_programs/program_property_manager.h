#pragma once

// Hands out programs by the names of their two shaders. Programs that name the same shader share it, so the
// renderer compiles it once. A surface's visual logic owns one; it holds no lock.

#include "scene_model/properties/program_property.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>

namespace Mirath::UIEngine {

class ProgramPropertyManager {
public:
    virtual ~ProgramPropertyManager() = default;

    [[nodiscard]] EngineModel::SmartPtr<EngineModel::ProgramProperty>
    getProgramProperty(const std::string& vertexShaderName, const std::string& fragmentShaderName);

    [[nodiscard]] uint32_t getProgramCount() const { return static_cast<uint32_t>(programs.size()); }
    [[nodiscard]] uint32_t getShaderCount() const { return static_cast<uint32_t>(shaders.size()); }

    // These only let go: whoever holds a program or shader keeps it.
    void removeProgram(const std::string& vertexShaderName, const std::string& fragmentShaderName) {
        programs.erase({vertexShaderName, fragmentShaderName});
    }
    void removeShader(const std::string& name) { shaders.erase(name); }
    void clear();

private:
    using Shader = EngineModel::SmartPtr<EngineModel::ShaderProperty>;

    // A name that is known keeps the type of its first request.
    Shader getShader(const std::string& name, uint32_t type);

    std::map<std::pair<std::string, std::string>, EngineModel::SmartPtr<EngineModel::ProgramProperty>>
        programs;
    std::map<std::string, Shader> shaders;
};

} // namespace Mirath::UIEngine
