/*
 * Fills a PoseClipMap from a Java map: readMap feeds entries to a processor, which looks up the
 * native clip behind the Java value and stores it under its key.
 */
#include "jni/animation/pose_clip_map.h"

#include "jni/java_lookup.h"
#include "jni/java_objects.h"
#include "jni/java_proxies.h"

namespace Qenx::JavaWrapper {

namespace {

constinit JavaClass clipClass("com/corvane/android/sdk/zel/animation/QEAnimationClip");

class PoseAnimationClipProcessor final : public JavaMapProcessor {
public:
    PoseAnimationClipProcessor(JNIEnv* env, PoseClipMap& clips) : env(env), clips(clips) {}

    void process(const std::string& key, jobject value) override {
        // try_emplace leaves a clip that clips already holds under this key in place, ahead of the
        // map's.
        clips.try_emplace(key,
                          *static_cast<Handle*>(getProxyAddress(env, value, clipClass, "Map value is null")));
    }

private:
    JNIEnv* const env;
    PoseClipMap& clips;
};

} // namespace

bool readPoseClips(JNIEnv* env, jobject map, PoseClipMap& clips) noexcept {
    PoseAnimationClipProcessor processor(env, clips);
    return readMap(env, map, processor);
}

} // namespace Qenx::JavaWrapper
