// A texture's twins on several surfaces show one picture, which is uploaded once.

#include "platform/gles/call_capture.h"
#include "renderer/tests/surface.h"
#include "scene_model/properties/render_side.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "scene_model/textures/texture_2d_native_property.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <functional>
#include <mutex>
#include <string_view>
#include <thread>

using namespace zel_testing;

namespace {

SmartPtr<CubeMapTextureProperty> makeCube() {
    return SmartPtr<CubeMapTextureProperty>(new CubeMapTextureProperty(0, 0, 2, 2, 2));
}

SmartPtr<Texture2DNativeProperty> makeCanvas() {
    return SmartPtr<Texture2DNativeProperty>(new Texture2DNativeProperty(false, 0, 0, 2, 2));
}

// Makes a separate picture for each of the six faces, which is why a change of the cube counts as
// six uploads.
void fillCube(Property& cube, const Pixel& color) {
    const auto face = [&color] { return makePicture(color); };
    static_cast<CubeMapTextureProperty&>(cube).setTextures(face(), face(), face(), face(), face(), face());
}

// The cast is unchecked, as in the other change functions, so each may be called only with a
// texture of its own kind.
void patch(Property& texture, const Pixel& color) {
    static_cast<Texture2DProperty&>(texture).addPatch({makeTexel(color), 0, 0, 0, 0, 1, 1});
}

struct Kind {
    const char* name;
    SmartPtr<Property> texture;
    std::function<void(Property&, const Pixel&)> change;
    std::size_t uploads; // of each change
    const char* sampler = "sampler2D";
};

// Makes new textures at each call, so a test never meets what another has uploaded or set.
std::vector<Kind> makeKinds() {
    const auto setBuffer = [](Property& texture, const Pixel& color) {
        static_cast<GraphicBufferTexture2DProperty&>(texture).setGraphicBuffer(makeTexel(color));
    };
    const auto drawCanvas = [](Property& canvas, const Pixel& color) {
        static_cast<Texture2DNativeProperty&>(canvas).setGraphicBuffer(makeTexel(color));
    };
    const SmartPtr<Texture2DNativeProperty> patched = makeCanvas();
    // A patch alters a picture that is already there, so the canvas gets one before the first
    // patch.
    patched->setGraphicBuffer(makeTexel(white));
    const SmartPtr<Property> direct(new Texture2DDirectProperty(
        1, 1, TexelBuffer::ColorConfig::RGBA, TexelBuffer::ColorConfig::Byte, 0, 0, 2, 2, 2));
    // The number is the count of image calls that one change may cost all surfaces together. The
    // direct texture has 0: its patches must show without any such call.
    return {
        {"buffers", makePicture(white), setBuffer, 1},    {"patches", makePicture(white), patch, 1},
        {"canvas", makeCanvas(), drawCanvas, 1},          {"patches of a canvas", patched, patch, 1},
        {"cube", makeCube(), fillCube, 6, "samplerCube"}, {"direct", direct, patch, 0, "samplerExternalOES"}};
}

// A surface as the user interface drives it: the application's thread refreshes a twin of the texture, and
// the drawing thread that one's twin, which is drawn.
struct TwinSurface : Surface {
    TwinSurface(const SmartPtr<Property>& texture, const char* sampler)
        : texture(texture), twin(texture->getCachedCopy(side.getId())), drawn(twin->getCachedCopy()) {
        scene.addQuad(white, 0, 0, 10, 10)->showTexture(drawn, sampler);
    }

    // Brings the texture's state only as far as the twin. What is drawn stays as it was until
    // synchronize(), so the two calls are needed in this order for a change to show.
    void handOver() { twin->follow(*texture); }
    void synchronize() { drawn->follow(*twin); }

    // The value with which the texture was drawn.
    GLint drawWith(GLenum parameter) {
        return use([this, parameter] {
            scene.draw();
            GLint value = 0;
            // Relies on the drawing leaving the texture bound to unit 0. The query is for
            // GL_TEXTURE_2D, so it suits neither the cube nor the external texture.
            glActiveTexture(GL_TEXTURE0);
            glGetTexParameteriv(GL_TEXTURE_2D, parameter, &value);
            return value;
        });
    }

    // The order of these members is the order of their construction: the twin needs the id of the
    // side, and the drawn copy needs the twin.
    const RenderSide side;
    const SmartPtr<Property> texture;
    const SmartPtr<Property> twin;
    const SmartPtr<Property> drawn;
};

std::size_t countUploads(platform::GlCallCapture& capture) {
    // The ending matches glTexImage2D as well as glTexSubImage2D, so whole pictures and patches
    // both count. Taking the calls must also empty the capture, or later rounds would count
    // earlier uploads again.
    return std::ranges::count_if(capture.take(), [](const platform::GlCall& call) {
        return std::string_view(call.name).ends_with("Image2D");
    });
}

} // namespace

TEST(SharedTextures, areUploadedOnceForAllSurfaces) {
    const RecordingLibrary recording;
    for (const Kind& kind : makeKinds()) {
        SCOPED_TRACE(kind.name);
        // The first picture is uploaded and drawn before the capture begins, so only the changes
        // in the loop are counted.
        kind.change(*kind.texture, red);
        TwinSurface surfaces[2] = {{kind.texture, kind.sampler}, {kind.texture, kind.sampler}};
        for (TwinSurface& surface : surfaces)
            EXPECT_EQ(surface.draw(), red);
        platform::GlCallCapture capture;
        int first = 0;
        for (const Pixel& color : {green, blue, red}) {
            kind.change(*kind.texture, color);
            for (TwinSurface& surface : surfaces)
                surface.handOver();
            // The surfaces take turns at being first, 0 then 1 and next 1 then 0, so each has to
            // upload for the other. Two uploads of a buffer, or twelve of the cube, would mean
            // that nothing was shared.
            for (const int i : {first, 1 - first}) {
                surfaces[i].synchronize();
                EXPECT_EQ(surfaces[i].draw(), color);
            }
            EXPECT_EQ(countUploads(capture), kind.uploads);
            first = 1 - first;
        }
    }
}

// Or a frame would show new pixels at an old place.
TEST(SharedTextures, changeWithTheSynchronisationOfTheirSurface) {
    for (const Kind& kind : makeKinds()) {
        SCOPED_TRACE(kind.name);
        kind.change(*kind.texture, red);
        TwinSurface surface(kind.texture, kind.sampler);
        kind.change(*kind.texture, green);
        surface.handOver();
        // The twin is green by now, but the drawn copy has not followed it and must still be red.
        EXPECT_EQ(surface.draw(), red);
        kind.change(*kind.texture, blue);
        EXPECT_EQ(surface.draw(), red);
        // The texture is already blue, yet the drawn copy gets what the twin was handed, which is
        // green. Blue arrives only after another handover and synchronisation.
        surface.synchronize();
        EXPECT_EQ(surface.draw(), green);
        surface.handOver();
        surface.synchronize();
        EXPECT_EQ(surface.draw(), blue);
    }
}

TEST(SharedTextures, stayWhenTheSurfaceThatUploadedThemEnds) {
    for (const Kind& kind : makeKinds()) {
        SCOPED_TRACE(kind.name);
        kind.change(*kind.texture, green);
        // The surface is a temporary and ends with this statement, before the next one is made.
        // The picture it uploaded must be usable by its successor.
        EXPECT_EQ(TwinSurface(kind.texture, kind.sampler).draw(), green);
        EXPECT_EQ(TwinSurface(kind.texture, kind.sampler).draw(), green);
    }
}

TEST(SharedTextures, areFilteredAsLastSetBeforeTheirFirstFrame) {
    for (const Kind& kind : makeKinds()) {
        if (std::string_view(kind.sampler) != "sampler2D")
            continue;
        SCOPED_TRACE(kind.name);
        TwinSurface surface(kind.texture, kind.sampler);
        auto& texture = static_cast<TextureProperty&>(*kind.texture);
        // Switches to the filter that is not set, so the value read back can't be one the texture
        // was created with.
        texture.setMinFilter(texture.getMinFilter() == TextureFilter::Nearest ? TextureFilter::Linear
                                                                              : TextureFilter::Nearest);
        // No frame has been drawn yet, so the first upload must already use the new filter and not
        // the one known when the surface was made.
        surface.handOver();
        surface.synchronize();
        EXPECT_EQ(surface.drawWith(GL_TEXTURE_MIN_FILTER),
                  texture.getMinFilter() == TextureFilter::Nearest ? GL_NEAREST : GL_LINEAR);
    }
}

// Repeats the picture of one surface, as a layer does that is scrolled beyond its edges.
TEST(SharedTextures, keepTheSamplerThatOneSurfaceHasSet) {
    const SmartPtr<GraphicBufferTexture2DProperty> texture = makePicture(red);
    TwinSurface first(texture, "sampler2D");
    TwinSurface second(texture, "sampler2D");
    EXPECT_EQ(first.drawWith(GL_TEXTURE_WRAP_S), GL_CLAMP_TO_EDGE);
    texture->setGraphicBuffer(makeTexel(green));
    first.handOver();
    second.handOver();
    first.synchronize();
    // Only the first surface's drawn copy is changed, and only after its synchronisation, so that
    // following the twin can't set the wrap type back.
    static_cast<TextureProperty&>(*first.drawn).setWrapType(TextureWrap::Repeat, TextureWrap::Repeat, 2);
    EXPECT_EQ(first.drawWith(GL_TEXTURE_WRAP_S), GL_REPEAT);
    second.synchronize();
    // The second surface was never told to repeat. It sees the value because both draw with one GL
    // texture, and its own first frame must not reset it.
    EXPECT_EQ(second.drawWith(GL_TEXTURE_WRAP_S), GL_REPEAT);
}

namespace {

// One texel whose memory can't be had at first.
class LostBuffer : public GraphicBufferRawMemory {
public:
    explicit LostBuffer(const Pixel& color)
        : GraphicBufferRawMemory(1, 1, TexelBuffer::ColorConfig::RGBA, TexelBuffer::ColorConfig::Byte) {
        // Calls the base class directly, so that writing the colour does not use up the failure
        // kept for the first real lock.
        std::ranges::copy(color, static_cast<uint8_t*>(GraphicBufferRawMemory::lock()));
    }
    [[nodiscard]] void* lock() override {
        // The flag is cleared before the throw, so only the first attempt fails and the next one
        // gets the memory.
        if (std::exchange(isLost, false))
            throw std::bad_alloc();
        return GraphicBufferRawMemory::lock();
    }

private:
    bool isLost = true;
};

} // namespace

TEST(SharedTextures, areUploadedAgainAfterAFailure) {
    const SmartPtr<GraphicBufferTexture2DProperty> picture = makePicture(red);
    const SmartPtr<Texture2DNativeProperty> canvas = makeCanvas();
    const std::pair<SmartPtr<Property>, std::function<void(const SmartPtr<GraphicBuffer>&)>> kinds[] = {
        {picture, [&](const auto& buffer) { picture->setGraphicBuffer(buffer); }},
        {canvas, [&](const auto& buffer) { canvas->setGraphicBuffer(buffer); }}};
    for (const auto& kind : kinds) {
        const SmartPtr<Property>& texture = kind.first;
        const auto& setBuffer = kind.second;
        setBuffer(makeTexel(red));
        TwinSurface first(texture, "sampler2D");
        TwinSurface second(texture, "sampler2D");
        EXPECT_EQ(first.draw(), red);
        // Sets a buffer that fails once, with a blue patch on top. The first surface tries to
        // upload it and fails, so its quad is missing and the white background shows.
        const auto fail = [&] {
            setBuffer(SmartPtr<GraphicBuffer>(new LostBuffer(green)));
            patch(*texture, blue);
            first.handOver();
            first.synchronize();
            EXPECT_EQ(first.draw(), white) << "left out";
        };
        fail();
        // Nothing new is set or handed over here: drawing again is enough. The second attempt gets
        // the memory, and the blue patch lies over the green texel. The first surface then
        // recovers as well.
        EXPECT_EQ(second.draw(), blue);
        EXPECT_EQ(first.draw(), blue);
        fail();
        // This time a new buffer replaces the lost one before anyone tries again. Only the second
        // surface is handed the red, and the first must show it too.
        setBuffer(makeTexel(red));
        second.handOver();
        second.synchronize();
        EXPECT_EQ(second.draw(), red);
        EXPECT_EQ(first.draw(), red);
    }
}

// The application changes all textures while two surfaces follow, upload and draw.
TEST(SharedTexturesThreads, changeWhileTheyAreDrawn) {
    const std::vector<Kind> kinds = makeKinds();
    constexpr Pixel colors[] = {red, green, blue};
    // One lock for each set of surfaces. It keeps the handover on the application's thread apart
    // from the synchronisation on the drawing thread, since both touch the twin. Drawing and
    // changing the textures happen outside it, so that they can overlap.
    std::mutex models[2];
    std::vector<std::unique_ptr<TwinSurface>> surfaces[2];
    for (auto& own : surfaces) {
        for (const Kind& kind : kinds)
            own.push_back(std::make_unique<TwinSurface>(kind.texture, kind.sampler));
    }
    std::atomic<bool> isEnding = false;
    const auto drawAll = [&](int which) {
        for (bool isLast = false; !isLast;) {
            // Read before the pass and not after it: once the flag is seen, all handovers are
            // done, so this whole pass synchronises the final state. Read afterwards, it could end
            // the loop on a pass that still showed an older colour.
            isLast = isEnding;
            for (const auto& surface : surfaces[which]) {
                {
                    const std::lock_guard lock(models[which]);
                    surface->synchronize();
                }
                const Pixel shown = surface->draw();
                if (isLast) {
                    // The last round is 299, and 299 % 3 is 2, so the final colour is blue.
                    // Earlier passes may show any of the colours and are not compared.
                    EXPECT_EQ(shown, colors[2]) << which;
                }
            }
        }
    };
    std::thread drawing[] = {std::thread(drawAll, 0), std::thread(drawAll, 1)};
    for (int round = 0; round < 300; ++round) {
        for (std::size_t i = 0; i < kinds.size(); ++i) {
            kinds[i].change(*kinds[i].texture, colors[round % 3]);
            for (int which = 0; which < 2; ++which) {
                const std::lock_guard lock(models[which]);
                surfaces[which][i]->handOver();
            }
        }
    }
    // Set only after the last handover, which the drawing threads rely on for their final pass.
    isEnding = true;
    // The threads use the locks and surfaces of this function by reference, so they have to end
    // before it does.
    for (std::thread& thread : drawing)
        thread.join();
}
