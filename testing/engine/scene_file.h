/*
 * Builds files from the inside out: field copies the bytes of a number, chunk puts a tag and a
 * length before its payload, and records nest by being passed as the payload of others. A chunk
 * measures its payload when it is made, so the content has to be complete by then. Nothing is
 * checked, which lets a test also write records that contradict themselves. wholeScene joins most
 * of these pieces into one large example.
 */
#pragma once

// Writes binary scene files for tests: each function gives the bytes of one field or record, and `+` joins
// them.

#include <cstdint>
#include <cstring>
#include <string>
#include <vector>

namespace zel_testing::scene_file {

// Has the constructors of the vector, and the brackets matter: Bytes(6) is six zero bytes, {1, 2,
// 3} is these three bytes.
struct Bytes : std::vector<uint8_t> {
    using vector::vector;
    Bytes& operator+=(const Bytes& more) {
        insert(end(), more.begin(), more.end());
        return *this;
    }
    friend Bytes operator+(Bytes first, const Bytes& second) { return first += second; }
};

// Writes in the byte order of the machine, and as many bytes as T has. That is why the functions
// below convert to a fixed width first: on a little-endian machine u16(0x1234) gives 0x34, 0x12.
template <typename T>
Bytes field(T value) {
    Bytes bytes(sizeof value);
    std::memcpy(bytes.data(), &value, sizeof value);
    return bytes;
}
inline Bytes u8(unsigned value) {
    return field(uint8_t(value));
}
// Higher bits are dropped: 0x10001 is written as 1.
inline Bytes u16(std::size_t value) {
    return field(uint16_t(value));
}
inline Bytes u32(std::size_t value) {
    return field(uint32_t(value));
}
inline Bytes floats(const std::vector<float>& values) {
    Bytes bytes;
    for (const float value : values)
        bytes += field(value);
    return bytes;
}
// The length counts bytes, and no zero follows the text: "ab" takes four bytes in all.
inline Bytes text(const std::string& value) {
    return u16(value.size()) + Bytes(value.begin(), value.end());
}
// The length covers the payload alone, not the six bytes of tag and length before it: a payload of
// 3 bytes makes a chunk of 9.
inline Bytes chunk(unsigned tag, const Bytes& payload) {
    return u16(tag) + u32(payload.size()) + payload;
}

// 64 bytes in all: 14 of the signature, 17 zeros, two numbers of 4 bytes, the flag and 24 zeros.
inline Bytes header(bool isLeftHanded = false) {
    const std::string signature = "SCENE3D.binary";
    return Bytes(signature.begin(), signature.end()) + Bytes(17) + u32(1) + u32(0) + u8(isLeftHanded) +
           Bytes(24);
}

// The defaults change nothing: no shift, the unit quaternion with its real part last, and scale 1.
struct Transform {
    std::vector<float> translation{0, 0, 0};
    std::vector<float> rotation{0, 0, 0, 1};
    std::vector<float> scale{1, 1, 1};
};

// The records other than bones leave the id at 0. With complete lists the head takes 44 bytes and
// the name.
inline Bytes objectHead(const std::string& name, const Transform& place, unsigned id = 0) {
    return u16(id) + text(name) + floats(place.translation) + floats(place.rotation) + floats(place.scale);
}

// Triangles with indices of 16 bits. `streams` is what follows the positions; without it, none does.
inline Bytes geometry(const std::vector<uint16_t>& indices, const std::vector<float>& positions,
                      const Bytes& streams = Bytes(6)) {
    Bytes bytes = u8(6) + u8(3) + u32(indices.size());
    for (const uint16_t index : indices)
        bytes += u16(index);
    // Three floats make a position, so nine of them are written as a count of 3.
    return bytes + u32(positions.size() / 3) + floats(positions) + streams;
}

inline Bytes materials(const Bytes& records) {
    return chunk(0x1001, records);
}
// The count is that of the list's entries, whatever they hold: an unknown chunk counts as a
// property, and two chunks joined by + would count as one.
inline Bytes material(const std::string& name, const std::vector<Bytes>& properties = {}) {
    Bytes bytes = text(name) + u16(properties.size());
    for (const Bytes& property : properties)
        bytes += property;
    return chunk(0x1002, bytes);
}
// Colours have tags from 1 on and textures from 4 on: color(1, ...) gets 2, texture(2, ...) gets
// 6. A colour of kind 3 would have the tag of the first texture.
inline Bytes color(unsigned kind, uint32_t argb) {
    return chunk(1 + kind, u32(argb));
}
inline Bytes texture(unsigned kind, const std::string& name) {
    return chunk(4 + kind, text(name));
}

inline Bytes objects(const Bytes& records) {
    return chunk(0x1003, records);
}
// The body lies within the node's own payload, after the head; that is how children, meshes and
// animations come to belong to it.
inline Bytes node(const std::string& name, const Transform& place = {}, const Bytes& body = {}) {
    return chunk(0x1004, objectHead(name, place) + body);
}
inline Bytes bone(unsigned id, const std::string& name, const Transform& place = {}, const Bytes& body = {}) {
    return chunk(0x1005, objectHead(name, place, id) + body);
}
// `values` are the horizontal field of view, near, far and the aspect.
inline Bytes camera(const std::string& name, const Transform& place, uint32_t clearColor,
                    const std::vector<float>& values) {
    return chunk(0x1006, objectHead(name, place) + u32(clearColor) + floats(values));
}
inline Bytes light(const std::string& name, const Transform& place, unsigned type,
                   const std::vector<float>& values) {
    // The values are written as they come, so the caller has to give as many as the type needs.
    return chunk(0x1007, objectHead(name, place) + u8(0) + u8(type) + Bytes(12) + floats(values));
}

inline Bytes meshes(const Bytes& records) {
    return chunk(0x1008, records);
}
// The block comes from geometry(); the body holds further chunks, such as pose targets and their
// animations.
inline Bytes mesh(const std::string& name, unsigned materialIndex, const Bytes& block,
                  const Bytes& body = {}) {
    return chunk(0x1009, text(name) + u16(materialIndex) + block + body);
}
inline Bytes poseTargets(const Bytes& records) {
    return chunk(0x100C, records);
}
// Laid out as a mesh without a body, with 0 in the place of the material's index.
inline Bytes poseTarget(const std::string& name, const Bytes& block) {
    return chunk(0x100D, text(name) + u16(0) + block);
}

inline Bytes animations(const Bytes& records) {
    return chunk(0x100A, records);
}
struct SkeletalKey {
    float time = 0;
    std::vector<Transform> bones;
};
inline Bytes skeletalAnimation(const std::string& name, float seconds, unsigned boneCount,
                               const std::vector<SkeletalKey>& keys) {
    // The number of bones is written as given and not compared with the keys; in a sound file each
    // key has that many.
    Bytes bytes = text(name) + field(seconds) + u16(boneCount) + u32(keys.size());
    for (const SkeletalKey& key : keys) {
        bytes += field(key.time);
        // A key is ordered by part, not by bone: first the translations of all bones, then the
        // rotations, then the scales. With two bones these are 6, 8 and 6 floats, 80 bytes after
        // the time.
        for (const auto part : {&Transform::translation, &Transform::rotation, &Transform::scale})
            for (const Transform& place : key.bones)
                bytes += floats(place.*part);
    }
    return chunk(0x100B, bytes);
}
// `keys` are times and weights in turn.
inline Bytes poseAnimation(const std::string& name, const std::string& target, float seconds,
                           const std::vector<float>& keys) {
    // Two numbers make a key, so a list of eight is written as a count of 4.
    return chunk(0x100E, text(name) + text(target) + field(seconds) + u32(keys.size() / 2) + floats(keys));
}

// Every kind of record and stream, with unknown chunks wherever they may stand. Its meshes "sail" and "flag"
// are the triangle (0, 0), (1, 0), (0, 1), in the node "ship" at (1, 2, 3).
inline Bytes wholeScene() {
    const Bytes unknown = chunk(0x7777, {1, 2, 3});
    const std::vector<float> corners{0, 0, 0, 1, 0, 0, 0, 1, 0};
    const auto vectors = [](float value) { return u8(1) + floats(std::vector<float>(9, value)); };
    // All lengths are for three corners: three sets of vectors, two sets of coordinates with 2 and
    // 1 floats to a corner, two sets of 32-bit colours, the second all zero, and two lists with
    // two floats to a corner. A mesh with another number of corners needs other lengths.
    const Bytes streams = vectors(1) + vectors(2) + vectors(3) +                                    //
                          u8(2) + u8(2) + floats({0, 0, 1, 0, 0, 1}) + u8(1) + floats({7, 8, 9}) +  //
                          u8(2) + u32(0x33FF0000) + u32(0xFF00FF00) + u32(0xFF0000FF) + Bytes(12) + //
                          u8(1) + u8(2) + floats({0, 1, 1, 2, 2, 0}) + floats({0.5, 0.5, 0.25, 0.75, 1, 0});
    // The target has positions but no indices. The times of its animation are 1, 0.5, 1.5 and 0.5:
    // out of order, and one of them twice.
    const Bytes poses =
        unknown + poseTargets(poseTarget("full", geometry({}, {0, 0, 1, 1, 0, 1, 0, 1, 1}))) +
        animations(unknown + poseAnimation("blow", "full", 0.0019F, {1, 4, 0.5, 2, 1.5, 9, 0.5, 3}));
    // The ids come in the order 0, 2, 1, and the children stand both directly in a bone and within
    // a chunk of objects.
    const Bytes skeleton =
        bone(0, "mast", {.translation = {0, 1, 0}},
             bone(2, "boom", {.translation = {2, 0, 0}}) + unknown + objects(bone(1, "gaff")));
    const Transform moved{{1, 2, 3}, {0, 0, 1, 0}, {4, 5, 6}};
    // The types 1 to 4, with lists of different lengths.
    const Bytes lights = light("sun", {}, 1, {0, 0, -2}) + light("unknown", {}, 4, {1}) +
                         light("lamp", {.translation = {1, 0, 0}}, 2, {9, 9, 9, 1, 2, 3, 9}) +
                         light("spot", {}, 3, {0, 3, 0, 30, 5});
    // The keys of "roll" are at 1 and then 0, and cover two bones where the skeleton has three.
    const Bytes ship =
        unknown +
        meshes(mesh("sail", 1, geometry({0, 1, 2}, corners, streams), poses) +
               mesh("flag", 0, geometry({2, 1, 0}, corners))) +
        animations(skeletalAnimation("roll", 2, 2, {{1, {{}, moved}}, {0, {moved, {}}}}) + unknown) +
        objects(skeleton + objects(node("unseen")) + node("boat", {.scale = {2, 2, 2}}) + lights);
    // The materials lie in two chunks, so the index 1 of "sail" means "cloth" when counted across
    // both. "cloth" has its texture of kind 2 and its colour of kind 1 twice, and the camera has a
    // fifth value after its four.
    return header() + chunk(0x1000, u32(0xFF102030) + u8(9)) + unknown + materials(material("plain")) +
           materials(material("cloth", {texture(2, "b.png"), color(1, 1), unknown, texture(0, "a.png"),
                                        texture(2, "c.png"), color(1, 0xFF00FF00), texture(3, "d.png"),
                                        color(0, 0x80402010)})) +
           objects(node("ship", {.translation = {1, 2, 3}}, ship) + unknown +
                   camera("eye", {.translation = {0, 0, 5}}, 0xFF336699, {1, 1, 100, 1, 9}));
}

} // namespace zel_testing::scene_file
