/*
 * Makes each scene object with new and returns it in a SmartPtr. The arguments go straight to
 * constructors or setters; the one choice is in createLight, which turns a numeric code into a
 * class.
 */
#include "scene_import/scene_factory.h"

#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/light_source.h"
#include "ui/animation/skeleton/bone.h"

namespace Mirath::ModelImporter {

using EngineModel::Camera;
using EngineModel::LightSource;

SmartPtr<Camera> SceneFactoryDefault::createCamera(const Math::Matrix4f& world,
                                                   const Math::Matrix4f& projection) {
    // The camera gets its transformation and its projection before it is returned, so the caller
    // has nothing left to place.
    SmartPtr<Camera> camera(new Camera);
    camera->setWorldTransformation(world);
    camera->setProjection(projection);
    return camera;
}

SmartPtr<LightSource> SceneFactoryDefault::createLight(const uint32_t& type) {
    switch (type) {
    case LightType::Directional:
        return SmartPtr<LightSource>(new EngineModel::DirectionalLightSource);
    case LightType::Point:
        return SmartPtr<LightSource>(new EngineModel::PointLightSource);
    case LightType::Spot:
        return SmartPtr<LightSource>(new EngineModel::SpotLightSource);
    // Codes such as 0 or 4 come here, so a caller must test the pointer before it uses the light.
    default:
        return {};
    }
}

SmartPtr<UIEngine::Bone> SceneFactoryDefault::createBone(uint16_t id, const std::string& name) {
    return SmartPtr<UIEngine::Bone>(new UIEngine::Bone(id, name));
}

SmartPtr<SkeletalClip> SceneFactoryDefault::createSkeletalAnimationClip(const std::string& name,
                                                                        const System::Duration& duration) {
    return SmartPtr<SkeletalClip>(new SkeletalClip(name, duration));
}

SmartPtr<PoseClip> SceneFactoryDefault::createPoseAnimationClip(const std::string& name,
                                                                const System::Duration& duration) {
    return SmartPtr<PoseClip>(new PoseClip(name, duration));
}

} // namespace Mirath::ModelImporter
