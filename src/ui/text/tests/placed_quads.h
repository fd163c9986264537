/*
 * Turns vertex and index buffers into a flat, sorted list of rectangles that tests can compare
 * with plain numbers. Positions are stored as fractions of the label, so readQuads needs the
 * label's size to get pixels. Geometries and textures are parallel lists, and each quad takes the
 * texture at its geometry's index.
 */
#pragma once

// Reads the arranger's geometries back into quads.

#include "testing/engine/geometry_contents.h"
#include "ui/text/layout/text_arranger.h"

namespace Mirath::UIEngine {

struct PlacedQuad {
    std::array<int, 4> pixels; // left, top, right, bottom
    Math::Rectangle textureCoords;
    Math::Vector4f color;
    // Not owned: valid only while the label keeps its textures.
    const EngineModel::TextureProperty* texture;
};

// Through the indices, and sorted by their bottom edges, then from left to right.
inline std::vector<PlacedQuad> readQuads(const TextArranger::Geometries& geometries,
                                         const TextArranger::Textures& textures, const Math::Vector2f& size) {
    using namespace zel_testing;
    std::vector<PlacedQuad> quads;
    for (std::size_t g = 0; g < geometries.size(); ++g) {
        const auto positions = getElements<Math::Vector2f>(getVertexBuffer(*geometries[g]));
        const auto coords = getElements<Math::Vector2f>(getVertexBuffer(*geometries[g], "QETextureCoords"));
        const auto colors = getElements<Math::Vector4f>(getVertexBuffer(*geometries[g], "QEColors"));
        const std::vector<uint32_t> indices = getIndices(*geometries[g]->getIndexBuffer());
        const auto round = [](float value) { return int(std::lround(value)); };
        // Six indices make a quad. The first and fifth must name its left top and right bottom
        // corners; the colour is read from the latter alone.
        for (std::size_t i = 0; i < indices.size(); i += 6) {
            const uint32_t first = indices[i];
            const uint32_t last = indices[i + 4];
            quads.push_back({{round(positions.at(first).x * size.x), round(positions[first].y * size.y),
                              round(positions.at(last).x * size.x), round(positions[last].y * size.y)},
                             {coords[first].x, coords[first].y, coords[last].x, coords[last].y},
                             colors[last],
                             textures.at(g).get()});
        }
    }
    std::ranges::sort(quads, {},
                      [](const PlacedQuad& quad) { return std::pair(quad.pixels[3], quad.pixels[0]); });
    return quads;
}

} // namespace Mirath::UIEngine
