/*
 * Holds the programs, textures and generators that layers share, so that a second stock can be
 * built which looks the same. Cells is the plain data behind a picture; CellTexture keeps a set
 * and brings it into its texture in one of three ways, while StretchedMesh keeps its factor.
 * Copying a SharedStock paints new textures from those cells and stretches a new mesh by that
 * factor. The two list getters name the objects in a fixed order, by which an object is matched
 * with its twin.
 */
#pragma once

// What layers show that has no value to clone: programs, textures and meshes. Textures and meshes change, and
// a copy shows the same with objects of its own.

#include "scene_model/geometry/buffer.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "testing/engine/geometry_contents.h"
#include "testing/engine/layer_contents.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/geometry/shapes/triangle_geometry_generator.h"
#include "ui/widget_layers/tests/tinted.h"

namespace Mirath::UIEngine {

// A picture of four by four cells, which change one by one.
struct Cells {
    static constexpr int perRow = 4;

    // The function points at these cells and reads the colours when it is called, so they have to
    // outlive it and stay in place. With a cell size of 4, pixel (9, 5) lies in column 9 / 4 = 2
    // and row 5 / 4 = 1, which gives index 1 * 4 + 2 = 6. Beyond the fourth cell the pattern
    // starts over.
    [[nodiscard]] Pattern getPattern(int cellSize) const {
        return [this, cellSize](int x, int y) {
            return colors[std::size_t(y / cellSize % perRow * perRow + x / cellSize % perRow)];
        };
    }

    std::array<Pixel, std::size_t(perRow) * perRow> colors{};
};

enum class TextureKind {
    Bitmap,
    Direct,       // written in place, which a patch that still waits would cover again
    PatchedDirect // never written in place
};

class CellTexture {
public:
    explicit CellTexture(TextureKind kind) : CellTexture(kind, {}) {}
    // Makes a new texture and paints it whole, so waiting patches of the other don't matter. A
    // vector that grows copies its elements this way too, so none may be added once get() has been
    // handed out.
    CellTexture(const CellTexture& other) : CellTexture(other.kind, other.cells) {}

    void paint(const Cells& newCells) {
        // Stored first, as write() and makeBuffer() both read the member.
        cells = newCells;
        if (kind == TextureKind::Direct)
            return write();
        const auto buffer = makeBuffer({0, 0}, side);
        // A Bitmap gets a whole new buffer, and a PatchedDirect gets one patch over all 16 by 16
        // pixels.
        if (kind == TextureKind::Bitmap)
            static_cast<EngineModel::GraphicBufferTexture2DProperty&>(*texture).setGraphicBuffer(buffer);
        else
            texture->addPatch({buffer, 0, 0, 0, 0, side, side});
    }

    void paint(std::size_t cell, Pixel color) {
        cells.colors[cell] = color;
        if (kind == TextureKind::Direct)
            return write();
        // Cell 6 starts at (2 * 4, 1 * 4) = (8, 4), and the patch covers the 4 by 4 pixels from
        // there. A Bitmap takes this way too.
        const Vector2i origin(int(cell) % Cells::perRow * cellSize, int(cell) / Cells::perRow * cellSize);
        texture->addPatch({makeBuffer(origin, cellSize), origin.x, origin.y, 0, 0, cellSize, cellSize});
    }

    [[nodiscard]] const SmartPtr<EngineModel::Texture2DProperty>& get() const { return texture; }

private:
    static constexpr int cellSize = 4;
    static constexpr int side = cellSize * Cells::perRow;

    CellTexture(TextureKind kind, const Cells& cells) : kind(kind), texture(makeTexture(kind)) {
        paint(cells);
    }

    static SmartPtr<EngineModel::Texture2DProperty> makeTexture(TextureKind kind) {
        using namespace EngineModel;
        if (kind == TextureKind::Bitmap)
            return make<GraphicBufferTexture2DProperty>();
        return make<Texture2DDirectProperty>(
            uint32_t(side), uint32_t(side), uint32_t(Image::ColorConfig::RGBA),
            uint32_t(Image::ColorConfig::Byte), TextureFilter::Linear, TextureFilter::Linear,
            TextureWrap::ClampToEdge, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge);
    }

    void write() {
        auto& direct = static_cast<EngineModel::Texture2DDirectProperty&>(*texture);
        // The memory is written only between lock() and unlock(), and the update is announced
        // last, when the picture is complete.
        fillRows(direct.lock(0).data, direct.getStride(), side, side, cells.getPattern(cellSize));
        direct.unlock(0);
        direct.textureUpdated();
    }

    // A square part of the picture.
    [[nodiscard]] SmartPtr<EngineModel::GraphicBuffer> makeBuffer(const Vector2i& origin, int width) const {
        const auto buffer = make<EngineModel::GraphicBufferRawMemory>(
            uint32_t(width), uint32_t(width), Image::ColorConfig::RGBA, Image::ColorConfig::Byte, 0U);
        // The temporary lock lasts to the end of this statement, so it is held while fillRows()
        // runs. The buffer counts its pixels from (0, 0), hence the shift by origin.
        fillRows(EngineModel::GraphicBufferLock(*buffer).get(), buffer->getRowSize(), width, width,
                 [&, pattern = cells.getPattern(cellSize)](int x, int y) {
                     return pattern(origin.x + x, origin.y + y);
                 });
        return buffer;
    }

    const TextureKind kind;
    const SmartPtr<EngineModel::Texture2DProperty> texture;
    Cells cells;
};

// Gives all its layers the one mesh, a disc that is stretched in place.
class StretchedMesh : public GeometryGenerator {
public:
    explicit StretchedMesh(float factor) { stretch(factor); }

    using GeometryGenerator::generate;
    // Ignores its arguments and returns the same object each time, so a later stretch() reaches
    // the layers that already have it.
    [[nodiscard]] SmartPtr<Geometry> generate(float, const SmartPtr<Geometry>&, float, float) override {
        return mesh;
    }
    [[nodiscard]] bool isBelongsToGeometry(const Vector2f&) override { return true; }

    void stretch(float newFactor) {
        factor = newFactor;
        auto& positions = dynamic_cast<EngineModel::VertexBuffer&>(*mesh->getBuffer("QEPositions"));
        {
            const auto lock = positions.lockData();
            // Starts from the first positions, so factors don't pile up: 0.5 and then 0.8 gives
            // 0.8 of the disc and not 0.4.
            std::ranges::transform(disc, static_cast<float*>(positions.getBuffer()),
                                   [newFactor](float at) { return at * newFactor; });
        }
        // Runs after the lock is released, and goes from the buffer to the mesh and then to the
        // generator.
        positions.invalidate();
        mesh->invalidate();
        notifyGeometryChanged();
    }
    [[nodiscard]] float getFactor() const { return factor; }

private:
    const SmartPtr<Geometry> mesh = CircleGeometryGenerator({0.5F, 0.5F}, 12, 0.5F).generate(1, {}, 1, 1);
    // Declared after mesh because it is read from it, and filled before the constructor body first
    // overwrites the positions.
    const std::vector<float> disc = zel_testing::getFloats(*mesh);
    float factor = 1;
};

// The copy constructor names only the members whose state changes. The others are built anew by
// their initialisers and come out alike.
struct SharedStock {
    SharedStock() = default;
    // With objects of its own.
    SharedStock(const SharedStock& other)
        : textures(other.textures), mesh(new StretchedMesh(other.mesh->getFactor())) {}

    // A new program or texture has to be listed here, or TreeCopy would clone it instead of
    // finding its twin.
    [[nodiscard]] std::vector<SmartPtr<Property>> getProperties() const {
        std::vector<SmartPtr<Property>> all{tinted.flat, tinted.filtering, textured, blending};
        for (const CellTexture& texture : textures)
            all.emplace_back(texture.get());
        return all;
    }
    // Null stands first, for layers without a generator.
    [[nodiscard]] std::vector<SmartPtr<GeometryGenerator>> getGenerators() const {
        return {{}, circle, triangle, mesh};
    }

    const Tinted tinted{};
    // The name own must match the property that SharedObjects sets.
    const SmartPtr<Property> textured =
        makeProgram("uniform sampler2D own;", "vec4(texture2D(own, at).rgb * tint.rgb, 0.8)");
    const SmartPtr<Property> blending =
        makeProgram("uniform sampler2D QETexture; uniform sampler2D own;",
                    "texture2D(QETexture, at) * 0.6 + texture2D(own, at) * tint * 0.4");
    std::vector<CellTexture> textures{CellTexture(TextureKind::Bitmap),
                                      CellTexture(TextureKind::PatchedDirect),
                                      CellTexture(TextureKind::Direct)};
    const SmartPtr<StretchedMesh> mesh{new StretchedMesh(1)};
    const SmartPtr<GeometryGenerator> circle = make<CircleGeometryGenerator>(Vector2f(0.5F, 0.5F), 12, 0.5F);
    const SmartPtr<GeometryGenerator> triangle =
        make<TriangleGeometryGenerator>(Vector2f(0, 0), Vector2f(1, 0.2F), Vector2f(0.3F, 1));
};

} // namespace Mirath::UIEngine
