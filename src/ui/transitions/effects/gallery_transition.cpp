#include "ui/transitions/effects/gallery_transition.h"

#include "core/math/rotations.h"
#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

namespace {

constexpr float radiansPerDegree = 0.017453292F;

// The three phases: back onto the wall, along it, and forward.
constexpr float slideBegins = 0.3F;
constexpr float slideEnds = 0.7F;

struct Course {
    float slant = 0; // degrees
    float incomingStart = 0;
    float outgoingEnd = 0;
};

Course getCourse(unsigned direction) {
    if (direction == 2 || direction == 4)
        return {30, 1.5F, -0.5F};
    if (direction == 1 || direction == 3)
        return {-30, -0.5F, 1.5F};
    return {};
}

// Holds `onWall` while the pages slide.
template <typename T>
auto createVisitToWall(const T& inFront, const T& onWall) {
    return createPath<T>({{0, inFront}, {slideBegins, onWall}, {slideEnds, onWall}, {1, inFront}});
}

auto createFadeIn(float alpha) {
    return createPath<Vector4f>({{0, fade(0)}, {slideBegins, fade(alpha)}, {1, fade(alpha)}});
}

} // namespace

void GalleryTransition::createElements() {
    const auto hang = [this](const Page& page, const Vector3f& position) {
        page->setPosition(position);
        page->setScale({1, 1, 0});
        addElement(page);
        return page;
    };
    incoming = hang(createNewPage(Program::Picture, true), {1.5F, 0.5F, 0});
    outgoing = hang(createOldPage(Program::Picture, true), {0.5F, 0.5F, 0.00001F});
    // A mirror image is seen from behind, and the back of one page shows the other.
    incomingMirror = hang(createOldPage(Program::Picture, true), {0.5F, 1.5F, 0});
    outgoingMirror = hang(createNewPage(Program::Picture, true), {0.5F, 1.5F, 0.00001F});

    incoming->setAlphaBlendingEnabled(true);
    outgoingMirror->setSecondColor(fade(0.5F));
    for (const Page& mirror : {incomingMirror, outgoingMirror}) {
        mirror->setRotation({0, 1, 0, cosine90});
        mirror->setAlphaBlendingEnabled(true);
    }
}

void GalleryTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!outgoing)
        return;
    const Course course = getCourse(getDirection());
    const auto easing = Animation::createEasing();
    const Quaternionf slant = Math::axisQuaternion(Math::Axis::Y, course.slant * radiansPerDegree);
    // `from` and `to` give x and z at the ends of the slide.
    const auto animateElement = [&](const Page& page, Vector3f from, Vector3f to) {
        const bool isMirror = page == incomingMirror || page == outgoingMirror;
        from.y = to.y = isMirror ? 1.5F : 0.5F;
        const Quaternionf upright =
            Math::axisQuaternion(Math::Axis::X, isMirror ? 180 * radiansPerDegree : 0);
        page->addPositionAnimation(
            startTime, getDuration(), easing,
            createPath<Vector3f>(
                {{0, {from.x, from.y, 0}}, {slideBegins, from}, {slideEnds, to}, {1, {to.x, to.y, 0}}}));
        page->addRotationAnimation(startTime, getDuration(), easing,
                                   createVisitToWall(upright, slant * upright));
        page->addScaleAnimation(startTime, getDuration(), easing,
                                createVisitToWall<Vector3f>({1, 1, 0}, {0.95F, 0.95F, 0}));
    };

    const Vector3f middle(0.5F, 0, -0.28867513F);
    for (const Page& page : {outgoing, outgoingMirror})
        animateElement(page, middle, {course.outgoingEnd, 0, 0.28867513F});
    for (const Page& page : {incoming, incomingMirror})
        animateElement(page, {course.incomingStart, 0, -0.8660254F}, middle);
    incoming->addFirstColorAnimation(startTime, getDuration(), easing, createFadeIn(1));
    incomingMirror->addSecondColorAnimation(startTime, getDuration(), easing, createFadeIn(0.5F));
}

} // namespace Mirath::UIEngine
