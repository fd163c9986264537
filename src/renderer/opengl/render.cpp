/*
 * Works out which part of the surface a frame has to draw again, from its changed area and the
 * damage of earlier frames. updateDirtyRegion() takes the area, asks for the age of the back
 * buffer if a callback is set, and chooses one of three ways to fill scissorRect. While
 * historyValid is false, the whole surface is recorded as damaged.
 */
#include "renderer/opengl/render.h"

#include "renderer/exception.h"

namespace Mirath::GraphicsEngine {

DedicatedRenderCacheBuilder* Render::createDedicatedCacheBuilder() {
    throw Exception(Exception::InvalidOperation, "not implemented");
}

void Render::initDamageHistory(std::int32_t size, std::int32_t alignment) {
    // A history that is enabled already keeps its size and alignment; the new arguments are
    // ignored.
    if (!damageHistory.isEnabled())
        damageHistory.init(size, alignment);
}

bool Render::updateDirtyRegion(bool full, const DirtyRect& rect) {
    dirtyRectFull = full;
    dirtyRect = rect;
    dirtyRectValid = true;

    if (bufferAgeCallback) {
        int age = 0; // stays when the platform does not know: the buffer's content is undefined
        callBufferAgeCallback(age);
        if (historyValid && age != 0)
            redrawMissedBy(age);
        else
            redrawWholeSurface();
    } else {
        redrawAllRecorded();
    }
    historyValid = true;
    return true;
}

void Render::redrawWholeSurface() {
    // Recorded as well as drawn, since a later buffer may lack this frame.
    damageHistory.push({0, 0, static_cast<float>(surfaceWidth), static_cast<float>(surfaceHeight)});
    scissorRect = {.y = 0, .x = 0, .width = surfaceWidth, .height = surfaceHeight};
}

void Render::redrawMissedBy(int bufferAge) {
    // Age 1 means that the buffer holds the previous frame, age 3 that it lacks the two frames
    // before this one. Anything else throws before the history is touched.
    if (bufferAge < 1 || bufferAge > 3)
        throw Exception(Exception::InvalidArgument,
                        "Buffer age is not in allowed boundaries!, Buffer age value = " +
                            std::to_string(bufferAge));
    damageHistory.scissorWithAge(dirtyRect, static_cast<unsigned>(bufferAge), surfaceWidth, surfaceHeight,
                                 scissorRect);
}

// Without buffer ages, any recorded frame may be missing in the buffer.
void Render::redrawAllRecorded() {
    if (!historyValid)
        damageHistory.push({0, 0, static_cast<float>(surfaceWidth), static_cast<float>(surfaceHeight)});
    else if (dirtyRect.x0 == dirtyRect.x1 || dirtyRect.y0 == dirtyRect.y1)
        dirtyRect = damageHistory.pushEmpty(dirtyRect);
    else
        damageHistory.push(dirtyRect);
    damageHistory.scissorOfAll(surfaceWidth, surfaceHeight, scissorRect);
}

bool Render::callDamageRegionCallback(int x, int y, int width, int height) {
    return damageRegionCallback && damageRegionCallback(x, y, width, height);
}

bool Render::callBufferAgeCallback(int& age) {
    // Without a callback the answer is false and `age` keeps its value.
    return bufferAgeCallback && bufferAgeCallback(age);
}

} // namespace Mirath::GraphicsEngine
