#include "ui/transitions/effects/cover_with_next_page_transition.h"

#include "core/math/rotations.h"

namespace Mirath::UIEngine {

namespace {

struct Course {
    Vector3f pivot; // also where it comes to rest
    Vector3f start;
    Vector3f overshoot;
    float sense = 0; // of the turn at the start
    Vector3f shadowOffset;
};

const Course& getCourse(unsigned direction) {
    static constexpr Course courses[] = {
        {{0.75F, 0, 0}, {-0.007F, 1.015F, 0}, {0.73F, -0.02F, 0}, 1, {0.007F, -0.015F, 0}},
        {{0.25F, 1, 0}, {1.007F, -0.015F, 0}, {0.23F, 1.02F, 0}, 1, {-0.007F, 0.015F, 0}},
        {{0.25F, 0, 0}, {1.007F, 1.015F, 0}, {0.27F, -0.02F, 0}, -1, {-0.007F, -0.015F, 0}},
        {{0.75F, 1, 0}, {-0.007F, -0.015F, 0}, {0.77F, 1.02F, 0}, -1, {0.007F, 0.015F, 0}},
    };
    return courses[direction >= 1 && direction <= 4 ? direction - 1 : 2];
}

constexpr float twoDegrees = 0.034906585F;

} // namespace

void CoverWithNextPageTransition::createElements() {
    const Course& course = getCourse(getDirection());
    const auto place = [&course](QuadTransitionElement& sheet, const Vector3f& offset, float scale) {
        sheet.setPivot(course.pivot);
        sheet.setPosition(course.start + offset);
        sheet.setRotation({0, 0, course.sense * 0.190809F, 0.98162717F}); // 22 degrees
        sheet.setScale({scale, scale, 0});
    };

    currentPage = createOldPage(Program::Picture);
    currentPage->setPosition({0.5F, 0.5F, 0});
    currentPage->setScale({1, 1, 0});
    currentPage->disableDepthTest();
    nextPage = createNewPage(Program::Picture);
    place(*nextPage, {}, 1);
    shadow = createShadow({0.1F, 0.1F, 0.1F, 0.8F});
    place(*shadow, course.shadowOffset, 1.03F);

    addElement(currentPage);
    addElement(shadow);
    addElement(nextPage);
}

void CoverWithNextPageTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!nextPage)
        return;
    const Course& course = getCourse(getDirection());
    const auto easing = Animation::createEasing();
    const Quaternionf tooFar = Math::axisQuaternion(Math::Axis::Z, -course.sense * twoDegrees);
    const auto glide = [&](QuadTransitionElement& sheet, const Vector3f& offset) {
        sheet.addPositionAnimation(
            startTime, getDuration(), easing,
            createPath<Vector3f>(
                {{0, sheet.getPosition()}, {0.8F, course.overshoot + offset}, {1, course.pivot + offset}}));
        sheet.addRotationAnimation(
            startTime, getDuration(), easing,
            createPath<Quaternionf>(
                {{0, sheet.getRotation()}, {0.8F, tooFar}, {1, Quaternionf::identity()}}));
    };
    glide(*nextPage, {});
    glide(*shadow, course.shadowOffset);
}

} // namespace Mirath::UIEngine
