/*
 * Holds the checks that stand between handles and engine objects. A failed castDown ends in the
 * refuseKind of its family, which decides the exception type, and an empty handle has a refusal of
 * its own.
 */
#include "api/render/handles.h"

#include "core/runtime/exception.h"
#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "ui/animation/skeleton/bone.h"

#include <new>
#include <stdexcept>

namespace Qenx {

void Detail::refuseKind(const EngineModel::Property&) {
    throw EngineModel::Exception("Bad cast, properties types mismatch");
}

void Detail::refuseKind(const EngineModel::Buffer&) {
    throw std::logic_error("invalid buffer type");
}

void Detail::refuseKind(const EngineModel::RenderTarget&) {
    throw std::logic_error("invalid render target type");
}

void Detail::refuseKind(const Animations::AnimationBase&) {
    throw std::invalid_argument("invalid animation type");
}

void Detail::refuseKind(const Animations::AnimationClip&) {
    throw std::invalid_argument("invalid animation clip type");
}

void Detail::refuseEmptyHandle() {
    throw Mirath::Runtime::NullPointerException("Object is null");
}

const SmartPtr<EngineModel::GraphicBuffer>& Handle::getGraphicBuffer() const {
    return requireBody<EngineModel::GraphicBuffer>(*this).shared;
}

Handle makeHandle(const SmartPtr<UIEngine::Bone>& bone) {
    if (bone)
        bone->setSelf(bone);
    // The explicit template argument selects the general template; a plain call would choose this
    // overload again and never end.
    return makeHandle<UIEngine::Bone>(bone);
}

void checkBlockSize(std::int64_t count, std::uint64_t elementSize) {
    constexpr std::uint64_t largestBlock = 1 << 30; // a wrong count must not take gigabytes
    // Dividing the limit avoids an overflow in the product, and a zero size skips the division.
    // With 16-byte elements, 67108864 pass and one more is refused.
    if (count < 0 || (elementSize != 0 && std::uint64_t(count) > largestBlock / elementSize))
        throw std::bad_alloc();
}

} // namespace Qenx
