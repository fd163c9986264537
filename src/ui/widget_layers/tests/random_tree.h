/*
 * Puts one surface through a random script of layer changes and rebuilds its tree from getters, so
 * that both can be drawn and compared. A RandomTree needs setRoot() and then fill() before
 * change() may run, and settle() before a picture is taken. Its steps also reach into
 * SharedObjects, so one step can alter several layers, even on several surfaces. TreeCopy walks
 * down from the children of a root, swaps stock objects for their twins and clones the other
 * properties. The two small layer classes keep what they show, since the copy has to ask them for
 * it.
 */
#pragma once

// Trees of layers that change at random, and the same trees built anew.

#include "ui/widget_layers/tests/shared_stock.h"

#include "core/math/rotations.h"
#include "core/math/transform.h"

namespace Mirath::UIEngine {

// It remembers its texture.
class TexturedLayer : public WidgetLayerImage {
public:
    void show(const SmartPtr<Property>& newTexture) {
        // Kept here because TreeCopy looks this very pointer up among the stock textures. Null is
        // a value too: changePicture() passes it to take the texture away, and the copy then gets
        // null as well.
        shown = newTexture;
        setTexture(newTexture);
    }
    [[nodiscard]] const SmartPtr<Property>& getTexture() const { return shown; }

private:
    SmartPtr<Property> shown;
};

// Draws through a painter whose pattern points at the member cells, so a new colour needs no new
// painter. For the same reason cells is declared before painter, and TreeCopy builds a new canvas
// from getCells() instead of copying this object.
class CellCanvas : public WidgetLayerBitmap {
public:
    explicit CellCanvas(const Cells& cells) : WidgetLayerBitmap(CanvasFormat::RGBA8888), cells(cells) {
        setRedrawListener(&painter);
    }

    void paint(std::size_t cell, Pixel color) {
        // The colour goes in first, since the painter reads cells at the time of drawing. Cell 6
        // lies in column 2 of row 1, so the area from (20, 10) to (30, 20) is invalidated.
        cells.colors[cell] = color;
        const float left = float(cell % Cells::perRow) * cellSize;
        const float top = float(cell / Cells::perRow) * cellSize;
        invalidate({left, top, left + cellSize, top + cellSize});
    }
    [[nodiscard]] const Cells& getCells() const { return cells; }

private:
    static constexpr int cellSize = 10; // 40 pixels in all, as much as the largest layer

    Cells cells;
    CanvasPainter painter{cells.getPattern(cellSize)};
};

// What may change on several surfaces at once.
struct SharedObjects {
    SharedObjects() {
        for (const float shade : {0.2F, 0.5F, 0.8F}) {
            const Vector4f color(shade, 1 - shade, 0.5F, 1);
            materials.push_back(stock.tinted.makeMaterial(color));
            passes.push_back(stock.tinted.makePass(color));
            // Filters start empty. A shared pass shows only after changeFilters() has put it into
            // a filter and that filter onto a layer.
            filters.push_back(make<Filter>());
        }
        // The last of each kind gets a program that samples a texture named own, so painting a
        // stock texture also changes what a material or a pass draws. The material reads the first
        // texture, a Bitmap, and the pass reads the last, a Direct one.
        materials.back()->setProperty("QEProgram", stock.textured);
        materials.back()->setProperty("own", stock.textures.front().get());
        passes.back()->setProperty("QEProgram", stock.blending);
        passes.back()->setProperty("own", stock.textures.back().get());
    }

    SharedStock stock;
    std::vector<SmartPtr<Material>> materials;
    std::vector<SmartPtr<FilterPass>> passes;
    std::vector<SmartPtr<Filter>> filters;
};

// Builds a tree anew from its getters, with own copies of all that it shows.
class TreeCopy {
public:
    // The copied stock holds the textures and the mesh as they are at this moment. Later changes
    // to the original don't reach it, so each comparison needs a new TreeCopy.
    explicit TreeCopy(const SharedStock& from) : from(from), to(from) {}

    // Copies only what lies below source and recurses by way of copyLayer(). The settings of
    // source itself are left to the caller, so those of a root don't come along.
    void copyChildren(const WidgetLayer& source, WidgetLayer& target) const {
        for (std::size_t i = 0; i < source.getLayersCount(); ++i)
            target.addLayer(copyLayer(*source.getLayer(i)));
    }

private:
    // Finds the twin by position: the third entry of originals is answered with the third of
    // copies, so both lists must come from the same getter. What isn't listed gives an empty T.
    template <typename T>
    static T counterpart(const std::vector<T>& originals, const std::vector<T>& copies, const T& original) {
        const auto found = std::ranges::find(originals, original);
        return found == originals.end() ? T() : copies[std::size_t(found - originals.begin())];
    }

    // There are three cases: a stock object gives its twin, null stays null, and anything else is
    // cloned. A property that two layers hold becomes two clones, which is enough for a tree that
    // is drawn but not changed further.
    SmartPtr<Property> copyProperty(const SmartPtr<Property>& property) const {
        const SmartPtr<Property> copy = counterpart(from.getProperties(), to.getProperties(), property);
        return copy || !property ? copy : property->clone();
    }

    void copyProperties(const auto& source, auto& target) const {
        for (std::size_t i = 0; i < source.getPropertyCount(); ++i)
            target.setProperty(source.getPropertyName(i), copyProperty(source.getProperty(i)));
    }

    // A pass that stands in several filters, or twice in one, is copied anew at each place. The
    // copy keeps the order and number of passes but shares none of them.
    SmartPtr<Filter> copyFilter(const Filter& source) const {
        const auto filter = make<Filter>();
        for (const SmartPtr<FilterPass>& original : source) {
            const auto pass = make<FilterPass>(false);
            copyProperties(*original, *pass);
            filter->addFilterPass(pass);
        }
        return filter;
    }

    // Chooses the class of the copy, because cells and textures can be handed over only through
    // the class that holds them. Layers of neither class become plain ones.
    Layer copyPicture(const WidgetLayer& source) const {
        if (const auto* const canvas = dynamic_cast<const CellCanvas*>(&source))
            return Layer(new CellCanvas(canvas->getCells()));
        const auto* const image = dynamic_cast<const TexturedLayer*>(&source);
        if (image == nullptr)
            return Layer(new WidgetLayer);
        const auto copy = make<TexturedLayer>();
        copy->show(copyProperty(image->getTexture()));
        return copy;
    }

    Layer copyLayer(const WidgetLayer& source) const {
        const Layer layer = copyPicture(source);
        // Whatever isn't copied by name further down, such as size or opacity, has to come over
        // with the properties. State that a layer keeps elsewhere needs a line of its own here, or
        // the two pictures would differ.
        copyProperties(source, *layer);
        layer->setTransformationHint(source.getTransformationHint());
        layer->setFilterFrameBufferSize(source.getFilterFrameBufferSize().x,
                                        source.getFilterFrameBufferSize().y);
        layer->setFiltersOptions(source.getFiltersOptions());
        // The result is null for a layer without a generator, but also for a generator that the
        // stock doesn't list. A new generator must therefore be added to getGenerators() to reach
        // the copy.
        layer->setGeometryGenerator(
            counterpart(from.getGenerators(), to.getGenerators(), source.getGeometryGenerator()));
        for (std::size_t i = 0; i < source.getMaterialsCount(); ++i) {
            const auto material = make<Material>();
            copyProperties(*source.getMaterial(i), *material);
            layer->addMaterial(material);
        }
        for (std::size_t i = 0; i < source.getFilterCount(); ++i)
            layer->addFilter(copyFilter(*source.getFilter(i)));
        copyChildren(source, *layer);
        return layer;
    }

    const SharedStock& from;
    const SharedStock to;
};

// Changes the layers of one surface at random, and what they share with those of others.
class RandomTree {
public:
    // The shared objects are held by reference and have to outlive the tree. There is no root yet,
    // and the other methods that use it don't check for that.
    RandomTree(SharedObjects& shared, unsigned seed) : shared(shared), dice(seed) {}

    // Of another surface, once the one before has ended.
    void setRoot(WidgetLayer& newRoot) { root = &newRoot; }

    // Tops the list up to eight, with each new layer directly below the root; a longer list stays
    // as it is. change() picks from this list and can't work on an empty one, so call this first,
    // and again if moveTo() has taken the layers away.
    void fill() {
        while (layers.size() < 8)
            root->addLayer(layers.emplace_back(makeLayer()));
    }

    // The layer with all below it goes to another surface, once its own has ended.
    void moveTo(RandomTree& other, const Layer& top) {
        // Parent links tell what lies below top, so the split comes before addLayer() gives top a
        // new parent. With A, B and C, where C hangs below A, moving A leaves B here and hands
        // over A and C in that order. Only A is added to the other root, as C stays attached to
        // it. Since top is read again after the shuffle, it must not refer to an element of
        // layers.
        const auto moved = std::stable_partition(layers.begin(), layers.end(), [&](const Layer& layer) {
            return !isWithin(layer.get(), top.get());
        });
        const std::vector<Layer> subtree(moved, layers.end());
        layers.erase(moved, layers.end());
        // The old index could now lie beyond the shortened list.
        current = 0;
        other.layers.insert(other.layers.end(), subtree.begin(), subtree.end());
        other.root->addLayer(top);
    }

    // Before a picture is judged. Layers that show one pass see it move as one, and the animations of hidden
    // and removed layers stand still.
    void settle() {
        // Replaced layers join the loop because they may still have children that are in layers.
        // Such a child has a parent, so the loop can pass it over, and the recursive call on the
        // replaced layer is what reaches it.
        layers.insert(layers.end(), replaced.begin(), replaced.end());
        for (const Layer& layer : layers) {
            if (!layer->getVisibility() || layer->getParent() == nullptr)
                layer->removeAllAnimationsRecursive();
        }
        root->getSurface()->forceSynchronization();
        // Cuts off the tail that was added above, so it has to run while replaced still has its
        // size. The list is then as long as before and current stays valid.
        layers.resize(layers.size() - replaced.size());
        replaced.clear();
    }

    // Steps come in runs on one layer, so that they meet within a frame.
    void change() {
        if (dice.oneIn(3))
            current = dice.below(layers.size());
        // If it is filled, the transaction stays open until change() returns, so the calls below
        // fall within it. Its length is 0 to 24 ms.
        std::optional<Animated> transaction;
        if (dice.oneIn(3))
            transaction.emplace(ms(std::int64_t(dice.below(25))));
        // This is a pointer of its own and not a reference to the slot, because changeTree() may
        // put a new layer into layers[current] while this one is still in use.
        const Layer layer = layers[current];
        switch (dice.below(10)) {
        case 0:
        case 1:
            return changeTree(layer);
        case 2:
            return changePlace(*layer);
        case 3:
            return dice.oneIn(3) ? changeBlending(*layer) : changeLook(*layer);
        case 4:
            return changeMaterials(*layer);
        case 5:
            return changeFilters(*layer);
        case 6:
            // This step leaves the chosen layer alone and changes a shared pass, wherever that
            // stands at the time.
            return changeValue(*dice.oneOf(shared.passes));
        case 7:
        case 8:
            return changePicture(*layer);
        default:
            return changeProperties(*layer);
        }
    }

    std::vector<Layer> layers;

private:
    // Braces fix the order of the draws from left to right, which the arguments of a plain call
    // would leave open.
    Vector4f color() { return {dice.between(0, 1), dice.between(0, 1), dice.between(0, 1), 1}; }
    Vector2f pair(float low, float high) { return {dice.between(low, high), dice.between(low, high)}; }

    Layer makeLayer() {
        // Of the ten numbers, two give a plain layer, two a canvas and six a textured layer. The
        // last has no texture until changePicture() gives it one.
        const std::size_t kind = dice.below(10);
        const Layer layer = kind < 2   ? Layer(new WidgetLayer)
                            : kind < 4 ? Layer(new CellCanvas(makeCells()))
                                       : Layer(new TexturedLayer);
        // Both colours exist from the start because changeProperties() and changeLook() later
        // write into the properties they find there.
        layer->setProperty("tint", makeProperty(color()));
        layer->setProperty("QEColor", makeProperty(color()));
        layer->setPosition(pair(0, 30));
        layer->setSize(pair(10, 40));
        layer->setGeometryGeneratorParam(1);
        return layer;
    }

    Pixel pixel() {
        const auto channel = [this] { return uint8_t(dice.below(256)); };
        return {channel(), channel(), channel(), 255};
    }
    Cells makeCells() {
        Cells cells;
        std::ranges::generate(cells.colors, [this] { return pixel(); });
        return cells;
    }

    // Climbs from layer towards the root. A layer counts as within itself, and the walk ends with
    // false when there are no more parents.
    static bool isWithin(const WidgetLayer* layer, const WidgetLayer* top) {
        return layer != nullptr && (layer == top || isWithin(layer->getParent(), top));
    }

    void changeTree(const Layer& layer) {
        WidgetLayer* const parent = layer->getParent();
        // A layer without a parent can't be removed or reordered, so it gets 9 and is added
        // somewhere. Otherwise 0 takes the layer out, 1 also puts a new one into its slot, 2 and 3
        // reorder it among its siblings, and 4 to 9 move it.
        const std::size_t choice = parent == nullptr ? 9 : dice.below(10);
        if (choice <= 1)
            parent->removeLayer(layer);
        // The old layer waits in replaced, as settle() still has to stop its animations. The new
        // one has no parent yet and joins a tree at a later step.
        if (choice == 1)
            replaced.push_back(std::exchange(layers[current], makeLayer()));
        else if (choice == 2)
            parent->sendLayerToBack(layer);
        else if (choice == 3)
            parent->swapLayers(layer, parent->getLayer(0));
        if (choice <= 3)
            return;
        WidgetLayer* target = dice.oneOf(layers).get();
        // Adding a layer to itself or to one below it would close a circle, so the root takes the
        // place of such a target.
        if (dice.oneIn(2) || isWithin(target, layer.get()))
            target = root;
        // Under the same parent the layer is already counted, so with three children the places
        // are 0 to 2. Under a new parent with three children it may also go last, at 3. An empty
        // parent leaves only place 0.
        target->addLayer(layer, dice.below(target->getLayersCount() + (target == parent ? 0 : 1)));
    }

    // Shifts keep z at 0 and turns go around the z axis, so the layers stay in one plane.
    // Positions up to 30 with sizes from 10 to 40 make them overlap often.
    void changePlace(WidgetLayer& layer) {
        switch (dice.below(9)) {
        case 0:
            return layer.setPosition(pair(0, 30));
        case 1:
            return layer.setSize(pair(10, 40));
        case 2:
            return layer.setScale(pair(0.6F, 1.4F));
        case 3:
            return layer.setPositionPivot(pair(0, 0.5F));
        case 4:
            return layer.setScalePivot(pair(0, 0.5F));
        case 5:
            return layer.setRotationPivot(pair(0, 0.5F));
        case 6:
            return layer.setLocalTransform(
                Math::translation(Vector3f(dice.between(-8, 8), dice.between(-8, 8), 0)));
        case 7:
            return layer.setTransformationHint(dice.oneIn(3) ? 3 : 0);
        default:
            return layer.setRotation(Math::axisQuaternion(Vector3f(0, 0, 1), dice.between(-0.6F, 0.6F)));
        }
    }

    void changeLook(WidgetLayer& layer) {
        switch (dice.below(8)) {
        case 0:
            // Full opacity is asked for by name, since a random value would hardly ever hit
            // exactly 1.
            return layer.setOpacity(dice.oneIn(2) ? 1 : dice.between(0.3F, 1));
        case 1:
            return layer.setVisibility(!dice.oneIn(4));
        case 2:
            return layer.setChildrenClipping(dice.oneIn(2));
        case 3:
            return layer.setInheritOpacity(dice.oneIn(2));
        case 4:
            // The list begins with null, so this step can also take the generator away.
            return layer.setGeometryGenerator(dice.oneOf(shared.stock.getGenerators()));
        case 5:
            return layer.setGeometryGeneratorParam(dice.between(0.5F, 1));
        case 6:
            return layer.setVisibilityMask(dice.oneIn(4) ? 0 : ~0ULL);
        default:
            return write(layer.getProperty("QEColor"), color());
        }
    }

    void changeBlending(WidgetLayer& layer) {
        auto* const image = dynamic_cast<WidgetLayerImage*>(&layer);
        // Layers that aren't images lack these settings, and the step passes without a change.
        if (image == nullptr)
            return;
        switch (dice.below(4)) {
        case 0:
            return image->setColor(Image::Color(color()));
        case 1:
            return image->setBlendMode(int(dice.below(4)));
        case 2:
            return image->setPreMultipliedRGBAEnabled(dice.oneIn(2));
        default:
            return image->setAlphaBlendingEnabled(dice.oneIn(2));
        }
    }

    // Never beyond the edges, since a picture that has been there repeats from then on.
    void changeContentRect(WidgetLayer& layer) {
        // The low corner ends at 0.4 and the high one starts at 0.6, so the rectangle is at least
        // 0.2 wide and high and never turned around.
        const Vector2f low = pair(0, 0.4F);
        const Vector2f high = pair(0.6F, 1);
        switch (dice.below(3)) {
        case 0:
            return layer.setContentRect({low.x, low.y, high.x, high.y});
        case 1:
            return layer.setContentRectScale(pair(0.5F, 1));
        default:
            return layer.setContentRectPivot(pair(0, 1));
        }
    }

    void changePicture(WidgetLayer& layer) {
        // This may be a texture that the layer doesn't show. The first two cases repaint it for
        // all its users, and the third does the same with the shared mesh.
        CellTexture& texture = shared.stock.textures[dice.below(shared.stock.textures.size())];
        auto* const image = dynamic_cast<TexturedLayer*>(&layer);
        auto* const canvas = dynamic_cast<CellCanvas*>(&layer);
        switch (dice.below(7)) {
        case 0:
            return texture.paint(makeCells());
        case 1:
            return texture.paint(dice.below(16), pixel());
        case 2:
            return shared.stock.mesh->stretch(dice.between(0.5F, 1));
        case 3:
            return changeContentRect(layer);
        default:
            // A plain layer matches neither cast and stays as it is.
            if (image != nullptr)
                image->show(dice.oneIn(4) ? nullptr : texture.get());
            if (canvas != nullptr)
                canvas->paint(dice.below(16), pixel());
        }
    }

    void changeProperties(WidgetLayer& layer) {
        switch (dice.below(6)) {
        case 0:
            return layer.setProperty("QEProgram", shared.stock.tinted.flat);
        case 1:
            return layer.removeProperty("QEProgram");
        case 2:
            return layer.setProperty("tint", makeProperty(color()));
        case 3:
            return layer.setProperty("QEPosition", makeProperty(Vector3f(dice.between(0, 30), 5, 0)));
        case 4:
            // Hands over the very object that a layer from the list holds, so two layers may then
            // depend on one property.
            return layer.setProperty("QEScale", dice.oneOf(layers)->getProperty("QEScale"));
        default:
            return write(layer.getProperty("tint"), color());
        }
    }

    void changeMaterials(WidgetLayer& layer) {
        // The materials are common to the trees that use these shared objects. An add may repeat
        // one that the layer has, and a removal may name one that it lacks.
        const SmartPtr<Material>& material = dice.oneOf(shared.materials);
        switch (dice.below(7)) {
        case 0:
        case 1:
            return layer.addMaterial(material);
        case 2:
        case 3:
            return layer.removeMaterial(material);
        case 4:
            return layer.removeAllMaterials();
        default:
            return changeValue(*material);
        }
    }

    void changeFilters(WidgetLayer& layer) {
        const SmartPtr<Filter>& filter = dice.oneOf(shared.filters);
        switch (dice.below(10)) {
        case 0:
        case 1:
            return layer.addFilter(filter);
        case 2:
        case 3:
            return layer.removeFilter(filter);
        case 4:
            return layer.removeAllFilters();
        case 5:
        case 6:
            // This changes the filter itself, and with it each layer that has it. The same pass
            // may enter one filter twice or stand in two at once.
            return filter->addFilterPass(dice.oneOf(shared.passes));
        case 7:
            return filter->removeFilterPass(dice.oneOf(shared.passes));
        case 8:
            return layer.setFiltersOptions(uint32_t(dice.below(4)));
        default:
            return dice.oneIn(2) ? layer.setFilterFrameBufferSize(16, 24)
                                 : layer.resetFilterFrameBufferSize();
        }
    }

    // Of a material or a pass.
    void changeValue(Material& holder) {
        // Only a holder with turns can get 5 or 6. It must then also have weights of the class
        // Weights, as the cast below doesn't check. For 2 to 4, tint has to be there already.
        const std::size_t choice = dice.below(holder.getProperty("turns") ? 7 : 5);
        // Choice 1 switches blending: removeProperty() tells whether there was something to
        // remove, and only if not is the property set. After a removal the chain runs on to the
        // last branch, which has to turn 1 away, or the tint would change too.
        if (choice == 0)
            holder.setProperty("tint", makeProperty(color()));
        else if (choice == 1 && !holder.removeProperty(PROPERTY_NAME_ALPHA_BLEND))
            holder.setProperty(PROPERTY_NAME_ALPHA_BLEND, make<EngineModel::AlphaBlendProperty>());
        else if (choice == 5)
            write(holder.getProperty("turns"), int(dice.below(2)));
        else if (choice == 6)
            static_cast<Weights&>(*holder.getProperty("weights"))
                .setArray({dice.between(0.6F, 0.9F), dice.between(0.1F, 0.3F)});
        else if (choice != 1)
            write(holder.getProperty("tint"), color());
    }

    SharedObjects& shared;
    Dice dice;
    WidgetLayer* root = nullptr;
    std::size_t current = 0;
    // Layers that changeTree() has taken out of the list, kept alive until settle() is done with
    // them.
    std::vector<Layer> replaced;
};

} // namespace Mirath::UIEngine
