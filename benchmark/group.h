#pragma once

// A group of measurements that can be asked for by name. Each has one file, which makes its Group as a
// global.

#include <map>
#include <string>

namespace benchmark {

class Group {
public:
    using Run = void (*)();

    Group(const std::string& name, const std::string& subject, Run run) : subject(subject), run(run) {
        getAll()[name] = this;
    }

    static std::map<std::string, const Group*>& getAll() {
        static std::map<std::string, const Group*> groups;
        return groups;
    }

    const std::string subject;
    const Run run;
};

} // namespace benchmark
