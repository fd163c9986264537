#pragma once

// What the engine's parser calls in place of the application's provider and listener. Each is shared by all
// importers of its owner, and is called on the thread that loads. An orphan gives no file and takes no node.

#include "api/vi/scenes/scene_parser_listener.h"
#include "api/vi/scenes/scene_resource_provider.h"
#include "scene_import/resource_provider.h"
#include "scene_import/scene_parser_listener.h"

namespace Qenx {

namespace ModelImporter = Mirath::ModelImporter;

class SceneResourceProviderImpl final : public AdapterOf<SceneResourceProvider>,
                                        public ModelImporter::ResourceProvider {
public:
    using AdapterOf::AdapterOf;

    SmartPtr<EngineModel::Property> getTexture(const std::string&) override { return {}; }
    SmartPtr<Mirath::System::Stream> getStream(const std::string& name) override;
};

class SceneParserListenerImpl final : public AdapterOf<Qenx::SceneParserListener>,
                                      public ModelImporter::SceneParserListener {
public:
    using AdapterOf::AdapterOf;

    void onCamera(const SmartPtr<EngineModel::Camera>& camera) override;
    void onLight(const SmartPtr<EngineModel::LightSource>&) override {}
    bool onNodeStart(const std::string& name, const Matrix4f& localTransform) override;
    void onNodeEnd() override;
    void onSkeleton(const SmartPtr<UIEngine::Bone>& root) override;
    void onGeometry(const SmartPtr<EngineModel::Geometry>& geometry) override;
    void onPoseTarget(const std::string& name, const SmartPtr<EngineModel::Geometry>& geometry) override;
    bool onMaterialStart(const std::string& name) override;
    void onTexture(int kind, const std::string& name) override;
    void onColor(int kind, std::uint32_t argb) override;
    void onMaterialEnd() override;
    void onSkeletalAnimation(const SmartPtr<ModelImporter::SkeletalClip>& clip) override;
    void onPoseAnimation(const std::string& targetName,
                         const SmartPtr<ModelImporter::PoseClip>& clip) override;
    // The application's listener has no such event, so the error goes to the log.
    void onError(const UIEngine::Exception& error) override;

private:
    using Owner = Qenx::SceneParserListener;
};

} // namespace Qenx
