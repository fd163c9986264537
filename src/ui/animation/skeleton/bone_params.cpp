/*
 * Builds and edits a pose whose rotations, translations and scales sit in three parallel arrays.
 * The three setters go through one template, which checks the index, lengthens the arrays and only
 * then writes. Growth fills new entries with the default of their kind, so a bone that was given
 * only a rotation reads as unmoved and unscaled.
 */
#include "ui/animation/skeleton/bone_params.h"

#include "ui/base/exception.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

namespace Mirath::UIEngine {

using Math::Quaternionf;
using Math::Vector3f;

void BoneParams::checkBoneId(std::int64_t id) {
    if (!isValidBoneId(id))
        throw std::out_of_range("Bone index " + std::to_string(id) + " is out of range");
}

BoneParams::BoneParams(std::size_t count) {
    resize(count);
}

BoneParams::BoneParams(std::vector<Quaternionf> rotations) : BoneParams(std::move(rotations), {}) {}

BoneParams::BoneParams(std::vector<Quaternionf> rotations, std::vector<Vector3f> translations)
    : BoneParams(std::move(rotations), std::move(translations), {}) {
    // `this->` is needed: the parameters hide the members and have been moved from by now.
    growTo(std::max(this->rotations.size(), this->translations.size()));
}

BoneParams::BoneParams(std::vector<Quaternionf> rotations, std::vector<Vector3f> translations,
                       std::vector<Vector3f> scales)
    : rotations(std::move(rotations)), translations(std::move(translations)), scales(std::move(scales)) {}

void BoneParams::resize(std::size_t count) {
    rotations.resize(count, defaultRotation);
    translations.resize(count, defaultTranslation);
    scales.resize(count, defaultScale);
}

// Unlike resize, this never shortens an array, so entries beyond `count` survive.
void BoneParams::growTo(std::size_t count) {
    rotations.resize(std::max(count, rotations.size()), defaultRotation);
    translations.resize(std::max(count, translations.size()), defaultTranslation);
    scales.resize(std::max(count, scales.size()), defaultScale);
}

// The value is a copy: the caller's may lie in an array that is about to grow.
template <typename T>
void BoneParams::set(std::vector<T>& array, int index, T value) {
    if (index < 0)
        throw Exception("BoneParams: the index of a bone must not be negative");
    // Comes before the growth, so that a huge index throws without lengthening an array.
    checkBoneId(index);
    const auto position = static_cast<std::size_t>(index);
    // With four rotations and one translation, setRotation(0) asks for max(1, 4) and so brings the
    // other arrays to four as well.
    growTo(std::max(position + 1, array.size()));
    array[position] = value;
}

void BoneParams::setRotation(int index, const Quaternionf& rotation) {
    set(rotations, index, rotation);
}

void BoneParams::setTranslation(int index, const Vector3f& translation) {
    set(translations, index, translation);
}

void BoneParams::setScale(int index, const Vector3f& scale) {
    set(scales, index, scale);
}

} // namespace Mirath::UIEngine
