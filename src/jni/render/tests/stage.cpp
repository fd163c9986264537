/*
 * Gives the tests a small native engine to drive. Stage holds cameras, drawables and materials,
 * draws them into a window and returns the pixels as packed colors. RenderThread runs such a stage
 * in a loop on its own thread while others exchange the renderer. In a stage, the drawable at an
 * index belongs to the material at the same index, so both lists grow and empty together, and each
 * draw hands over the material copies before it renders.
 */
#include "jni/render/tests/stage.h"

#include "import/font/font_manager_factory.h"
#include "platform/gles/call_capture.h"
#include "renderer/gl_loader/gl.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_native_property.h"
#include "testing/engine/allocation_count.h"
#include "ui/widget_layers/members/partner_copies.h"

#include <algorithm>
#include <stdexcept>

namespace Qenx {

namespace {

using zel_testing::Picture;

// The colors run row by row from the top, but a Picture counts its rows from the bottom. At width
// 4 and height 3, color 0 goes to x 0, y 2 and color 11 to x 3, y 0. A list that is too short
// throws in at().
Picture toPicture(int width, int height, const std::vector<int>& colors) {
    Picture picture(width, height);
    for (int i = 0; i < width * height; ++i) {
        const int color = colors.at(i);
        // The casts keep the low 8 bits: 0xFF102030 becomes 16, 32, 48. The alpha of the input is
        // ignored.
        picture.set(i % width, height - 1 - i / width,
                    {uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color), 255});
    }
    return picture;
}

// The deleter drops a reference instead of deleting, so the adapter can live on with its other
// holders.
SmartPtr<EngineModel::ExternalRenderInterface> holdAdapter(RenderInterface* renderer) {
    RenderInterfaceImpl* const adapter = RenderInterface::getRenderInterfaceImpl(renderer);
    return {adapter, [](EngineModel::ExternalRenderInterface* held, void*) { held->dropReference(); }};
}

struct PlainProperty : EngineModel::Property {
    SmartPtr<EngineModel::Property> clone() const override { return {}; }
};

struct PlainShader : EngineModel::TextShaderProperty<PlainShader, 0> {
    using TextShaderProperty::TextShaderProperty;
};

// A buffer without any data: its address is null and its size and vertex count are zero.
struct ForeignBuffer : EngineModel::VertexBuffer {
    // Called here because the overrides below can still be reached; in the base's destructor they
    // no longer could.
    ~ForeignBuffer() override { closeAccess(); }
    void* getBuffer() override { return nullptr; }
    const void* getBuffer() const override { return nullptr; }
    std::size_t getBufferSize() const override { return 0; }
    uint32_t getUsageType() const override { return 0; }
    uint32_t getDataType() const override { return 0; }
    std::size_t getComponentsPerElement() const override { return 1; }
    std::size_t getVertexCount() const override { return 0; }
};

} // namespace

Stage::Stage(int width, int height, QERenderDataProvider* provider)
    : window(width, height, false, {.stencilSize = 8}) {
    window.useProvider(toEngineProvider(provider));
    externalTarget->setSize(width, height);
}

void Stage::addCamera(const Camera& camera) {
    cameras.push_back(toNative<EngineModel::Camera>(camera));
    // The sort is stable, so cameras of equal priority are drawn in the order in which they were
    // added.
    std::ranges::stable_sort(cameras, EngineModel::Camera::comparePriority);
}

// The drawable gets no material yet. updateMaterials gives it a copy at the next draw, found by
// its position.
void Stage::add(const Geometry& geometry, const Material& material) {
    materials.push_back(toNative<EngineModel::Material>(material));
    const SmartPtr<EngineModel::Drawable> drawable(new EngineModel::Drawable);
    drawable->setGeometry(toNative<EngineModel::GeometryHolder>(geometry));
    root.addChild(drawable);
}

void Stage::updateMaterials() {
    Mirath::UIEngine::handOverCopies(
        materials, drawnMaterials, renderSide.getId(),
        [this](const auto& copies) {
            for (std::size_t i = 0; i < copies.size(); ++i) {
                auto& drawable = static_cast<EngineModel::Drawable&>(*root.getChild(i));
                // A drawable that already has exactly this copy is left alone, so an unchanged
                // scene causes no removal and no new material.
                if (drawable.getMaterials() == EngineModel::Drawable::Materials{copies[i]})
                    continue;
                drawable.removeAllMaterials();
                drawable.addMaterial(copies[i]);
            }
            // The next call passes these copies in again as the ones drawn last.
            drawnMaterials = copies;
        },
        [](const auto& twin, const auto& original) { twin->follow(original); });
}

// Both lists have to be emptied, or later drawables would be paired with old materials. The
// cameras stay.
void Stage::removeAll() {
    root.removeAllChildren();
    materials.clear();
}

void Stage::setRenderer(const Texture2DAttachmentProperty& texture, RenderInterface* renderer) {
    externalTarget->attachTexture2D(EngineModel::ColorAttachment0,
                                    toNative<EngineModel::Texture2DAttachmentProperty>(texture), 0);
    setExternalRender(holdAdapter(renderer));
}

void Stage::setExternalRender(const SmartPtr<EngineModel::ExternalRenderInterface>& renderer) {
    // The target gets a bare pointer, and the member below keeps the renderer alive. The target is
    // switched first, so the old renderer is let go only after its replacement is in place.
    externalTarget->setExternalRenderInterface(renderer.get());
    externalRender = renderer;
}

std::vector<int> Stage::draw() {
    updateMaterials();
    window.render->draw(root, cameras);

    const Picture picture = zel_testing::readPixels(window.context.getWidth(), window.context.getHeight());
    std::vector<int> colors;
    // Undoes the flip of toPicture, so the first color is that of the top left pixel.
    for (int i = 0; i < picture.width * picture.height; ++i) {
        const zel_testing::Pixel pixel =
            picture.at(i % picture.width, picture.height - 1 - i / picture.width);
        // Packed as toPicture reads it, and always opaque: 16, 32, 48 gives 0xFF102030, which is
        // negative as an int.
        colors.push_back(0xFF << 24 | pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }
    return colors;
}

void Stage::expect(const std::vector<int>& picture, int tolerance) {
    const int width = window.context.getWidth();
    const int height = window.context.getHeight();
    // Draws a new frame with each call. Both sides go through toPicture, so differences in alpha
    // do not count.
    const auto same = zel_testing::samePicture(toPicture(width, height, picture),
                                               toPicture(width, height, draw()), tolerance);
    if (!same)
        throw std::runtime_error(same.message());
}

std::vector<int> Stage::drawAndListUploads() {
    // Has to exist before the draw to see its calls.
    platform::GlCallCapture capture;
    draw();
    std::vector<int> sizes;
    for (const platform::GlCall& call : capture.take()) {
        // The size is argument 1 of glBufferData, after the target, but argument 2 of
        // glBufferSubData, where the offset comes in between.
        if (call.is("glBufferData") || call.is("glBufferSubData"))
            sizes.push_back(int(call.arguments[call.is("glBufferData") ? 1 : 2].number));
    }
    return sizes;
}

// The lambda copies the four arguments, so they may end before the thread does. It also uses
// members from its first moment on, so those must be initialized before thread.
RenderThread::RenderThread(const Camera& camera, const Geometry& geometry, const Material& material,
                           const Texture2DAttachmentProperty& texture)
    : thread([=, this] {
          // The stage is made, used and destroyed on this one thread.
          Stage stage(8, 8, nullptr);
          stage.addCamera(camera);
          stage.add(geometry, material);
          stage.setRenderer(texture, nullptr);
          // The material has to have a property called video, which is touched before every frame.
          const auto video = toNative<EngineModel::Property>(material.getProperty("video"));
          for (; !stopped; ++frameCount) {
              // Fetched anew for each frame, so an exchanged renderer is used from the next frame
              // on.
              stage.setExternalRender(getRenderer());
              video->touch();
              stage.draw();
          }
      }) {}

RenderThread::~RenderThread() {
    // The flag has to be set before the join, or the loop would never end. A frame that has begun
    // is still finished.
    stopped = true;
    thread.join();
}

void RenderThread::setRenderer(RenderInterface* renderer) {
    // Declared before the lock and so destroyed after it. The swap leaves the old renderer in this
    // variable, and its reference is dropped when the mutex is already free.
    auto held = holdAdapter(renderer);
    const Mirath::Runtime::LockGuard lock(mutex);
    nextRenderer.swap(held);
}

SmartPtr<EngineModel::ExternalRenderInterface> RenderThread::getRenderer() {
    const Mirath::Runtime::LockGuard lock(mutex);
    // The copy is made while the lock is held. It keeps the renderer alive for the whole frame,
    // even if another one is set meanwhile.
    return nextRenderer;
}

int Log::countLinesWith(const std::string& text) const {
    return capture.countWith(text);
}

// Chooses by exact text, and a kind that matches none of these gives a PlainProperty.
Property Engine::makeProperty(const std::string& kind) {
    if (kind == "image")
        return Property(makeHandleOfNew<EngineModel::ImageTexture2DProperty>());
    if (kind == "native")
        return Property(makeHandleOfNew<EngineModel::Texture2DNativeProperty>(false, 0U, 0U, 2U, 2U));
    if (kind == "external")
        return Property(makeHandleOfNew<EngineModel::ExternalTexture2DProperty>("name"));
    if (kind == "shader")
        return Property(makeHandleOfNew<PlainShader>(0U, ""));
    return Property(makeHandleOfNew<PlainProperty>());
}

Geometry Engine::makeForeignGeometry() {
    Geometry geometry(0U);
    geometry.addBuffer("foreign", Buffer(makeHandleOfNew<ForeignBuffer>()));
    return geometry;
}

void Engine::makeReadOnly(const Property& bitmapTexture) {
    requireNative<EngineModel::GraphicBufferTexture2DProperty>(bitmapTexture).makeReadOnly();
}

Vector4f Engine::getVisiblePart(const Property& videoTexture) {
    return requireNative<EngineModel::Texture2DVideoProperty>(videoTexture).getTextureRectProperty()->get();
}

bool Engine::isFontLoaded(const std::string& name) {
    return Mirath::Image::FontManagerFactoryTtf().getFontManagerTtf()->isFontLoaded(name);
}

std::string Engine::getTextureFolder() {
    return ZEL_TEXTURE_FOLDER;
}

void Engine::clear(int color) {
    const Vector4f channels = Mirath::Image::Color(std::uint32_t(color)).toVector4f();
    // The clear color is state of the GL context and stays set after this call.
    glClearColor(channels.x, channels.y, channels.z, channels.w);
    glClear(GL_COLOR_BUFFER_BIT);
}

int Engine::getBoundVideoTexture() {
    // On an error GL leaves the variable unwritten, and the answer is then 0.
    GLint texture = 0;
    glGetIntegerv(GL_TEXTURE_BINDING_EXTERNAL_OES, &texture);
    return texture;
}

long long Engine::getAllocationCount() {
    return static_cast<long long>(zel_testing::getAllocationCount());
}

void Engine::askForFrame(RenderInterface& renderer, SurfaceRenderer& updater) {
    RenderInterfaceImpl* const adapter = RenderInterface::getRenderInterfaceImpl(&renderer);
    if (adapter->needRedraw())
        SurfaceRenderer::getSurfaceRendererImpl(&updater)->onDraw(1);
    // Gives the reference back by hand, which holdAdapter leaves to its deleter.
    adapter->unref();
}

} // namespace Qenx
