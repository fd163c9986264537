#include "ui/geometry/glyphs/font_name_registry.h"

#include "core/runtime/fast_mutex.h"

#include <map>
#include <vector>

namespace Mirath::UIEngine {

namespace {

struct Names {
    Runtime::FastMutex mutex;
    std::vector<std::string> idToName; // from id 1 on
    std::map<std::string, int32_t> nameToId;
};

// Never destroyed: a render thread may still ask while the process exits.
Names& getNames() {
    static Names& names = *new Names;
    return names;
}

// Not `tolower`, which follows the locale that the Java VM sets.
std::string toLowerAscii(std::string name) {
    for (char& letter : name) {
        if (letter >= 'A' && letter <= 'Z')
            letter = char(letter - 'A' + 'a');
    }
    return name;
}

} // namespace

int32_t FontNameRegistry::getFontId(const std::string& name) {
    const std::string lowered = toLowerAscii(name);
    Names& names = getNames();
    const Runtime::LockGuard lock(names.mutex);
    if (const auto known = names.nameToId.find(lowered); known != names.nameToId.end())
        return known->second;
    names.idToName.push_back(lowered);
    return names.nameToId[lowered] = int32_t(names.idToName.size());
}

bool FontNameRegistry::getFontName(int32_t id, std::string& name) {
    Names& names = getNames();
    const Runtime::LockGuard lock(names.mutex);
    if (id < 1 || std::size_t(id) > names.idToName.size())
        return false;
    name = names.idToName[id - 1];
    return true;
}

} // namespace Mirath::UIEngine
