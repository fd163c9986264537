/*
 * Passes the parser's requests and events on to the application's provider or listener, turning
 * engine objects into the handles and plain values of the public interface. The forwards go
 * through `call`, whose lambda receives the owner. An answer comes back through a local captured
 * by reference, so the value it starts with is what the parser gets when there is no owner left to
 * ask. Errors take another way and end in the log.
 */
#include "api/vi/scenes/scene_adapters.h"

#include "api/base/log_failure.h"
#include "scene_model/nodes/camera.h"

namespace Qenx {

SmartPtr<Mirath::System::Stream> SceneResourceProviderImpl::getStream(const std::string& name) {
    // Stays empty, which means no file, when the lambda does not run.
    SmartPtr<Mirath::System::Stream> stream;
    call([&](SceneResourceProvider& provider) {
        stream = DataReader::getStream(provider.getStream(name), false);
    });
    return stream;
}

void SceneParserListenerImpl::onCamera(const SmartPtr<EngineModel::Camera>& camera) {
    const CameraInfo info{.name = camera->getTechnicName(),
                          .color = camera->getClearColor().getValue(),
                          .world = camera->getWorldTransformation(),
                          .projection = camera->getProjection()};
    // The listener gets a reference to a local that ends with this method, so it must copy what it
    // wants to keep.
    call([&](Owner& listener) { listener.onCamera(info); });
}

bool SceneParserListenerImpl::onNodeStart(const std::string& name, const Matrix4f& localTransform) {
    // An orphan thus refuses the node, and the parser passes over its contents and its end.
    bool isTaken = false;
    call([&](Owner& listener) { isTaken = listener.onNodeStart(name, localTransform); });
    return isTaken;
}

void SceneParserListenerImpl::onNodeEnd() {
    call([](Owner& listener) { listener.onNodeEnd(); });
}

void SceneParserListenerImpl::onSkeleton(const SmartPtr<UIEngine::Bone>& root) {
    // The handle is a temporary that ends with the call; a listener that keeps the skeleton needs
    // its own copy.
    call([&](Owner& listener) { listener.onSkeleton(Bone(makeHandle(root))); });
}

void SceneParserListenerImpl::onGeometry(const SmartPtr<EngineModel::Geometry>& geometry) {
    call([&](Owner& listener) { listener.onGeometry(toHandle(geometry)); });
}

void SceneParserListenerImpl::onPoseTarget(const std::string& name,
                                           const SmartPtr<EngineModel::Geometry>& geometry) {
    call([&](Owner& listener) { listener.onPoseTarget(name, toHandle(geometry)); });
}

bool SceneParserListenerImpl::onMaterialStart(const std::string& name) {
    // False for the same reason as in `onNodeStart`: without an owner the material is passed over.
    bool isTaken = false;
    call([&](Owner& listener) { isTaken = listener.onMaterialStart(name); });
    return isTaken;
}

void SceneParserListenerImpl::onTexture(int kind, const std::string& name) {
    call([&](Owner& listener) { listener.onTexture(kind, name); });
}

void SceneParserListenerImpl::onColor(int kind, std::uint32_t argb) {
    call([&](Owner& listener) { listener.onColor(kind, argb); });
}

void SceneParserListenerImpl::onMaterialEnd() {
    call([](Owner& listener) { listener.onMaterialEnd(); });
}

void SceneParserListenerImpl::onSkeletalAnimation(const SmartPtr<ModelImporter::SkeletalClip>& clip) {
    call([&](Owner& listener) { listener.onSkeletalAnimation(AnimationClip(makeHandle(clip))); });
}

void SceneParserListenerImpl::onPoseAnimation(const std::string& targetName,
                                              const SmartPtr<ModelImporter::PoseClip>& clip) {
    call([&](Owner& listener) { listener.onPoseAnimation(targetName, AnimationClip(makeHandle(clip))); });
}

void SceneParserListenerImpl::onError(const UIEngine::Exception& error) {
    // Returns normally, so with a listener the caller of the load sees no exception from here.
    logFailure("SceneImporter::load", error.what());
}

} // namespace Qenx
