#pragma once

// One walk through one binary scene file: a function for each kind of record, and what they remember. It
// lives on the stack of `parse`, so that a listener may have the same parser read another file meanwhile.
//
// A file is a header of 64 bytes and then chunks, each a tag of 16 bits, a length of 32 and a payload. Each
// `read…` begins behind its record's tag, unless it says otherwise, and gives false when the reading has to
// end.

#include "scene_import/binary/scene3d_binary_reader.h"

#include <array>
#include <optional>

namespace Mirath::ModelImporter {

class Scene3DBinaryParser::ParserData {
public:
    ParserData(Scene3DBinaryParser& parser, const SmartPtr<System::Stream>& stream)
        : parser(parser), reader(stream) {}

    void readFile(const std::string& fileName);

private:
    enum class Tag : uint16_t {
        SceneColor = 0x1000,
        MaterialList = 0x1001,
        Material = 0x1002,
        ObjectList = 0x1003,
        Node = 0x1004,
        Bone = 0x1005,
        Camera = 0x1006,
        Light = 0x1007,
        MeshList = 0x1008,
        Mesh = 0x1009,
        AnimationList = 0x100A,
        SkeletalAnimation = 0x100B,
        PoseTargetList = 0x100C,
        PoseTarget = 0x100D,
        PoseAnimation = 0x100E,
    };

    struct MaterialHolder {
        std::string name;
        std::array<std::vector<std::string>, 4> textures; // by kind
        std::array<std::optional<uint32_t>, 3> colors;
    };

    // What nodes, bones, cameras and lights begin with.
    struct ObjectHead {
        uint64_t end = 0;
        uint16_t id = 0; // only a bone's means something
        std::string name;
        Math::Matrix4f local;
    };

    using RecordReader = bool (ParserData::*)();

    // Of nodes and bones together: reading them recurses.
    static constexpr std::size_t maxDepth = 256;

    // parser_data.cpp: the file and its lists
    bool readHeader();
    bool readTopLevel();
    bool readSceneColor();
    bool skipEntry();
    bool readTag(Tag& tag);
    // A list of only these records, to its very end.
    bool readStrictList(Tag recordTag, RecordReader readRecord);
    // A tag that cannot be read is no failure here: the caller holds the position against `end`.
    template <typename ReadChunk>
    bool readChunks(uint64_t end, ReadChunk readChunk) {
        for (Tag tag{}; reader.getPosition() < end && readTag(tag);)
            if (!readChunk(tag))
                return false;
        return true;
    }
    [[nodiscard]] bool isAt(uint64_t position) const { return reader.getPosition() == position; }
    bool continueAt(uint64_t position);
    void reportError(const std::string& message);

    // Nothing, or false, without a listener.
    template <typename Result, typename... Parameters, typename... Arguments>
    Result tell(Result (SceneParserListener::*event)(Parameters...), const Arguments&... arguments) {
        SceneParserListener* const listener = parser.getListener();
        return listener != nullptr ? (listener->*event)(arguments...) : Result();
    }

    // parser_data_objects.cpp
    bool readObjects();
    bool readObjectHead(ObjectHead& head);
    bool readNode();
    bool readNodeChunk(Tag tag);
    bool readBone(UIEngine::Bone* parent, std::size_t depth);
    bool readCamera();
    bool readLight();
    [[nodiscard]] Math::Matrix4f getEnclosingTransform() const;

    // parser_data_meshes.cpp
    bool readMaterial();
    bool readMaterialProperty(MaterialHolder& material);
    bool applyMaterial(std::size_t index);
    bool readMesh();
    bool readMeshChunk(Tag tag);
    bool readPoseTargets() { return readStrictList(Tag::PoseTarget, &ParserData::readPoseTarget); }
    bool readPoseTarget();

    // parser_data_animations.cpp
    bool readAnimations(Tag recordTag, RecordReader readRecord);
    bool readSkeletalAnimations() {
        return readAnimations(Tag::SkeletalAnimation, &ParserData::readSkeletalAnimation);
    }
    bool readSkeletalAnimation();
    bool readSkeletalKeys(SkeletalClip& clip, std::size_t boneCount, uint32_t keyCount);
    bool readPoseAnimations() { return readAnimations(Tag::PoseAnimation, &ParserData::readPoseAnimation); }
    bool readPoseAnimation();

    Scene3DBinaryParser& parser;
    Scene3DBinaryReader reader;
    bool isLeftHanded = false;
    bool hasReportedError = false;
    std::vector<MaterialHolder> materials;  // a mesh names its index
    std::vector<Math::Matrix4f> transforms; // of the open nodes, the outermost first
};

} // namespace Mirath::ModelImporter
