// What a material holds must reach the picture: each render state, each kind of texture, a program that
// changed.

#include "platform/gles/call_capture.h"
#include "renderer/caches/textures/native_buffer_image.h"
#include "renderer/tests/quad_scene.h"
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "scene_model/textures/texture_2d_native_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <cstring>
#include <deque>
#include <functional>

using namespace zel_testing;
using Mirath::Image::ColorConfig;
using Mirath::Image::Image;

namespace {

// Red and blue together: the result both of adding red to blue and of writing only the red channel
// over blue.
constexpr Pixel magenta{255, 0, 255, 255};

// Kind has to be named by the caller, as it can't be deduced from a lambda. setUp runs before make
// returns, so a lambda may capture the caller's locals by reference.
template <typename Kind, typename... Arguments>
SmartPtr<Property> make(std::function<void(Kind&)> setUp, Arguments... arguments) {
    const SmartPtr<Kind> property(new Kind(arguments...));
    setUp(*property);
    return property;
}

SmartPtr<Property> makeCulling(uint32_t type) {
    return make<CullFaceProperty>([type](auto& state) {
        state.setFaceCullingEnabled(true);
        state.setCullType(type);
    });
}

// A disabled test is a state of its own and not the same as having no depth property.
SmartPtr<Property> makeDepth(bool enabled) {
    return make<DepthProperty>([enabled](auto& state) { state.setDepthTestEnabled(enabled); });
}

// The textures have one texel.
template <typename Buffer = GraphicBufferRawMemory>
SmartPtr<GraphicBuffer> makeBuffer(const Pixel& color) {
    const SmartPtr<GraphicBuffer> buffer(new Buffer(1, 1, ColorConfig::RGBA, ColorConfig::Byte));
    // The temporary lock lasts until the end of this statement, so it covers the copy and is
    // released before the buffer is handed on.
    std::memcpy(GraphicBufferLock(*buffer).get(), color.data(), color.size());
    return buffer;
}

SmartPtr<Image> makeImage(const Pixel& color) {
    const SmartPtr<Image> image(new Image(1, 1, ColorConfig::RGBA, ColorConfig::Byte));
    std::memcpy(image->getData(), color.data(), color.size());
    return image;
}

SmartPtr<Property> makeNative(const SmartPtr<GraphicBuffer>& buffer) {
    return make<Texture2DNativeProperty>([&](auto& texture) { texture.setGraphicBuffer(buffer); }, false, 0,
                                         0, 2, 2);
}

// Packs the colour as alpha, red, green, blue from the highest byte down, with full alpha: {255,
// 0, 0, 255} becomes 0xFFFF0000. The packing is the same for each space.
SmartPtr<Property> makeDirect(const Pixel& color, uint32_t space) {
    const uint32_t packed = 0xFF000000 | uint32_t(color[0] << 16 | color[1] << 8 | color[2]);
    return SmartPtr<Property>(
        new Texture2DDirectProperty(packed, 1, 1, space, ColorConfig::Byte, 0, 0, 2, 2, 2));
}

// A video of a single frame. The image is attached once, when the texture is created, so onDraw
// has nothing to do.
struct StillVideo final : ExternalVideoTextureUpdaterInterface {
    explicit StillVideo(const Pixel& color) : buffer(makeBuffer<GraphicBufferAndroidNative>(color)) {}

    void onCreateTexture(uint32_t) override {
        EXPECT_EQ(image.create(*buffer), EGL_SUCCESS);
        // Only the target is passed on and not the texture's id, so the new texture must be bound
        // to that target when this is called.
        EXPECT_EQ(image.showIn(GL_TEXTURE_EXTERNAL_OES), EGL_SUCCESS);
    }
    void onDestroyTexture() override { image.reset(); }
    void onDraw(uint32_t) override {}

    const SmartPtr<GraphicBuffer> buffer;
    // Declared after the buffer it is made from, and so destroyed before it.
    Mirath::GraphicsEngine::NativeBufferImage image;
};

class MaterialDrawing : public testing::Test {
protected:
    const RecordingLibrary recording;
    // A deque, because the properties keep plain pointers to the videos, and emplace_back leaves
    // the earlier elements where they are.
    std::deque<StillVideo> videos; // the renderer lets them go last
    QuadScene scene;
};

} // namespace

// A red quad is drawn after a blue one and lies behind it. The green one that follows has no state.
TEST_F(MaterialDrawing, obeysEachRenderStateAndLeavesNoneBehind) {
    // The blue quad has the depth test on, so that the red one behind it has something to fail
    // against.
    scene.addQuad(blue, 0, 0, 20, 20)->material->setProperty("depth", makeDepth(true));
    const SmartPtr<Quad> quad = scene.addQuad(red, 0, 0, 20, 20);
    quad->setWorldTransformation(Mirath::Math::translation({0, 0, 0.5F}) * quad->getWorldTransformation());
    scene.addQuad(green, 30, 0, 20, 20);
    // Each case names the property, the state to set and the colour expected where red and blue
    // overlap. Blue means that the state kept red out, red that it let it through, magenta that
    // the two were combined.
    const struct {
        const char* name;
        SmartPtr<Property> state;
        Pixel color;
    } cases[] = {
        {"depth", makeDepth(true), blue},
        {"depth", makeDepth(false), red},
        {"blending",
         make<AlphaBlendProperty>([](auto& state) { state.setFactors(BlendFactor::One, BlendFactor::One); }),
         magenta},
        {"stencil", make<StencilProperty>([](auto& state) {
             state.setStencilPropertyEnabled(true);
             // Never rejects every fragment whatever the stencil buffer holds, so no stencil
             // contents need preparing.
             state.setFunction(StencilFunction::Never, 0, 0xFF);
         }),
         blue},
        {"colour mask", make<ColorMaskProperty>([](auto& state) {
             state.setColorMaskingEnabled(true);
             // Only red is written: 255 from the red quad joins the 0, 255 and 255 that the blue
             // one left in the other channels.
             state.setWriteState(true, false, false, false);
         }),
         magenta},
        {"back faces", makeCulling(CullType::Back), red},
        {"front faces", makeCulling(CullType::Front), blue},
        {"discard",
         make<DiscardRasterizerProperty>([](auto& state) { state.setDiscardRasterizerEnabled(true); }), blue},
    };
    for (const auto& [name, state, color] : cases) {
        // Without the depth test red would cover blue, so a blue or magenta result comes from the
        // state under test. In the two depth cases the next line replaces this property, as it has
        // the same name.
        quad->material->setProperty("depth", makeDepth(false));
        quad->material->setProperty(name, state);
        scene.draw();
        EXPECT_EQ(QuadScene::at(10, 10), color) << name;
        // Green is drawn last and has no state of its own. A colour mask, a culling mode or a
        // discard still in force from the red quad would spoil it.
        EXPECT_EQ(QuadScene::at(40, 10), green) << name;
        quad->material->removeProperty(name);
    }
}

// Line width and dithering don't alter a filled quad of one plain colour, so the test looks for
// the GL calls and not at pixels.
TEST_F(MaterialDrawing, sendsTheStatesThatAQuadDoesNotShow) {
    const SmartPtr<Material> material = scene.addQuad(red, 0, 0, 20, 20)->material;
    material->setProperty("lines", make<LineWidthProperty>([](auto& state) { state.setWidth(3); }));
    material->setProperty("dither", make<DitherProperty>([](auto& state) { state.setDitherEnabled(true); }));
    // Starts after the scene is set up, so that it holds the calls of this one frame.
    platform::GlCallCapture capture;
    scene.draw();
    const std::vector<platform::GlCall> calls = capture.take();
    const auto draw = std::ranges::find_if(calls, [](const auto& call) { return call.is("glDrawArrays"); });
    const auto isSent = [&](const char* name, double argument) {
        // The search ends at the first draw call, since a state sent after it would come too late
        // for the quad.
        return std::any_of(calls.begin(), draw, [&](const auto& call) {
            return call.is(name) && call.arguments[0].number == argument;
        });
    };
    EXPECT_TRUE(isSent("glLineWidth", 3));
    // Dithering is on in a new GL context, so the state alone would prove nothing. The call itself
    // must be there.
    EXPECT_TRUE(isSent("glEnable", GL_DITHER));
}

// Two of a kind and two frames, since an upload leaves its texture bound.
TEST_F(MaterialDrawing, showsEachKindOfTexture) {
    // Each kind has a function that makes a texture of one colour, and the sampler type that the
    // fragment shader must declare for it.
    const struct {
        const char* name;
        const char* sampler;
        std::function<SmartPtr<Property>(const Pixel&)> create;
    } kinds[] = {
        {"graphic buffer", "sampler2D",
         [](const Pixel& color) {
             return GraphicBufferTexture2DProperty::createReadOnly(makeBuffer(color));
         }},
        {"image", "sampler2D",
         [](const Pixel& color) {
             return make<ImageTexture2DProperty>([&](auto& texture) { texture.setImage(makeImage(color)); });
         }},
        {"named image", "sampler2D",
         [this](const Pixel& color) {
             // The printed colour serves as the image's name, so the red and the blue texture find
             // different images in the provider.
             const std::string name = testing::PrintToString(color);
             scene.window.provider->images[name] = makeImage(color);
             return SmartPtr<Property>(new ExternalTexture2DProperty(name));
         }},
        {"native, copied", "sampler2D", [](const Pixel& color) { return makeNative(makeBuffer(color)); }},
        {"native, shared", "sampler2D",
         [](const Pixel& color) { return makeNative(makeBuffer<GraphicBufferAndroidNative>(color)); }},
        {"direct RGBA", "samplerExternalOES",
         [](const Pixel& color) { return makeDirect(color, ColorConfig::RGBA); }},
        {"direct BGRA", "samplerExternalOES",
         [](const Pixel& color) { return makeDirect(color, ColorConfig::BGRA); }},
        {"direct RGB", "samplerExternalOES",
         [](const Pixel& color) { return makeDirect(color, ColorConfig::RGB); }},
        {"video", "samplerExternalOES",
         [this](const Pixel& color) {
             return make<Texture2DVideoProperty>(
                 [&](auto& texture) { texture.setUpdater(&videos.emplace_back(color)); }, 0, 0, 2, 2);
         }},
        {"attachment", "sampler2D",
         [](const Pixel& color) {
             const SmartPtr<Texture2DAttachmentProperty> texture = makeTexture();
             texture->setGraphicBuffer(makeBuffer<GraphicBufferAndroidNative>(color));
             return texture;
         }},
        {"cube", "samplerCube",
         [](const Pixel& color) {
             // The same face is used on all six sides, so the colour doesn't depend on the
             // direction in which the shader samples.
             const SmartPtr<GraphicBufferTexture2DProperty> face(new GraphicBufferTexture2DProperty);
             face->setGraphicBuffer(makeBuffer(color));
             return make<CubeMapTextureProperty>(
                 [&](auto& cube) { cube.setTextures(face, face, face, face, face, face); }, 0, 0, 2, 2, 2);
         }},
    };
    const SmartPtr<Quad> left = scene.addQuad(white, 0, 0, 20, 20);
    const SmartPtr<Quad> right = scene.addQuad(white, 30, 0, 20, 20);
    for (const auto& [name, sampler, create] : kinds) {
        left->showTexture(create(red), sampler);
        right->showTexture(create(blue), sampler);
        // In the first frame a quad could show the right texture merely because its upload left it
        // bound. The second frame uses textures already uploaded, so each quad has to bind its
        // own.
        for (int frame = 0; frame < 2; ++frame) {
            scene.draw();
            EXPECT_EQ(QuadScene::at(10, 10), red) << name;
            EXPECT_EQ(QuadScene::at(40, 10), blue) << name;
        }
    }
}

// The first drawable has the program linked anew; the second finds it valid.
TEST_F(MaterialDrawing, followsAProgramThatAnotherDrawableLinked) {
    const SmartPtr<Quad> quads[] = {scene.addQuad(red, 0, 0, 20, 20), scene.addQuad(blue, 30, 0, 20, 20)};
    // Taken only for its vertex shader. The reference must not be used after the loop below, which
    // replaces this program in the material.
    const auto& usual = *propertyCast<ProgramProperty>(*quads[0]->material->getProperty("QEProgram"));
    // The provider has no source named late yet, so the program can't be linked in the first frame
    // and the place of the second quad stays white.
    const SmartPtr<ShaderProperty> fragment(new ExternalResourceShaderProperty(ShaderType::Fragment, "late"));
    const SmartPtr<ProgramProperty> program(
        new ShaderHolderProgramProperty(usual.getShader(ShaderType::Vertex), fragment));
    for (const SmartPtr<Quad>& quad : quads)
        quad->material->setProperty("QEProgram", program);
    scene.draw();
    EXPECT_EQ(QuadScene::at(40, 10), white);

    scene.window.provider->shaders["late"] = "uniform lowp vec4 color; void main() { gl_FragColor = color; }";
    // Both are invalidated: the shader so that its source is fetched again, the program so that it
    // is linked with the result.
    fragment->invalidate();
    program->invalidate();
    scene.draw();
    // Linking resets a program's uniforms, and both quads share this program. Red and blue appear
    // only if each drawable sets its own colour after the link, including the second, which didn't
    // cause it.
    EXPECT_EQ(QuadScene::at(10, 10), red);
    EXPECT_EQ(QuadScene::at(40, 10), blue);
}
