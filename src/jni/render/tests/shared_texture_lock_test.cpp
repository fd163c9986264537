/*
 * Checks that a shared texture gives its pixel lock back when the callback answers null or throws,
 * and that a lock refused by the platform is reported.
 */
#include "api/render/textures/shared_texture_property.h"
#include "platform/graphic_buffer/faults.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <stdexcept>

using Qenx::SharedTextureProperty;

TEST(SharedTextureLock, isNeitherFakedNorKeptWhenItFails) {
    SharedTextureProperty texture(4, 4, SharedTextureProperty::RGBA, SharedTextureProperty::Byte);
    EXPECT_EQ(texture.getBufferAndLock([](auto) { return nullptr; }), nullptr);
    EXPECT_THROW(
        static_cast<void>(texture.getBufferAndLock([](auto) -> jobject { throw std::length_error(""); })),
        std::length_error);

    // Only the first lock asks the platform: one that was kept above would succeed here.
    platform::graphicBufferFaults().lockFails = true;
    // The same refusal shows in two ways: a null address here, an exception with a message below.
    EXPECT_EQ(texture.lockNative(), nullptr);
    EXPECT_EQ(Mirath::System::refusalOf(
                  [&] { static_cast<void>(texture.getBufferAndLock([](auto) { return nullptr; })); }),
              "SharedTextureProperty::getBufferAndLock(): can not lock the pixels");
    // The switch outlives this test. EXPECT does not stop at a failure, so this line is still
    // reached.
    platform::graphicBufferFaults().lockFails = false;
}
