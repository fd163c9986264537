/*
 * Checks how two invalidators share one mask, by writing a letter for each hook that runs.
 */
#include "ui/base/property_invalidator.h"

#include <gtest/gtest.h>

#include <string>

namespace Mirath::UIEngine {

namespace {

struct Owner final : PropertyInvalidator, RectInvalidator, ImageInvalidator {
    Owner() {
        RectInvalidator::attach(this, false);
        ImageInvalidator::attach(this, false);
    }
    void onFirstInvalidation() override { hooks += 'F'; }
    void onRectInvalidated() override { hooks += 'r'; }
    void onImageInvalidated() override { hooks += 'i'; }
    std::string hooks;
};

} // namespace

TEST(PropertyInvalidator, EnlistsOnceUntilItIsCleared) {
    Owner owner;
    EXPECT_TRUE(owner.RectInvalidator::invalidate());
    EXPECT_FALSE(owner.RectInvalidator::invalidate());
    // One of the two bits is set, so the call refuses both and the image stays valid.
    EXPECT_FALSE(
        owner.PropertyInvalidator::invalidate(RectInvalidator::getBit() | ImageInvalidator::getBit()));
    EXPECT_FALSE(owner.ImageInvalidator::isInvalid());
    EXPECT_TRUE(owner.ImageInvalidator::invalidate());
    owner.setInvalidationMask(0, false);
    owner.ImageInvalidator::attach(&owner, true);
    // Rect gives F and r; Image adds only i, as the mask is not clean; after clearing, attach
    // gives F and i.
    EXPECT_EQ(owner.hooks, "FriFi");
    EXPECT_EQ(owner.getInvalidationMask(), ImageInvalidator::getBit());
}

} // namespace Mirath::UIEngine
