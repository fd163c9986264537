#pragma once

// Hears what a scene file holds, in the file's order. The application owns it; it is called on the thread
// that loads.

#include "api/animation/skeleton/animation_clip.h"
#include "api/animation/skeleton/bone.h"
#include "api/base/adapter.h"
#include "api/base/value_types.h"
#include "api/render/geometry/geometry.h"
#include "api/vi/offered.h"

#include <cstdint>
#include <string>

namespace Qenx {

struct CameraInfo {
    std::string name;        // the technic name
    std::uint32_t color = 0; // the clear colour
    Matrix4f world;
    Matrix4f projection;
};

class SceneParserListener : public AdapterOwner {
public:
    virtual ~SceneParserListener() = default;

    virtual void onCamera(const CameraInfo& camera) = 0;
    // False passes over the contents and the end, of a node as of a material.
    virtual bool onNodeStart(const std::string& name, const Matrix4f& localTransform) = 0;
    virtual void onNodeEnd() = 0;
    virtual bool onMaterialStart(const std::string& name) = 0;
    virtual void onTexture(int kind, const std::string& name) = 0;
    virtual void onColor(int kind, std::uint32_t argb) = 0;
    virtual void onMaterialEnd() = 0;
    virtual void onSkeleton(const Bone& root) = 0;
    virtual void onGeometry(const Geometry& geometry) = 0;
    virtual void onSkeletalAnimation(const AnimationClip& clip) = 0;
    virtual void onPoseTarget(const std::string& name, const Geometry& geometry) = 0;
    virtual void onPoseAnimation(const std::string& targetName, const AnimationClip& clip) = 0;
};

// The form that Java implements: the receiver owns each handle that it takes, and gets null for an empty one.
class SceneParserListenerBase : public SceneParserListener {
public:
    void onSkeleton(const Bone& root) final { onSkeleton(Offered(root).get()); }
    void onGeometry(const Geometry& geometry) final { onGeometry(Offered(geometry).get()); }
    void onSkeletalAnimation(const AnimationClip& clip) final { onSkeletalAnimation(Offered(clip).get()); }
    void onPoseTarget(const std::string& name, const Geometry& geometry) final {
        onPoseTarget(name, Offered(geometry).get());
    }
    void onPoseAnimation(const std::string& targetName, const AnimationClip& clip) final {
        onPoseAnimation(targetName, Offered(clip).get());
    }

    virtual void onSkeleton(Bone* root) = 0;
    virtual void onGeometry(Geometry* geometry) = 0;
    virtual void onSkeletalAnimation(AnimationClip* clip) = 0;
    virtual void onPoseTarget(const std::string& name, Geometry* geometry) = 0;
    virtual void onPoseAnimation(const std::string& targetName, AnimationClip* clip) = 0;
};

} // namespace Qenx
