#pragma once

// What the renderer asks of the application: shader sources and stored programs, drawing of its own, and the
// frames of a video. Java implements and owns the three classes; the engine holds their adapters, and calls
// on a render thread with the context current.

#include "api/base/adapter.h"
#include "renderer/opengl/render_data_provider.h"
#include "scene_model/textures/render_target.h"
#include "scene_model/textures/texture_2d_video_property.h"

#include <cstdint>
#include <jni.h>
#include <string>
#include <vector>

namespace Qenx {

// Several render threads may ask at the same time.
class IRenderDataProvider : public AdapterOwner {
public:
    virtual ~IRenderDataProvider() = default;

    virtual bool readShaderSource(const std::string& name, std::vector<char>& bytes) = 0;
    virtual bool readProgram(const std::string& firstKey, const std::string& secondKey,
                             std::vector<char>& bytes) = 0;
    virtual void writeProgram(const std::string& firstKey, const std::string& secondKey,
                              const std::vector<char>& bytes) = 0;
};

// The same in Java's byte arrays. Results are local references of the caller's, or null.
class QERenderDataProvider : public IRenderDataProvider {
public:
    // An empty source counts as none; an empty program is found.
    bool readShaderSource(const std::string& name, std::vector<char>& bytes) override;
    bool readProgram(const std::string& firstKey, const std::string& secondKey,
                     std::vector<char>& bytes) override;
    void writeProgram(const std::string& firstKey, const std::string& secondKey,
                      const std::vector<char>& bytes) override;

    virtual jbyteArray loadShaderData(const std::string& name) = 0;
    virtual jbyteArray loadProgram(const std::string& firstKey, const std::string& secondKey) = 0;
    virtual void saveProgram(const std::string& firstKey, const std::string& secondKey, jbyteArray data) = 0;

    // A source that the library carries itself.
    [[nodiscard]] static jbyteArray loadBuiltinShaderData(const std::string& name);
};

// What a renderer is made with. It serves the built-in sources first, and nothing else for a provider that is
// null or deleted. The provider's Java object lives as long as the result.
[[nodiscard]] Mirath::System::SmartPtr<Mirath::GraphicsEngine::RenderDataProvider>
toEngineProvider(IRenderDataProvider* provider);

class RenderInterfaceImpl;

// Draws with OpenGL ES into a layer's target.
class RenderInterface : public AdapterOwner {
public:
    virtual ~RenderInterface() = default;

    virtual bool needRedraw() { return false; }
    virtual void draw() {}
    virtual void init() {}
    virtual void release() {}

    // With a reference for the caller, who gives it back with `unref`. Null for null.
    [[nodiscard]] static RenderInterfaceImpl* getRenderInterfaceImpl(RenderInterface* renderer);
};

class RenderInterfaceImpl final : public AdapterOf<RenderInterface>,
                                  public Mirath::EngineModel::ExternalRenderInterface {
public:
    using AdapterOf::AdapterOf;

    bool needRedraw() override;
    void draw() override;
    void init() override;
    // Logs what the owner throws: the next renderer must get its turn.
    void release() override;

    void takeReference() override { retain(); }
    void dropReference() override { unref(); }
};

class SurfaceRendererImpl;

// Draws the frames of a video texture, which is bound as an external one meanwhile.
class SurfaceRenderer : public AdapterOwner {
public:
    virtual ~SurfaceRenderer() = default;

    virtual void onDraw(int textureId) = 0;
    virtual void onCreateTexture(int textureId) = 0;
    virtual void onDestroyTexture() = 0;

    // Without a reference for the caller: whoever keeps it takes one. Null for null.
    [[nodiscard]] static SurfaceRendererImpl* getSurfaceRendererImpl(SurfaceRenderer* renderer);
};

class SurfaceRendererImpl final : public AdapterOf<SurfaceRenderer>,
                                  public Mirath::EngineModel::ExternalVideoTextureUpdaterInterface {
public:
    using AdapterOf::AdapterOf;

    void onCreateTexture(std::uint32_t textureName) override;
    // Logs what the owner throws: this also runs while a renderer is destroyed.
    void onDestroyTexture() override;
    void onDraw(std::uint32_t textureName) override;

    void takeReference() override { retain(); }
    void dropReference() override { unref(); }
};

} // namespace Qenx
