#pragma once

// The render side of an image layer, which owns it: one texture on the unit square or on a nine-patch's grid,
// drawn with a program that is generated for its material. Used under the model lock.

#include "image/nine_patch_info.h"
#include "ui/visual_layers/visual_layer.h"

#include <memory>

namespace Mirath::UIEngine {

class VisualLayerImage : public VisualLayer, private ImageInvalidator {
public:
    VisualLayerImage();

    // An empty pointer removes the picture. Throws, and changes nothing, for what is no 2D texture.
    void update(const SmartPtr<Property>& property);
    // Takes the buffer away from the caller. An empty one removes the picture.
    void update(SmartPtr<EngineModel::GraphicBuffer>& buffer, const Image::NinePatchInfo& description);
    using VisualLayer::update;

    void synchronize() override;
    void takeValues(const LayerValues& values, uint32_t changed) override;
    [[nodiscard]] SmartPtr<Property> makeDefaultProperty(const std::string& name) const override;
    SmartPtr<Group>& getGroupNode() override;

    [[nodiscard]] virtual bool hasTexture() const { return textureSet; }
    [[nodiscard]] virtual SmartPtr<Geometry> createGeometry();

protected:
    void createMaterial() override;
    void startAnew() override;
    void onTextureRectChanged() override;
    bool onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value) override;
    [[nodiscard]] SmartPtr<Geometry> getGeometryWithoutGenerator() override { return createGeometry(); }

private:
    // A default property that the material has yet to get when it is `changed`.
    template <typename T>
    struct ImageValue {
        T value;
        bool changed = false;
    };

    // Calls `use` with each, its place, and the member of LayerValues that it follows.
    template <typename Self, typename Use>
    static void forEachImageValue(Self& layer, Use use);

    // A picture whose edges keep their size.
    struct NinePatch {
        Image::NinePatchInfo description;
        Vector2f bufferSize;
        SmartPtr<Geometry> grid; // until the size changes
        Vector2f gridSize;
    };

    void applyGeometry();
    void applyPicture();
    void installTexture();
    void applyImageValues();

    // Between the application's texture, which the UI thread writes, and the drawn one, which the renderer
    // reads. One that is not copyable is all three. A nine-patch's is the layer's own.
    SmartPtr<Property> texture;
    bool textureSet = false;
    ImageValue<int> blendMode{2};
    ImageValue<bool> premultiplied{false};
    ImageValue<bool> alphaBlendEnabled{true};
    ImageValue<Vector4f> color{{1, 1, 1, 1}};
    std::unique_ptr<NinePatch> ninePatch; // null for other pictures
};

} // namespace Mirath::UIEngine
