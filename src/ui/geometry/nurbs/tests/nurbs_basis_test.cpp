/*
 * Checks the knot vectors, the evaluators that compute basis functions from them, and the
 * bisection of knot spans. Expected values are small enough to work out by hand and are mostly
 * compared exactly. The evaluator remembers its last parameter, so several checks depend on the
 * order of their calls.
 */
#include "ui/geometry/nurbs/nurbs_basis_evaluator.h"
#include "ui/geometry/nurbs/tests/seeded_shapes.h"

#include <cmath>
#include <memory>

namespace Mirath::Morphing {
namespace {

TEST(NurbsBasis, KnotsAreUniformByDefaultAndAlwaysNormalised) {
    // Five functions of order 3 need eight knots; three at either end leave two, which cut the
    // range into thirds. The ranges show that an inner knot belongs to the span before it: 1/3
    // still gives {0, 3}.
    const NurbsBasisFunc uniform(5, 3);
    EXPECT_EQ(uniform.knots(), (Floats{0, 0, 0, 1.0F / 3, 2.0F / 3, 1, 1, 1}));
    const std::pair<float, BasisRange> ranges[] = {{0, {0, 3}},   {0.2, {0, 3}},      {1.0F / 3, {0, 3}},
                                                   {0.5, {1, 4}}, {2.0F / 3, {1, 4}}, {0.9, {2, 5}},
                                                   {1, {2, 5}}};
    for (const auto& [u, range] : ranges)
        EXPECT_EQ(uniform.rangeAt(u), range) << u;
    EXPECT_EQ(NurbsBasisFunc(4, 3, {2, 2, 2, 3, 4, 4, 4}).knots(), (Floats{0, 0, 0, 0.5, 1, 1, 1}));
}

TEST(NurbsBasis, WhatIsNoClampedKnotVectorIsInvalid) {
    // Among the less obvious cases, 1e-40 is so small that its reciprocal overflows a float, and
    // the distance from -3e38 to 3e38 overflows too. Thirteen functions would suffice for order
    // 13, so there it is the order that is refused.
    const NurbsBasisFunc bases[] = {
        {13, 13},
        {3, 1},
        {3, 0},
        {2, 3},
        {4, 2, {0, 0, 0.6, 0.4, 1, 1}},
        {3, 2, {0, 0, 1, 1}},
        {2, 2, {0, 0.1, 1, 1}},
        {2, 2, {0, 0, 0.9, 1}},
        {2, 2, {0, 0, 0, 0}},
        {2, 2, {0, 0, 1e-40, 1e-40}},
        {2, 2, {-3e38, -3e38, 3e38, 3e38}},
        {2, 2, {0, 0, INFINITY, INFINITY}},
        {3, 2, {0, 0, NAN, 1, 1}},
    };
    for (const NurbsBasisFunc& basis : bases) {
        SCOPED_TRACE(&basis - bases);
        EXPECT_FALSE(basis.isValid());
        EXPECT_EQ(basis.order(), 1u);
        NurbsBasisEvaluator evaluator(basis);
        EXPECT_FALSE(evaluator.evaluate(0.5));
        EXPECT_EQ(evaluator.range(), BasisRange());
    }
}

TEST(NurbsBasis, TheEvaluatorClampsRemembersAndDoublesAtInnerKnots) {
    NurbsBasisFunc basis(4, 3);
    NurbsBasisEvaluator evaluator(basis);
    // The answer tells whether the parameter is the one already evaluated. -1 is clamped to 0,
    // which is why 0 then counts as known.
    EXPECT_FALSE(evaluator.evaluate(-1));
    EXPECT_EQ(evaluator.value(0), 1);
    EXPECT_EQ(evaluator.derivative(1), 3 / 0.5);
    EXPECT_TRUE(evaluator.evaluate(0));

    EXPECT_FALSE(evaluator.evaluate(0.5));
    EXPECT_EQ((Floats{evaluator.value(1), evaluator.value(2), basis.basisValue(2, 3, 0.5)}),
              (Floats{1, 1, 1}));

    // An end of the range takes no further knot. Each inserted inner knot adds one function, hence
    // 4 + 2 = 6.
    EXPECT_FALSE(basis.insertKnot(1, 1));
    EXPECT_TRUE(basis.insertKnot(0.25, 2));
    EXPECT_EQ(basis.count(), 6u);
}

TEST(NurbsBasis, CopiedMovedAndAssignedEvaluatorsServeTheirOwnBasis) {
    auto original = std::make_unique<EvaluatedBasis>(NurbsBasisFunc(3, 3));
    EvaluatedBasis assigned(NurbsBasisFunc(2, 2));
    const Floats samples{0.5};
    // Both are evaluated before any copying, so that there are remembered values which a copy
    // could wrongly share.
    for (const EvaluatedBasis* each : {original.get(), &assigned})
        EXPECT_EQ(each->at(0.5).value(1), each->atEach(samples)[0].value(1));

    assigned = *original;
    const EvaluatedBasis copied = *original;
    const EvaluatedBasis moved = std::move(*original);
    *original = NurbsBasisFunc(5, 5);
    // Three functions of order 3 make the first one (1 - u)², which is 0.25 at 0.5 and 0.0625 at
    // 0.75. The second parameter forces a fresh evaluation, which would go wrong if a copy still
    // read the source's basis, by now replaced.
    for (const EvaluatedBasis* each : {&std::as_const(assigned), &copied, &moved}) {
        EXPECT_EQ(each->at(0.5).value(0), 0.25);
        EXPECT_EQ(each->atEach(samples)[0].value(0), 0.25);
        EXPECT_EQ(each->at(0.75).value(0), 0.0625);
    }
}

TEST(NurbsBasis, BisectionHalvesTheFirstOfTheWidestSpans) {
    EXPECT_EQ(bisectKnotSpans(Floats{0, 0, 0, 1, 1, 1}, 2), (Floats{0.25, 0.5}));
    // The halves are equally wide, so the first is cut at 0.25 and then the second at 0.75. Four
    // equal spans remain, and the first of them gives 0.125.
    EXPECT_EQ(bisectKnotSpans(Floats{0, 0, 0.5, 1, 1}, 3), (Floats{0.125, 0.25, 0.75}));
    EXPECT_EQ(bisectKnotSpans({}, 3), Floats());
}

} // namespace
} // namespace Mirath::Morphing
