/*
 * Collects what is out of date in `dirty` and has it drawn by a listener into a bitmap that fits
 * that region. An invalidation asks the glue logic for a redraw. `redraw` then prepares the back
 * buffer, runs the listener and raises the image aspect, and `syncWithVisualModel` hands the
 * buffer to the partner. While the listener runs, `drawing` holds the region being drawn and
 * `dirty` collects new damage, so the region queries answer for the current drawing.
 * `redrawImmediately` draws ahead of time into a second buffer, which `redraw` adopts if its shape
 * still fits.
 */
#include "ui/widget_layers/kinds/widget_layer_bitmap.h"

#include "core/logging/logging.h"
#include "core/runtime/exception.h"
#include "core/system/scope_exit.h"
#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"
#include "ui/frame/glue_logic.h"
#include "ui/frame/layers_surface.h"
#include "ui/visual_layers/kinds/visual_layer_canvas.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using EngineModel::GraphicBufferOnBitmap;
using Image::ColorConfig;

namespace {

constexpr uint32_t noMeasure = 0xFFFFFFFF;

// Only the sign of each product counts: scale -1 with size -10 gives 10 and passes, scale -1 with
// size 10 gives -10 and throws. Zero passes.
void checkScaledSize(const Vector2f& scale, const Vector2f& size) {
    if (scale.x * size.x < 0 || scale.y * size.y < 0)
        throw Exception("Widget scaled size (canvasScale * size) must be greater or equal 0.0f");
}

} // namespace

// What a bitmap must be like to take the current region. A buffer is reused only if it agrees in
// size, space and data type.
struct WidgetLayerBitmap::BufferShape {
    DirtyRegion::Pixels pixels;
    uint32_t space;
    uint32_t dataType;

    // False for an empty buffer, so callers need no null test of their own.
    [[nodiscard]] bool matches(const Buffer& buffer) const {
        return buffer && buffer->isCompatible(uint32_t(pixels.size.x), uint32_t(pixels.size.y), space,
                                              dataType, EngineModel::CompressedType::None);
    }
    [[nodiscard]] Buffer allocate() const {
        return Buffer(new GraphicBufferOnBitmap(pixels.size.x, pixels.size.y, space, dataType));
    }
};

WidgetLayerBitmap::WidgetLayerBitmap(uint32_t format)
    : format(format), partner(SmartPtr<VisualLayerCanvas>::make()) {
    ImageInvalidator::attach(this, true);
    RectInvalidator::attach(this, true);
}

// The number is not checked here: an unknown one throws later, from `getBufferShape`.
void WidgetLayerBitmap::setFormat(uint32_t newFormat) {
    format = newFormat;
    invalidate();
}

void WidgetLayerBitmap::setCanvasScale(const Vector2f& scale) {
    if (Math::nearlyEqual(scale.x, canvasScale.x) && Math::nearlyEqual(scale.y, canvasScale.y))
        return;
    // Checked before the assignment, so a refused scale leaves the old one in force.
    checkScaledSize(scale, getSize());
    canvasScale = scale;
    invalidate();
}

void WidgetLayerBitmap::setVisibility(bool value) {
    if (value == getVisibility())
        return;
    if (value)
        invalidate();
    WidgetLayer::setVisibility(value);
}

// A change of visibility only renews the request for what is already dirty; it is `setVisibility`
// that dirties the whole picture.
void WidgetLayerBitmap::onPropertyChanged(const std::string& propertyName) {
    WidgetLayer::onPropertyChanged(propertyName);
    if (propertyName == PROPERTY_NAME_SIZE)
        onSizeChanged();
    else if (propertyName == PROPERTY_NAME_VISIBILITY && getVisibility())
        scheduleIfDirty();
}

void WidgetLayerBitmap::onSizeChanged() {
    checkScaledSize(canvasScale, getSize());
    invalidate();
}

void WidgetLayerBitmap::onAttachedToParent() {
    inParent = true;
    // `redraw` does nothing outside a parent and leaves `dirty` as it was, so the request has to
    // be made again here.
    scheduleIfDirty();
}

// A canvas that has outlived a surface left its picture in that surface's context.
void WidgetLayerBitmap::attachChildrenToGlueLogic() {
    // Assigned directly, not through `markDirty`, which would drop an immediate buffer. One drawn
    // before there was a surface can still serve if it has the shape of the whole picture.
    dirty = DirtyRegion::whole();
    scheduleIfDirty();
    WidgetLayer::attachChildrenToGlueLogic();
}

void WidgetLayerBitmap::invalidate(const Math::Rectangle& rectangle) {
    // An empty rectangle, such as left 10 and right 10, throws only while the region is not whole.
    // With a whole one it adds nothing and merely renews the request.
    if (!isFullRedraw() && !(rectangle.left < rectangle.right && rectangle.top < rectangle.bottom))
        throw Exception(
            "WidgetLayerBitmap, invalidate rectangle error, - Rectangle width and height must be > 0");
    if (const DirtyRegion region(rectangle, getSize()); !region.isEmpty())
        markDirty(region);
    else
        scheduleIfDirty();
}

// Raising the aspect schedules the redraw through `onRectInvalidated`; when it returns false, the
// request is made here instead. During a drawing the region goes into `dirty`, not into the one
// under way.
void WidgetLayerBitmap::markDirty(const DirtyRegion& region) {
    dirty.add(region);
    immediateBuffer = nullptr; // it shows what was
    // Between a frame's redraws and its synchronisation the aspect is still raised, though served.
    if (!RectInvalidator::invalidate())
        scheduleRedraw();
}

// The glue logic forgets a canvas that could not be drawn when its turn came.
void WidgetLayerBitmap::scheduleIfDirty() {
    if (!dirty.isEmpty())
        scheduleRedraw();
}

// Without a glue logic the request is lost but `dirty` is not, and `attachChildrenToGlueLogic`
// asks again.
void WidgetLayerBitmap::scheduleRedraw() {
    if (const SmartPtr<GlueLogic> logic = getGlueLogic().lock())
        logic->requestCanvasRedraw(SmartPtr<WidgetLayerRedrawable>(getWeakThis().lock()));
}

WidgetLayerBitmap::BufferShape WidgetLayerBitmap::getBufferShape() const {
    const DirtyRegion::Pixels pixels = getRegion().getPixels(getSize(), canvasScale);
    switch (format) {
    case CanvasFormat::RGBA8888:
        return {pixels, ColorConfig::RGBA, ColorConfig::Byte};
    case CanvasFormat::BGRA8888:
        return {pixels, ColorConfig::BGRA, ColorConfig::Byte};
    case CanvasFormat::RGB565:
        // The packing is told by the data type here; the space names only the channels.
        return {pixels, ColorConfig::RGB, ColorConfig::RGB565};
    default:
        throw Exception("WidgetLayerBitmap::getBackBuffer() Unknown image format");
    }
}

// Needs a surface, because the size limit comes from it. The longer side decides: with a limit of
// 4096, a bitmap of 5000 x 10 is refused.
WidgetLayerBitmap::Buffer WidgetLayerBitmap::createBackBuffer(const BufferShape& shape) const {
    const LayersSurface* const surface = getSurface();
    if (surface == nullptr)
        throw Runtime::NullPointerException("No GlueLogic is set for the layer");
    if (uint32_t(std::max(shape.pixels.size.x, shape.pixels.size.y)) > surface->getMaxTextureSize())
        throw Exception("Widget`s on bitmap size exceeds maxWidgetResolution limit");
    return shape.allocate();
}

// Afterwards there is an immediate buffer only if it is the back buffer.
void WidgetLayerBitmap::prepareBackBuffer() {
    const BufferShape shape = getBufferShape();
    if (shape.matches(immediateBuffer))
        backBuffer = immediateBuffer;
    else
        immediateBuffer = nullptr;
    if (!shape.matches(backBuffer))
        backBuffer = createBackBuffer(shape);
    // Set after the steps that can throw, so a refused buffer leaves both as they were.
    patchPending = !isFullRedraw();
    patchOrigin = shape.pixels.origin;
}

// For drawing without the listener; the buffer stays locked until `unlockBackBuffer`. Unlike in
// `redraw`, a refused buffer throws to the caller.
void* WidgetLayerBitmap::getBackBuffer() {
    prepareBackBuffer();
    return backBuffer->lock();
}

void WidgetLayerBitmap::unlockBackBuffer() {
    if (!backBuffer)
        return;
    backBuffer->unlock();
    ImageInvalidator::invalidate();
}

// Not from within the listener, whose screenshots and the like run a frame's steps.
bool WidgetLayerBitmap::canDraw() const {
    return redrawListener != nullptr && redrawListener->isListening() && !drawing;
}

void WidgetLayerBitmap::redraw() {
    if (!inParent || !canDraw() || dirty.isEmpty())
        return;
    // For example, a patch for x from 0 to 50 still waits and x from 50 to 100 is now dirty: a
    // buffer with only the second would lose the first.
    if (backBuffer && ImageInvalidator::isInvalid())
        dirty = DirtyRegion::whole(); // this drawing replaces one that the partner has not got yet
    const Vector2i size = dirty.getPixels(getSize(), canvasScale).size;
    // A patch that covers no pixel counts as served. A whole picture is not dropped here, whatever
    // its size.
    if (!dirty.isWhole() && (size.x == 0 || size.y == 0)) {
        dirty = {};
        return;
    }
    // A refusal leaves `dirty` as it is, so a later request tries again. The listener runs outside
    // this block, and what it throws passes on to the caller.
    try {
        prepareBackBuffer();
    } catch (const Exception& refusal) {
        Logging::getModule("WidgetLayerBitmap").debug() << "Redraw error: " << refusal.what();
        return;
    }
    // After `prepareBackBuffer`, an immediate buffer is the back buffer and the listener has
    // already drawn it, so it is not called again.
    if (immediateBuffer)
        immediateBuffer = nullptr;
    else
        drawBackBuffer();
    ImageInvalidator::invalidate();
}

void WidgetLayerBitmap::drawBackBuffer() {
    // Emptied before the listener runs, so that what it invalidates stays for the next frame
    // instead of being wiped with the region just drawn.
    const DirtyRegion region = std::exchange(dirty, {});
    try {
        callListener(Buffer(backBuffer), region);
    } catch (...) {
        // Added, not assigned, to keep what the listener invalidated before it threw.
        dirty.add(region);
        backBuffer = nullptr; // half a drawing is not shown
        throw;
    }
    scheduleIfDirty();
}

void WidgetLayerBitmap::callListener(const Buffer& buffer, const DirtyRegion& region) {
    const EngineModel::GraphicBufferLock pixels(*buffer);
    if (pixels.get() == nullptr)
        throw Runtime::NullPointerException("Can`t get memory for bitmap");
    drawing = region;
    // Runs on an exception too; otherwise `canDraw` would stay false and the layer would never
    // draw again. Declared after the lock, it ends the drawing before the pixels are unlocked.
    const System::ScopeExit finish([this] { drawing.reset(); });
    redrawListener->onRedraw(this, buffer->getBitmap().get());
}

// Works without a surface too, but then no size limit is checked. `dirty` is left alone, since
// `redraw` returns at once when nothing is dirty and would not take the buffer over.
void WidgetLayerBitmap::redrawImmediately() {
    if (!canDraw())
        return;
    const SmartPtr<WidgetLayer> self = getWeakThis().lock(); // the listener may let it go
    const BufferShape shape = getBufferShape();
    if (!shape.matches(immediateBuffer))
        immediateBuffer = getSurface() != nullptr ? createBackBuffer(shape) : shape.allocate();
    patchOrigin = shape.pixels.origin;
    try {
        // The copy keeps the buffer alive: an invalidation by the listener clears
        // `immediateBuffer` in the middle of the call.
        callListener(Buffer(immediateBuffer), dirty);
    } catch (...) {
        immediateBuffer = nullptr;
        throw;
    }
    WidgetLayer::redrawImmediately();
}

uint32_t WidgetLayerBitmap::getBackBufferWidth() const {
    return backBuffer ? backBuffer->getWidth() : noMeasure;
}

uint32_t WidgetLayerBitmap::getBackBufferHeight() const {
    return backBuffer ? backBuffer->getHeight() : noMeasure;
}

uint32_t WidgetLayerBitmap::getBackBufferStride() const {
    return backBuffer ? backBuffer->getStride() : noMeasure;
}

// The names cross over: this is the buffer's space, while its `getFormat` is returned by
// `getBackBufferDataType`.
uint32_t WidgetLayerBitmap::getBackBufferFormat() const {
    return backBuffer ? backBuffer->getSpace() : ColorConfig::SpaceMax;
}

uint32_t WidgetLayerBitmap::getBackBufferDataType() const {
    return backBuffer ? backBuffer->getFormat() : ColorConfig::FormatMax;
}

SmartPtr<VisualLayer> WidgetLayerBitmap::getVisualLayer() {
    return partner;
}

void WidgetLayerBitmap::syncWithVisualModel() {
    // A listener can set off a frame's steps from inside its drawing; the half-drawn buffer is
    // then held back.
    if (ImageInvalidator::isInvalid() && backBuffer && !drawing)
        handOverDrawing();
    WidgetLayer::syncWithVisualModel();
}

void WidgetLayerBitmap::handOverDrawing() {
    if (patchPending)
        partner->addPatch(backBuffer, patchOrigin);
    else
        partner->setGraphicBuffer(backBuffer);
    // The exchange stands first so that the flag is cleared in every mode. A patch's buffer is let
    // go each time, a whole picture's only in the releasing mode; otherwise it stays for the next
    // drawing of the same shape.
    if (std::exchange(patchPending, false) || backBufferMode == releasingBackBufferMode)
        backBuffer = nullptr;
}

} // namespace Mirath::UIEngine
