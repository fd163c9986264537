/*
 * Computes the basis functions at one parameter, with their derivatives, and keeps a basis in step
 * with the evaluators that point at it. `evaluate` looks up the range for the parameter and fills
 * in the values, unless it was the one asked for last. `EvaluatedBasis` makes its evaluators
 * forget their values when its basis is replaced or moved out, since those would otherwise pass
 * for values of the new basis.
 */
#include "ui/geometry/nurbs/nurbs_basis_evaluator.h"

#include <algorithm>

namespace Mirath::Morphing {

bool NurbsBasisEvaluator::evaluate(float u) {
    if (!basis->isValid()) {
        reset();
        return false;
    }
    // NaN fails the comparison and becomes 0.
    u = u > 0 ? std::min(u, 1.0F) : 0;
    if (u == lastParameter)
        return true;
    lastParameter = u;
    functions = basis->rangeAt(u);

    // Values and derivatives both follow from the functions that are one order lower.
    const std::size_t order = basis->order();
    std::array<float, maxOrder + 1> lower{};
    basis->basisValues(functions.first, order - 1, u, {lower.data(), order + 1});
    const float* const knots = basis->knots().data() + functions.first;
    for (std::size_t i = 0; i <= order; ++i) {
        // Two neighbouring functions share each quotient. A function without support counts as 0,
        // which avoids dividing by zero.
        const float support = knots[i + order - 1] - knots[i];
        lower[i] = support != 0 ? lower[i] / support : 0;
    }
    for (std::size_t i = 0; i < order; ++i) {
        values[i] = (u - knots[i]) * lower[i] + (knots[i + order] - u) * lower[i + 1];
        derivatives[i] = static_cast<float>(order) * (lower[i] - lower[i + 1]);
    }
    return false;
}

void NurbsBasisEvaluator::reset() {
    lastParameter = noParameter;
    functions = {};
}

EvaluatedBasis& EvaluatedBasis::operator=(EvaluatedBasis other) noexcept {
    release();
    functions = other.release();
    return *this;
}

NurbsBasisFunc EvaluatedBasis::release() noexcept {
    evaluator.reset();
    sampleEvaluators.clear();
    return std::exchange(functions, {});
}

const NurbsBasisEvaluator& EvaluatedBasis::at(float u) const {
    evaluator.evaluate(u);
    return evaluator;
}

std::span<const NurbsBasisEvaluator> EvaluatedBasis::atEach(std::span<const float> parameters) const {
    // Evaluators that remain keep their values, so sampling the same parameters again computes
    // nothing.
    sampleEvaluators.resize(parameters.size(), evaluator);
    for (std::size_t i = 0; i < parameters.size(); ++i)
        sampleEvaluators[i].evaluate(parameters[i]);
    return sampleEvaluators;
}

} // namespace Mirath::Morphing
