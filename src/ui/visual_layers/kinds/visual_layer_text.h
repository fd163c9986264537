#pragma once

// The render side of a text layer. A push shapes the text into glyphs of the visual logic's atlas;
// `synchronize` lays them out and makes one drawable for each atlas texture. Owner and threads as for
// VisualLayer.

#include "core/system/color.h"
#include "scene_model/properties/typed_property.h"
#include "ui/text/layout/text_arranger.h"
#include "ui/visual_layers/kinds/shaped_text.h"
#include "ui/visual_layers/visual_layer.h"

#include <string>
#include <vector>

namespace Mirath::UIEngine {

class VisualLayerText : public VisualLayer {
public:
    VisualLayerText();
    ~VisualLayerText() override;

    // visual_layer_text.cpp. An unchanged value marks nothing.
    // Does nothing without a visual logic. When shaping throws, the text stays what it was.
    void setText(const std::string& newText, const SmartPtr<Typeface>& typeface,
                 const ShadowDescriptor& newShadow, float newTextSize);
    void setTextColor(const Image::Color& color);
    // 0 is no limit.
    void setMaxLinesCount(uint64_t count);
    void setSelectionTextColor(const Vector4f& color);
    void setSelectionBackgroundColor(const Vector4f& color);
    // In UTF-16 units of the text as it was set.
    void setTextSelection(uint64_t start, uint64_t count);
    void setTextGravity(uint32_t newGravity);

    void synchronize() override;
    SmartPtr<Group>& getGroupNode() override;

protected:
    void createMaterial() override;
    void startAnew() override;
    bool onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value) override;
    [[nodiscard]] virtual SmartPtr<Geometry> getDefaultGeometry();

    // visual_layer_text_nodes.cpp
    void updateAlphaBlending() override;
    void applyCameraVisibilityMask() override;
    void applyContentStencil() override;
    using VisualLayer::applyContentStencil;

private:
    using Drawables = std::vector<SmartPtr<Drawable>>;

    template <typename T>
    void change(T& field, const T& value, bool& changed);
    void mark(bool& changed);
    void updateArranger();

    // visual_layer_text_nodes.cpp
    void rebuildTextNodes();
    void createGlyphDrawables(const TextArranger::Geometries& geometries,
                              const TextArranger::Textures& textures, const SmartPtr<Property>& alphaBlend,
                              Drawables& list);
    void showSelection();
    const SmartPtr<UIMaterial>& getSelectionMaterial();
    void applyBatchingGroups();

    const SmartPtr<Group> textGroup; // the shadows, the glyphs, the highlight
    TextArranger arranger;
    Image::Color textColor{0xFF000000};
    std::string text;
    float textSize = 0;
    uint32_t typefaceHandle = 0;
    GlyphFontMetrics fontMetrics;
    ShapedText glyphs;
    ShadowDescriptor shadow;
    bool textChanged = false; // this and the like wait for the arranger
    uint64_t maxLinesCount = 1;
    bool maxLinesCountChanged = false;
    Vector4f selectionTextColor{0, 0, 0, 1};
    Vector4f selectionBackgroundColor{0, 0, 1, 0.5F};
    bool textColorChanged = false;
    bool selectionTextColorChanged = false;
    bool selectionBackgroundColorChanged = false;
    uint64_t selectionStart = 0;
    uint64_t selectionCount = 0;
    bool selectionChanged = false;
    uint32_t gravity = 0;
    bool gravityChanged = false;
    SmartPtr<Drawable> selectionDrawable;
    SmartPtr<UIMaterial> selectionMaterial;
    SmartPtr<EngineModel::TypedPropertyHolder<float>> glyphOpacity; // all glyph materials share it
    Drawables shadowDrawables;
    Drawables textDrawables;
    bool batchingDirty = true;
};

} // namespace Mirath::UIEngine
