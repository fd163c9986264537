#pragma once

// Hears what a scene file holds, in the file's order, and makes of it what it likes. The application owns it;
// it is called on the thread that parses. No event marks the end of the file.

#include "core/math/matrix.h"
#include "scene_import/scene_factory.h"
#include "ui/base/exception.h"

#include <cstdint>
#include <string>

namespace Mirath::ModelImporter {

class SceneParserListener {
public:
    virtual ~SceneParserListener() = default;

    // Cameras and lights come placed in the world.
    virtual void onCamera(const SmartPtr<EngineModel::Camera>& camera) = 0;
    virtual void onLight(const SmartPtr<EngineModel::LightSource>& light) = 0;
    // A mesh is a node too, with the identity. False passes over the contents and the node's end.
    virtual bool onNodeStart(const std::string& name, const Math::Matrix4f& localTransform) = 0;
    virtual void onNodeEnd() = 0;
    // With its bind pose set up.
    virtual void onSkeleton(const SmartPtr<UIEngine::Bone>& root) = 0;
    virtual void onGeometry(const SmartPtr<EngineModel::Geometry>& geometry) = 0;
    virtual void onPoseTarget(const std::string& name, const SmartPtr<EngineModel::Geometry>& geometry) = 0;
    // Once for each mesh that uses it. False passes over its textures, its colours and its end.
    virtual bool onMaterialStart(const std::string& name) = 0;
    // The file gives the kinds no meaning: 0 to 3 for textures, 0 to 2 for colours.
    virtual void onTexture(int kind, const std::string& name) = 0;
    virtual void onColor(int kind, uint32_t argb) = 0;
    virtual void onMaterialEnd() = 0;
    // The clips are completed.
    virtual void onSkeletalAnimation(const SmartPtr<SkeletalClip>& clip) = 0;
    virtual void onPoseAnimation(const std::string& targetName, const SmartPtr<PoseClip>& clip) = 0;
    virtual void onError(const UIEngine::Exception& error) = 0;
};

} // namespace Mirath::ModelImporter
