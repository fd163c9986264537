#pragma once

// The render side of a video layer, which owns it: an external texture that the application's updater fills
// with the frames of its producer. Used under the model lock.

#include "core/runtime/thread_key.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "ui/visual_layers/visual_layer.h"

#include <optional>

namespace Mirath::UIEngine {

// Its frame aspect stands for a new frame.
class VisualLayerVideo : public VisualLayer, public FrameInvalidator, public ExternalRenderInvalidator {
public:
    using Updater = EngineModel::ExternalVideoTextureUpdaterInterface;

    VisualLayerVideo();
    ~VisualLayerVideo() override;

    // Holds a reference for as long as it may be called.
    void setUpdater(Updater* newUpdater);
    // At once on the thread that draws, where an updater reports the matrix of the frame that it latches;
    // from others with the next synchronisation.
    void updateTextureMatrix(const Matrix4f& matrix);

    void synchronize() override;
    SmartPtr<Group>& getGroupNode() override;

protected:
    void createMaterial() override;
    void startAnew() override;

private:
    void leaveTexture();

    SmartPtr<Updater> updater;
    SmartPtr<EngineModel::Texture2DVideoProperty> videoTexture;
    std::optional<Matrix4f> pendingMatrix;
    std::optional<Runtime::ThreadKey> drawingThread; // that of the last synchronisation
};

} // namespace Mirath::UIEngine
