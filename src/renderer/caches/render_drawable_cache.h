#pragma once

// The render cache of a drawable: its materials and geometry turned into lists of commands, one for each
// material, which drawing replays without looking anything up. Render thread, context current.

#include "renderer/batching/merge_source.h"
#include "renderer/caches/model_cache.h"
#include "renderer/commands/command_list.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/recording_epoch.h"

#include <forward_list>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Mirath::GraphicsEngine {

class BoundsOverlay;

class RenderDrawableCache final : public ModelCache<EngineModel::Drawable> {
public:
    RenderDrawableCache(RenderOpenGL& render, EngineModel::Drawable& drawable);
    ~RenderDrawableCache() override;

    // Does nothing without a current camera.
    void validate(RenderOpenGL& render) override {
        if (!isValid() || checkedEpoch != EngineModel::RecordingEpoch::get())
            check(render);
    }
    void forgetObjects() override;
    void release(RenderOpenGL& render) override;

    // Replays the lists of the current camera's technic. `dirtyTracking` and `showDirtyBoxes` are the
    // renderer's settings for this frame, both off in a frame that is not for the window.
    void draw(RenderOpenGL& render, bool dirtyTracking, bool showDirtyBoxes);

    // What was shown of that technic is no change any more. Drawing says so itself; whoever merges the
    // drawable into another one says it instead.
    void markDrawn(const std::string& technicName);
    // How the drawable can be merged with others. Gone when its commands are made anew.
    [[nodiscard]] const MergeSource& getMergeSource(const std::string& technicName);

    // For loops that look ahead.
    [[nodiscard]] std::span<const CommandList> getCommandLists() const { return commandLists; }
    [[nodiscard]] const MergeSource* getLastMergeSource() const {
        return mergeSources.empty() ? nullptr : &mergeSources.front();
    }

    // Null once the drawable let go of this cache.
    [[nodiscard]] EngineModel::Drawable* getDrawable() const { return model; }

    // What the drawable samples, in all of its technics; the renderer refreshes these before it draws. Null
    // when there is nothing to refresh, as mostly.
    [[nodiscard]] const SampledTextures* getSampledTextures(RenderOpenGL& render) {
        validate(render);
        return sampled.get();
    }

    // Whether something changed that has not been drawn on the window yet.
    [[nodiscard]] bool isDirty() const { return rebuilt || hasChanged(); }

    // For each camera that draws it in a frame of the window: takes over the technics that the drawable says
    // have changed and settles whether it counts as changed in that frame. A technic that no camera draws
    // changes nothing on the window.
    void markDamage(std::uint64_t frame, const std::string& technicName);
    [[nodiscard]] bool isChangedIn(std::uint64_t frame) const {
        return damageFrame == frame && changedInFrame;
    }

private:
    void check(RenderOpenGL& render);
    void build(RenderOpenGL& render);
    void addList(CommandList list);
    void discardLists();
    [[nodiscard]] bool isUpToDate() const;
    [[nodiscard]] bool haveBuffersTradedCaches();
    [[nodiscard]] bool hasChanged() const { return !changedTechnics.empty() || hasNewContent(); }
    [[nodiscard]] bool hasNewContent() const;
    void replay(RenderOpenGL& render, const std::string& technicName) const;
    void drawBounds(RenderOpenGL& render);

    // What every frame reads comes first.
    std::uint64_t checkedEpoch = 0;                 // in which the lists were last held against the model
    std::vector<CommandList> commandLists;          // in drawing order
    std::unique_ptr<const SampledTextures> sampled; // null: none
    std::uint64_t damageFrame = 0;                  // the last window frame that drew it; 0 is none yet
    bool changedInFrame = false;
    bool rebuilt = true;                                 // made anew and not drawn on the window since
    EngineModel::Drawable::TechnicNames changedTechnics; // changed and not drawn on the window since
    std::forward_list<MergeSource> mergeSources;         // one for each technic that was asked for

    // The lists name the caches of the geometry's buffers: these, when so many swaps had happened.
    std::vector<const EngineModel::Cache*> bufferCaches;
    std::uint64_t swapCount = 0;
    std::unique_ptr<BoundsOverlay> boundsOverlay; // made when it is first shown
};

template <>
struct CacheOf<EngineModel::Drawable> : CacheKind<RenderDrawableCache> {};

} // namespace Mirath::GraphicsEngine
