/*
 * Draws repeatable random shapes for tests and evaluates them from their control data alone.
 * SeededShapes draws the knots first, because they fix how many points and weights must follow.
 * Its draws share one random engine, so the order of calls decides what a seed yields. exactPoint
 * lifts the control points to homogeneous doubles, blends them with deBoor and divides by the
 * weight at the end; near then compares by distance.
 */
#pragma once

// Seeded curves and surfaces, and de Boor's algorithm in double precision to hold them against.

#include "ui/geometry/nurbs/nurbs_curve.h"
#include "ui/geometry/nurbs/nurbs_surface.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>

namespace Mirath::Morphing {

using Floats = std::vector<float>;
using Points = std::vector<Math::Vector2f>;

template <std::size_t N>
testing::AssertionResult near(const Math::Vector<float, N>& actual, const Math::Vector<float, N>& expected,
                              float tolerance = 2e-5F) {
    // A distance that is NaN fails this comparison, so a broken point is reported instead of
    // passing.
    if (Math::length(actual - expected) <= tolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure()
           << "(" << actual.x << ", " << actual.y << ") is " << Math::length(actual - expected) << " from ("
           << expected.x << ", " << expected.y << ")";
}

// Removal divides by each share of the insertion, which magnifies the rounding of floats at high orders.
inline float removalTolerance(std::size_t order) {
    return order <= 6 ? 0.0005F : 0.02F;
}

using Homogeneous = Math::Vector<double, 4>;

inline Homogeneous deBoor(std::vector<Homogeneous> points, const Floats& knots, double u) {
    // There are as many knots as points plus the order: 7 knots and 4 points give degree 2.
    const std::size_t degree = knots.size() - points.size() - 1;
    std::size_t span = degree;
    // Repeated knots are stepped over, so the span found has a length above zero. The test against
    // 1 keeps u = 1 in the last such span: with the knots 0, 0, 0, 0.5, 1, 1, 1, both 0.5 and 1
    // end at span 3.
    while (knots[span + 1] <= u && knots[span + 1] < 1)
        ++span;
    for (std::size_t round = 1; round <= degree; ++round) {
        // Going down, points[i - 1] still holds its value from the previous round. The span is at
        // least the degree, so the lower bound is at least 1 and the unsigned index cannot wrap.
        for (std::size_t i = span; i >= span - degree + round; --i) {
            // These two knots enclose the span, so the divisor is above zero.
            const double share = (u - knots[i]) / (double(knots[i + degree + 1 - round]) - knots[i]);
            points[i] = points[i - 1] * (1 - share) + points[i] * share;
        }
    }
    return points[span];
}

template <std::size_t N>
Homogeneous deBoor(const std::vector<Math::Vector<float, N>>& points, const Floats& weights,
                   const Floats& knots, double u) {
    std::vector<Homogeneous> weighted(points.size());
    for (std::size_t i = 0; i < points.size(); ++i) {
        weighted[i].w = weights[i];
        for (std::size_t axis = 0; axis < N; ++axis)
            weighted[i][axis] = weighted[i].w * points[i][axis];
    }
    return deBoor(weighted, knots, u);
}

template <std::size_t N>
Math::Vector<float, N> project(const Homogeneous& point) {
    Math::Vector<float, N> result;
    for (std::size_t axis = 0; axis < N; ++axis)
        result[axis] = float(point[axis] / point.w);
    return result;
}

inline Math::Vector2f exactPoint(const NurbsCurve& curve, double u) {
    return project<2>(deBoor(curve.controlPoints(), curve.weights(), curve.knots(), u));
}

template <std::size_t N>
Math::Vector<float, N> exactPoint(const NurbsSurface<float, N>& surface, double u, double v) {
    // Each row is blended along V into one point of a column, which is then blended along U. The
    // points stay homogeneous in between, since an early division would lose their weights.
    std::vector<Homogeneous> column;
    for (std::size_t row = 0; row < surface.controlRows().size(); ++row)
        column.push_back(
            deBoor(surface.controlRows()[row], surface.weightRows()[row], surface.knots(Direction::V), v));
    return project<N>(deBoor(column, surface.knots(Direction::U), u));
}

// Control points between -1 and 1. Inner knots are eighths, so that samples hit them and shapes share some.
class SeededShapes {
public:
    explicit SeededShapes(unsigned seed) : random(seed) {}

    // Both ends are included. The engine's numbers are fixed by the standard, while those of the
    // standard distributions may differ between libraries.
    std::size_t between(std::size_t low, std::size_t high) { return low + random() % (high - low + 1); }
    float real(float low, float high) { return low + (high - low) * float(between(0, 9999)) / 9999; }

    NurbsCurve curve(std::size_t order) {
        const Floats u = knots(order, 4);
        // Braces evaluate from left to right, so the points are drawn before the weights; the
        // arguments of a call in parentheses have no such order.
        return {points<2>(u.size() - order), weights(u.size() - order), order, u};
    }

    template <std::size_t N>
    NurbsSurface<float, N> surface(std::size_t orderU, std::size_t orderV) {
        const Floats u = knots(orderU, 2);
        const Floats v = knots(orderV, 2);
        ControlNet<float, N> net;
        std::vector<Floats> weightRows;
        while (net.size() < u.size() - orderU) {
            net.push_back(points<N>(v.size() - orderV));
            weightRows.push_back(weights(v.size() - orderV));
        }
        return {net, weightRows, orderU, orderV, u, v};
    }

private:
    Floats knots(std::size_t order, std::size_t usualCount) {
        Floats result(order, 0);
        for (int eighth = 1; eighth < 8; ++eighth)
            if (between(1, 7) <= usualCount)
                result.insert(result.end(), between(1, order - 1), float(eighth) / 8);
        result.insert(result.end(), order, 1);
        return result;
    }

    template <std::size_t N>
    std::vector<Math::Vector<float, N>> points(std::size_t count) {
        std::vector<Math::Vector<float, N>> result(count);
        for (auto& point : result)
            for (std::size_t axis = 0; axis < N; ++axis)
                point[axis] = real(-1, 1);
        return result;
    }

    Floats weights(std::size_t count) {
        Floats result(count);
        // Weights above zero keep the divisor in project above zero.
        std::ranges::generate(result, [this] { return real(0.5, 2); });
        return result;
    }

    std::mt19937 random;
};

} // namespace Mirath::Morphing
