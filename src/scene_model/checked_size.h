#pragma once

// Sizes computed from numbers that applications choose. One that cannot be represented throws
// std::length_error, as containers do, where a wrapped one would give a small block for large data.

#include <cstddef>
#include <stdexcept>

namespace Mirath::EngineModel {

[[nodiscard]] inline std::size_t multiplySizes(std::size_t a, std::size_t b) {
    std::size_t product = 0;
    if (__builtin_mul_overflow(a, b, &product))
        throw std::length_error("Size is too large");
    return product;
}

[[nodiscard]] inline std::size_t addSizes(std::size_t a, std::size_t b) {
    std::size_t sum = 0;
    if (__builtin_add_overflow(a, b, &sum))
        throw std::length_error("Size is too large");
    return sum;
}

} // namespace Mirath::EngineModel
