#pragma once

// A texture whose frames a surface renderer draws, and the weak reference through which that renderer reaches
// it: the texture keeps its renderer alive. On the UI thread; the matrix may also be set inside `onDraw`.

#include "api/render/render_callbacks.h"
#include "api/render/textures/texture_property.h"
#include "scene_model/textures/texture_2d_video_property.h"

#include <string>

namespace Qenx {

class Texture2DVideoProperty : public HandleOf<EngineModel::Texture2DVideoProperty, TextureProperty> {
public:
    // `name` is that of the uniform which receives the visible part of a frame.
    explicit Texture2DVideoProperty(const std::string& name)
        : HandleOf(makeHandleOfNew<Native>(name, defaultFilter, defaultFilter, defaultWrap, defaultWrap)) {}

    // Null for none.
    void setUpdater(SurfaceRenderer* renderer) {
        if (SurfaceRendererImpl* const adapter = SurfaceRenderer::getSurfaceRendererImpl(renderer))
            native().setUpdater(adapter->share<EngineModel::ExternalVideoTextureUpdaterInterface>());
        else
            native().setUpdater(nullptr);
    }
    void updateTextureMatrix(const Matrix4f& matrix) { native().updateTextureMatrix(matrix); }
    void textureUpdated() { native().textureUpdated(); }
};

class Texture2DVideoPropertyWeakRef {
public:
    explicit Texture2DVideoPropertyWeakRef(const Texture2DVideoProperty& property)
        : weak(toNative<EngineModel::Texture2DVideoProperty>(property)) {}

    // Both answer whether the texture was still there.
    bool textureUpdated() const {
        const auto texture = weak.lock();
        if (texture)
            texture->textureUpdated();
        return bool(texture);
    }
    bool updateTextureMatrix(const Matrix4f& matrix) const {
        const auto texture = weak.lock();
        if (texture)
            texture->updateTextureMatrix(matrix);
        return bool(texture);
    }

private:
    const Mirath::System::WeakPtr<EngineModel::Texture2DVideoProperty> weak;
};

} // namespace Qenx
