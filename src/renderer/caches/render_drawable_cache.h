#pragma once

// The render cache of a drawable: its material and geometry turned into lists of commands, one or more for
// each technic, which drawing replays without looking anything up. Render thread, context current.

#include "core/system/bounding_box.h"
#include "renderer/caches/render_cache.h"
#include "renderer/commands/render_command.h"

#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace Mirath::EngineModel {
class Drawable;
class Material;
class Texture2DVideoProperty;
class TextureAttachment;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class BoundsOverlay;
class RenderProgramCache;

class RenderDrawableCache final : public RenderCacheMix<> {
public:
    RenderDrawableCache(RenderOpenGL& render, EngineModel::Drawable& drawable);
    ~RenderDrawableCache() override;

    void validate(RenderOpenGL& render) override;
    void forgetObjects() override;
    void release(RenderOpenGL& render) override;
    void onDetach() override;

    // Replays the lists of the current camera's technic. `dirtyTracking` and `showDirtyBoxes` are the
    // renderer's settings for this frame, both off in a frame that is not for the window.
    void draw(RenderOpenGL& render, bool dirtyTracking, bool showDirtyBoxes);

    // Null once the drawable let go of this cache.
    [[nodiscard]] EngineModel::Drawable* getDrawable() const { return drawable; }

    // What the drawable samples, in all of its technics; the renderer refreshes these before it draws.
    [[nodiscard]] std::span<EngineModel::TextureAttachment* const> getAttachments(RenderOpenGL& render);
    [[nodiscard]] std::span<EngineModel::Texture2DVideoProperty* const>
    getVideoTextures(RenderOpenGL& render);

    // Whether something changed that has not been drawn on the window yet.
    [[nodiscard]] bool isDirty() const;

    // Once for each frame of the window in which the drawable is drawn: takes over the technics that the
    // drawable says have changed and settles whether it counts as changed in that frame.
    void markDamage(std::uint64_t frame);
    [[nodiscard]] bool isChangedIn(std::uint64_t frame) const {
        return damageFrame == frame && changedInFrame;
    }

private:
    using CommandList = std::vector<std::unique_ptr<RenderCommand>>;

    void mergeChangedTechnics();

    EngineModel::Drawable* drawable;
    std::unordered_map<std::string, std::vector<CommandList>> commandLists; // by technic, in drawing order
    std::vector<EngineModel::TextureAttachment*> attachments;
    std::vector<EngineModel::Texture2DVideoProperty*> videoTextures;
    std::unordered_set<std::string> changedTechnics; // changed and not drawn on the window since
    bool rebuilt = true;                             // validated and not drawn on the window since
    System::SmartPtr<BoundsOverlay> boundsOverlay;   // made when it is first shown

    std::uint64_t damageFrame = 0; // the last window frame that drew it; 0 is none yet
    bool changedInFrame = false;
};

template <>
struct CacheOf<EngineModel::Drawable> : CacheKind<RenderDrawableCache> {};

} // namespace Mirath::GraphicsEngine
