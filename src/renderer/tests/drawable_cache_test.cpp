/*
 * Draws single drawables through RenderDrawableCache and checks both the pixels and the exact GL
 * calls. The cache turns a drawable's materials and geometry into a list of commands, replays it
 * while the model stays the same and makes it anew after a change. The fixture's draw() clears the
 * window, records only the calls of the cache and reads back one pixel on each side of the centre.
 * For a window frame, markDamage() must come before the drawing, since that is what isChangedIn()
 * answers from.
 */
#include "platform/gles/call_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/render_drawable_cache.h"
#include "renderer/tests/drawing_render.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

using namespace Mirath::GraphicsEngine;
using namespace Mirath::EngineModel;
using Mirath::Math::Matrix4f;
using Mirath::Math::Vector4f;
using Mirath::System::refusalOf;
using Mirath::System::SmartPtr;
using zel_testing::Pixel;

namespace {

constexpr Pixel black{0, 0, 0, 255};
constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel blue{0, 0, 255, 255};

// Positions pass through unchanged, so the vertices below are given in clip space, from -1 to 1.
const char* const positionShader = R"(attribute vec4 position;
void main() { gl_Position = position; gl_PointSize = 8.0; })";
// Two separate uniforms let a test change one value and leave the other alone.
const char* const colorShader = R"(precision mediump float;
uniform vec4 color;
uniform float brightness;
void main() { gl_FragColor = vec4(color.rgb * brightness, 1.0); })";

// Extra arguments go to the program's constructor ahead of the two shaders; the transform feedback
// program takes the names of its outputs that way.
template <typename Program = ShaderHolderProgramProperty, typename... Arguments>
SmartPtr<Property> makeProgram(const char* vertex, const char* fragment, Arguments... arguments) {
    return SmartPtr<Property>(new Program(
        arguments..., SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Vertex, vertex)),
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Fragment, fragment))));
}

template <typename Value>
SmartPtr<TypedPropertyHolder<Value>> makeValue(Value value) {
    return SmartPtr<TypedPropertyHolder<Value>>(new TypedPropertyHolder<Value>(value));
}

SmartPtr<VertexBufferHolder> makeVertices(const std::vector<Vector4f>& vertices) {
    SmartPtr<VertexBufferHolder> buffer(
        new VertexBufferHolder(4, BufferDataType::Float, BufferUsage::StaticDraw));
    // The count has to be set before getBuffer(), as it gives the buffer room for the copy. An
    // empty list leaves a buffer of no vertices.
    buffer->setVertexCount(vertices.size());
    std::ranges::copy(vertices, static_cast<Vector4f*>(buffer->getBuffer()));
    return buffer;
}

// Covers the window from `left` on.
SmartPtr<VertexBufferHolder> makeStrip(float left = -1) {
    // In the order of a triangle strip: lower left, lower right, upper left, upper right. With
    // left = 0 only the right half is covered.
    return makeVertices({{left, -1, 0, 1}, {1, -1, 0, 1}, {left, 1, 0, 1}, {1, 1, 0, 1}});
}

SmartPtr<GeometryHolder> makeGeometry(const SmartPtr<Buffer>& positions) {
    SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::TriangleStrip));
    geometry->addBuffer("position", positions);
    return geometry;
}

// The technic name decides for which cameras the material is drawn. A brightness of 1 leaves the
// colour as given.
SmartPtr<Material> makeMaterial(const Vector4f& color, const std::string& technicName = "default") {
    SmartPtr<Material> material(new Material(technicName));
    material->setProperty("QEProgram", makeProgram(positionShader, colorShader));
    material->setProperty("color", makeValue(color));
    material->setProperty("brightness", makeValue(1.0F));
    return material;
}

const Vector4f redValue{1, 0, 0, 1};
const Vector4f greenValue{0, 1, 0, 1};
const Vector4f blueValue{0, 0, 1, 1};

struct Frame {
    std::vector<platform::GlCall> calls;
    Pixel left{};
    Pixel right{};

    // Matches the beginning of the name: "glDraw" finds every kind of draw call and "glGet" every
    // query.
    [[nodiscard]] std::size_t count(std::string_view prefix) const {
        return std::ranges::count_if(calls, [prefix](const platform::GlCall& call) {
            return std::string_view(call.name).starts_with(prefix);
        });
    }
};

class DrawableCache : public DrawingTest {
protected:
    DrawableCache() {
        // The cache takes the technic to draw from the camera in the render state, so it must be
        // set before the first draw.
        render.state.camera = &camera;
        drawable.setGeometry(makeGeometry(makeStrip()));
    }

    RenderDrawableCache& cacheOf(Drawable& one) { return obtainCache(render, one); }

    // Draws on black, as the renderer does.
    Frame draw(Drawable& one, bool forWindow = false, bool showBoxes = false) {
        RenderDrawableCache& cache = cacheOf(one);
        // Each drawing for the window is a new frame with its own number; drawings for anything
        // else leave the number and the damage alone.
        if (forWindow)
            cache.markDamage(++windowFrame, camera.getTechnicName());
        // State left by the drawing before, such as a closed colour mask, would also apply to the
        // clearing.
        render.getStateTracker().restoreUnrequested();
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        Frame frame;
        {
            // Starts after the clearing and ends before the pixels are read, so the counts hold
            // nothing but the work of the cache.
            platform::GlCallCapture capture;
            cache.draw(render, forWindow, showBoxes);
            frame.calls = capture.take();
        }
        const zel_testing::Picture picture = zel_testing::readPixels(windowSize, windowSize);
        frame.left = picture.at(1, 4);
        frame.right = picture.at(6, 4);
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
        return frame;
    }
    Frame draw() { return draw(drawable); }

    Camera camera;
    Drawable drawable;
    std::uint64_t windowFrame = 0;
};

} // namespace

TEST_F(DrawableCache, replaysWithoutLookingAnythingUp) {
    const SmartPtr<Material> material = makeMaterial(redValue);
    const auto brightness = makeValue(1.0F);
    material->setProperty("brightness", brightness);
    material->setProperty("blending", SmartPtr<Property>(new AlphaBlendProperty()));
    drawable.addMaterial(material);
    EXPECT_EQ(draw().right, red);

    // Changes the value inside the same property, so the commands stay valid and only read a new
    // number: 0.5 * 255 = 127.5, read back as 128.
    brightness->set(0.5F);
    const Frame frame = draw();
    EXPECT_EQ(frame.right, (Pixel{128, 0, 0, 255}));
    // The fixture puts the state back for its clearing: blending is switched on again.
    EXPECT_EQ(frame.count("glUniform1f"), 1U);
    EXPECT_EQ(frame.count("glUniform4fv"), 1U);
    EXPECT_EQ(frame.count("glDrawArrays"), 1U);
    EXPECT_EQ(frame.count("glEnable"), 1U);
    // One glEnable, two uniforms and one draw make four, which leaves no room for choosing the
    // program, binding buffers or asking for locations.
    EXPECT_EQ(frame.calls.size(), 4U);
}

TEST_F(DrawableCache, drawsTheMaterialsOfTheCamerasTechnic) {
    drawable.addMaterial(makeMaterial(redValue));
    drawable.addMaterial(makeMaterial(greenValue, "shadow"));
    EXPECT_EQ(draw().right, red);
    camera.setTechnicName("shadow");
    EXPECT_EQ(draw().right, green);
    camera.setTechnicName("another");
    // No material carries this technic, so not even state is set.
    EXPECT_EQ(draw().calls.size(), 0U);
}

// Each change leaves something behind that the old commands name.
TEST_F(DrawableCache, followsEveryChangeOfItsModel) {
    const SmartPtr<Material> material = makeMaterial(redValue);
    drawable.addMaterial(material);
    EXPECT_EQ(draw().right, red);

    // Replaces the property object itself, unlike set() on its value: commands that hold on to the
    // old one would go on drawing red.
    material->setProperty("color", makeValue(greenValue));
    EXPECT_EQ(draw().right, green) << "property replaced";

    // The new program has no uniforms, so locations taken from the old one mean nothing here.
    material->setProperty("QEProgram",
                          makeProgram(positionShader, "void main() { gl_FragColor = vec4(0, 1, 0, 1); }"));
    EXPECT_EQ(draw().right, green) << "program replaced";

    const SmartPtr<VertexBufferHolder> wide = makeStrip();
    drawable.setGeometry(makeGeometry(wide));
    EXPECT_EQ(draw().left, green) << "geometry replaced";
    {
        // Lives only in this block, together with the drawable that uses it.
        const SmartPtr<VertexBufferHolder> narrow = makeStrip(0);
        Drawable other;
        other.setGeometry(makeGeometry(narrow));
        other.addMaterial(makeMaterial(redValue));
        EXPECT_EQ(draw(other).left, black);
        // The two holders trade contents: the drawable under test now has the right half only, and
        // the other one the whole window.
        wide->swap(*narrow);
        EXPECT_EQ(draw(other).left, red) << "the other's vertices";
        EXPECT_EQ(draw().left, black) << "buffers swapped";
    }
    // The other drawable and its holder are gone by now, but the vertices that came from that
    // holder must still be there to draw.
    render.killDeadCaches();
    EXPECT_EQ(draw().right, green) << "the partner of the swap is gone";

    material->clear();
    EXPECT_EQ(draw().calls.size(), 0U) << "material emptied, which tells nobody";
    drawable.removeAllMaterials();
    EXPECT_EQ(draw().calls.size(), 0U);
}

TEST_F(DrawableCache, relinksBeforeItDraws) {
    const SmartPtr<Material> material = makeMaterial(redValue);
    drawable.addMaterial(material);
    EXPECT_EQ(draw().right, red);
    // Invalidating the program goes past material and drawable, yet the drawable's cache has to
    // report itself dirty before anything is drawn.
    const SmartPtr<Property> program = material->getProperty("QEProgram");
    propertyCast<ProgramProperty>(*program)->invalidateCache();
    EXPECT_TRUE(cacheOf(drawable).isDirty());

    const Frame frame = draw();
    EXPECT_EQ(frame.right, red);
    // Returns an iterator into the recorded calls, so a smaller one means an earlier call.
    const auto position = [&frame](std::string_view name) {
        return std::ranges::find_if(frame.calls, [name](const auto& call) { return call.is(name); });
    };
    // Linking gives out new uniform locations, so they must be asked for after it and before the
    // first uniform is set.
    EXPECT_LT(position("glLinkProgram"), position("glGetUniformLocation"));
    EXPECT_LT(position("glGetUniformLocation"), position("glUniform4fv"));
    // The locations are kept: a second drawing asks GL for nothing.
    EXPECT_EQ(draw().count("glGet"), 0U);
}

TEST_F(DrawableCache, leavesOutWhatCannotBeDrawn) {
    const auto material = [](const char* vertex, const char* fragment) {
        SmartPtr<Material> made = makeMaterial(redValue);
        made->setProperty("QEProgram", makeProgram(vertex, fragment));
        return made;
    };
    Drawable good;
    good.setGeometry(makeGeometry(makeStrip()));
    good.addMaterial(makeMaterial(greenValue));
    // Makes the good drawable's program the current one, which is what a failed program could be
    // mistaken for.
    EXPECT_EQ(draw(good).right, green);

    // Does not link: otherwise drawn with the good drawable's program.
    drawable.addMaterial(material(positionShader, "varying lowp vec4 c; void main() { gl_FragColor = c; }"));
    EXPECT_EQ(draw().count("glDraw"), 0U);
    // The failed link is remembered, so the second attempt makes no GL call at all.
    EXPECT_EQ(draw().calls.size(), 0U);

    // Fails in the middle, when the colour mask is already off.
    drawable.removeAllMaterials();
    const SmartPtr<Material> failing = makeMaterial(redValue);
    const SmartPtr<ColorMaskProperty> mask(new ColorMaskProperty());
    mask->setColorMaskingEnabled(true);
    mask->setWriteState(false, false, false, false);
    const SmartPtr<AlphaBlendProperty> blending(new AlphaBlendProperty());
    failing->setProperty("mask", mask);
    failing->setProperty("blending", blending);
    drawable.addMaterial(failing);
    // With all four channels closed, the red quad leaves the black of the clearing.
    EXPECT_EQ(draw().right, black);
    // No blend factor has the number 15, so setting up the blending throws after the mask has been
    // applied.
    blending->setFactors(15, 0);
    EXPECT_EQ(refusalOf([this] { draw(); }), "RenderAlphaBlendCache::getGLBlendFactor: unknown blend factor");
    // Green can only appear if the colour mask was opened again after the exception.
    EXPECT_EQ(draw(good).right, green);

    // Nothing to draw yet: no buffer is made for it.
    drawable.removeAllMaterials();
    drawable.addMaterial(makeMaterial(redValue));
    const SmartPtr<VertexBufferHolder> vertices = makeVertices({});
    const SmartPtr<GeometryHolder> geometry = makeGeometry(vertices);
    drawable.setGeometry(geometry);
    EXPECT_EQ(draw().calls.size(), 0U);
    // The vertices come later into the same buffer: 4 vertices of 4 floats, 64 bytes. Writing them
    // through the pointer tells nobody, so the geometry is invalidated by hand.
    vertices->setVertexCount(4);
    std::memcpy(vertices->getBuffer(), makeStrip()->getBuffer(), vertices->getBufferSize());
    geometry->invalidate();
    EXPECT_EQ(draw().right, red);
}

// Its array would be read beyond the end of another drawable's buffer, or from no buffer at all.
TEST_F(DrawableCache, givesAttributesWithoutBufferAConstant) {
    const char* const vertex = R"(attribute vec4 position, normal;
varying vec4 shade;
void main() { gl_Position = position; shade = normal; })";
    const char* const fragment = R"(precision mediump float;
varying vec4 shade;
void main() { gl_FragColor = vec4(shade.rgb + vec3(0, 0, 1), 1); })";
    const SmartPtr<Material> material(new Material());
    material->setProperty("QEProgram", makeProgram(vertex, fragment));

    Drawable complete;
    const SmartPtr<GeometryHolder> geometry = makeGeometry(makeStrip());
    // Red from this attribute plus the blue that the shader adds gives magenta.
    geometry->addBuffer("normal", makeVertices(std::vector<Vector4f>(4, redValue)));
    complete.setGeometry(geometry);
    complete.addMaterial(material);
    // Same program, but this geometry has no "normal".
    drawable.addMaterial(material);
    const Pixel both{255, 0, 255, 255};
    EXPECT_EQ(draw(complete).right, both);
    // Blue alone means that the missing attribute was read as 0, 0, 0.
    EXPECT_EQ(draw().right, blue);
    // The constant must not stick: the array has to be switched on again for the drawable that has
    // one.
    EXPECT_EQ(draw(complete).right, both);
}

// Whichever of the two materials was added first.
TEST_F(DrawableCache, fillsBuffersBeforeItDrawsThem) {
    if (!window.render->glConnectionInfo.version.starts_with("OpenGL ES 3"))
        GTEST_SKIP() << "no transform feedback";
    // Mirrors x and writes the result to a buffer instead of the screen: a strip from 0 to 1
    // becomes one from 0 to -1, the left half.
    const SmartPtr<Property> moving = makeProgram<TransformFeedbackProgramPropertyHolder>(
        "attribute vec4 source; varying vec4 position;\n"
        "void main() { position = source * vec4(-1, 1, 1, 1); gl_Position = vec4(0); }",
        "void main() { gl_FragColor = vec4(0); }", std::vector<std::string>{"position"});
    const SmartPtr<DiscardRasterizerProperty> discard(new DiscardRasterizerProperty());
    discard->setDiscardRasterizerEnabled(true);

    std::vector<SmartPtr<Material>> materials;
    for (int i = 0; i < 8; ++i) {
        const auto composite = CompositeVertexBufferBuilder::create(
            {{"position", makeVertices(std::vector<Vector4f>(4))}}, BufferUsage::StaticDraw);
        const SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::TriangleStrip));
        geometry->addBuffer("source", makeStrip(0));
        // The feedback material writes this buffer and the other material draws from it, so one
        // drawable holds both ends.
        geometry->addBuffer("position", composite->getBuffer(0));
        Drawable merged;
        merged.setGeometry(geometry);

        // Even rounds add the feedback material first, odd rounds the drawing one: i = 0 gives
        // true, false and i = 1 gives false, true.
        for (const bool feedback : {i % 2 == 0, i % 2 != 0}) {
            materials.push_back(makeMaterial(greenValue));
            if (feedback) {
                materials.back()->setProperty("QEProgram", moving);
                materials.back()->setProperty("discard", discard);
            }
            merged.addMaterial(materials.back());
        }
        const Frame frame = draw(merged);
        // The source lies in the right half, so green on the left can only come from vertices that
        // were written before the draw.
        EXPECT_EQ(frame.left, green) << i;
        EXPECT_EQ(frame.right, black) << i;
    }
}

TEST_F(DrawableCache, numbersTheTexturesOfEachTechnicAndListsThemAll) {
    const char* const fragment = R"(precision mediump float;
uniform sampler2D first, second;
uniform vec4 rect;
void main() { gl_FragColor = texture2D(first, rect.xy) + texture2D(second, rect.zw); })";
    const auto makeVideo = [] {
        return SmartPtr<Texture2DVideoProperty>(
            new Texture2DVideoProperty("rect", TextureFilter::Nearest, TextureFilter::Nearest,
                                       TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
    };
    // Both materials share this one texture, while each has a video of its own.
    const SmartPtr<Texture2DAttachmentProperty> attachment(new Texture2DAttachmentProperty(
        false, InternalFormat::RGBA, DataFormat::RGBA, DataType::UnsignedByte, TextureFilter::Nearest,
        TextureFilter::Nearest, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
    const SmartPtr<Texture2DVideoProperty> videos[] = {makeVideo(), makeVideo()};
    for (const auto& video : videos) {
        const SmartPtr<Material> material(new Material(video == videos[0] ? "default" : "shadow"));
        material->setProperty("QEProgram", makeProgram(positionShader, fragment));
        material->setProperty("first", attachment);
        material->setProperty("second", video);
        drawable.addMaterial(material);
    }

    RenderDrawableCache& cache = cacheOf(drawable);
    // Covers both technics, whichever the camera has; the shared attachment is listed once.
    EXPECT_EQ(cache.getSampledTextures(render)->attachments.size(), 1U);
    EXPECT_EQ(cache.getSampledTextures(render)->videoTextures.size(), 2U);
    std::vector<std::uint64_t> units;
    Frame frame = draw();
    for (const platform::GlCall& call : frame.calls) {
        // The second argument of glUniform1i is the texture unit that the sampler reads.
        if (call.is("glUniform1i"))
            units.push_back(call.arguments[1].bits);
        if (call.is("glUniform4fv")) {
            EXPECT_EQ(call.values, (std::vector<float>{0, 0, 1, 1})) << "the visible part of the video";
        }
    }
    // Which sampler gets which unit is left open; the units only have to be 0 and 1.
    std::ranges::sort(units);
    EXPECT_EQ(units, (std::vector<std::uint64_t>{0, 1}));
    // Only the material of the camera's technic is drawn, so only its video passes a rectangle.
    EXPECT_EQ(frame.count("glUniform4fv"), 1U);
}

TEST_F(DrawableCache, staysDirtyUntilTheWindowShowsIt) {
    const auto color = makeValue(redValue);
    const SmartPtr<Material> material = makeMaterial(redValue);
    material->setProperty("color", color);
    drawable.addMaterial(material);
    RenderDrawableCache& cache = cacheOf(drawable);
    // Reads the frame number when it is called, so it speaks of the latest drawing for the window.
    const auto isChanged = [&] { return cache.isChangedIn(windowFrame); };

    draw(drawable, true);
    EXPECT_TRUE(isChanged()) << "new";
    // Swaps two buffers that belong to no drawable: the lists may be checked again, but the
    // picture has not changed.
    makeStrip()->swap(*makeStrip());
    draw(drawable, true);
    EXPECT_FALSE(isChanged()) << "only buffers of others were swapped";

    color->set(greenValue);
    // A drawing for another target uses the new colour first, yet the window has still to show it.
    draw(drawable, false);
    draw(drawable, true);
    EXPECT_TRUE(isChanged()) << "a picture for somebody else does not count";
    // Here the list itself must be made anew, and the drawing that does so is again not the
    // window's.
    material->setProperty("color", makeValue(blueValue));
    draw(drawable, false);
    draw(drawable, true);
    EXPECT_TRUE(isChanged()) << "nor does it when it makes the lists anew";
    draw(drawable, true);
    EXPECT_FALSE(isChanged());

    // Two cameras in one frame: the first one's drawing takes nothing from the second.
    material->setProperty("color", color);
    // Both marks carry the same frame number, with a drawing in between that already used up the
    // change.
    cache.markDamage(++windowFrame, camera.getTechnicName());
    cache.draw(render, true, false);
    cache.markDamage(windowFrame, camera.getTechnicName());
    EXPECT_TRUE(isChanged());

    drawable.setContentChanged(true);
    draw(drawable, true);
    // Nothing has changed since the drawing before, but content declared as changing counts in
    // each of the two frames.
    draw(drawable, true);
    EXPECT_TRUE(isChanged());
}

TEST_F(DrawableCache, showsBoxesInTheColourOfTheirState) {
    const SmartPtr<GeometryHolder> geometry = makeGeometry(makeStrip());
    geometry->setBoundingBox({{-0.5F, -0.5F, 0}, {0.5F, 0.5F, 0}});
    drawable.setGeometry(geometry);
    // Brightness 0 paints the quad black, so any colour read back comes from the box.
    const auto brightness = makeValue(0.0F);
    const SmartPtr<Material> material = makeMaterial(redValue);
    const SmartPtr<LineWidthProperty> lineWidth(new LineWidthProperty());
    lineWidth->setWidth(3);
    material->setProperty("brightness", brightness);
    material->setProperty("lines", lineWidth);
    drawable.addMaterial(material);
    // With identity matrices the corners of the box are clip coordinates, and it spans the middle
    // half of the window.
    render.state.viewProjection = render.state.items[0].world = Matrix4f::identity();
    // Uses up the state of being new and makes the buffers for the box, so that later drawings
    // generate nothing.
    draw(drawable, true, true);

    const auto boxColor = [this] {
        const Frame frame = draw(drawable, true, true);
        GLfloat width = 0;
        glGetFloatv(GL_LINE_WIDTH, &width);
        // Drawing the box must leave the material's own line width in place.
        EXPECT_EQ(width, 3);
        EXPECT_EQ(frame.count("glGen"), 0U);
        return zel_testing::readPixels(windowSize, windowSize).at(4, 2);
    };
    // Dark green stands for a drawable that is unchanged in this frame.
    EXPECT_EQ(boxColor(), (Pixel{0, 128, 0, 255}));
    // The value was 0 before as well: setting it counts as a change even so, and the box turns red
    // for one frame.
    brightness->set(0);
    EXPECT_EQ(boxColor(), (Pixel{153, 0, 0, 255}));
    EXPECT_EQ(boxColor(), (Pixel{0, 128, 0, 255}));
}
