/*
 * Separates what to build from how it is built: a parser passes plain values to SceneFactory, and
 * SceneFactoryDefault answers with the engine's own classes. Lights go by the codes of LightType.
 * Animations come as two instances of one clip template, with BoneParams as the key value for
 * skeletons and a single float for poses.
 */
#pragma once

// Makes the objects whose kind a record of a scene file decides. Each parser owns one; it has no state.

#include "core/math/matrix.h"
#include "scene_model/fwd.h"
#include "ui/animation/descriptions/clip.h"
#include "ui/animation/skeleton/bone_params.h"

#include <cstdint>
#include <string>

namespace Mirath::ModelImporter {

using System::SmartPtr;

using SkeletalClip = UIEngine::Animations::Clip<UIEngine::BoneParams>;
using PoseClip = UIEngine::Animations::Clip<float>;

// The enum is unscoped and has a fixed type, so a uint32_t can be compared with it without a cast,
// while the struct keeps the names apart. createLight switches on these values: 2, for one, gives
// a PointLightSource.
struct LightType {
    enum Code : uint32_t { Directional = 1, Point = 2, Spot = 3 };
};

class SceneFactory {
public:
    // SceneParserBase keeps its SceneFactoryDefault as a SmartPtr<SceneFactory>, so it may be
    // deleted through this base.
    virtual ~SceneFactory() = default;

    [[nodiscard]] virtual SmartPtr<EngineModel::Camera> createCamera(const Math::Matrix4f& world,
                                                                     const Math::Matrix4f& projection) = 0;
    // An empty pointer for what is no LightType.
    [[nodiscard]] virtual SmartPtr<EngineModel::LightSource> createLight(const uint32_t& type) = 0;
    [[nodiscard]] virtual SmartPtr<UIEngine::Bone> createBone(uint16_t id, const std::string& name) = 0;
    // The clips are open, and without keys.
    [[nodiscard]] virtual SmartPtr<SkeletalClip>
    createSkeletalAnimationClip(const std::string& name, const System::Duration& duration) = 0;
    [[nodiscard]] virtual SmartPtr<PoseClip> createPoseAnimationClip(const std::string& name,
                                                                     const System::Duration& duration) = 0;
};

class SceneFactoryDefault : public SceneFactory {
public:
    SmartPtr<EngineModel::Camera> createCamera(const Math::Matrix4f& world,
                                               const Math::Matrix4f& projection) override;
    SmartPtr<EngineModel::LightSource> createLight(const uint32_t& type) override;
    SmartPtr<UIEngine::Bone> createBone(uint16_t id, const std::string& name) override;
    SmartPtr<SkeletalClip> createSkeletalAnimationClip(const std::string& name,
                                                       const System::Duration& duration) override;
    SmartPtr<PoseClip> createPoseAnimationClip(const std::string& name,
                                               const System::Duration& duration) override;
};

} // namespace Mirath::ModelImporter
