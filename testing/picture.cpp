/*
 * Holds pixels as one array of channels, compares two such arrays, and leaves PNG files behind
 * when they do not match. samePicture checks the sizes before the channels; the difference is
 * drawn for equal sizes alone, as it walks both arrays with one index. The file names come from
 * the running test, so a second failure in the same test overwrites the files of the first.
 */
#include "testing/picture.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "testing/png_writer.h"

namespace zel_testing {

namespace {

std::filesystem::path fileOfCurrentTest(const char* kind) {
    std::string name = "picture";
    if (const auto* test = ::testing::UnitTest::GetInstance()->current_test_info())
        name = std::string(test->test_suite_name()) + "." + test->name();
    // Parameterized tests have slashes in their names, which would be taken for folders.
    std::ranges::replace(name, '/', '-');
    return std::filesystem::path(ZEL_PICTURE_FOLDER) / (name + "-" + kind + ".png");
}

// Equal channels are black; the smallest difference can be seen.
Picture difference(const Picture& expected, const Picture& actual) {
    Picture result(expected.width, expected.height, {0, 0, 0, 255});
    for (size_t i = 0; i < result.rgba.size(); ++i) {
        const int distance = std::abs(expected.rgba[i] - actual.rgba[i]);
        if (distance == 0)
            continue;
        const size_t channel = i % 4 == 3 ? i - 3 : i; // alpha shows as red
        // A distance of 1 gives 68; from 48 on the sum passes 255 and is cut.
        result.rgba[channel] = uint8_t(std::min(64 + distance * 4, 255));
    }
    return result;
}

} // namespace

Picture::Picture(int width, int height, Pixel color)
    : width(width), height(height), rgba(size_t(width) * height * 4) {
    for (size_t i = 0; i < rgba.size(); ++i)
        rgba[i] = color[i % 4];
}

Pixel Picture::at(int x, int y) const {
    const uint8_t* pixel = &rgba.at((size_t(y) * width + x) * 4);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

bool Picture::isAwayFromEdges(int x, int y) const {
    // Walks the 3 x 3 square row by row: 0 is the pixel up left, 4 the pixel itself.
    for (int i = 0; i < 9; ++i) {
        if (at(x + i % 3 - 1, y + i / 3 - 1) != at(x, y))
            return false;
    }
    return true;
}

void Picture::set(int x, int y, Pixel color) {
    std::ranges::copy(color, &rgba.at((size_t(y) * width + x) * 4));
}

::testing::AssertionResult samePicture(const Picture& expected, const Picture& actual, int tolerance) {
    const auto close = [tolerance](uint8_t a, uint8_t b) { return std::abs(a - b) <= tolerance; };
    const bool sameSize = expected.width == actual.width && expected.height == actual.height;
    if (sameSize && std::ranges::equal(expected.rgba, actual.rgba, close))
        return ::testing::AssertionSuccess();

    writePng(fileOfCurrentTest("expected"), expected);
    writePng(fileOfCurrentTest("actual"), actual);
    auto failure = ::testing::AssertionFailure();
    if (!sameSize)
        return failure << "the picture is " << actual.width << " x " << actual.height << ", expected "
                       << expected.width << " x " << expected.height;
    // Exists, since the comparison with the same tolerance has just failed.
    const size_t first = std::ranges::mismatch(expected.rgba, actual.rgba, close).in1 - expected.rgba.begin();
    writePng(fileOfCurrentTest("difference"), difference(expected, actual));
    // Four channels make a pixel: at a width of 10, channel 93 belongs to pixel 23, which is (3,
    // 2).
    return failure << "the pictures differ, first at (" << first / 4 % expected.width << ", "
                   << first / 4 / expected.width << "): see " << fileOfCurrentTest("difference");
}

} // namespace zel_testing
