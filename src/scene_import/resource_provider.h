#pragma once

// Where a scene parser gets its files. The application owns it; it is called on the thread that parses.

#include "core/system/smart_ptr.h"
#include "core/system/stream.h"
#include "scene_model/fwd.h"

#include <string>

namespace Mirath::ModelImporter {

using System::SmartPtr;

class ResourceProvider {
public:
    virtual ~ResourceProvider() = default;

    // No parser asks for this: listeners hear the names of textures.
    [[nodiscard]] virtual SmartPtr<EngineModel::Property> getTexture(const std::string& name) = 0;
    // An empty pointer when it cannot be opened.
    [[nodiscard]] virtual SmartPtr<System::Stream> getStream(const std::string& name) = 0;
};

} // namespace Mirath::ModelImporter
