#pragma once

// Keeps the outline of the filled part of the bin, the skyline, and puts each rectangle as low as the outline
// allows. Gaps below a rectangle and removed rectangles go to a list of free rectangles, which is tried
// first; the skyline itself never sinks. Rectangles are not turned.

#include "scene_model/textures/rectangle_packer.h"

#include <cstddef>
#include <optional>
#include <vector>

namespace Mirath::EngineModel {

class SkylineBinPacker : public RectanglePacker {
public:
    // Throws for a side above 32767.
    SkylineBinPacker(uint16_t binWidth, uint16_t binHeight);

    [[nodiscard]] uint32_t getUsedArea() const override { return usedArea; }
    [[nodiscard]] float getOccupancy() const override;
    [[nodiscard]] Rect insert(const Size& size) override;
    void remove(const Rect& rect) override;
    void clear() override;

private:
    struct Node {
        int16_t x;
        int16_t y;
        int16_t width;
    };

    // Two settled rectangles are known not to share an edge. One that is new or has grown is not settled.
    struct FreeRect {
        Rect rect;
        bool settled = false;
        bool absorbed = false; // only during a merge
    };

    [[nodiscard]] std::optional<Rect> insertIntoWaste(const Size& size);
    [[nodiscard]] std::optional<Rect> insertOnSkyline(const Size& size);
    // How low the rectangle can lie with its left edge at the node's.
    [[nodiscard]] std::optional<int32_t> findLevel(std::size_t index, const Size& size) const;
    void splitFreeRectangle(const Rect& free, const Size& size);
    void addSkylineLevel(std::size_t index, const Rect& rect);
    void addWaste(std::size_t index, const Rect& rect);
    void cutCoveredNodes(std::size_t index);
    void mergeSkyline();
    void mergeWaste();
    // The first later rectangle that can join a settled one; the list's size when there is none.
    [[nodiscard]] std::size_t findUnsettledPartner(std::size_t index) const;

    const uint16_t binWidth;
    const uint16_t binHeight;
    uint32_t usedArea = 0;
    std::vector<Node> skyline; // left to right, without gaps
    std::vector<Rect> wasteUsed;
    std::vector<FreeRect> wasteFree;
    std::vector<std::size_t> unsettled; // places in wasteFree when a merge began; kept for its memory
};

class SkylineBinPackerFactory : public RectanglePackerFactory {
public:
    [[nodiscard]] RectanglePacker* createRectanglePacker(uint16_t binWidth, uint16_t binHeight) override {
        return new SkylineBinPacker(binWidth, binHeight);
    }
};

} // namespace Mirath::EngineModel
