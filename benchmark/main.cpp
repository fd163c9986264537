// benchmark [GROUP...]: measures the named groups; without a name, the frames of a thousand rectangles.

#include "benchmark/group.h"
#include "platform/egl/driver_settings.h"

#include <cstdio>
#include <exception>
#include <vector>

using benchmark::Group;

static void listGroups(const std::string& unknown) {
    std::fprintf(stderr, "There is no group \"%s\". The groups are:\n", unknown.c_str());
    for (const auto& [name, group] : Group::getAll())
        std::fprintf(stderr, "  %-16s%s\n", name.c_str(), group->subject.c_str());
}

int main(int argc, char** argv) {
    std::vector<std::string> names(argv + 1, argv + argc);
    if (names.empty())
        names.emplace_back("frames");
    for (const std::string& name : names) {
        if (!Group::getAll().contains(name)) {
            listGroups(name);
            return 2;
        }
    }
    // Only with this vendor do surfaces ask for buffer ages and declare damage regions, as on a device.
    platform::DriverSettings driver;
    driver.glVendor = "Qualcomm";
    platform::setDriverSettings(driver);
    try {
        for (const std::string& name : names)
            Group::getAll().at(name)->run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
