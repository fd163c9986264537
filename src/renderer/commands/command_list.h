#pragma once

// The commands that draw one geometry with one material. Making them is the only time that properties,
// buffers and uniforms are looked up by name. Part of a drawable's cache. Render thread, context current.

#include "renderer/commands/render_command.h"
#include "renderer/prefetch.h"
#include "scene_model/properties/property_name.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::EngineModel {
class Geometry;
class Material;
class Texture2DAttachmentProperty;
class Texture2DVideoProperty;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class RenderProgramCache;

// Textures that have to be brought up to date before a drawable is drawn.
struct SampledTextures {
    std::vector<EngineModel::Texture2DAttachmentProperty*> attachments;
    std::vector<EngineModel::Texture2DVideoProperty*> videoTextures;
};

class CommandList {
public:
    // Adds what the material samples. The list stays empty when the material has no program or one that does
    // not link.
    CommandList(RenderOpenGL& render, const EngineModel::Material& material,
                const EngineModel::Geometry& geometry, SampledTextures& sampled);

    // Whether the commands still fit the material, which must exist, and its program. They name properties,
    // uniform locations and caches of other renderers that may be gone otherwise.
    [[nodiscard]] bool isUpToDate() const;
    void execute(RenderOpenGL& render) const {
        for (const CommandSlot& command : commands)
            command->execute(render);
    }

    // Ahead of `execute`, and the second some time after the first.
    [[gnu::always_inline]] void prefetchCommands() const {
        if (!commands.empty())
            prefetch(commands.data(), commands.size() * sizeof(CommandSlot));
    }
    [[gnu::always_inline]] void prefetchSubjects() const {
        for (const CommandSlot& command : commands)
            if (command.getSubject() != nullptr)
                prefetch(command.getSubject(), 2 * cacheLineSize);
    }

    [[nodiscard]] const std::string& getTechnicName() const { return technicName; }
    // It fills a buffer that other lists may draw with.
    [[nodiscard]] bool hasTransformFeedback() const { return transformFeedback; }

private:
    EngineModel::PropertyName technicName;
    std::vector<CommandSlot> commands;
    bool transformFeedback = false;

    const EngineModel::Material* material;
    std::uint64_t materialRevision;
    const RenderProgramCache* program = nullptr; // null: none that could draw
    std::uint64_t linkGeneration = 0;
    std::uint64_t recallCount;
};

} // namespace Mirath::GraphicsEngine
