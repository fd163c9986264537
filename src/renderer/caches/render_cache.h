#pragma once

// A render cache owns the OpenGL ES objects made from one scene-model object. The model object and the
// renderer's registry share it: the model marks it invalid and lets go of it on any thread, the renderer
// validates, uses and releases it on the render thread, with its context current.

#include "core/system/smart_ptr.h"
#include "renderer/caches/render_link.h"
#include "scene_model/cache.h"

#include <atomic>
#include <cstddef>
#include <cstdint>

namespace Mirath::GraphicsEngine {

class RenderOpenGL;

// The renderer's view of a cache.
class RenderCacheImpl {
public:
    explicit RenderCacheImpl(RenderOpenGL& render);
    virtual ~RenderCacheImpl() = default; // never deletes GL objects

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
    // Whether the renderer is gone. The model object may keep this cache until it gets another one: it may be
    // in use or in destruction on another thread while the renderer is destroyed.
    [[nodiscard]] bool isOrphaned() const { return orphaned; }

    // Tells this cache from a later one at the same address.
    const std::uint64_t serial;

protected:
    // Gives the cache back to its renderer, once. The last step of onDetach().
    void handBack(bool modelLivesOn);

    // While it is held, a model object that another thread destroys does not get past its cache's onDetach().
    [[nodiscard]] auto lockModel() const { return link->lock(); }

    // The first step of onDetach() and of release(): `model` is the concrete cache's pointer to its model
    // object.
    template <typename Model>
    void forget(Model*& model) {
        const auto lock = lockModel();
        model = nullptr;
    }

private:
    friend class CacheRegistry;
    friend class RenderLink;

    System::SmartPtr<RenderLink> link;
    bool handedBack = false; // guarded by the link
    std::atomic<bool> orphaned = false;
    std::atomic<bool> stillNamed = false; // by command lists, though its model object let go of it
    std::size_t registryIndex = 0;        // in the registry's list of live caches
    bool registered = false;              // false while a cache built elsewhere waits to be adopted
};

// Joins the renderer's view with the model's. `T` is EngineModel::Cache or a class derived from it.
template <typename T = EngineModel::Cache>
class RenderCacheMix : public RenderCacheImpl, public T {
public:
    using RenderCacheImpl::RenderCacheImpl;

    void invalidate() override { T::invalidate(); }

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
};

} // namespace Mirath::GraphicsEngine
