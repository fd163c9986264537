#pragma once

// What the handles of surfaces, layers and widgets have in common. The proxy owns the handle, and the handle
// shares its engine object, which may outlive it in a tree. The body between them lives as long as the engine
// object, whose user data it is; both end on the UI thread. One thread at a time.

#include "api/base/base.h"
#include "api/base/inside_frame.h"
#include "api/render/handles.h"
#include "api/vi/delete_queue.h"
#include "core/runtime/java_reference.h"
#include "core/system/native_memory.h"
#include "ui/base/fwd.h"

#include <cstdint>
#include <jni.h>
#include <memory>
#include <utility>

namespace Qenx {

// The first step of every constructor: a thread that is not bound is refused before the engine is asked.
template <typename Kind, typename... Arguments>
[[nodiscard]] std::unique_ptr<Kind> makeBound(Arguments&&... arguments) {
    UIDeleteQueue::requireBinding();
    return std::make_unique<Kind>(std::forward<Arguments>(arguments)...);
}

// The count of an adapter that stands in a listener's place of the engine. Empty it before the handle ends.
class InstalledAdapter : private Mirath::System::NonCopyable {
public:
    // `install(next)` tells the engine, unless that one is there already. It may be null.
    template <typename Kind, typename Install>
    void replace(Kind* next, Install install) {
        if (next == installed)
            return;
        install(next);
        if (next != nullptr)
            next->retain();
        if (Adapter* const old = std::exchange(installed, next))
            old->unref();
    }

private:
    Adapter* installed = nullptr;
};

// The listener's one adapter of this kind; null for null.
template <typename Kind, typename Listener>
[[nodiscard]] Kind* adapterOf(Listener* listener) {
    return listener != nullptr ? &listener->template getAdapter<Kind>(*listener) : nullptr;
}

class ContextBoundBody : public Handle::Body {
public:
    // The bits above these are the kind's own.
    enum Flags : std::uint32_t { ScreenshotDepth = 1, ScreenshotStencil = 2 };

    virtual ~ContextBoundBody();

    // Null for null and for an object that the engine made for itself.
    template <typename Native>
    [[nodiscard]] static ContextBoundBody* of(const Native* object) {
        return object != nullptr ? static_cast<ContextBoundBody*>(object->getUserData()) : nullptr;
    }
    // Null also when the handle has ended.
    template <typename Owner, typename Native>
    [[nodiscard]] static Owner* ownerOf(const Native* object) {
        const ContextBoundBody* const body = of(object);
        return body != nullptr ? static_cast<Owner*>(body->owner) : nullptr;
    }

    // First in the handle's destructor.
    void clearOwner() noexcept { owner = nullptr; }

    // The Java object of a handle that is about to end. Its `onEngineEnd` is called when the engine object
    // ends.
    void tellOfEngineEnd(jobject node);

    // What the engine object takes beside a plain layer, such as a surface's buffers.
    void setExtraMemory(std::uint64_t bytes) { memory.set(plainMemory + std::int64_t(bytes)); }

    [[nodiscard]] bool has(std::uint32_t flag) const { return (flags & flag) != 0; }
    void set(std::uint32_t flag, bool isSet) { flags = isSet ? flags | flag : flags & ~flag; }

protected:
    ContextBoundBody(Base& owner, void* native)
        : Body([](Body* body) { static_cast<ContextBoundBody*>(body)->releaseEngineObject(); }, native),
          owner(&owner) {}

    // The handle's end, which may free the body.
    virtual void releaseEngineObject() noexcept = 0;
    void endOnUiThread() noexcept { deleter.release(); }
    // The trees are the UI thread's, which goes on meanwhile.
    void refuseRenderThread() const {
        if (InsideFrame::isThisThread() && !deleter.isOnUiThread())
            InsideFrame::refuse();
    }

private:
    static constexpr std::int64_t plainMemory = 7'000;

    Base* owner;
    Mirath::System::NativeMemory memory{plainMemory};
    // Weak, since what the node keeps may lead back to this object.
    Mirath::Runtime::JavaWeakRef deletedNode;
    ContextBoundDeleter deleter{this, [](void* body) { delete static_cast<ContextBoundBody*>(body); }};
    std::uint32_t flags = ScreenshotDepth | ScreenshotStencil;
};

// A kind derives from it for its own fields. `Native` has `getUserData` and `setUserData`.
template <typename Native>
class BodyOf : public ContextBoundBody {
public:
    BodyOf(Base& owner, std::unique_ptr<Native> object)
        : ContextBoundBody(owner, object.get()),
          owned(std::move(object)),
          shared(owned.get(), &onLastReference) {
        native().setUserData(static_cast<ContextBoundBody*>(this));
    }
    // Of an object that outlives the handle. This body ends with the handle, and its pointer owns nothing.
    BodyOf(Base& owner, Native& object)
        : ContextBoundBody(owner, &object), shared(UIEngine::borrow(&object)) {
        native().setUserData(static_cast<ContextBoundBody*>(this));
    }

    [[nodiscard]] Native& native() const { return *static_cast<Native*>(getNative()); }
    // Empty once the handle has ended. Whatever can run Java works on a copy, since Java may end the handle.
    [[nodiscard]] const SmartPtr<Native>& getShared() const {
        refuseRenderThread();
        return shared;
    }

private:
    // Without a body yet, `owned` frees the object.
    static void onLastReference(Native* object, void* /*argument*/) {
        if (ContextBoundBody* const body = of(object))
            static_cast<BodyOf*>(body)->endOnUiThread();
    }

    void releaseEngineObject() noexcept override {
        clearOwner();
        if (owned) {
            SmartPtr<Native>(nullptr).swap(shared);
            return;
        }
        native().setUserData(nullptr);
        delete this;
    }

    const std::unique_ptr<Native> owned;
    SmartPtr<Native> shared;
};

} // namespace Qenx
