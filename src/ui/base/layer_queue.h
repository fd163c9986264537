#pragma once

// The layers that wait for a step of the frame, each once, in the order of their coming. Every layer that
// moves passes through such queues in every frame, so nothing is hashed or allocated: a layer keeps a ticket
// that says where it stands. Not locked.

#include "renderer/prefetch.h"

#include <cstdint>
#include <utility>
#include <vector>

namespace Mirath::UIEngine {

// It may be out of date, or from another queue.
using QueueTicket = std::uint64_t;

// `Reference` is a plain or a weak pointer to a `Layer`.
template <typename Layer, typename Reference = Layer*>
class LayerQueue {
public:
    void add(const Layer* layer, QueueTicket& ticket, const Reference& reference) {
        if (Entry* const entry = find(layer, ticket)) {
            entry->reference = reference; // it may be another layer at the same address
            return;
        }
        entries.push_back({layer, reference});
        ticket = first + entries.size() - 1;
        ++count;
    }

    void remove(const Layer* layer, QueueTicket ticket) {
        if (Entry* const entry = find(layer, ticket))
            cancel(*entry);
    }

    [[nodiscard]] bool isEmpty() const { return count == 0; }

    // `visit` must not change the queue.
    template <typename Visit>
    void forEach(Visit visit) const {
        for (std::size_t i = 0; i < entries.size(); ++i) {
            if (i + GraphicsEngine::prefetchDistance < entries.size())
                GraphicsEngine::prefetch(entries[i + GraphicsEngine::prefetchDistance].layer,
                                         GraphicsEngine::cacheLineSize);
            if (entries[i].layer != nullptr)
                visit(entries[i].reference);
        }
    }

    // Takes out those that wait now, each just before its visit. A visit may add and remove layers.
    // `lookAhead` hears of a layer some visits before its own, in `stages` steps, to prefetch it.
    template <std::size_t stages, typename LookAhead, typename Visit>
    void takeEach(LookAhead lookAhead, Visit visit) {
        const QueueTicket end = first + entries.size();
        for (QueueTicket ticket = first; ticket < end; ++ticket) {
            Entry* const entry = find(ticket);
            if (entry == nullptr || entry->layer == nullptr)
                continue;
            for (std::size_t stage = 0; stage < stages; ++stage) {
                const Entry* const ahead = find(ticket + (stages - stage) * GraphicsEngine::prefetchDistance);
                if (ahead != nullptr && ahead->layer != nullptr)
                    lookAhead(ahead->layer, ahead->reference, stage);
            }
            cancel(*entry);
            const Reference taken = std::move(entry->reference); // a visit may move the entries
            visit(taken);
        }
        if (end > first) { // unless a visit has come here too
            entries.erase(entries.begin(), entries.begin() + std::ptrdiff_t(end - first));
            first = end;
        }
    }

    template <typename Visit>
    void takeEach(Visit visit) {
        takeEach<0>([](const auto&...) {}, visit);
    }

private:
    struct Entry {
        const Layer* layer = nullptr; // null once it has left
        Reference reference;
    };

    [[nodiscard]] Entry* find(QueueTicket ticket) {
        return ticket - first < entries.size() ? &entries[ticket - first] : nullptr;
    }
    [[nodiscard]] Entry* find(const Layer* layer, QueueTicket ticket) {
        Entry* const entry = find(ticket);
        return entry != nullptr && entry->layer == layer ? entry : nullptr;
    }
    void cancel(Entry& entry) {
        entry.layer = nullptr;
        --count;
    }

    std::vector<Entry> entries;
    QueueTicket first = 0; // of the first entry
    std::size_t count = 0; // of those that have not left
};

} // namespace Mirath::UIEngine
