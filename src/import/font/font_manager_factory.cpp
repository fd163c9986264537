/*
 * Gives callers the address of one shared manager, which they must not delete.
 */
#include "import/font/font_manager_factory.h"

#include "core/system/lifetime_policy_at_exit.h"
#include "import/font/font_manager_ttf.h"

namespace Mirath::Image {

IFontManagerTtf* FontManagerFactoryTtf::getFontManagerTtf() {
    return &System::LifetimePolicyAtExit<FontManagerTtf>::getInstance();
}

} // namespace Mirath::Image
