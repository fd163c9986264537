#pragma once

// A Java bitmap as a rectangle over a surface's frame. The surface's link to its frame-rate indicator owns it
// and uses it on the thread that draws, under the model lock.

#include "api/base/value_types.h"
#include "api/render/handles.h"
#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"
#include "scene_model/nodes/group.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

namespace Qenx {

class FpsOverlay {
public:
    explicit FpsOverlay(float opacity);

    // In the surface's pixels. Makes a new bitmap only for another size.
    void place(const Vector2f& position, const Vector2f& size);
    // These two need a `place` before them.
    [[nodiscard]] Mirath::Runtime::JavaMachine::SharedLocalRef getBitmap() const {
        return buffer->getBitmap();
    }
    void showBitmap() { texture->setGraphicBuffer(buffer); }

    [[nodiscard]] const SmartPtr<EngineModel::Group>& getNode() const { return node; }

private:
    const SmartPtr<EngineModel::Group> node{new EngineModel::Group};
    const SmartPtr<EngineModel::GraphicBufferTexture2DProperty> texture{
        new EngineModel::GraphicBufferTexture2DProperty};
    SmartPtr<EngineModel::GraphicBufferOnBitmap> buffer;
    Vector2i bufferSize; // as it was asked for
};

} // namespace Qenx
