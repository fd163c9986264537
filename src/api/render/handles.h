#pragma once

// The way between a handle and the engine object that it shares. A body holds the base of the object's
// family; going down to a kind is always checked. Any thread.

#include "api/base/handle.h"
#include "scene_model/fwd.h"
#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/properties/property.h"
#include "ui/animation/fwd.h"
#include "ui/base/fwd.h"

#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <vector>

namespace Mirath::UIEngine {
class Typeface;
}

namespace Mirath::Morphing {
template <typename T, std::size_t N>
class NurbsSurface;
}

namespace Qenx {

// Both have a Property, a Material, a Camera and more: the engine's are always named with their namespace.
namespace EngineModel = Mirath::EngineModel;
namespace UIEngine = Mirath::UIEngine;
namespace Animations = Mirath::UIEngine::Animations;
using Mirath::System::SmartPtr;

namespace Detail {

// Never called: overload resolution finds the base of a class's family.
EngineModel::Property* getFamily(EngineModel::Property*);
EngineModel::Buffer* getFamily(EngineModel::Buffer*);
EngineModel::Material* getFamily(EngineModel::Material*);
EngineModel::GeometryHolder* getFamily(EngineModel::GeometryHolder*);
EngineModel::GraphicBuffer* getFamily(EngineModel::GraphicBuffer*);
EngineModel::RenderTarget* getFamily(EngineModel::RenderTarget*);
EngineModel::StubAttachment* getFamily(EngineModel::StubAttachment*);
EngineModel::Camera* getFamily(EngineModel::Camera*);
EngineModel::TextureAtlas* getFamily(EngineModel::TextureAtlas*);
EngineModel::CompositeVertexBufferBuilder* getFamily(EngineModel::CompositeVertexBufferBuilder*);
Animations::AnimationBase* getFamily(Animations::AnimationBase*);
Animations::AnimationClip* getFamily(Animations::AnimationClip*);
Animations::AnimationTransaction* getFamily(Animations::AnimationTransaction*);
UIEngine::Bone* getFamily(UIEngine::Bone*);
UIEngine::Filter* getFamily(UIEngine::Filter*);
UIEngine::FilterPass* getFamily(UIEngine::FilterPass*);
UIEngine::Typeface* getFamily(UIEngine::Typeface*);
Mirath::Morphing::NurbsSurface<float, 3>* getFamily(Mirath::Morphing::NurbsSurface<float, 3>*);

// The refusal of an object that is of another kind of the family.
[[noreturn]] void refuseKind(const EngineModel::Property&);
[[noreturn]] void refuseKind(const EngineModel::Buffer&);
[[noreturn]] void refuseKind(const EngineModel::RenderTarget&);
[[noreturn]] void refuseKind(const Animations::AnimationBase&);
[[noreturn]] void refuseKind(const Animations::AnimationClip&);
[[noreturn]] void refuseEmptyHandle();

template <typename Kind, typename Family>
Kind& castDown(Family& object) {
    if constexpr (std::is_same_v<Kind, Family>) {
        return object;
    } else {
        Kind* kind = nullptr;
        // Values are set many times a frame, and a visit is much cheaper than a search through the classes.
        if constexpr (requires { typename Kind::value_type; })
            kind = EngineModel::propertyCast<Kind>(object);
        else
            kind = dynamic_cast<Kind*>(&object);
        if (kind == nullptr)
            refuseKind(object);
        return *kind;
    }
}

} // namespace Detail

template <typename Kind>
using FamilyOf = std::remove_pointer_t<decltype(Detail::getFamily(static_cast<Kind*>(nullptr)))>;

// What the bodies of a family hold beside the object.
template <typename Family>
struct BodyExtras {
    explicit BodyExtras(Family&) {}
};

template <>
struct BodyExtras<EngineModel::Buffer> {
    explicit BodyExtras(EngineModel::Buffer& buffer)
        : solid(dynamic_cast<EngineModel::SolidBufferStrategy*>(&buffer)),
          typed(dynamic_cast<EngineModel::TypedBufferStrategy*>(&buffer)) {}

    EngineModel::SolidBufferStrategy* const solid; // null for a part of a composite buffer
    EngineModel::TypedBufferStrategy* const typed; // null for a composite buffer
};

template <>
struct BodyExtras<EngineModel::CompositeVertexBufferBuilder> {
    explicit BodyExtras(EngineModel::CompositeVertexBufferBuilder&) {}

    std::vector<EngineModel::CompositeVertexBufferBuilder::Input> inputs;
};

template <typename Family>
struct EngineBody final : Handle::Body, BodyExtras<Family> {
    explicit EngineBody(const SmartPtr<Family>& object)
        : Body(&deleteAs<EngineBody>, object.get()), BodyExtras<Family>(*object), shared(object) {}

    const SmartPtr<Family> shared;
};

// A handle with a body of its own that shares the object; an empty one for an empty pointer.
template <typename Kind>
[[nodiscard]] Handle makeHandle(const SmartPtr<Kind>& object) {
    return object ? Handle(new EngineBody<FamilyOf<Kind>>(object)) : Handle();
}

// A bone also learns of the pointer that owns it, so that its children can hand out shares of it.
[[nodiscard]] Handle makeHandle(const SmartPtr<UIEngine::Bone>& bone);

// The handle of a new engine object.
template <typename Kind, typename... Arguments>
[[nodiscard]] Handle makeHandleOfNew(Arguments&&... arguments) {
    return makeHandle(SmartPtr<FamilyOf<Kind>>(new Kind(std::forward<Arguments>(arguments)...)));
}

// Refuses an empty handle.
template <typename Family>
[[nodiscard]] EngineBody<Family>& requireBody(const Handle& handle) {
    if (handle.get() == nullptr)
        Detail::refuseEmptyHandle();
    return static_cast<EngineBody<Family>&>(*handle.getBody());
}

// The object, for an operation on it. Refuses an empty handle and another kind; allocates nothing.
template <typename Kind>
[[nodiscard]] Kind& requireNative(const Handle& handle) {
    if (handle.get() == nullptr)
        Detail::refuseEmptyHandle();
    return Detail::castDown<Kind>(*static_cast<FamilyOf<Kind>*>(handle.get()));
}

// A share of the object, to hand it on; empty for an empty handle. Refuses another kind.
template <typename Kind>
[[nodiscard]] SmartPtr<Kind> toNative(const Handle& handle) {
    if (handle.get() == nullptr)
        return {};
    return {requireBody<FamilyOf<Kind>>(handle).shared, &requireNative<Kind>(handle)};
}

// Base of a class whose operations all go to one kind of engine object.
template <typename Kind, HandleClass Parent = Handle>
class HandleOf : public Parent {
protected:
    using Native = Kind;

    HandleOf() = default;
    explicit HandleOf(const Handle& handle) : Parent(handle) {}

    [[nodiscard]] Kind& native() const { return requireNative<Kind>(*this); }
};

// For blocks that Java reaches through a ByteBuffer. Throws std::bad_alloc for one above a gigabyte, and
// for a negative count.
void checkBlockSize(std::int64_t count, std::uint64_t elementSize);

} // namespace Qenx
