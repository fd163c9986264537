/*
 * Ties a parser to the adapters of the application's provider and listener, and runs loads on it.
 * The handle's body holds a reference to each adapter, so the parser's raw pointers stay good even
 * when the owners end first.
 */
#include "api/vi/scenes/scene_importer.h"

#include "api/vi/scenes/scene_adapters.h"
#include "scene_import/scene3d_binary_parser.h"

#include <memory>

namespace Qenx {

namespace {

// Gives back the one reference that `retainAdapter` took.
struct Unref {
    void operator()(Adapter* adapter) const noexcept { adapter->unref(); }
};

template <typename Kind>
using Retained = std::unique_ptr<Kind, Unref>;

template <typename Kind, typename Owner>
Retained<Kind> retainAdapter(Owner* owner) {
    // A null owner becomes a null adapter, which the parser receives as it is.
    if (owner == nullptr)
        return nullptr;
    Kind& adapter = owner->template getAdapter<Kind>(*owner);
    adapter.retain();
    return Retained<Kind>(&adapter);
}

struct ImporterBody final : Handle::Body {
    ImporterBody(SceneResourceProvider* providerOwner, SceneParserListener* listenerOwner)
        : Body(&deleteAs<ImporterBody>),
          provider(retainAdapter<SceneResourceProviderImpl>(providerOwner)),
          listener(retainAdapter<SceneParserListenerImpl>(listenerOwner)) {
        setNative(&parser);
    }

    // Both stand before `parser`, which takes their raw pointers: members are made in this order
    // and destroyed in reverse.
    const Retained<SceneResourceProviderImpl> provider;
    const Retained<SceneParserListenerImpl> listener;
    ModelImporter::Scene3DBinaryParser parser{provider.get(), listener.get()};
};

} // namespace

SceneImporter::SceneImporter(SceneResourceProvider* provider, SceneParserListener* listener)
    : Handle(new ImporterBody(provider, listener)) {}

void SceneImporter::load(const std::string& fileName) {
    // A call-back may delete this importer, whose proxy then stops keeping the listener.
    const Handle held = *this;
    // Reached through `held`, not `this`, which may be gone once call-backs run.
    auto& body = static_cast<ImporterBody&>(*held.getBody());
    const SmartPtr<Adapter> heldListener = body.listener ? body.listener->share<Adapter>() : nullptr;
    body.parser.parse(fileName);
}

} // namespace Qenx
