#pragma once

// What the partner of a widget layer gets of its materials and filter passes: copies with the same ids, which
// hold the twins of the properties. A copy's set of properties never changes: when that of its original does,
// another copy takes its place.

#include "core/system/first_failure.h"
#include "ui/base/pass_on.h"

#include <algorithm>
#include <vector>

namespace Mirath::UIEngine {

// This is where the twins are chosen. All later steps follow from the copy.
template <typename Holder>
[[nodiscard]] SmartPtr<Holder> copyForPartner(const Holder& original) {
    SmartPtr<Holder> copy(new Holder(original));
    copy->exchangeProperties(getTwin);
    return copy;
}

// Gives the copies to `deliver` in the order of the originals, with those of `present` that still hold, and
// then brings their values up to date. A value that fails costs no other.
template <typename Holder, typename Deliver>
void handOverCopies(const std::vector<SmartPtr<Holder>>& originals,
                    const std::vector<SmartPtr<Holder>>& present, Deliver deliver) {
    std::vector<SmartPtr<Holder>> known = present;
    std::vector<SmartPtr<Holder>> copies;
    for (const SmartPtr<Holder>& original : originals) {
        auto copy = std::ranges::find_if(known, [&original](const SmartPtr<Holder>& held) {
            return *held == *original && held->getRevision() == original->getRevision();
        });
        if (copy == known.end())
            copy = known.insert(copy, copyForPartner(*original));
        copies.push_back(*copy);
    }
    deliver(copies);

    System::FirstFailure failure;
    for (std::size_t i = 0; i < copies.size(); ++i) {
        auto twin = copies[i]->begin();
        for (const auto& entry : *originals[i]) {
            const SmartPtr<Property>& follower = (twin++)->property;
            if (follower != entry.property)
                failure.run([&] { follower->follow(*entry.property); });
        }
    }
    failure.rethrow();
}

} // namespace Mirath::UIEngine
