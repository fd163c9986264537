#pragma once

// What draws a layer through its filter passes. Below the layer's root node stand, in this order: a scene
// that draws the content into a texture, a scene for each pass but the last, which draws one texture into the
// other, and the last pass, which draws where the content would have been. Part of a layer that has passes;
// used on the thread that draws.

#include "ui/base/fwd.h"

#include <vector>

namespace Mirath::UIEngine {

class FilterChain {
public:
    using Geometry = EngineModel::Geometry;
    using Group = EngineModel::Group;
    using Passes = std::vector<SmartPtr<FilterPass>>;
    using Materials = std::vector<SmartPtr<Material>>;

    // What it has to know of its layer.
    struct Layer {
        Group& rootNode;
        const SmartPtr<Group>& groupNode;
        const SmartPtr<Geometry> shape;
        const Matrix4f contentTransformation;
        const Vector2f size;
        const Vector2i targetSize;
        const uint32_t options; // a FilterOptions::Code
        const float viewingDistance;
    };

    // Whether the present content pass will not do for `first`: static content is drawn once for each camera,
    // so a new texture needs a new one.
    [[nodiscard]] bool needsOtherContentPass(const FilterPass& first) const;
    void dropContentPass() { contentScene.reset(); }
    // `drawn` are the materials of the passes.
    void build(const Passes& passes, const Materials& drawn, const Layer& layer);

    void setShape(const SmartPtr<Geometry>& shape);
    // The material of the last pass; empty until one is built.
    [[nodiscard]] const SmartPtr<Material>& getOutput() const { return outputMaterial; }

private:
    using Camera = SmartPtr<EngineModel::Camera>;
    using Drawable = SmartPtr<EngineModel::Drawable>;
    using Target = SmartPtr<EngineModel::RenderTargetToTexture>;
    using Texture = SmartPtr<EngineModel::Texture2DAttachmentProperty>;

    void buildContentPass(const FilterPass& first, const Layer& layer);
    void buildPass(const Layer& layer);
    void buildOutput(const SmartPtr<Material>& pass, const Layer& layer);
    void prepareContentTarget(const FilterPass& first, const Layer& layer);
    void preparePassTargets(const Vector2i& size);
    void assignTargets(const Vector2i& size);

    SmartPtr<EngineModel::Scene> contentScene;
    Camera contentCamera;
    std::vector<Drawable> pictures; // one for each pass
    std::vector<Camera> cameras;    // of all passes but the last

    SmartPtr<Material> outputMaterial;

    Texture depthTexture;
    Texture texture0;
    Texture texture1;
    Target target0; // the content, into texture 0
    Target target1; // into texture 1
    Target target2; // into texture 0 again, without the depth texture
};

} // namespace Mirath::UIEngine
