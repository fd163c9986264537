/*
 * Reads the tree of nodes, bones, cameras and lights. Open nodes keep their local transforms on a
 * stack, from which cameras and lights below them get their place in the world. Bones are linked
 * to their parents instead, and a skeleton reaches the listener as its root, once its children are
 * read. Nodes and bones recurse under a common depth limit. A node the listener declines is jumped
 * over with all that it holds.
 */
#include "scene_import/binary/parser_data.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/light_source.h"
#include "ui/animation/skeleton/bone.h"
#include "ui/visual_layers/cameras/projection.h"

#include <cmath>

namespace Mirath::ModelImporter {

using namespace EngineModel;
using Math::Matrix4f;
using Math::Vector3f;
using ParserData = Scene3DBinaryParser::ParserData;
using Reader = Scene3DBinaryParser::Scene3DBinaryReader;

namespace {

bool readTransform(Reader& reader, Matrix4f& transform) {
    UIEngine::BoneParams parts(1);
    if (!reader.readVector3(parts.translations[0]) || !reader.readQuaternion(parts.rotations[0]) ||
        !reader.readVector3(parts.scales[0]))
        return false;
    transform = Matrix4f::identity();
    applyBoneParams(transform, parts, 0);
    return true;
}

bool readProjection(Reader& reader, bool isLeftHanded, Matrix4f& projection) {
    float fovX = 0;
    float zNear = 0;
    float zFar = 0;
    float aspect = 0;
    if (!reader.readFloat(fovX) || !reader.readFloat(zNear) || !reader.readFloat(zFar) ||
        !reader.readFloat(aspect))
        return false;
    // The file has the horizontal angle, in radians, and the projection takes the vertical one.
    // For a quarter turn and an aspect of 2, tan(45°) / 2 = 0.5 gives about 0.927, or 53 degrees.
    const auto fovY = static_cast<float>(2 * std::atan(std::tan(fovX * 0.5) / aspect));
    projection = UIEngine::makePerspective(fovY, aspect, zNear, zFar);
    // A 1 in row 3, column 2 lets the clip-space w grow with positive z, so the camera looks along
    // that axis. The depth term changes its sign to match.
    if (isLeftHanded) {
        projection(2, 2) = -projection(2, 2);
        projection(3, 2) = 1;
    }
    return true;
}

// The file has it in the light's own space.
template <typename Light>
bool readDirection(Reader& reader, Light& light) {
    Vector3f local;
    if (!reader.readVector3(local))
        return false;
    // The world transformation has to be set before this is called. Only its upper 3 by 3 part is
    // used, because a direction must not be moved, and the result is normalized because a scale
    // would change its length.
    const Matrix4f& world = light.getWorldTransformation();
    const auto along = [&](std::size_t row) {
        return world(row, 0) * local.x + world(row, 1) * local.y + world(row, 2) * local.z;
    };
    light.setDirection(normalized(Vector3f(along(0), along(1), along(2))));
    return true;
}

// Three floats are passed over first; the next three are the constant, linear and quadratic
// factors, in that order.
bool readAttenuations(Reader& reader, PointLightSource& light) {
    Vector3f attenuations;
    if (!reader.ignore<Vector3f>() || !reader.readVector3(attenuations))
        return false;
    light.setConstAttenuation(attenuations.x);
    light.setLinearAttenuation(attenuations.y);
    light.setQuadAttenuation(attenuations.z);
    return true;
}

bool readCone(Reader& reader, SpotLightSource& light) {
    float cutoff = 0;
    float exponent = 0;
    if (!readDirection(reader, light) || !reader.readFloat(cutoff) || !reader.readFloat(exponent))
        return false;
    light.setCutoff(cutoff);
    light.setExponent(exponent);
    return true;
}

// `light` is what the factory makes of `type`.
bool readLightValues(Reader& reader, uint8_t type, LightSource& light) {
    if (type == LightType::Directional)
        return readDirection(reader, static_cast<DirectionalLightSource&>(light));
    if (type == LightType::Point)
        return readAttenuations(reader, static_cast<PointLightSource&>(light));
    // Any type that is neither directional nor point ends up here, so the cast holds only if the
    // factory makes no light for unknown types.
    return readCone(reader, static_cast<SpotLightSource&>(light));
}

} // namespace

bool ParserData::readObjects() {
    const auto readObject = [this](Tag tag) {
        switch (tag) {
        case Tag::Node:
            return readNode();
        case Tag::Bone:
            // A root bone starts at the number of open nodes, so both kinds count towards one
            // limit: below 10 nodes its depth is 10.
            return readBone(nullptr, transforms.size());
        case Tag::Camera:
            return readCamera();
        case Tag::Light:
            return readLight();
        default:
            return skipEntry();
        }
    };
    uint64_t end = 0;
    return reader.readEnd(end) && readChunks(end, readObject) && isAt(end);
}

bool ParserData::readObjectHead(ObjectHead& head) {
    return reader.readEnd(head.end) && reader.readU16(head.id) && reader.readString(head.name) &&
           readTransform(reader, head.local);
}

bool ParserData::readNode() {
    ObjectHead head;
    if (transforms.size() >= maxDepth || !readObjectHead(head))
        return false;
    // Declined, or without a listener: nothing has been pushed yet, so jumping to the end is
    // enough.
    if (!tell(&SceneParserListener::onNodeStart, head.name, head.local))
        return continueAt(head.end);
    transforms.push_back(head.local);
    // The result is kept rather than returned at once, so that the listener gets its end event and
    // the stack is popped even when a child fails.
    const bool isRead = readChunks(head.end, [this](Tag tag) { return readNodeChunk(tag); });
    tell(&SceneParserListener::onNodeEnd);
    transforms.pop_back();
    return isRead && isAt(head.end);
}

bool ParserData::readNodeChunk(Tag tag) {
    switch (tag) {
    case Tag::MeshList:
        return readStrictList(Tag::Mesh, &ParserData::readMesh);
    case Tag::AnimationList:
        return readSkeletalAnimations();
    case Tag::ObjectList:
        return readObjects();
    default:
        return skipEntry();
    }
}

bool ParserData::readBone(UIEngine::Bone* parent, std::size_t depth) {
    ObjectHead head;
    if (depth >= maxDepth || !readObjectHead(head))
        return false;
    const SmartPtr<UIEngine::Bone> bone = parser.sceneFactory->createBone(head.id, head.name);
    bone->setLocalTransform(head.local);
    if (parent != nullptr)
        parent->addBone(bone);

    const bool isRead = readChunks(head.end, [&](Tag tag) {
        // Only the length is consumed. The bones inside are then read by this same loop, up to the
        // end of the bone and not of the list.
        if (tag == Tag::ObjectList) // only a wrapper here: its records count as the bone's own
            return reader.ignore<uint32_t>();
        return tag == Tag::Bone ? readBone(bone.get(), depth + 1) : skipEntry();
    });
    // Only the root does this, and after the loop, when all the bones that were read below it are
    // attached.
    if (parent == nullptr) {
        bone->setupBindPose();
        tell(&SceneParserListener::onSkeleton, bone);
    }
    return isRead && isAt(head.end);
}

bool ParserData::readCamera() {
    ObjectHead head;
    uint32_t clearColor = 0;
    Matrix4f projection;
    if (!readObjectHead(head) || !reader.readU32(clearColor) ||
        !readProjection(reader, isLeftHanded, projection))
        return false;
    // The factory gets the world transform, since a camera is not attached to the node it lies in.
    const SmartPtr<Camera> camera =
        parser.sceneFactory->createCamera(getEnclosingTransform() * head.local, projection);
    camera->setTechnicName(head.name);
    camera->setClearColor(Image::Color(clearColor));
    tell(&SceneParserListener::onCamera, camera);
    return continueAt(head.end);
}

bool ParserData::readLight() {
    ObjectHead head;
    uint8_t type = 0;
    if (!readObjectHead(head) || !reader.ignore<uint8_t>() || !reader.readU8(type) ||
        !reader.ignore<std::array<uint32_t, 3>>())
        return false;
    const SmartPtr<LightSource> light = parser.sceneFactory->createLight(type);
    // A type the factory does not know is no damage; the record is skipped.
    if (!light)
        return continueAt(head.end);
    light->setName(head.name);
    // Must come before the values are read: `readDirection` turns the direction by this
    // transformation.
    light->setWorldTransformation(getEnclosingTransform() * head.local);
    if (!readLightValues(reader, type, *light))
        return false;
    tell(&SceneParserListener::onLight, light);
    return continueAt(head.end);
}

Matrix4f ParserData::getEnclosingTransform() const {
    Matrix4f result = Matrix4f::identity();
    // Goes from the innermost node outwards and multiplies from the left: for open nodes A, B, C
    // it forms C, then B * C, then A * B * C. Without open nodes the identity remains.
    for (auto node = transforms.rbegin(); node != transforms.rend(); ++node)
        result = *node * result;
    return result;
}

} // namespace Mirath::ModelImporter
