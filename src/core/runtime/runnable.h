#pragma once

namespace Mirath::Runtime {

// The body of a thread or of a posted task.
class Runnable {
public:
    virtual ~Runnable() = default;
    virtual void run() = 0;
};

} // namespace Mirath::Runtime
