/*
 * Records how much of a buffer has to be uploaded again and trades the GPU companions of two
 * buffers. Changes mark the cache under the data lock; the renderer later asks `getInvalidSize`
 * for the extent. Whatever may call `onDetach` through `set` runs outside that lock.
 */
#include "scene_model/geometry/buffer.h"

#include "scene_model/recording_epoch.h"

#include <algorithm>
#include <functional>

namespace Mirath::EngineModel {

namespace {

std::atomic<uint64_t> swapCount = 0;

} // namespace

SolidBufferStrategy::~SolidBufferStrategy() {
    cache.detach(); // while the buffer can still answer its cache
}

// Taking the lock waits for a reader at work; later ones find null through the BufferAccess they
// share.
void SolidBufferStrategy::closeAccess() {
    const auto lock = lockData();
    access->buffer = nullptr;
}

void SolidBufferStrategy::setCache(const SmartPtr<Cache>& next) {
    cache.set(next);
    const auto lock = lockData();
    partiallyInvalid = false;
}

void SolidBufferStrategy::invalidate() {
    const auto lock = lockData();
    ++revision;
    partiallyInvalid = false;
    cache.invalidate();
}

void SolidBufferStrategy::invalidate(uint64_t count) {
    const auto lock = lockData();
    ++revision;
    // Asked before the cache is invalidated below, or it would always be waiting. If 10 elements
    // wait and 4 more change, 10 stay; if the whole block waits, it stays whole.
    if (!cache.isWaiting()) {
        invalidCount = count;
        partiallyInvalid = true;
    } else if (partiallyInvalid) {
        invalidCount = std::max<uint64_t>(invalidCount, count);
    }
    cache.invalidate();
}

std::size_t SolidBufferStrategy::getInvalidSize(std::size_t elementSize) const {
    const std::size_t size = getBufferSize();
    if (!partiallyInvalid)
        return size;
    if (elementSize == 0)
        return 0;
    // Dividing avoids an overflow. For 72 bytes and elements of 12, a count of 2 gives 24, and 6
    // or more gives 72.
    return invalidCount < size / elementSize ? invalidCount * elementSize : size;
}

void SolidBufferStrategy::swap(SolidBufferStrategy& other) {
    if (&other == this)
        return;
    const auto follows = [](SolidBufferStrategy& buffer) {
        const SmartPtr<Cache> attached = buffer.getCache();
        return !attached || attached->onSwapped(buffer);
    };
    const auto isUpToDate = [](const SolidBufferStrategy& buffer) {
        const SmartPtr<Cache> attached = buffer.getCache();
        return attached && attached->isValid();
    };

    bool thisFollows = true;
    bool otherFollows = true;
    {
        // In the order of their addresses: the two may be swapped the other way round at the same time.
        const bool inOrder = std::less<>()(this, &other);
        const auto outer = inOrder ? lockData() : other.lockData();
        const auto inner = inOrder ? other.lockData() : lockData();

        const bool tradeContents = isUpToDate(*this) && isUpToDate(other);
        cache.exchange(other.cache);
        thisFollows = follows(*this);
        otherFollows = follows(other);
        if (!tradeContents || !thisFollows || !otherFollows) {
            // Uses the slots directly, since the method `invalidate` would take the held locks
            // again and raise the revision of unchanged data.
            for (SolidBufferStrategy* buffer : {this, &other}) {
                buffer->partiallyInvalid = false;
                buffer->cache.invalidate();
            }
        }
        ++swapCount;
        RecordingEpoch::advance();
    }
    // Only now, as `setCache` tells the cache and takes the data lock itself.
    if (!thisFollows)
        setCache({});
    if (!otherFollows)
        other.setCache({});
}

uint64_t SolidBufferStrategy::getSwapCount() {
    return swapCount;
}

} // namespace Mirath::EngineModel
