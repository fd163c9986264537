/*
 * Drives a BackReferences list and a plain vector through the same random steps and requires equal
 * results from both. The vector is the model: an addition goes to the end, a removal moves the
 * last user into the gap, and a user's end closes the gap without reordering the rest. Now and
 * then the list is replaced by a copy of itself and compared in order.
 */
#include "scene_model/back_references.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <random>
#include <vector>

namespace Mirath::EngineModel {
namespace {

struct User {
    SelfReference<User> self{this};

    [[nodiscard]] const SelfReference<User>& getSelfReference() const { return self; }
};

// A user that goes may leave its address to the next one.
TEST(BackReferences, KeepTheOrderOfAPlainListWhileUsersComeAndGo) {
    std::mt19937 random(3);
    for (const std::size_t count : {5, 30, 200}) {
        std::vector<std::unique_ptr<User>> users(count);
        std::generate(users.begin(), users.end(), [] { return std::make_unique<User>(); });
        BackReferences<User> references;
        std::vector<User*> expected;
        for (int step = 0; step < 10000; ++step) {
            std::unique_ptr<User>& user = users[random() % count];
            const auto listed = std::find(expected.begin(), expected.end(), user.get());
            const bool isListed = listed != expected.end();
            const auto choice = random() % 20;
            if (choice == 0) {
                std::erase(expected, user.get());
                // The old user ends before the new one is made, so the allocator may hand out its
                // address again.
                user.reset();
                user = std::make_unique<User>();
            } else if (choice == 1) {
                references = BackReferences<User>(references);
                std::vector<User*> visited;
                references.forEach([&](User& each) { visited.push_back(&each); });
                ASSERT_EQ(visited, expected) << count << " users, step " << step;
            } else if (step / 1000 % 2 == 0 && choice < 16) {
                // Choices 2 to 15 add during even thousands of steps. Odd thousands only remove
                // here, so the list fills and drains in turn.
                ASSERT_EQ(references.add(user.get()), !isListed);
                if (!isListed)
                    expected.push_back(user.get());
            } else {
                ASSERT_EQ(references.remove(user.get()), isListed);
                if (isListed) {
                    *listed = expected.back();
                    expected.pop_back();
                }
            }
        }
    }
}

} // namespace
} // namespace Mirath::EngineModel
