#include "scene_model/nodes/drawable.h"

#include "core/system/add_once.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/properties/material.h"

#include <algorithm>
#include <exception>
#include <utility>

namespace Mirath::EngineModel {

Drawable::~Drawable() {
    cache.detach();
    if (geometry)
        geometry->removeDrawable(this);
    for (const SmartPtr<Material>& material : materials)
        material->removeDrawable(this);
}

const BoundingBox& Drawable::getBoundingBox() const {
    if (boundingBoxDirty)
        updateBoundingBox();
    return boundingBox;
}

void Drawable::updateBoundingBox() const {
    boundingBoxDirty = false; // first: the geometry may change while its box is computed
    try {
        boundingBox = geometry ? geometry->getBoundingBox() : BoundingBox::none();
    } catch (...) {
        boundingBoxDirty = true;
        throw;
    }
}

bool Drawable::hasBoundingBox() const {
    if (!geometry)
        return false;
    try {
        return geometry->hasBoundingBox();
    } catch (const std::exception&) {
        // No positions to look at, but the geometry may have been given a box.
    }
    try {
        return getBoundingBox().isDefined();
    } catch (const std::exception&) {
        return false;
    }
}

void Drawable::setGeometry(const SmartPtr<Geometry>& newGeometry) {
    if (newGeometry == geometry)
        return;
    if (geometry)
        geometry->removeDrawable(this);
    geometry = newGeometry;
    if (geometry)
        geometry->addDrawable(this);
    setBoundingBoxDirty();
    invalidateParentBoundingBox();
    invalidateCache();
}

void Drawable::addMaterial(const SmartPtr<Material>& material) {
    if (!material)
        return;
    const SmartPtr<Material> added = material; // the caller's pointer may be the entry that goes
    if (std::erase(materials, added) != 0)
        added->removeDrawable(this);
    materials.push_back(added);
    added->addDrawable(this);
    invalidateCache();
}

SmartPtr<Material> Drawable::getMaterial(const std::string& technicName) const {
    for (const SmartPtr<Material>& material : materials) {
        if (material->getTechnicName() == technicName)
            return material;
    }
    return {};
}

SmartPtr<Material> Drawable::getMaterial() const {
    return getMaterial("default");
}

void Drawable::removeMaterial(const SmartPtr<Material>& material) {
    if (!material)
        return;
    const SmartPtr<Material> removed = material;
    std::erase(materials, removed);
    removed->removeDrawable(this);
    invalidateCache();
}

void Drawable::removeAllMaterials() {
    for (const SmartPtr<Material>& material : materials)
        material->removeDrawable(this);
    materials.clear();
    invalidateCache();
}

void Drawable::setLightReceiving(bool enabled) {
    if (std::exchange(lightReceiving, enabled) != enabled)
        invalidateCache();
}

void Drawable::setShadowCasting(bool enabled) {
    if (std::exchange(shadowCasting, enabled) != enabled)
        invalidateCache();
}

void Drawable::setVisibilityMask(uint64_t mask) {
    if (std::exchange(visibilityMask, mask) != mask)
        invalidateCache();
}

void Drawable::restrictVisibilityMask(uint64_t mask) {
    visibilityMask &= mask;
    invalidateCache();
}

void Drawable::addChangedTechnicName(const std::string& name) {
    System::addOnce(changedTechnicNames, name);
}

void Drawable::takeChangedTechnics(TechnicNames& names) {
    if (names.empty())
        names.swap(changedTechnicNames);
    for (const std::string& name : changedTechnicNames)
        System::addOnce(names, name);
    changedTechnicNames.clear();
}

} // namespace Mirath::EngineModel
