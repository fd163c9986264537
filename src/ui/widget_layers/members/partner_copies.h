#pragma once

// What the partner of a widget layer gets of its materials and filter passes: copies with the same ids, which
// hold the twins of the properties. A copy's set of properties never changes: when that of its original does,
// another copy takes its place.

#include "core/system/first_failure.h"
#include "ui/base/pass_on.h"
#include "ui/visual_layers/filter.h"

#include <algorithm>
#include <vector>

namespace Mirath::UIEngine {

// This is where the twins are chosen. All later steps follow from the copy.
template <typename Holder>
[[nodiscard]] SmartPtr<Holder> copyForPartner(const Holder& original, RenderSideId side) {
    SmartPtr<Holder> copy(new Holder(original));
    copy->exchangeProperties([side](const SmartPtr<Property>& own) { return getTwin(own, side); });
    return copy;
}

// What a pass has besides its properties. Nobody is told of it, so it comes with the next change.
[[nodiscard]] inline bool haveSameSettings(const FilterPass& copy, const FilterPass& original) {
    return copy.isMipmapGenerationEnabled() == original.isMipmapGenerationEnabled() &&
           copy.isStaticContentEnabled() == original.isStaticContentEnabled();
}

[[nodiscard]] inline bool haveSameSettings(const Material& /*copy*/, const Material& /*original*/) {
    return true;
}

template <typename Holder>
[[nodiscard]] bool isCopyOf(const SmartPtr<Holder>& copy, const SmartPtr<Holder>& original) {
    return *copy == *original && copy->getRevision() == original->getRevision() &&
           haveSameSettings(*copy, *original);
}

// One for each original, in their order: of the present ones those that still hold.
template <typename Holder>
[[nodiscard]] std::vector<SmartPtr<Holder>> chooseCopies(const std::vector<SmartPtr<Holder>>& originals,
                                                         const std::vector<SmartPtr<Holder>>& present,
                                                         RenderSideId side) {
    std::vector<SmartPtr<Holder>> known = present;
    std::vector<SmartPtr<Holder>> copies;
    for (const SmartPtr<Holder>& original : originals) {
        auto copy = std::ranges::find_if(known, [&](const auto& held) { return isCopyOf(held, original); });
        if (copy == known.end())
            copy = known.insert(copy, copyForPartner(*original, side));
        copies.push_back(*copy);
    }
    return copies;
}

// Brings `copies`, the list of a partner on that side, up to date: `deliver` puts another in its place, or
// tells of new values in the same. Then `follow` brings each twin the value of its original. One that fails
// costs no other.
template <typename Holder, typename Deliver, typename Follow>
void handOverCopies(const std::vector<SmartPtr<Holder>>& originals,
                    const std::vector<SmartPtr<Holder>>& copies, RenderSideId side, Deliver deliver,
                    Follow follow) {
    if (std::ranges::equal(copies, originals, isCopyOf<Holder>))
        deliver(copies);
    else
        deliver(chooseCopies(originals, copies, side));

    System::FirstFailure failure;
    for (std::size_t i = 0; i < copies.size(); ++i) {
        auto twin = copies[i]->begin();
        for (const auto& entry : *originals[i]) {
            const SmartPtr<Property>& follower = (twin++)->property;
            if (follower != entry.property)
                failure.run([&] { follow(follower, *entry.property); });
        }
    }
    failure.rethrow();
}

// The same list with twins of a new side, which begin with the values of the former ones.
template <typename Holder>
[[nodiscard]] std::vector<SmartPtr<Holder>> renewCopies(const std::vector<SmartPtr<Holder>>& originals,
                                                        const std::vector<SmartPtr<Holder>>& former,
                                                        RenderSideId side) {
    if (!std::ranges::equal(former, originals, isCopyOf<Holder>)) // a hand-over has failed
        return chooseCopies(originals, {}, side);
    std::vector<SmartPtr<Holder>> copies;
    for (std::size_t i = 0; i < originals.size(); ++i) {
        auto twin = former[i]->begin();
        copies.emplace_back(new Holder(*originals[i]))->exchangeProperties([&](const auto& own) {
            return getTwin(own, side, *(twin++)->property);
        });
    }
    return copies;
}

} // namespace Mirath::UIEngine
