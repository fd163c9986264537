/*
 * Turns the animation records of a scene file into clips and hands them to the listener. A list
 * function walks the records and calls back into the reader for one kind of them. That reader has
 * the factory create a clip, adds the key frames in file order, completes the clip and only then
 * tells the listener, so a clip cut short is not passed on.
 */
#include "core/math/saturate.h"
#include "scene_import/binary/parser_data.h"

#include <algorithm>

namespace Mirath::ModelImporter {

using ParserData = Scene3DBinaryParser::ParserData;
using System::Duration;

namespace {

// The file has seconds, a clip whole milliseconds.
bool readDuration(Scene3DBinaryParser::Scene3DBinaryReader& reader, Duration& duration) {
    float seconds = 0;
    if (!reader.readFloat(seconds))
        return false;
    // Saturating first keeps a huge number of seconds within 64 bits, and the clamp then brings it
    // into the range of a duration. 1.5 seconds become 1500 milliseconds.
    duration = Duration::fromMilliseconds(std::clamp(Math::saturate<int64_t>(seconds * 1000.0F),
                                                     Duration::min().toMilliseconds(),
                                                     Duration::max().toMilliseconds()));
    return true;
}

} // namespace

bool ParserData::readAnimations(Tag recordTag, RecordReader readRecord) {
    uint64_t end = 0;
    if (!reader.readEnd(end) || isAt(end)) // it must not be empty
        return false;
    // Unlike a strict list, this one skips records with another tag, but it still has to end
    // exactly at `end`.
    return readChunks(end, [&](Tag tag) { return tag == recordTag ? (this->*readRecord)() : skipEntry(); }) &&
           isAt(end);
}

bool ParserData::readSkeletalAnimation() {
    std::string name;
    Duration duration;
    uint16_t boneCount = 0;
    uint32_t keyCount = 0;
    if (!reader.ignore<uint32_t>() || !reader.readString(name) || !readDuration(reader, duration) ||
        !reader.readU16(boneCount) || !reader.readU32(keyCount))
        return false;
    const SmartPtr<SkeletalClip> clip = parser.sceneFactory->createSkeletalAnimationClip(name, duration);
    // A clip without keys is valid. Its bone count must not reach `readSkeletalKeys`, where zero
    // keys would make the size check pass for a pose of any size.
    if (keyCount != 0 && !readSkeletalKeys(*clip, boneCount, keyCount))
        return false;
    clip->complete();
    tell(&SceneParserListener::onSkeletalAnimation, clip);
    return true;
}

bool ParserData::readSkeletalKeys(SkeletalClip& clip, std::size_t boneCount, uint32_t keyCount) {
    constexpr uint64_t bytesPerBone = 2 * sizeof(Math::Vector3f) + sizeof(Math::Quaternionf);
    // A bone takes 12 + 16 + 12 = 40 bytes, so 10 keys of 20 bones need 10 * (4 + 20 * 40) = 8040.
    if (!reader.has(keyCount * (sizeof(float) + boneCount * bytesPerBone)))
        return false;
    // The pose is sized once, and each key overwrites it. Within a key, the translations of all
    // bones come first, then all rotations, then all scales.
    UIEngine::BoneParams pose(boneCount);
    for (uint32_t key = 0; key < keyCount; ++key) {
        float time = 0;
        if (!reader.readFloat(time) || !reader.readAll(pose.translations) ||
            !reader.readAll(pose.rotations) || !reader.readAll(pose.scales))
            return false;
        clip.addKeyFrame(time, pose);
    }
    return true;
}

bool ParserData::readPoseAnimation() {
    std::string name;
    std::string targetName;
    Duration duration;
    uint32_t keyCount = 0;
    if (!reader.ignore<uint32_t>() || !reader.readString(name) || !reader.readString(targetName) ||
        !readDuration(reader, duration) || !reader.readU32(keyCount) ||
        !reader.has(uint64_t(keyCount) * 2 * sizeof(float)))
        return false;
    const SmartPtr<PoseClip> clip = parser.sceneFactory->createPoseAnimationClip(name, duration);
    for (uint32_t key = 0; key < keyCount; ++key) {
        float time = 0;
        float weight = 0;
        if (!reader.readFloat(time) || !reader.readFloat(weight))
            return false;
        clip->addKeyFrame(time, weight);
    }
    clip->complete();
    tell(&SceneParserListener::onPoseAnimation, targetName, clip);
    return true;
}

} // namespace Mirath::ModelImporter
