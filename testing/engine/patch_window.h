/*
 * Tessellates the patches, draws the mesh through a GeometryWindow and compares the result with an
 * expected picture pixel by pixel. The constructor sets the transformation that places the glyph;
 * covers calls draw and then lets small differences pass with isNearOutline and isInSeam. A pixel
 * is judged by its red byte, which is 0 for ink.
 */
#pragma once

// Draws the patches of a glyph finely, at 256 pixels to an em of 2048 units, and holds them against a
// picture.

#include "scene_model/geometry/geometry_holder.h"
#include "testing/engine/geometry_window.h"
#include "ui/geometry/glyphs/glyph_mesh.h"

#include <cstdlib>

namespace zel_testing {

class PatchWindow {
public:
    static constexpr int size = 352;
    static constexpr int originX = 32;
    static constexpr int originY = 272; // from the top
    // 12.5: in the coordinates of the patches an em is 20.48 long, a hundredth of its units.
    static constexpr float pixelsPerUnit = 256 / 20.48F;

    PatchWindow() {
        // Scales first, then shifts, both as shares of the window, since the unit square fills it.
        // y keeps its direction here.
        window.setTransformation(
            Mirath::Math::translation({float(originX) / size, float(originY) / size, 0}) *
            Mirath::Math::scaling({pixelsPerUnit / size, pixelsPerUnit / size, 1}));
    }

    // Unlike the matrix above, this turns y round: (2, 4) becomes (57, 222).
    [[nodiscard]] static Mirath::Math::Vector2f toPixels(const Mirath::Math::Vector2f& point) {
        return {originX + point.x * pixelsPerUnit, originY - point.y * pixelsPerUnit};
    }

    [[nodiscard]] Picture draw(const Mirath::Morphing::SurfaceList& patches) {
        const Mirath::UIEngine::GlyphMesh mesh = Mirath::UIEngine::tessellateGlyphSurfaces(patches, 8, 8);
        const Mirath::System::SmartPtr<Mirath::EngineModel::GeometryHolder> geometry(
            new Mirath::EngineModel::GeometryHolder(mesh.buffers.indices));
        geometry->addBuffer("QEPositions", mesh.buffers.positions);
        return window.draw(geometry);
    }

    // Except within 2 pixels of the expected outline, and for lone pixels in the seams between patches.
    [[nodiscard]] testing::AssertionResult covers(const Mirath::Morphing::SurfaceList& patches,
                                                  const Picture& expected) {
        const Picture drawn = draw(patches);
        const uint8_t* const wanted = expected.rgba.data();
        const uint8_t* const got = drawn.rgba.data();
        for (int y = 0; y < size; ++y) {
            // The index of the pixel's red byte: 4 * 352 + 8 = 1416 at (2, 1).
            for (int x = 0, red = 4 * y * size; x < size; ++x, red += 4) {
                // The outline is looked for in the expected picture, seams in the drawn one. So a
                // seam can excuse missing ink, but not ink where paper was expected.
                if (wanted[red] != got[red] && !isNearOutline(wanted, x, y) && !isInSeam(got, x, y))
                    return samePicture(expected, drawn) << " first at " << x << ", " << y;
            }
        }
        return testing::AssertionSuccess();
    }

private:
    // Places outside the picture count as paper, so callers may ask for neighbours beyond the
    // border.
    static bool isInk(const uint8_t* rgba, int x, int y) {
        return x >= 0 && x < size && y >= 0 && y < size && rgba[4 * (y * size + x)] == 0;
    }

    static bool isNearOutline(const uint8_t* rgba, int x, int y) {
        for (int row = y - 2; row <= y + 2; ++row)
            for (int column = x - 2; column <= x + 2; ++column)
                if (isInk(rgba, column, row) != isInk(rgba, x, y))
                    return true;
        return false;
    }

    // Ink must touch the pixel on two opposite sides, so a gap two pixels wide is not excused.
    static bool isInSeam(const uint8_t* rgba, int x, int y) {
        return !isInk(rgba, x, y) && ((isInk(rgba, x - 1, y) && isInk(rgba, x + 1, y)) ||
                                      (isInk(rgba, x, y - 1) && isInk(rgba, x, y + 1)));
    }

    GeometryWindow window{size, size};
};

} // namespace zel_testing
