// A window of which only the changed part is drawn again looks as if all of it were: one scene lives
// several times, and the first time it is drawn whole. For other scenes:
//     renderer_tests --gtest_filter='PartialRedraw.*' --gtest_random_seed=N

#include "renderer/tests/living_scene.h"

#include <gtest/gtest.h>

using namespace zel_testing;

TEST(PartialRedraw, looksAsIfAllWereDrawn) {
    constexpr int frameCount = 1000;
    const auto seed = unsigned(GTEST_FLAG_GET(random_seed));
    std::vector<std::vector<Picture>> expected;
    {
        LivingScene scene(seed, {"drawn whole", true, 1});
        for (int frame = 0; frame < frameCount; ++frame)
            expected.push_back(scene.liveOn());
    }
    constexpr Platform platforms[] = {{"buffers of known ages", false, Platform::variable},
                                      {"one buffer", false, 1},
                                      {"two buffers", false, 2},
                                      {"three buffers", false, 3}};
    for (const Platform& platform : platforms) {
        LivingScene scene(seed, platform);
        for (std::size_t frame = 0; frame < frameCount; ++frame) {
            const std::vector<Picture> pictures = scene.liveOn();
            for (std::size_t i = 0; i < pictures.size(); ++i)
                ASSERT_TRUE(samePicture(expected[frame][i], pictures[i]))
                    << "seed " << seed << ", frame " << frame << ", picture " << i << ", "
                    << scene.describe();
        }
    }
}
