#pragma once

namespace Mirath::Runtime {

// A place for platforms that bring a task scheduler of their own; the engine has none.
class TaskManager {
public:
    virtual ~TaskManager() = default;
};

} // namespace Mirath::Runtime
