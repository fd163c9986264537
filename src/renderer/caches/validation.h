#pragma once

// The length of one validation of a render cache. The model object may change on another thread meanwhile, so
// the cache counts as valid from the start: a change made while it is read marks it invalid again. Without
// success it ends invalid.

#include <atomic>

namespace Mirath::GraphicsEngine {

class Validation {
public:
    explicit Validation(std::atomic<bool>& invalid) : invalid(invalid) { invalid = false; }
    ~Validation() {
        if (!successful)
            invalid = true;
    }
    Validation(const Validation&) = delete;
    Validation& operator=(const Validation&) = delete;

    void succeed() { successful = true; }

private:
    std::atomic<bool>& invalid;
    bool successful = false;
};

} // namespace Mirath::GraphicsEngine
