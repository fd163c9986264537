/*
 * Checks that the manager keeps factories by kind, lets them go when destroyed, and reports a
 * second destruction.
 */
#include "ui/base/vi_engine_manager.h"

#include "ui/base/exception.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {

// The real ones lie above this component.
class TypefaceFactory {
public:
    virtual ~TypefaceFactory() = default;
};

TEST(VIEngineManager, keepsEachKindApartUntilItIsDestroyed) {
    // The only strong pointer outside the manager ends with the lambda, so the weak one shows
    // whether the manager still holds the factory.
    const System::WeakPtr<TypefaceFactory> factory = [] {
        const System::SmartPtr<TypefaceFactory> made(new TypefaceFactory);
        VIEngineManager::setFactory(made);
        return System::WeakPtr<TypefaceFactory>(made);
    }();
    EXPECT_TRUE(VIEngineManager::getFactory<TypefaceFactory>());
    EXPECT_FALSE(VIEngineManager::getFactory<TextShaperFactory>());

    VIEngineManager::destroy();
    EXPECT_FALSE(factory.lock());
    // This call creates a new, empty manager.
    EXPECT_FALSE(VIEngineManager::getFactory<TypefaceFactory>());
}

TEST(VIEngineManager, refusesToBeDestroyedTwice) {
    // Makes sure that there is a manager, so that the first destroy succeeds whichever test ran
    // before.
    VIEngineManager::getInstance();
    VIEngineManager::destroy();
    try {
        VIEngineManager::destroy();
        FAIL();
    } catch (const Exception& error) {
        EXPECT_STREQ(error.what(),
                     "Exception: UndefinedException; Module: Core::UIEngine; Additional information: "
                     "Can not destroy the VIEngineManager, already destroyed");
    }
}

} // namespace Mirath::UIEngine
