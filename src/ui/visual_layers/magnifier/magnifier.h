#pragma once

// A lens: one quad of its mask's size, which shows the part of a texture around a point enlarged. Positions
// are pixels of the source. The visual logic owns it, and uses it under the model lock.

#include "ui/visual_layers/magnifier/magnifier_info.h"
#include "ui/visual_layers/magnifier/material_magnifier.h"

#include <string>

namespace Mirath::UIEngine {

class Magnifier {
public:
    // Who made the mask's pixels.
    enum MaskState : uint32_t { Given = 0, Filled = 1 };

    explicit Magnifier(const MagnifierConfiguration& configuration);
    Magnifier(const Magnifier&) = delete;
    // Takes the other's measures and shares its nodes; images, shader names and clamping stay its own.
    Magnifier& operator=(const Magnifier& other);
    ~Magnifier();

    // The quad stays where it is until the next `update`.
    void configure(const MagnifierConfiguration& configuration);
    [[nodiscard]] const SmartPtr<EngineModel::Group>& getRootNode() const { return rootNode; }

    // These three end with `update`. Only the first writes the material's "offset".
    void setSourceSize(const Vector2f& newSourceSize);
    void setPosition(const Vector2f& point);
    void refresh() { update(); }
    // Places the quad, and tells the material which part of the source it shows.
    void update();
    // Puts the quad at the origin.
    void applyBaseTransformation();

    void setTexture(const MaterialMagnifier::Texture& source) { material->setTexture(source); }
    // An empty pointer stands for one transparent pixel.
    void setImage(const SmartPtr<Image::Image>& picture);
    // An empty pointer stands for a filled mask of the lens's size.
    void setMask(const SmartPtr<Image::Image>& picture);
    [[nodiscard]] bool hasArea() const { return mask->getPixelsCount() != 0; }
    // Both fill an RGBA mask; the first only one that was filled before.
    void refreshMask();
    void clearMask();
    [[nodiscard]] uint32_t getMaskState() const { return maskState; }
    // Makes a new program, unless a name is empty.
    void updateProgram();

    void setZoom(float value);
    [[nodiscard]] float getZoom() const { return zoom; }

    // These only store.
    void setSize(const Vector2f& value) { size = value; }
    [[nodiscard]] const Vector2f& getSize() const { return size; }
    void setAnchor(const Vector2f& value) { anchor = value; }
    [[nodiscard]] const Vector2f& getAnchor() const { return anchor; }
    void setContentOffset(const Vector2f& value) { contentOffset = value; }
    [[nodiscard]] const Vector2f& getContentOffset() const { return contentOffset; }
    void setLensOffset(const Vector2f& value) { lensOffset = value; }
    [[nodiscard]] const Vector2f& getLensOffset() const { return lensOffset; }
    void setVertexShaderName(const std::string& name) { vertexShaderName = name; }
    void setFragmentShaderName(const std::string& name) { fragmentShaderName = name; }
    void enable() { enabled = true; }
    void disable() { enabled = false; }
    void setEnabled(bool value) { enabled = value; }
    [[nodiscard]] bool isEnabled() const { return enabled; }
    void setClampToSurface(bool value) { clampToSurface = value; }
    [[nodiscard]] bool isClampedToSurface() const { return clampToSurface; }

private:
    void placeQuad(const Matrix4f& origin);

    Vector2f sourceSize;
    Vector2f size;
    Vector2f anchor;
    Vector2f contentOffset;
    float zoom = 1;
    Vector2f lensOffset;
    Vector4f textureRect;
    Vector2f maskSize;
    Vector2f position;
    SmartPtr<Image::Image> mask;
    SmartPtr<Image::Image> image;
    Matrix4f transformation = Matrix4f::identity();
    Matrix4f baseTransformation = Matrix4f::identity();
    bool enabled = false;
    bool clampToSurface = false;
    MaskState maskState = Filled;
    std::string vertexShaderName;
    std::string fragmentShaderName;
    SmartPtr<EngineModel::Group> rootNode;
    SmartPtr<EngineModel::Drawable> drawable;
    SmartPtr<MaterialMagnifier> material;
};

// The last step of a frame's synchronisation: brings the lens into line with the request. While it is shown
// it is the last child of `scene`, with a new picture of `source`; when this throws, it is not shown.
void syncMagnifier(Magnifier& lens, MagnifierInfo& request, VisualLogic& logic, VisualLayer* source,
                   EngineModel::Group& scene);

} // namespace Mirath::UIEngine
