#pragma once

// A place for platforms that bring a task scheduler of their own; the engine has none.

namespace Mirath::Runtime {

class TaskManager {
public:
    virtual ~TaskManager() = default;
};

} // namespace Mirath::Runtime
