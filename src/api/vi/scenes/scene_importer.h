#pragma once

// Reads scene files and tells a listener what they hold; it makes no layer itself. Its proxy owns it. A load
// runs whole on the calling thread, and one thread at a time may load.

#include "api/base/handle.h"

#include <string>

namespace Qenx {

class SceneParserListener;
class SceneResourceProvider;

class SceneImporter : public Handle {
public:
    // Both may be null, and may end before the importer does.
    SceneImporter(SceneResourceProvider* provider, SceneParserListener* listener);

    // The parser's errors are thrown without a listener, and logged with one.
    void load(const std::string& fileName);
};

} // namespace Qenx
