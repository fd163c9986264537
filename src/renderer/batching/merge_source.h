#pragma once

// What merging needs to know of one drawable, as the cameras of one technic see it. Found once for each set
// of the drawable's commands and forgotten with them: its plain pointers hold as long as theirs. Render
// thread.

#include "core/math/vector.h"
#include "core/system/smart_ptr.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::EngineModel {
class BatchingGroupProperty;
class CullFaceProperty;
class Drawable;
class Geometry;
class IndexBuffer;
class Material;
class Property;
class SolidBufferStrategy;
class StencilProperty;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

// The vertex attributes that merged geometry has room for.
struct MergedAttribute {
    enum Code : std::size_t { Positions, TextureCoords, Colors, Count };

    const std::string& name;
    std::size_t components;
};
extern const std::array<MergedAttribute, MergedAttribute::Count> mergedAttributes;

class MergeSource {
public:
    // Floats at equal distances.
    struct Attribute {
        System::SmartPtr<EngineModel::SolidBufferStrategy> block; // empty: the drawable does not have it
        std::size_t offset = 0;
        std::size_t stride = 0;
        std::size_t components = 0;
    };

    // What the loops of each frame compare, so that they need not come back to the source.
    struct Outline {
        std::uint64_t serial = 0;   // tells this source from a later one at the same address
        std::uint64_t revision = 0; // grows when the application changes the contents of a buffer
        std::size_t vertexCount = 0;
        unsigned attributeSet = 0; // a bit for each that it has
        bool isTextured = false;
    };

    MergeSource(const EngineModel::Drawable& drawable, const std::string& technicName);

    // Whether the application wants it merged, which it may change from frame to frame, and it can be.
    [[nodiscard]] bool isMergeable() const;
    [[nodiscard]] std::uint32_t getGroupId() const;
    [[nodiscard]] Outline getOutline() const;
    // Whether both show the same part of the same textures. Most share the rectangle that says which.
    [[nodiscard]] bool hasTexturesOf(const MergeSource& other) const {
        return material == other.material ||
               (textures == other.textures &&
                (textureRect == other.textureRect || *textureRect == *other.textureRect));
    }
    // Ahead of the questions above, and the second some time after the first.
    void prefetchSelf() const;
    void prefetchModel() const;

    [[nodiscard]] const std::string& getTechnicName() const { return technicName; }
    [[nodiscard]] const EngineModel::Material* getMaterial() const { return material; }
    [[nodiscard]] const Attribute& getAttribute(std::size_t code) const { return attributes[code]; }

    // The vertices that it takes when each triangle has its own.
    [[nodiscard]] std::size_t getVertexCount() const { return triangleCount * 3; }
    // For each of them the place in the drawable's buffers, in drawing order; `nowhere` for indices that are
    // missing.
    void listVertices(std::vector<std::uint32_t>& places) const;
    static constexpr std::uint32_t nowhere = ~std::uint32_t(0);

private:
    void drawOutline();
    void readMaterial(const EngineModel::Drawable& drawable);
    void readGeometry(const EngineModel::Geometry& geometry);
    [[nodiscard]] bool readAttributes(const EngineModel::Geometry& geometry);
    [[nodiscard]] std::size_t getElement(std::size_t vertex) const;
    [[nodiscard]] bool isQuadStrip() const { return isStrip && triangleCount == 2; }

    static constexpr Math::Vector4f wholeTexture{0, 0, 1, 1};

    // What every frame reads comes first.
    std::string technicName;
    const EngineModel::BatchingGroupProperty* group = nullptr;
    const EngineModel::CullFaceProperty* culling = nullptr;
    const EngineModel::StencilProperty* stencil = nullptr;
    std::size_t triangleCount = 0; // 0 also for what can't be merged
    Outline outline;               // without its revision
    std::array<const EngineModel::SolidBufferStrategy*, MergedAttribute::Count + 1>
        blocks{}; // with the indices

    bool isStrip = false;
    EngineModel::Material* material = nullptr;                                  // the only one of the technic
    std::vector<std::pair<std::string, const EngineModel::Property*>> textures; // by name
    const Math::Vector4f* textureRect = &wholeTexture;                          // the part of them that shows
    std::array<Attribute, MergedAttribute::Count> attributes;
    System::SmartPtr<EngineModel::IndexBuffer> indices;
};

} // namespace Mirath::GraphicsEngine
