/*
 * Connects geometry generators in both directions. Calls from layers reach the application's
 * generator through a bridge, which lends it a handle on the current geometry and turns its answer
 * into a shared pointer. Calls on a holder go straight to the engine's generator, and the result
 * is wrapped in a handle. The bridge is counted, so it can outlive the generator it forwards to.
 */
#include "api/vi/geometry_generator.h"

namespace Qenx {

namespace {

using SharedGeometry = SmartPtr<EngineModel::Geometry>;

SharedGeometry toShared(const Geometry* geometry) {
    if (geometry == nullptr)
        return {};
    return toNative<EngineModel::GeometryHolder>(*geometry);
}

// What layers hold in place of a generator of the application's. An orphan leaves their shapes as they are.
class GeometryGeneratorBridge final : public AdapterOf<GeometryGenerator>,
                                      public UIEngine::GeometryGenerator {
public:
    using AdapterOf::AdapterOf;

    // Counted, but not on the management list: the proxies of its layers keep the Java object.
    [[nodiscard]] SmartPtr<UIEngine::GeometryGenerator> retainShared() {
        retain();
        // The last copy of this pointer calls `release`, which gives back the count taken above
        // instead of deleting the bridge.
        return {static_cast<UIEngine::GeometryGenerator*>(this), &release};
    }

    SharedGeometry generate(float parameter, const SharedGeometry& current, float height,
                            float width) override {
        return ask(parameter, current, height, width);
    }
    SharedGeometry generate(float parameter, const SharedGeometry& current, float height, float width,
                            const Parameters& parameters) override {
        return ask(parameter, current, height, width, parameters);
    }
    bool isBelongsToGeometry(const Vector2f& point) override {
        // Stays false when the owner has ended and the callback does not run.
        bool belongs = false;
        callInsideFrame([&](Qenx::GeometryGenerator& owner) { belongs = owner.isBelongsToGeometry(point); });
        return belongs;
    }

private:
    // Casts down from the same base that `retainShared` cast up to; with two bases the addresses
    // may differ, so a cast through `void*` would not do.
    static void release(UIEngine::GeometryGenerator* bridge, void* /*argument*/) {
        static_cast<GeometryGeneratorBridge*>(bridge)->unref();
    }

    template <typename... Rest>
    SharedGeometry ask(float parameter, const SharedGeometry& current, const Rest&... rest) {
        // The answer for an owner that has ended: the shape stays as it is.
        SharedGeometry result = current;
        callInsideFrame([&](Qenx::GeometryGenerator& owner) {
            // A local handle, so the generator may use the pointer only during the call. An empty
            // current geometry is passed as null, not as an empty handle.
            Qenx::Geometry lent = toHandle(current);
            const Qenx::Geometry generated =
                owner.generate(parameter, lent.get() != nullptr ? &lent : nullptr, rest...);
            result = toShared(&generated);
        });
        return result;
    }
};

} // namespace

GeometryGenerator::GeometryGenerator() {
    // The handle's engine object is the bridge itself, so a layer given this generator calls back
    // into its virtual methods.
    setBody(new EngineBody<Native>(getAdapter<GeometryGeneratorBridge>(*this).retainShared()));
}

Geometry GeometryGeneratorHolder::generate(float param, Geometry* current, float height, float width) {
    return toHandle(getNative()->generate(param, toShared(current), height, width));
}

Geometry GeometryGeneratorHolder::generate(float param, Geometry* current, float height, float width,
                                           const GeneratorParameters& parameters) {
    return toHandle(getNative()->generate(param, toShared(current), height, width, parameters));
}

} // namespace Qenx
