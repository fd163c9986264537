/*
 * Manages the layers a widget has of its own, which share the root layer's list with the root
 * layers of its children. The own ones come first, at the positions below getLayersCount(), and
 * the children's follow. Positions and layers are checked against that border, so that these
 * methods do not reorder or remove a child's layer. Moves to the front or back are additions of a
 * layer that is already there.
 */
#include "ui/widgets/widget.h"

#include "ui/base/exception.h"

#include <algorithm>

namespace Mirath::UIEngine {

unsigned Widget::getLayersCount() const {
    // Never below 0, even if somebody has taken a child's root layer away.
    return unsigned(std::max(rootLayer->getLayersCount(), children.size()) - children.size());
}

bool Widget::isOwnLayer(const SmartPtr<WidgetLayer>& layer) const {
    return isChildLayer(layer) && rootLayer->getLayerPosition(layer) < getLayersCount();
}

void Widget::requireChildLayer(const SmartPtr<WidgetLayer>& layer) const {
    if (!isChildLayer(layer))
        throw Exception("Layer is not child");
}

SmartPtr<WidgetLayer> Widget::getLayer(unsigned position) const {
    if (position >= getLayersCount())
        throw Exception("Id is bigger than Layers list size");
    return rootLayer->getLayer(position);
}

unsigned Widget::getLayerPosition(const SmartPtr<WidgetLayer>& layer) const {
    const std::size_t position = rootLayer->getLayerPosition(layer);
    if (position >= getLayersCount())
        throw Exception("Layer is not in a list");
    return unsigned(position);
}

SmartPtr<WidgetLayer> Widget::findLayerByName(const std::string& wanted) const {
    const SmartPtr<WidgetLayer> layer = rootLayer->findLayerByName(wanted);
    // A match that is not an own layer, such as a child's root layer, counts as not found.
    return isOwnLayer(layer) ? layer : nullptr;
}

void Widget::addLayer(SmartPtr<WidgetLayer> layer, unsigned position) {
    const bool moves = isChildLayer(layer);
    if (moves && !isOwnLayer(layer))
        throw Exception("Layer is not in a list");
    // Moving a layer does not lengthen the list. With 3 own layers a new one may go to 0 to 3, but
    // one of the three only to 0 to 2.
    if (position > getLayersCount() || (moves && position == getLayersCount()))
        throw Exception("Layer position is out of range");
    const SmartPtr<Widget> self = holdSelf();
    rootLayer->addLayer(layer, position);
    // Listeners that heard it leave its old parent may have removed own layers.
    if (isChildLayer(layer) && !isOwnLayer(layer))
        rootLayer->addLayer(layer, getLayersCount() - 1);
}

void Widget::addLayer(const SmartPtr<WidgetLayer>& layer) {
    // The front is the highest own position: 3 for a new layer beside 3 own ones, 2 for one of
    // them.
    addLayer(layer, getLayersCount() - (isOwnLayer(layer) ? 1 : 0));
}

void Widget::bringLayerToFront(const SmartPtr<WidgetLayer>& layer) {
    requireChildLayer(layer);
    addLayer(layer);
}

void Widget::sendLayerToBack(const SmartPtr<WidgetLayer>& layer) {
    requireChildLayer(layer);
    addLayer(layer, 0);
}

void Widget::swapLayers(const SmartPtr<WidgetLayer>& first, const SmartPtr<WidgetLayer>& second) {
    // Both lookups throw for a layer that is not an own one, before anything is swapped.
    const unsigned firstPosition = getLayerPosition(first);
    if (getLayerPosition(second) != firstPosition)
        rootLayer->swapLayers(first, second);
}

// Both ends are included, so an empty range cannot be expressed.
void Widget::removeLayers(unsigned from, unsigned to) {
    if (from > to || to >= getLayersCount())
        throw Exception("Position is out of range");
    getRootLayer()->removeLayers(from, to);
}

void Widget::removeAllLayers() {
    // With no own layers the unsigned count minus one would wrap around to a huge position.
    if (getLayersCount() != 0)
        removeLayers(0, getLayersCount() - 1);
}

} // namespace Mirath::UIEngine
