// A change of a property is plain, and reaches the partner as a value; or it is made inside a transaction,
// and reaches it as the end of an animation.

#include "ui/widget_layers/widget_layer.h"

#include "ui/animation/descriptions/animation_transaction.h"
#include "ui/animation/descriptions/property_animation.h"
#include "ui/widget_layers/property_kinds.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using Animations::AnimationBase;
using EngineModel::MaterialChangeCommand;

namespace {

thread_local unsigned plainScopes = 0;

// Empty for a plain change.
SmartPtr<AnimationBase> getTransactionSettings() {
    return plainScopes == 0 ? Animations::AnimationTransaction::getCurrentSettings() : nullptr;
}

// A pass that stands in several of a layer's filters reports each change through all of them.
bool isRepeated(const FilterPropertyChangeCommand& command, const std::vector<SmartPtr<Filter>>& filters) {
    const auto first = std::ranges::find_if(filters, [&command](const SmartPtr<Filter>& filter) {
        return std::ranges::count(*filter, command.material, &SmartPtr<FilterPass>::get) != 0;
    });
    return first == filters.end() || first->get() != command.filter;
}

} // namespace

WidgetLayer::PlainChanges::PlainChanges() {
    ++plainScopes;
}

WidgetLayer::PlainChanges::~PlainChanges() {
    --plainScopes;
}

bool WidgetLayer::isChangeAnimated() {
    return bool(getTransactionSettings());
}

void WidgetLayer::onNotify(Property* property) {
    GraphicsEngine::prefetch(this, sizeof(WidgetLayer));
    prefetchNotes();
    const Description settings = getTransactionSettings();
    std::vector<Description> dropped;
    for (std::size_t i = 0; i < properties.size(); ++i) { // one object may have several names
        if (properties.getObject(i).get() != property)
            continue;
        const SlotProperty changed(0, getPropertyName(i));
        if (!animateChange(settings, changed, *property)) {
            if (const Description superseded = queuePlainChange(changed, getProperty(i)))
                dropped.push_back(superseded);
        }
        onPropertyChanged(changed.second);
        if (!properties.mayHaveAliases())
            break;
    }
    for (const Description& animation : dropped)
        reportDiscarded(animation);
}

void WidgetLayer::onNotify(FilterPropertyChangeCommand* command) {
    if (isRepeated(*command, filters.getAll()))
        return;
    const Material& pass = *command->material;
    const bool valueChanged = command->change == MaterialChangeCommand::PropertyChanged;
    const Description settings = getTransactionSettings();
    for (const auto& [propertyName, property] : pass) {
        if (property.get() != command->property)
            continue;
        const SlotProperty changed(pass.getId(), propertyName);
        // Nobody hears of a pass's dropped animation.
        if (!valueChanged)
            dropImplicitAnimation(changed);
        else if (!animateChange(settings, changed, *property))
            queuePlainChange(changed, property);
        // Also after an animation: a second change in this frame starts where the first one ends.
        customPropertyWrapper.registerPropertyValue(propertyName, *property, pass.getId());
    }
    FilterInvalidator::invalidate();
}

// False when the change is a plain one.
bool WidgetLayer::animateChange(const Description& settings, const SlotProperty& changed,
                                Property& property) {
    if (!settings)
        return false;
    const auto& [slot, propertyName] = changed;
    const Description animation = createCustomPropertyAnimation(
        propertyName, property, customPropertyWrapper.find(propertyName, slot).get());
    if (!animation)
        return false;
    *animation = *settings;
    animation->setImplicit();
    // The settings' kind has come along; this form of `addAnimation` puts it right.
    settings->setId(addAnimation(Animations::PropertyType::Custom, animation, slot));
    implicitlyAnimated.insert(changed);
    property.leaveToAnimations();
    return true;
}

// Gives the waiting animation that the new value has made pointless, if any.
WidgetLayer::Description WidgetLayer::queuePlainChange(const SlotProperty& changed,
                                                       const SmartPtr<Property>& property) {
    implicitlyAnimated.erase(changed);
    Description dropped = isAnimatable(*property) ? animations.supersede(changed) : nullptr;
    if (changed.first == 0)
        queueValue(changed.second, property);
    return dropped;
}

void WidgetLayer::queueValue(const std::string& propertyName, const SmartPtr<Property>& property) {
    properties.noteValueChange(propertyName, property);
    customPropertyWrapper.updatePropertyValue(propertyName, *property);
    CustomPropertyInvalidator::invalidate();
}

// The name has lost the value that an implicit animation may be on its way to. Gives one that still waited.
WidgetLayer::Description WidgetLayer::dropImplicitAnimation(const SlotProperty& replaced) {
    if (implicitlyAnimated.erase(replaced) != 0)
        return animations.supersede(replaced);
    animations.dropReplaced(replaced);
    return nullptr;
}

// Before their animations are dropped.
void WidgetLayer::settleImplicitAnimations() {
    animations.settleRunning(); // also those whose place a group was to take
    for (const SlotProperty& animated : std::exchange(implicitlyAnimated, {}))
        settle(animated);
}

// The property's newest value is queued as it is. That of a pass is owed by the surface.
void WidgetLayer::settle(const SlotProperty& animated) {
    const auto& [slot, propertyName] = animated;
    implicitlyAnimated.erase(animated);
    animations.stopRunning(animated); // or its last step would come after the value
    if (slot != 0)
        return;
    if (const SmartPtr<Property>& own = getProperty(propertyName))
        queueValue(propertyName, own);
}

} // namespace Mirath::UIEngine
