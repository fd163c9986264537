#pragma once

// One prepared step of drawing a drawable. A drawable's cache owns its commands and replays them each frame;
// what a command refers to outlives it. Render thread, context current.

#include <cstddef>
#include <new>
#include <type_traits>

namespace Mirath::GraphicsEngine {

class RenderOpenGL;

class RenderCommand {
public:
    virtual ~RenderCommand() = default;
    virtual void execute(RenderOpenGL& render) = 0;
    // Makes an equal command in the memory of a slot.
    virtual void copyTo(void* place) const = 0;
};

// What every kind of command derives from.
template <typename Kind>
class Command : public RenderCommand {
public:
    void copyTo(void* place) const final { new (place) Kind(static_cast<const Kind&>(*this)); }
};

// Holds a command of any kind in place, so that a vector of slots is one block of memory.
class CommandSlot {
public:
    // `subject` is the property or cache that the command reads, if any.
    template <typename Kind>
    requires std::is_base_of_v<Command<Kind>, Kind>
    explicit CommandSlot(const Kind& command, const void* subject = nullptr) : subject(subject) {
        static_assert(sizeof(Kind) <= sizeof(storage) && alignof(Kind) <= alignof(void*));
        new (storage) Kind(command);
    }
    CommandSlot(const CommandSlot& other) : subject(other.subject) { other->copyTo(storage); }
    CommandSlot& operator=(const CommandSlot&) = delete;
    ~CommandSlot() { (*this)->~RenderCommand(); }

    RenderCommand* operator->() const { return std::launder(reinterpret_cast<RenderCommand*>(storage)); }
    [[nodiscard]] const void* getSubject() const { return subject; }

private:
    alignas(void*) mutable std::byte storage[3 * sizeof(void*)];
    const void* subject;
};

} // namespace Mirath::GraphicsEngine
