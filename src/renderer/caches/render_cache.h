#pragma once

// A render cache owns the OpenGL ES objects made from one scene-model object. The model object and a registry
// share it: the model marks it invalid and lets go of it on any thread; renderers validate, use and release
// it on their render threads, with their contexts current.

#include "core/system/smart_ptr.h"
#include "renderer/caches/cache_registry.h"
#include "scene_model/cache.h"

#include <atomic>
#include <cstdint>
#include <memory>

namespace Mirath::GraphicsEngine {

class GpuFence;
class RenderOpenGL;

// The renderer's view of a cache.
class RenderCacheImpl {
public:
    explicit RenderCacheImpl(RenderOpenGL& render);
    virtual ~RenderCacheImpl(); // never deletes GL objects

    RenderCacheImpl(const RenderCacheImpl&) = delete;
    RenderCacheImpl& operator=(const RenderCacheImpl&) = delete;

    // Makes the GL objects follow the model object, unless the cache is valid. When it throws, the cache
    // stays invalid and the next use tries again.
    virtual void validate(RenderOpenGL& render) = 0;
    virtual void invalidate() = 0;
    // The GL objects are gone or no longer this cache's: forgets their names without deleting them.
    virtual void forgetObjects() {}
    // Forgets the model object and deletes the GL objects.
    virtual void release(RenderOpenGL&) {}
    // Whose cache it is. Null once that registry has ended or has it back: the model object may keep it until
    // it gets another one.
    [[nodiscard]] const CacheRegistry* getHome() const {
        return orphaned || handedBack ? nullptr : registry.get();
    }
    // Before it is attached to its model object.
    void setHome(const System::SmartPtr<CacheRegistry>& home) { registry = home; }

    // Whenever a renderer looks the cache up.
    void meet(const RenderOpenGL& render) {
        if (user != &render && user.exchange(&render) != nullptr && !lent.exchange(true))
            onLent();
    }
    // Whether other renderers may use it as soon as it is filled.
    [[nodiscard]] virtual bool isMetByOthers() const { return registry->isShared(); }
    // Or was, and others have to come after the upload.
    [[nodiscard]] bool isBeingFilled() const { return filling != Filling::Done; }

    // Tells this cache from a later one at the same address.
    const std::uint64_t serial;

protected:
    // Gives the cache back to its registry, once. The last step of onDetach().
    void handBack(bool modelLivesOn);

    // A second renderer has met it.
    virtual void onLent() {}
    [[nodiscard]] bool isLent() const { return lent; }

    // While it is held, a model object that another thread destroys does not get past its cache's onDetach().
    [[nodiscard]] auto lockModel() const { return registry->lockModels(); }

    // The first step of onDetach() and of release(): `model` is the concrete cache's pointer to its model
    // object.
    template <typename Model>
    void forget(Model*& model) {
        const auto lock = lockModel();
        model = nullptr;
    }

private:
    friend class CacheRegistry;
    friend class FillTurn;

    enum class Filling : std::uint8_t {
        Done,
        Fenced,  // the GPU may still be busy with it
        Checked, // a renderer finds out in a moment what is to be done
        Running
    };

    System::SmartPtr<CacheRegistry> registry;
    std::atomic<bool> handedBack = false;
    std::atomic<bool> orphaned = false;
    std::atomic<Filling> filling = Filling::Done; // by all renderers that share it
    std::atomic<bool> lent = false;
    std::uint32_t registryIndex = 0; // in the registry's list of live caches
    std::atomic<const RenderOpenGL*> user = nullptr;
    std::unique_ptr<GpuFence> fence; // behind the last upload; for whoever has the turn
};

// Joins the renderer's view with the model's. `T` is EngineModel::Cache or a class derived from it.
template <typename T = EngineModel::Cache>
class RenderCacheMix : public RenderCacheImpl, public T {
public:
    using RenderCacheImpl::RenderCacheImpl;

    void invalidate() override { T::invalidate(); }
    // In this order: a cache counts as valid while it is filled.
    [[nodiscard]] bool isReady() const { return this->isValid() && !isBeingFilled(); }
    [[nodiscard]] const void* getOwner() const override { return getHome(); }

    // Concrete caches first forget their model object, then call this one.
    void onDetach() override { handBack(this->isReplaced()); }
};

// Names the cache class of a model class, for createCache and obtainCache. Beside each cache class:
//     template <>
//     struct CacheOf<EngineModel::ShaderProperty> : CacheKind<RenderShaderCache> {};
// Caches that can only be validated by whoever uses them say so with `false`.
template <typename Model>
struct CacheOf;

template <typename CacheClass, bool validated = true>
struct CacheKind {
    using Type = CacheClass;
    static constexpr bool isValidatedWhenCreated = validated;
    static constexpr bool isShared = false;
    static constexpr bool isOnlyOne = false;
};

// For objects that OpenGL ES shares between contexts: their cache serves all renderers.
template <typename CacheClass, bool validated = true>
struct SharedCacheKind : CacheKind<CacheClass, validated> {
    static constexpr bool isShared = true;
    static constexpr bool isOnlyOne = true;
};

// For objects that belong to the renderer that meets them first.
template <typename CacheClass>
struct ExclusiveCacheKind : CacheKind<CacheClass> {
    static constexpr bool isOnlyOne = true;
};

} // namespace Mirath::GraphicsEngine
