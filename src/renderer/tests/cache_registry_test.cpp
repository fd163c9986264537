/*
 * Checks when the render caches of models die, using a texture per cache as the witness that
 * glIsTexture can question. Releasing a model, on whichever thread, only marks its cache as dead;
 * the texture goes when killDeadCaches runs on the render thread, or with the renderer for caches
 * it owns. Caches of the shared kind outlive a renderer and wait for frames that may still use
 * them. Other tests cover replaced, failed and overwritten caches, and the last two race releases
 * against drawing and against the renderer's end.
 */
#include "renderer/caches/cache_registry.h"

#include "platform/gles/call_capture.h"
#include "platform/log/log_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/model_cache.h"
#include "testing/engine/render_window.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <random>
#include <stdexcept>
#include <thread>

using namespace Mirath::GraphicsEngine;
using Mirath::EngineModel::Cache;
using Mirath::EngineModel::CacheSlot;
using Mirath::System::SmartPtr;
using platform::GlCall;

namespace {

// The least that has a render cache: one texture.
struct Model {
    const SmartPtr<Cache>& getCache() const { return slot.get(); }
    void setCache(const SmartPtr<Cache>& cache) { slot.set(cache); }

    CacheSlot slot;
    // Makes validation throw after the texture has been made, which leaves a cache that is invalid
    // but still owns something to delete.
    bool broken = false;
};

struct TestCache : ModelCache<Model> {
    using ModelCache::ModelCache;

    void validate(RenderOpenGL& render) override {
        validateWith(render, [this] {
            // A validation that failed has already made the texture, so the retry must reuse it.
            // Generating another would lose the first name and leak it.
            if (texture == 0) {
                glGenTextures(1, &texture);
                glBindTexture(GL_TEXTURE_2D, texture); // which makes it a texture
            }
            if (model->broken)
                throw std::runtime_error("broken");
        });
    }
    void release(RenderOpenGL& render) override {
        ModelCache::release(render);
        render.deleteTextures(1, &texture);
    }

    GLuint texture = 0;
};

// Adds no data, so its objects have the layout of a TestCache but a virtual table of their own.
struct OtherTestCache final : TestCache {
    using TestCache::TestCache;
};

// Being a separate type lets CacheOf give it the shared cache kind while it behaves like Model
// otherwise.
struct SharedModel : Model {};

class CacheRegistryTest : public testing::Test {
protected:
    CacheRegistryTest() { chooseGlLibrary(zel_testing::GlLibrary::Recording); }

    RenderWindow window;
};

} // namespace

namespace Mirath::GraphicsEngine {
// These specializations must precede the tests, because createCache and obtainCache would
// otherwise instantiate the primary template for the models first.
template <>
struct CacheOf<Model> : CacheKind<TestCache> {};
template <>
struct CacheOf<SharedModel> : SharedCacheKind<TestCache> {};
} // namespace Mirath::GraphicsEngine

// Adds 8 models in each of 60 frames and releases a third of all that are left, so caches of very
// different ages die together. The first frame releases 8 / 3 = 2 and keeps 6, the second releases
// 14 / 3 = 4 and keeps 10.
TEST_F(CacheRegistryTest, deletesWhatWasReleasedAtTheNextFrameAndNothingElse) {
    struct Entry {
        std::unique_ptr<Model> model;
        GLuint texture;
    };
    std::vector<Entry> entries;
    std::mt19937 random(7);

    for (int frame = 0; frame < 60; ++frame) {
        for (int i = 0; i < 8; ++i) {
            auto model = std::make_unique<Model>();
            const GLuint texture = createCache(*window.render, *model).texture;
            // Half of the caches are only created and never obtained; both sorts must be cleaned
            // up alike.
            if (random() % 2 == 0) { // the renderer meets it
                EXPECT_EQ(obtainCache(*window.render, *model).texture, texture);
            }
            entries.push_back({std::move(model), texture});
        }

        std::ranges::shuffle(entries, random);
        std::vector<GLuint> released;
        for (std::size_t i = entries.size() / 3; i > 0; --i) {
            released.push_back(entries.back().texture);
            // About half the models end on another thread, where no GL call could reach the
            // window's context, so the deletion has to wait for the render thread.
            if (random() % 2 == 0)
                entries.back().model.reset();
            else
                std::thread([&] { entries.back().model.reset(); }).join();
            entries.pop_back();
        }
        EXPECT_TRUE(std::ranges::all_of(released, glIsTexture));
        window.render->killDeadCaches();
        // Checked before the next frame creates textures, since GL may hand out deleted names
        // again.
        EXPECT_TRUE(std::ranges::none_of(released, glIsTexture));
        EXPECT_TRUE(
            std::ranges::all_of(entries, [](const Entry& entry) { return glIsTexture(entry.texture); }));
    }

    window.restartRender();
    // This loop has to finish before the next one starts: the new textures may get the old names,
    // and a mixed loop could then take a new texture for a surviving one.
    for (const Entry& entry : entries)
        EXPECT_FALSE(glIsTexture(entry.texture));
    for (const Entry& entry : entries)
        EXPECT_TRUE(glIsTexture(obtainCache(*window.render, *entry.model).texture));
}

TEST_F(CacheRegistryTest, leavesWhatIsSharedToTheNextRenderer) {
    SharedModel kept;
    auto dropped = std::make_unique<SharedModel>();
    const GLuint keptTexture = createCache(*window.render, kept).texture;
    const GLuint droppedTexture = createCache(*window.render, *dropped).texture;
    // The renderer goes first, so the model released next finds nobody to delete its texture. The
    // shared cache has to be kept until a later renderer clears it.
    window.render.reset();
    dropped.reset();
    EXPECT_TRUE(glIsTexture(droppedTexture));
    window.restartRender();
    window.render->killDeadCaches();
    EXPECT_FALSE(glIsTexture(droppedTexture));
    EXPECT_TRUE(glIsTexture(keptTexture));
    // The kept model continues with the very same texture, so nothing was built again for the new
    // renderer.
    EXPECT_EQ(obtainCache(*window.render, kept).texture, keptTexture);
}

TEST_F(CacheRegistryTest, keepsWhatAFrameOfAnotherRendererMayUse) {
    RenderOpenGL other(window.provider);
    other.initInContext();
    CacheRegistry& shared = *window.render->getSharedCaches();
    auto model = std::make_unique<SharedModel>();
    const GLuint texture = createCache(*window.render, *model).texture;
    (void)shared.beginFrame(other);
    model.reset();
    (void)shared.beginFrame(*window.render);
    window.render->killDeadCaches();
    EXPECT_TRUE(glIsTexture(texture));
    // Only the end of that frame frees the cache. The same two calls that kept the texture before
    // must delete it now.
    shared.endFrame(other);
    (void)shared.beginFrame(*window.render);
    window.render->killDeadCaches();
    EXPECT_FALSE(glIsTexture(texture));
}

// Creating a cache for a model that has one replaces it. The first texture must die although the
// model lives on.
TEST_F(CacheRegistryTest, letsGoOfAReplacedCache) {
    Model model;
    const GLuint first = createCache(*window.render, model).texture;
    const GLuint second = createCache(*window.render, model).texture;
    window.render->killDeadCaches();
    EXPECT_FALSE(glIsTexture(first));
    EXPECT_TRUE(glIsTexture(second));
    EXPECT_EQ(obtainCache(*window.render, model).texture, second);
}

// Else all surfaces would record their command lists again whenever one has ended.
TEST_F(CacheRegistryTest, recallsNothingForTheCacheOfARendererThatIsGone) {
    Model model;
    createCache(*window.render, model);
    window.restartRender();
    // The count is static and shared by all tests in the process, so only differences are
    // compared. It is read after the restart to leave out whatever that added.
    const std::uint64_t count = CacheRegistry::getRecallCount();
    obtainCache(*window.render, model);
    EXPECT_EQ(CacheRegistry::getRecallCount(), count);
    // Here the replaced cache belongs to the current renderer, and command lists may name it, so
    // exactly one recall is due.
    createCache(*window.render, model);
    EXPECT_EQ(CacheRegistry::getRecallCount(), count + 1);
}

TEST_F(CacheRegistryTest, keepsACacheThatCouldNotBeValidated) {
    Model model;
    model.broken = true;
    EXPECT_THROW(createCache(*window.render, model), std::runtime_error);
    // The model kept its cache although creation threw. Obtaining it returns the invalid cache
    // instead of validating again, which would throw once more.
    TestCache& cache = obtainCache(*window.render, model);
    EXPECT_FALSE(cache.isValid());
    const GLuint texture = cache.texture;

    model.broken = false;
    cache.validate(*window.render);
    EXPECT_EQ(cache.texture, texture);
    // The cache must be known to the renderer despite its failed start, or the texture would
    // outlive it.
    window.render.reset();
    EXPECT_FALSE(glIsTexture(texture));
}

TEST_F(CacheRegistryTest, tellsOfCachesThatWereWrittenOver) {
    auto model = std::make_unique<Model>();
    Model otherModel;
    const OtherTestCache other(*window.render, otherModel);
    TestCache& cache = createCache(*window.render, *model);
    const GLuint texture = cache.texture;
    // Copies one pointer's worth of bytes, which holds the virtual table pointer in the usual
    // object layout. The texture name behind it stays intact, so the cache can still be released
    // and its texture checked.
    std::memcpy(static_cast<void*>(&cache), static_cast<const void*>(&other), sizeof(void*));

    const platform::LogCapture log;
    std::thread([&] { model.reset(); }).join();
    window.render->killDeadCaches();
    EXPECT_FALSE(glIsTexture(texture));
    EXPECT_EQ(std::ranges::count_if(log.records(),
                                    [](const platform::LogRecord& record) {
                                        return record.text.starts_with(
                                            "Memory corruption has beed occuired in killDeadCaches (thread "
                                            "specific). Bad vtable pointer: ");
                                    }),
              1);
}

// Four threads release 20 models per frame while the render thread clears caches, 50 * 20 = 1000
// in all. None may be lost, deleted twice or deleted on a releasing thread.
TEST(CacheRegistryThreads, releaseWhileFramesAreDrawn) {
    chooseGlLibrary(zel_testing::GlLibrary::Recording);
    RenderWindow window;
    platform::GlCallCapture capture;

    constexpr int frames = 50;
    constexpr int modelsPerFrame = 20;
    for (int frame = 0; frame < frames; ++frame) {
        std::vector<std::unique_ptr<Model>> models(modelsPerFrame);
        for (auto& model : models) {
            model = std::make_unique<Model>();
            createCache(*window.render, *model);
        }
        // Declared after the models, so the threads are joined before the vector goes. Each takes
        // its own elements, thread 1 the indices 1, 5, 9, 13 and 17, and so needs no lock.
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 4; ++thread) {
            threads.emplace_back([&models, thread] {
                for (std::size_t i = static_cast<std::size_t>(thread); i < models.size(); i += 4)
                    models[i].reset();
            });
        }
        window.render->killDeadCaches(); // some are released by now
    }
    // Every releasing thread has been joined by now, so this call collects whatever the ones
    // inside the loop came too early for.
    window.render->killDeadCaches();
    EXPECT_EQ(window.render->getOwnCaches()->getLiveCount(), 0U);

    std::size_t deleted = 0;
    for (const GlCall& call : capture.take()) {
        if (!call.is("glDeleteTextures"))
            continue;
        ++deleted;
        EXPECT_EQ(call.thread, std::this_thread::get_id());
    }
    EXPECT_EQ(deleted, frames * modelsPerFrame);
}

// Has no expectations of its own: it fails by crashing or hanging when a model and the renderer
// both let go of a cache at once. The thread is joined at the end of each round, before its models
// go.
TEST(CacheRegistryThreads, releaseWhileTheRendererIsDestroyed) {
    RenderWindow window;
    for (int round = 0; round < 30; ++round) {
        std::vector<std::unique_ptr<Model>> models(200);
        for (auto& model : models) {
            model = std::make_unique<Model>();
            createCache(*window.render, *model);
        }
        const std::jthread thread([&models] { models.clear(); });
        window.restartRender();
    }
}
