#pragma once

// What parsers of scene files have in common: where files come from, who makes the objects and who hears of
// them. A parser works on the thread that calls it, and owns neither its provider nor its listener.

#include "core/system/non_copyable.h"
#include "scene_import/resource_provider.h"
#include "scene_import/scene_parser_listener.h"

namespace Mirath::ModelImporter {

class SceneParserBase : private System::NonCopyable {
public:
    // Both may be null.
    SceneParserBase(ResourceProvider* resourceProvider, SceneParserListener* listener)
        : resourceProvider(resourceProvider), listener(listener) {}
    virtual ~SceneParserBase() = default;

    // Returns when the file is read, or as much of it as can be. What the provider, its stream or the
    // listener throw leaves it at once. The listener may call it again.
    virtual void parse(const std::string& fileName) = 0;

    void setListener(SceneParserListener* newListener) { listener = newListener; }
    [[nodiscard]] SceneParserListener* getListener() { return listener; }
    [[nodiscard]] const SceneParserListener* getListener() const { return listener; }

protected:
    // Throws when nobody listens.
    void reportError(const std::string& message) {
        if (listener == nullptr)
            throw UIEngine::Exception(message);
        listener->onError(UIEngine::Exception(message));
    }

    ResourceProvider* const resourceProvider;
    const SmartPtr<SceneFactory> sceneFactory{new SceneFactoryDefault};

private:
    SceneParserListener* listener;
};

} // namespace Mirath::ModelImporter
