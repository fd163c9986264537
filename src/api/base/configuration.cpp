/*
 * Passes the library's settings on to the engine's logging and graphics loader and keeps no copy
 * of its own. OpenGL ES codes go through one filter in both directions, so neither the engine nor
 * Java gets a code outside the known set.
 */
#include "api/base/configuration.h"

#include "core/logging/logging.h"
#include "renderer/context/gles_library.h"
#include "zel_version.h"

#include <iterator>

namespace Qenx {

using Mirath::Logging::Logging;
namespace Graphics = Mirath::GraphicsEngine;

namespace {

int toKnownCode(int code) {
    return code == Graphics::GLESVersion2 || code == Graphics::GLESVersion3 ? code : 0;
}

} // namespace

void Configuration::setDebugInfoEnabled(bool enabled) {
    Logging::setDebugInfoEnabled(enabled);
}

bool Configuration::isDebugInfoEnabled() {
    return Logging::isDebugInfoEnabled();
}

void Configuration::setSystraceEnabled(bool enabled) {
    Logging::setSystraceEnabled(enabled);
}

bool Configuration::isSystraceEnabled() {
    return Logging::isSystraceEnabled();
}

void Configuration::setGLESVersion(int code) {
    Graphics::setLoadStrategy(toKnownCode(code));
}

int Configuration::getGLESVersion(bool requested) {
    // The requested version is what the loader was told to try, which can differ from the one that
    // it loaded.
    return toKnownCode(requested ? Graphics::getLoadStrategy() : Graphics::getLoadedVersion());
}

int Configuration::getVersionInformation(int index) {
    constexpr int numbers[] = {Version::majorNumber, Version::minorNumber, Version::patchNumber,
                               Version::buildNumber};
    // The signed size keeps the comparison signed; index 4 gives 0, just as -1 does.
    return index >= 0 && index < std::ssize(numbers) ? numbers[index] : 0;
}

std::string Configuration::getBuildDate() {
    return Version::buildDate;
}

} // namespace Qenx
