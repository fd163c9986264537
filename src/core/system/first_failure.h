#pragma once

// For a batch of tasks or listeners, of which one that throws must not cost the others their turn. A local
// object.

#include <exception>

namespace Mirath::System {

class FirstFailure {
public:
    template <typename Step>
    void run(Step step) {
        try {
            step();
        } catch (...) {
            if (!failure)
                failure = std::current_exception();
        }
    }

    void rethrow() const {
        if (failure)
            std::rethrow_exception(failure);
    }

private:
    std::exception_ptr failure;
};

} // namespace Mirath::System
