/*
 * Finds the dimension of a property whose kind is known only at run time. The property calls back
 * the `visit` of its own kind, which stores a number that was worked out at compile time from the
 * kind's template arguments.
 */
#include "api/render/properties/property.h"

#include "scene_model/properties/property_visitor.h"

namespace Qenx {

namespace {

namespace Math = Mirath::Math;

// The fallback for kinds that match neither specialisation below. A holder of `Vector<float, 3>`
// matches the first and gives 3.
template <typename Kind>
constexpr std::uint32_t dimensionOf = 0;
template <template <typename> typename Holder, typename T, std::size_t N>
constexpr std::uint32_t dimensionOf<Holder<Math::Vector<T, N>>> = N;
// Gives N itself, not the number of components.
template <template <typename> typename Holder, typename T, std::size_t N>
constexpr std::uint32_t dimensionOf<Holder<Math::Matrix<T, N>>> = N;

class PropertyVisitor final : public EngineModel::PropertyVisitor {
public:
#define QENX_VISIT(KIND)                                                                                     \
    void visit(EngineModel::KIND&) override {                                                                \
        dimension = dimensionOf<EngineModel::KIND>;                                                          \
    }
    // Makes one override for each kind in the engine's list, so a kind added there needs no change
    // here.
    ZEL_PROPERTY_KINDS(QENX_VISIT)
#undef QENX_VISIT

    std::uint32_t dimension = 0;
};

} // namespace

std::uint32_t getPropertyDimension(const Handle& handle) {
    PropertyVisitor visitor;
    requireNative<EngineModel::Property>(handle).accept(visitor);
    return visitor.dimension;
}

} // namespace Qenx
