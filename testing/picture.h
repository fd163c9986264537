#pragma once

// Pictures that tests and demos look at: in memory, as files, and compared.

#include <array>
#include <cstdint>
#include <filesystem>
#include <gtest/gtest.h>
#include <vector>

namespace zel_testing {

using Pixel = std::array<uint8_t, 4>; // red, green, blue, alpha

struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> rgba; // the top row first

    Picture() = default;
    Picture(int width, int height, Pixel color = {});

    [[nodiscard]] Pixel at(int x, int y) const;
    void set(int x, int y, Pixel color);
    // Whether the eight pixels around this one have its colour.
    [[nodiscard]] bool isAwayFromEdges(int x, int y) const;

    bool operator==(const Picture&) const = default;
};

// For EXPECT_TRUE. Channels may differ by the tolerance. Otherwise the expected picture, the actual one and
// their difference are written as files named after the test, and the message says where.
[[nodiscard]] ::testing::AssertionResult samePicture(const Picture& expected, const Picture& actual,
                                                     int tolerance = 0);

} // namespace zel_testing
