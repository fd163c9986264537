#pragma once

// A window of its own for each of several surfaces, and pictures of one colour that they show.

#include "core/system/scope_exit.h"
#include "renderer/tests/quad_scene.h"
#include "renderer/tests/texel_buffer.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

#include <algorithm>

namespace zel_testing {

inline SmartPtr<GraphicBuffer> makeTexel(const Pixel& color) {
    const SmartPtr<TexelBuffer> texels(
        new TexelBuffer(1, 1, TexelBuffer::ColorConfig::RGBA, TexelBuffer::ColorConfig::Byte));
    std::ranges::copy(color, static_cast<uint8_t*>(texels->lock()));
    return texels;
}

inline SmartPtr<GraphicBufferTexture2DProperty> makePicture(const Pixel& color) {
    SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty);
    texture->setGraphicBuffer(makeTexel(color));
    return texture;
}

// A window whose context is current only while it is used, so that windows may end in any order.
struct Surface {
    Surface() { scene.window.context.makeDefaultCurrent(); }
    ~Surface() { scene.window.context.makeCurrent(); }

    auto use(auto action) {
        scene.window.context.makeCurrent();
        const Mirath::System::ScopeExit leave([this] { scene.window.context.makeDefaultCurrent(); });
        return action();
    }
    // What the window then shows at the first quad.
    Pixel draw() {
        return use([this] {
            scene.draw();
            return QuadScene::at(5, 5);
        });
    }

    SmartPtr<Quad> add(const SmartPtr<Material>& material, float x = 0) {
        const SmartPtr<Quad> quad = scene.addQuad(white, x, 0, 10, 10);
        quad->removeAllMaterials();
        quad->addMaterial(material);
        return quad;
    }

    QuadScene scene;
};

} // namespace zel_testing
