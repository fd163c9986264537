#pragma once

// Where an importer gets its files. The application owns it; it is called on the thread that loads.

#include "api/base/readers/data_reader.h"

#include <jni.h>
#include <string>

namespace Qenx {

class SceneResourceProvider : public AdapterOwner {
public:
    virtual ~SceneResourceProvider() = default;

    // Null for none. The reader stays the application's; the end of the load closes it.
    virtual DataReader* getStream(const std::string& name) = 0;
    // No importer asks for this.
    virtual jobject getTexture(const std::string& name) = 0;
};

} // namespace Qenx
