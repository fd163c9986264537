#pragma once

// The values of a basis at one parameter, kept until another is asked for, and the pairing of a basis with
// its evaluators. An evaluator does not own its basis and belongs to one thread at a time.

#include "ui/geometry/nurbs/nurbs_basis_func.h"

#include <array>
#include <utility>
#include <vector>

namespace Mirath::Morphing {

class NurbsBasisEvaluator {
public:
    explicit NurbsBasisEvaluator(const NurbsBasisFunc& served) : basis(&served) {}

    // Clamps `u` to [0, 1]. True when the values were there already.
    bool evaluate(float u);
    // Must follow every change of the basis.
    void reset();

    // Empty for an invalid basis and before the first evaluation.
    [[nodiscard]] BasisRange range() const { return functions; }
    // Both take an index inside `range`. A derivative has the order for its factor, not the degree.
    [[nodiscard]] float value(std::size_t index) const { return values[index - functions.first]; }
    [[nodiscard]] float derivative(std::size_t index) const { return derivatives[index - functions.first]; }

private:
    static constexpr float noParameter = -1;

    const NurbsBasisFunc* basis;
    float lastParameter = noParameter;
    BasisRange functions;
    std::array<float, maxOrder> values{};
    std::array<float, maxOrder> derivatives{};
};

// A basis with its evaluators. However it is copied, moved or assigned, they serve this object's own basis
// afterwards and remember nothing.
class EvaluatedBasis {
public:
    EvaluatedBasis() = default;
    EvaluatedBasis(NurbsBasisFunc basis) : functions(std::move(basis)) {}
    EvaluatedBasis(const EvaluatedBasis& other) : functions(other.functions) {}
    EvaluatedBasis(EvaluatedBasis&& other) noexcept : functions(other.release()) {}
    EvaluatedBasis& operator=(EvaluatedBasis other) noexcept;

    [[nodiscard]] const NurbsBasisFunc& basis() const { return functions; }

    // Both results last until the next call of the same function.
    [[nodiscard]] const NurbsBasisEvaluator& at(float u) const;
    [[nodiscard]] std::span<const NurbsBasisEvaluator> atEach(std::span<const float> parameters) const;

private:
    NurbsBasisFunc release() noexcept;

    NurbsBasisFunc functions;
    mutable NurbsBasisEvaluator evaluator{functions};
    mutable std::vector<NurbsBasisEvaluator> sampleEvaluators;
};

} // namespace Mirath::Morphing
