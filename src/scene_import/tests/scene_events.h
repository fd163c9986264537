/*
 * One object is provider, listener and owner of the parser, so a test needs nothing else. read
 * puts a stream under a fixed name and starts the parser, which asks getStream for it and then
 * calls the event methods; each of these adds its text to `lines` through note. Tests set
 * `declined` and `whenNodeStarts` beforehand to steer the answers. Some of the objects are kept
 * too, for checks that need more than the text shows.
 */
#pragma once

// Parses files from memory, and notes each event as a line of text.

#include "scene_import/scene3d_binary_parser.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/light_source.h"
#include "testing/engine/geometry_contents.h"
#include "testing/engine/memory_stream.h"
#include "testing/engine/scene_file.h"
#include "ui/animation/skeleton/bone.h"

#include <functional>
#include <map>
#include <set>
#include <sstream>

namespace Mirath::ModelImporter {

using Lines = std::vector<std::string>;
using zel_testing::scene_file::Bytes;

struct SceneEvents : SceneParserListener, ResourceProvider {
    const Lines& read(const Bytes& file) { return read(SmartPtr<System::Stream>(new MemoryStream(file))); }
    // The result refers to `lines`, so the next read changes it. The nodes, cameras and lights are
    // not cleared: after a second read, index 0 is still from the first.
    const Lines& read(const SmartPtr<System::Stream>& stream) {
        files["a.s3d"] = stream;
        lines.clear();
        parser.parse("a.s3d");
        return lines;
    }

    SmartPtr<EngineModel::Property> getTexture(const std::string&) override { return {}; }
    SmartPtr<System::Stream> getStream(const std::string& name) override {
        // The exchange leaves no reference in the map, so a test can see whether the parser lets
        // the stream go. A name that was not put in yields an empty pointer, as for a file that
        // can't be opened.
        return std::exchange(files[name], {});
    }

    void onCamera(const SmartPtr<EngineModel::Camera>& camera) override {
        cameras.push_back(camera);
        note("camera", camera->getTechnicName(), camera->getClearColor(),
             place(camera->getWorldTransformation()));
    }
    void onLight(const SmartPtr<EngineModel::LightSource>& light) override {
        lights.push_back(light);
        note("light", light->getName(), place(light->getWorldTransformation()), describe(*light));
    }
    bool onNodeStart(const std::string& name, const Math::Matrix4f& local) override {
        nodes.push_back(local);
        note("node", name, place(local));
        // Runs after the node is noted and before the answer is given, so a test can start another
        // parse in the middle of this one.
        whenNodeStarts();
        return !declined.contains(name);
    }
    void onNodeEnd() override { note("end"); }
    void onSkeleton(const SmartPtr<UIEngine::Bone>& root) override {
        skeleton = root;
        note("skeleton", describe(*root));
    }
    void onGeometry(const SmartPtr<EngineModel::Geometry>& made) override {
        geometry = made;
        note("geometry", describe(*made));
    }
    void onPoseTarget(const std::string& name, const SmartPtr<EngineModel::Geometry>& made) override {
        note("target", name, describe(*made));
    }
    bool onMaterialStart(const std::string& name) override {
        note("material", name);
        return !declined.contains(name);
    }
    void onTexture(int kind, const std::string& name) override { note("texture", kind, name); }
    // Color is printed with alpha last, so 0x11223344 appears as #22334411.
    void onColor(int kind, uint32_t argb) override { note("color", kind, Image::Color(argb)); }
    void onMaterialEnd() override { note("material end"); }
    void onSkeletalAnimation(const SmartPtr<SkeletalClip>& made) override {
        clip = made;
        note("skeletal", describe(*made));
    }
    void onPoseAnimation(const std::string& target, const SmartPtr<PoseClip>& made) override {
        note("pose", target, describe(*made));
    }
    void onError(const UIEngine::Exception& error) override {
        note("error", error.getAdditionalInformation());
    }

    // The parser is given `this` before the members below are constructed. That works because its
    // constructor just stores the two pointers.
    Scene3DBinaryParser parser{this, this};
    std::map<std::string, SmartPtr<System::Stream>> files; // each is handed out once
    std::set<std::string> declined;
    std::function<void()> whenNodeStarts = [] {};

    Lines lines;
    std::vector<Math::Matrix4f> nodes;
    std::vector<SmartPtr<EngineModel::Camera>> cameras;
    std::vector<SmartPtr<EngineModel::LightSource>> lights;
    SmartPtr<UIEngine::Bone> skeleton;
    SmartPtr<EngineModel::Geometry> geometry;
    SmartPtr<SkeletalClip> clip;

private:
    // Joins with single spaces. An empty first part gives a leading space, which the vertex
    // buffers in a geometry's text rely on.
    static std::string words(const auto& first, const auto&... more) {
        std::ostringstream text;
        text << first;
        ((text << ' ' << more), ...);
        return text.str();
    }
    void note(const auto&... parts) { lines.push_back(words(parts...)); }

    // Nests by way of describe: two vectors become "((1 2 3) (0 0 0))", and an empty list "()".
    template <typename T>
    static std::string list(const std::vector<T>& values) {
        std::string text;
        for (const T& value : values)
            text += (text.empty() ? "" : " ") + describe(value);
        return "(" + text + ")";
    }
    // The translation is in the last column of the first three rows; rotation and scale are left
    // out of the text.
    static std::string place(const Math::Matrix4f& m) { return list<float>({m(0, 3), m(1, 3), m(2, 3)}); }

    // Adding 0 turns a negative zero into a positive one, which would otherwise be printed as "-0"
    // and fail the comparison.
    static std::string describe(float value) { return words(value + 0.0F); }
    static std::string describe(const Math::Vector3f& v) { return list<float>({v.x, v.y, v.z}); }
    static std::string describe(const Math::Quaternionf& q) { return list<float>({q.x, q.y, q.z, q.w}); }
    static std::string describe(const UIEngine::BoneParams& pose) {
        return words(list(pose.translations), list(pose.rotations), list(pose.scales));
    }
    template <typename T>
    static std::string describe(const UIEngine::Animations::Clip<T>& made) {
        // A clip that was not completed says "open" in place of "ms", so the expected texts check
        // completion as well.
        std::string text =
            words(made.getName(), made.getDuration().toMilliseconds(), made.isCompleted() ? "ms" : "open");
        for (const auto& [time, value] : made.getKeyFrames())
            text += words(" at", time, describe(value));
        return text;
    }
    // Goes down the tree, with each child in brackets after its parent: "0 mast (0 1 0) [2 boom (2
    // 1 0)]".
    static std::string describe(const UIEngine::Bone& bone) {
        std::string text = words(bone.getId(), bone.getName(), place(bone.getBindPose()));
        for (std::size_t i = 0; i < bone.getBonesCount(); ++i)
            text += " [" + describe(*bone.getBone(i)) + "]";
        return text;
    }
    static std::string describe(const EngineModel::LightSource& light) {
        if (const auto* spot = dynamic_cast<const EngineModel::SpotLightSource*>(&light))
            return words("spot", describe(spot->getDirection()), spot->getCutoff(), spot->getExponent());
        if (const auto* point = dynamic_cast<const EngineModel::PointLightSource*>(&light))
            return words("point", point->getConstAttenuation(), point->getLinearAttenuation(),
                         point->getQuadAttenuation());
        // The cast to a reference throws std::bad_cast for a light that is none of the three
        // kinds, so it can't pass as directional.
        return words(
            "directional",
            describe(dynamic_cast<const EngineModel::DirectionalLightSource&>(light).getDirection()));
    }
    static std::string describe(const EngineModel::Geometry& made) {
        // Indexes are listed byte by byte, whatever their width: the 16-bit indexes 0, 1, 2 give
        // "(0 0 1 0 2 0)". They go through float because a uint8_t would be printed as a
        // character.
        const std::vector<uint8_t> indexBytes = zel_testing::getElements<uint8_t>(*made.getIndexBuffer());
        std::string text = words(made.getPrimitiveType(), made.getIndexBuffer()->getDataType(),
                                 list(std::vector<float>(indexBytes.begin(), indexBytes.end())));
        for (std::size_t i = 0; i < made.getBuffersCount(); ++i) {
            const std::string& name = made.getBufferName(i);
            text += words("", name, zel_testing::getVertexBuffer(made, name).getComponentsPerElement(),
                          list(zel_testing::getFloats(made, name)));
        }
        return text;
    }
};

} // namespace Mirath::ModelImporter
