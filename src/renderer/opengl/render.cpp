#include "renderer/opengl/render.h"

#include "renderer/exception.h"

namespace Mirath::GraphicsEngine {

DedicatedRenderCacheBuilder* Render::createDedicatedCacheBuilder() {
    throw Exception(Exception::InvalidOperation, "not implemented");
}

void Render::initDamageHistory(std::int32_t size, std::int32_t alignment) {
    if (!damageHistory.isEnabled())
        damageHistory.init(size, alignment);
}

bool Render::callDamageRegionCallback(int x, int y, int width, int height) {
    return damageRegionCallback && damageRegionCallback(x, y, width, height);
}

bool Render::callBufferAgeCallback(int& age) {
    return bufferAgeCallback && bufferAgeCallback(age);
}

} // namespace Mirath::GraphicsEngine
