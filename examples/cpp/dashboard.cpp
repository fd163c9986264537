/*
 * Builds a page of cards, texts, pictures and lit moons as one tree of nodes, then brings it to
 * life by changing transformations alone. The constructor adds everything once, from back to
 * front. It keeps the nodes that move later: the list, the large moon, the marker and the
 * orbiters. scrollList and showDay place these from absolute values, so they can be called in any
 * order and any number of times. The large moon lives in a scene of its own, whose picture both
 * the card and its glass panel show.
 */
#include "examples/cpp/dashboard.h"

#include "core/math/transform.h"
#include "examples/cpp/orbits.h"
#include "examples/cpp/screen.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/textures/render_target.h"
#include "scene_model/textures/texture_2d_attachment_property.h"

#include <algorithm>
#include <cmath>

namespace demo {

using namespace Mirath::EngineModel;
using Mirath::Math::Vector3f;

namespace {

constexpr Color ink{0.11F, 0.14F, 0.25F, 1};
constexpr Color quietInk{0.45F, 0.49F, 0.6F, 1};
constexpr Color blue{0.27F, 0.42F, 0.95F, 1};
constexpr Color quietWhite{1, 1, 1, 0.66F};

// Each area is x, y, width and height, with y growing downwards. The cards share a margin of 48
// and gaps of 32: the first ends at 376 and the next begins at 408. Both columns end at 752.
constexpr Area listCard{48, 48, 328, 704};
constexpr Area planetarium{408, 48, 824, 472};
constexpr Area orbitCard{408, 552, 396, 200};
constexpr Area distanceCard{836, 552, 396, 200};
constexpr Area curve{864, 616, 340, 108};

// Has a name because the list and the large picture must show the same moon.
constexpr MoonLook ganymedeLook{{0.25F, 0.21F, 0.19F}, {0.78F, 0.74F, 0.7F}};

// In the order of their size.
const struct {
    const char* name;
    const char* detail;
    MoonLook look;
} moons[] = {
    {"Ganymede", "5,268 km, Jupiter", ganymedeLook},
    {"Titan", "5,150 km, Saturn", {{0.8F, 0.52F, 0.16F}, {0.98F, 0.76F, 0.38F}, 0, 0.6F}},
    {"Callisto", "4,821 km, Jupiter", {{0.2F, 0.17F, 0.15F}, {0.56F, 0.5F, 0.44F}, 1.3F}},
    {"Io", "3,643 km, Jupiter", {{0.75F, 0.42F, 0.12F}, {1, 0.93F, 0.5F}, 0.2F}},
    {"Moon", "3,475 km, Earth", {{0.3F, 0.3F, 0.32F}, {0.85F, 0.84F, 0.82F}}},
    {"Europa", "3,122 km, Jupiter", {{0.62F, 0.45F, 0.33F}, {0.97F, 0.94F, 0.88F}, 0.1F}},
    {"Triton", "2,707 km, Neptune", {{0.62F, 0.5F, 0.5F}, {0.95F, 0.87F, 0.84F}, 0.3F, 0.3F}},
    {"Titania", "1,577 km, Uranus", {{0.4F, 0.37F, 0.36F}, {0.8F, 0.77F, 0.75F}}},
    {"Rhea", "1,527 km, Saturn", {{0.5F, 0.5F, 0.5F}, {0.95F, 0.95F, 0.95F}}},
};

} // namespace

Dashboard::Dashboard(const Mirath::GraphicsEngine::GLConnectionInfo& info) : sprites(info) {
    // A warm main light, and a weak bluish one from the other side that keeps the shadows from
    // going black.
    addSunlight(root, {0.5F, 0.45F, -0.7F}, {1.15F, 1.12F, 1.08F, 1});
    addSunlight(root, {-0.6F, -0.3F, -0.5F}, {0.22F, 0.24F, 0.34F, 1});
    addBackground();
    addList();
    addPlanetarium();
    addOrbits();
    addDistances();
    // These two come last, since they use nodes that the methods above have made. They also give
    // the marker and the moons their first places.
    scrollList(0);
    showDay(0);
}

void Dashboard::addBackground() {
    const auto getColor = [](Point point) {
        // The edges are given in reverse, so the result falls from 1 at the centre to 0 at the
        // radius and beyond.
        const auto glow = [&point](Point centre, float radius) {
            const Point d = point - centre;
            return smoothstep(radius, 0, std::hypot(d.x, d.y));
        };
        Vector3f color = mix(Vector3f(0.93F, 0.945F, 0.98F), {0.85F, 0.875F, 0.94F}, point.y / 200);
        color = mix(color, {0.99F, 0.9F, 0.86F}, 0.8F * glow({300, 20}, 190));
        color = mix(color, {0.8F, 0.8F, 0.98F}, 0.8F * glow({20, 180}, 190));
        return Color(color, 1);
    };
    // Painted at 320 x 200 and stretched over the window, which such soft gradients bear without
    // visible steps.
    sprites.addPicture(root, paint({320, 200}, getColor), {0, 0, width, height});
}

void Dashboard::addList() {
    // Nine rows of 76 need 684, but only 576 are visible, about seven and a half rows. Scrolling
    // by 108 shows the end.
    constexpr Area rows{listCard.x, 152, listCard.width, 576};
    constexpr float rowHeight = 76;
    sprites.addCard(root, listCard);
    sprites.addText(root, bold.write("Moons", 30), 80, 104, ink);
    sprites.addText(root, regular.write("by diameter", 14), 80, 129, quietInk);

    // What is added between here and endClip is cut off at the rows' area, so the list and both
    // fades must stay between the two calls.
    Sprites::beginClip(root, rows);
    root.addChild(list);
    // The highlight of the first row belongs to the list, so it scrolls along. It is added first,
    // to lie behind the moon and the text.
    sprites.addPicture(*list, paintBox({288, 68}, 20), {68, rows.y + 4, 288, 68},
                       {blue.x, blue.y, blue.z, 0.1F});
    float y = rows.y;
    for (const auto& moon : moons) {
        addListRow(moon.name, moon.detail, paintSurface(moon.look, 128), y);
        y += rowHeight;
    }
    // What is cut off fades out.
    const Texture fade = paint({1, 64}, [](Point point) { return Color(1, 1, 1, point.y / 64); });
    // One pixel wide, as it is stretched across the card. It goes from clear to opaque white, the
    // lower 56 units of the rows vanishing into it.
    sprites.addPicture(root, fade, {rows.x, rows.y + rows.height - 56, rows.width, 56});
    // The negative height draws upwards from 168 to 150 and so turns the picture over: opaque at
    // the top edge, clear below.
    sprites.addPicture(root, fade, {rows.x, rows.y + 16, rows.width, -18});
    Sprites::endClip(root);
}

void Dashboard::addListRow(const std::string& name, const std::string& detail, const Texture& surface,
                           float y) {
    const SmartPtr<Drawable> moon = makeMoon(surface);
    // The centre is 38 below the row's top, half of its 76.
    placeMoon(*moon, {108, y + 38, 0}, 22, 0.5F);
    list->addChild(moon);
    sprites.addText(*list, bold.write(name, 16), 146, y + 35, ink);
    sprites.addText(*list, regular.write(detail, 13), 146, y + 55, quietInk);
}

void Dashboard::scrollList(float distance) {
    // Replaces the old shift and does not add to it. The distance is not limited here, so the
    // caller keeps it in range.
    list->setLocalTransformation(Mirath::Math::translation({0, -distance, 0}));
}

void Dashboard::addPlanetarium() {
    constexpr Area panel{736, 408, 464, 84};
    // Made once and shown twice, in the card and behind the glass, so that both show the same
    // moment.
    const Texture sky = drawSky(planetarium);
    sprites.addCard(root, planetarium);
    Sprites::addGlass(root, sky, planetarium, {});

    sprites.addText(root, bold.write("JUPITER III", 13), 452, 112, {0.62F, 0.72F, 1, 1});
    sprites.addText(root, bold.write("Ganymede", 50), 448, 168, white);
    sprites.addText(root, regular.write("The largest moon of all, larger", 16), 452, 208, quietWhite);
    sprites.addText(root, regular.write("than the planet Mercury.", 16), 452, 232, quietWhite);

    // The panel as fractions of the card, to cut out just what lies behind it: x is (736 - 408) /
    // 824, about 0.4, and y is (408 - 48) / 472, about 0.76. If either area moves, the cut
    // follows.
    const Area behind{(panel.x - planetarium.x) / planetarium.width,
                      (panel.y - planetarium.y) / planetarium.height, panel.width / planetarium.width,
                      panel.height / planetarium.height};
    Sprites::addGlass(root, sky, panel,
                      {.source = behind, .radius = 22, .blur = 16, .veil = {1, 1, 1, 0.16F}});
    addFact("5,268 km", "diameter", panel.x + 28);
    addFact("7.15 days", "for one orbit", panel.x + 176);
    addFact("0.15 g", "gravity", panel.x + 336);
}

// A scene of its own, drawn into a texture before the window is. Twice as large as it is shown, for smooth
// edges.
Texture Dashboard::drawSky(const Area& area) {
    // The card of 824 x 472 gives a picture of 1648 x 944, which filtering then brings down to
    // half.
    constexpr float pixelSize = 2;
    const SmartPtr<Texture2DAttachmentProperty> picture(
        new Texture2DAttachmentProperty(true, InternalFormat::RGBA, DataFormat::RGBA, DataType::UnsignedByte,
                                        TextureFilter::LinearMipmapLinear, TextureFilter::Linear,
                                        TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
    const SmartPtr<RenderTarget> target(new RenderTargetToTexture);
    target->setSize(uint32_t(area.width * pixelSize), uint32_t(area.height * pixelSize));
    target->attachTexture2D(ColorAttachment0, picture, 0);
    // Depth is needed only while this scene is drawn and is not read later, so it gets no texture.
    target->attachRenderBuffer(DepthAttachment,
                               SmartPtr<TextureAttachment>(new StubAttachment(InternalFormat::Depth16)));
    const SmartPtr<Camera> camera = makeCamera({area.width, area.height}, pixelSize, true);
    camera->setRenderTarget(target);

    const SmartPtr<Scene> scene(new Scene);
    scene->addChild(camera);
    addSunlight(*scene, {0.75F, 0.35F, -0.55F}, {1.25F, 1.2F, 1.12F, 1});
    addSunlight(*scene, {-0.9F, -0.2F, 0.1F}, {0.08F, 0.12F, 0.3F, 1});
    // The stars come before the moon, which covers them.
    sprites.addPicture(*scene, paintStars({area.width, area.height}), {0, 0, area.width, area.height});
    // Kept as a member because showDay turns it. At twice the size the moon is 712 pixels across,
    // hence the large surface.
    ganymede = makeMoon(paintSurface(ganymedeLook, 1024));
    scene->addChild(ganymede);
    root.addChild(scene);
    return picture;
}

void Dashboard::addFact(const std::string& value, const std::string& name, float x) {
    // The heights are fixed and fit the panel, which reaches from 408 to 492; only x varies.
    sprites.addText(root, bold.write(value, 19), x, 448, white);
    sprites.addText(root, regular.write(name, 13), x, 470, {1, 1, 1, 0.75F});
}

void Dashboard::addOrbits() {
    sprites.addCard(root, orbitCard);
    sprites.addText(root, bold.write("Orbits", 17), 436, 592, ink);

    // Seen from a little above.
    const SmartPtr<Group> system(new Group);
    // A quaternion takes half the angle, so 0.13 tilts the system by 0.26, about 15 degrees,
    // around the x axis.
    const Mirath::Math::Quaternionf tilt(std::sin(-0.13F), 0, 0, std::cos(-0.13F));
    // The tilt applies first and the shift second, so the system turns about its own centre and
    // not about the corner of the window.
    system->setLocalTransformation(Mirath::Math::translation({606, 664, 0}) * Mirath::Math::rotation(tilt));
    root.addChild(system);

    const SmartPtr<Drawable> jupiter =
        makeMoon(paintSurface({{0.66F, 0.42F, 0.28F}, {0.98F, 0.9F, 0.78F}, 0, 0.95F}, 256));
    // Placed once at the centre of the system; moveOrbits leaves it alone.
    placeMoon(*jupiter, {}, 32, 0);
    system->addChild(jupiter);

    // The looks are picked from moons by index, so a change in that table's order must be repeated
    // here. The widest orbit, 168, and its moon's radius of 6.5 fit into half the card's width,
    // 198.
    const struct {
        float distance, period, radius;
        const MoonLook& look;
    } inner[] = {{58, ioPeriod, 5, moons[3].look},
                 {86, europaPeriod, 5, moons[5].look},
                 {122, ganymedePeriod, 7, moons[0].look},
                 {168, callistoPeriod, 6.5F, moons[2].look}};
    for (const auto& [distance, period, radius, look] : inner) {
        const SmartPtr<Drawable> moon = makeMoon(paintSurface(look, 64));
        system->addChild(moon);
        system->addChild(makeOrbit(distance, {0.5F, 0.55F, 0.7F, 0.55F}));
        // The ring stays where it is; only the moon is remembered, with what moveOrbits needs to
        // place it.
        orbiters.push_back({moon, distance, period, radius});
    }
}

void Dashboard::showDay(float days) {
    // The centre is relative to the sky's picture, not the window, where it appears at 998, 264.
    // Its turn uses the period of its orbit, so both stay in step.
    placeMoon(*ganymede, {590, 216, 0}, 178, getAngle(days, ganymedePeriod));
    const Point point = getPointOfDay(days, {curve.width, curve.height});
    // The point is relative to the curve's area. Half the marker's size, 7, is taken off so that
    // its centre lies on the curve.
    place(*marker, {curve.x + point.x - 7, curve.y + point.y - 7, 14, 14});
    moveOrbits(days);
}

void Dashboard::moveOrbits(float days) {
    for (const auto& [moon, distance, period, radius] : orbiters) {
        const float angle = getAngle(days, period);
        // At angle 0 the moon is at the front or back of its ring, a quarter turn later at x =
        // distance. The height stays 0, because the system's tilt is applied on top.
        placeMoon(*moon, {distance * std::sin(angle), 0, distance * std::cos(angle)}, radius, 0);
    }
}

void Dashboard::addDistances() {
    sprites.addCard(root, distanceCard);
    sprites.addText(root, bold.write("Ganymede to Io", 17), 864, 592, ink);
    sprites.addText(root, regular.write("0.6 to 1.5 million km", 13), 1062, 592, quietInk);
    sprites.addPicture(root, paintDistances({curve.width, curve.height}, blue), curve);
    // Added after the curve, to lie over it. A corner radius of 7 makes the box of 14 a disc, and
    // the area stays empty until showDay sets it.
    marker = sprites.addPicture(root, paintBox({14, 14}, 7), {}, blue);
}

} // namespace demo
