#include "ui/transitions/effects/folding_transition.h"

#include "ui/transitions/effects/page_values.h"
#include "ui/visual_layers/visual_layer.h"

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine {

namespace {

struct Half {
    Vector3f pivot;
    Vector4f region;
};

struct Course {
    Vector2f travel; // of the seam
    Vector3f axis;   // about which the driven half turns away
    Half leading;    // of a page, the half that lies further along the way
    Half trailing;
    float firstShade = 0;
    float lastShade = 0;
};

constexpr Half left{{0, 0, 0}, {0, 0, 0.5F, 1}};
constexpr Half right{{1, 0, 0}, {0.5F, 0, 0.5F, 1}};
constexpr Half top{{0, 0, 0}, {0, 0, 1, 0.5F}};
constexpr Half bottom{{0, 1, 0}, {0, 0.5F, 1, 0.5F}};

constexpr Course courses[] = {
    {{1, 0}, {0, 1, 0}, right, left, 0.3F, 0.2F},
    {{-1, 0}, {0, -1, 0}, left, right, 0.3F, 0.2F},
    {{0, -1}, {1, 0, 0}, top, bottom, 0.5F, 0.4F},
    {{0, 1}, {-1, 0, 0}, bottom, top, 0.3F, 0.2F},
};

constexpr Vector4f waiting = shade(0.8F);
constexpr Quaternionf flat = Quaternionf::identity();

Quaternionf turnAbout(const Vector3f& axis, float sine, float cosine) {
    return {axis.x * sine, axis.y * sine, 0, cosine};
}

void layOut(QuadTransitionElement& panel, const Half& half, const Vector4f& color) {
    panel.setPivot(half.pivot);
    panel.setScale({half.region.z, half.region.w, 0});
    panel.setPosition(half.pivot);
    panel.setFirstRegion(half.region);
    panel.setFirstColor(color);
}

// What a turned half lacks of its extent along x and y, and how deep its crease lies.
struct Reach {
    Vector2f lost;
    float depth = 0;
};

Reach getReach(const QuadTransitionElement& panel) {
    const Vector3f corner = Math::rotation(panel.getRotation()).transformPoint({0.5F, 0.5F, 0});
    // Rounding can make an extent longer than the half.
    const auto depth = [](float extent) { return std::sqrt(std::max(0.25F - extent * extent, 0.0F)); };
    return {{0.5F - corner.x, 0.5F - corner.y}, depth(corner.x) + depth(corner.y)};
}

// Moves the far half so that it meets the other at their crease. `outward` leads from the seam to the far
// edge.
void join(QuadTransitionElement& farHalf, const QuadTransitionElement& seamHalf, const Vector2f& outward,
          const Vector2f& overlap) {
    const Reach own = getReach(farHalf);
    const Reach other = getReach(seamHalf);
    const Vector2f seam(seamHalf.getPosition().x, seamHalf.getPosition().y);
    farHalf.setPosition(
        {seam + outward - outward * (own.lost + other.lost + overlap), own.depth - other.depth});
}

} // namespace

void FoldingTransition::createElements() {
    const Course& course = courses[getDirectionIndex()];
    sourceFarHalf = createOldPage(Program::Picture);
    sourceSeamHalf = createOldPage(Program::Picture);
    targetSeamHalf = createNewPage(Program::Picture);
    targetFarHalf = createNewPage(Program::Picture);
    layOut(*sourceFarHalf, course.leading, shade(1));
    layOut(*sourceSeamHalf, course.trailing, shade(1));
    layOut(*targetSeamHalf, course.leading, waiting);
    layOut(*targetFarHalf, course.trailing, waiting);
    join(*targetFarHalf, *targetSeamHalf, -course.travel, {});
    for (const Page& panel : {sourceFarHalf, sourceSeamHalf, targetSeamHalf, targetFarHalf})
        addElement(panel);
}

void FoldingTransition::setUp(VisualLayer* layer, const Duration& startTime) {
    if (!sourceFarHalf)
        return;
    pixel = {1 / std::max(1.0F, layer->getSize().x), 1 / std::max(1.0F, layer->getSize().y)};
    const auto curve = getInterpolator() ? getInterpolator() : Animation::createEasing(0.2F);
    const auto animate = [&](const Page& panel, std::initializer_list<Waypoint<Quaternionf>> turns,
                             std::initializer_list<Waypoint<Vector4f>> colors) {
        panel->addRotationAnimation(startTime, getDuration(), curve, createPath(turns));
        panel->addFirstColorAnimation(startTime, getDuration(), curve, createPath(colors));
    };

    const Course& course = courses[getDirectionIndex()];
    const Quaternionf by5 = turnAbout(course.axis, 0.043619387F, 0.9990482F);
    const Quaternionf by20 = turnAbout(course.axis, 0.17364818F, 0.9848077F);
    const Quaternionf by50 = turnAbout(course.axis, 0.42261827F, 0.90630776F);
    const Quaternionf by60 = turnAbout(course.axis, 0.5F, 0.8660254F);
    const Quaternionf by65 = turnAbout(course.axis, 0.53729963F, 0.84339144F);
    const std::initializer_list<Waypoint<Vector4f>> brightening{{0, waiting}, {0.7F, waiting}, {1, shade(1)}};
    animate(sourceFarHalf, {{0, flat}, {0.5F, reversed(by50)}, {1, reversed(by50)}},
            {{0, shade(1)}, {0.5F, shade(0.3F)}, {1, shade(0.3F)}});
    animate(sourceSeamHalf, {{0, flat}, {0.7F, by60}, {1, by65}},
            {{0, shade(1)}, {0.7F, shade(course.firstShade)}, {1, shade(course.lastShade)}});
    animate(targetSeamHalf, {{0, reversed(by20)}, {0.7F, reversed(by5)}, {1, flat}}, brightening);
    animate(targetFarHalf, {{0, by20}, {0.7F, by5}, {1, flat}}, brightening);

    const Vector3f seam = course.trailing.pivot;
    const Vector3f way(course.travel, 0);
    sourceSeamHalf->addPositionAnimation(
        startTime, getDuration(), curve,
        createPath<Vector3f>({{0, seam}, {0.7F, seam + 0.8F * way}, {1, seam + way}}));
}

void FoldingTransition::onFrame(const Duration& /*now*/, bool /*finished*/) {
    if (!sourceFarHalf)
        return;
    const Vector2f travel = courses[getDirectionIndex()].travel;
    const Vector3f seam = sourceSeamHalf->getPosition();
    targetSeamHalf->setPosition({seam.x, seam.y, 0});
    join(*sourceFarHalf, *sourceSeamHalf, travel, pixel);
    join(*targetFarHalf, *targetSeamHalf, -travel, pixel);
    for (const Page& panel : {sourceFarHalf, sourceSeamHalf, targetSeamHalf, targetFarHalf})
        panel->updateTransform();
}

} // namespace Mirath::UIEngine
