/*
 * Checks that LayerQueue keeps the order of first adding and gives no item twice, even when a
 * visit adds, removes or starts a nested round.
 */
#include "ui/base/layer_queue.h"

#include <gtest/gtest.h>

#include <string>

namespace Mirath::UIEngine {

TEST(LayerQueue, GivesEachOnceInOrderWhateverItsVisitsDo) {
    struct Item {
        char name;
        QueueTicket ticket = 0;
    } a{'a'}, b{'b'}, c{'c'}, d{'d'};
    LayerQueue<Item> queue;
    const auto add = [&queue](Item& item) { queue.add(&item, item.ticket, &item); };
    std::string order;
    const auto note = [&order](const Item* item) { order += item->name; };

    for (Item* const item : {&a, &b, &a, &c, &d})
        add(*item);
    queue.takeEach([&](Item* item) {
        note(item);
        if (item != &a)
            return;
        queue.remove(&b, b.ticket);
        add(a); // for the next time
        add(c); // waits already
    });
    EXPECT_EQ(order, "acd");

    // The ticket is that of a, which still waits; a must keep its place, as the next round shows.
    queue.remove(&d, a.ticket); // as with a ticket of another queue
    add(b);
    add(c);
    queue.takeEach([&](Item* item) {
        note(item);
        // The nested round must neither repeat a nor lose or reorder b and c.
        queue.takeEach(note);
    });
    EXPECT_EQ(order, "acdabc");
    EXPECT_TRUE(queue.isEmpty());
}

} // namespace Mirath::UIEngine
