#pragma once

// The body of a thread or of a posted task. Whoever hands it over keeps it until it has run.

namespace Mirath::Runtime {

class Runnable {
public:
    virtual ~Runnable() = default;
    virtual void run() = 0;
};

} // namespace Mirath::Runtime
