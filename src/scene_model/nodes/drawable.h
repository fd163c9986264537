#pragma once

// What the renderer draws: a geometry with a set of materials, of which each camera picks those of its
// technic. Geometries and materials keep plain pointers back to their drawables. Not locked, as nodes, except
// that a geometry may invalidate the cache and the box from the application's thread.

#include "scene_model/back_references.h"
#include "scene_model/cache.h"
#include "scene_model/nodes/node.h"
#include "scene_model/nodes/visitor.h"

#include <cstdint>
#include <functional>
#include <string>
#include <unordered_set>

namespace Mirath::EngineModel {

class Drawable : public Node {
public:
    struct HashAddress {
        std::size_t operator()(const SmartPtr<Material>& material) const {
            return std::hash<const Material*>()(material.get());
        }
    };
    using Materials = std::unordered_set<SmartPtr<Material>, HashAddress>;
    using TechnicNames = std::unordered_set<std::string>;

    Drawable() = default;
    ~Drawable() override;

    void accept(Visitor& visitor) override { visitor.onDrawable(*this); }
    // Throws what the geometry throws when it has no positions.
    [[nodiscard]] const BoundingBox& getBoundingBox() const override;
    // Whether `getBoundingBox` gives a box; never throws.
    [[nodiscard]] bool hasBoundingBox() const override;
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::Drawable"; }

    virtual void setGeometry(const SmartPtr<Geometry>& newGeometry);
    [[nodiscard]] virtual SmartPtr<Geometry> getGeometry() const { return geometry; }
    virtual void addMaterial(const SmartPtr<Material>& material);
    // An empty pointer when no material has that technic name.
    [[nodiscard]] virtual SmartPtr<Material> getMaterial(const std::string& technicName) const;
    // That of the technic "default".
    [[nodiscard]] virtual SmartPtr<Material> getMaterial() const;
    virtual void removeMaterial(const SmartPtr<Material>& material);
    virtual void removeAllMaterials();
    [[nodiscard]] const Materials& getMaterials() const { return materials; }

    virtual void invalidateCache() { cache.invalidate(); }
    // The parent's box stays as it is.
    virtual void setBoundingBoxDirty() { boundingBoxDirty = true; }
    [[nodiscard]] virtual const SmartPtr<Cache>& getCache() const { return cache.get(); }
    virtual void setCache(const SmartPtr<Cache>& next) { cache.set(next); }
    virtual void updateBoundingBox() const;

    void setLightReceiving(bool enabled);
    [[nodiscard]] bool isLightReceiving() const { return lightReceiving; }
    void setShadowCasting(bool enabled);
    [[nodiscard]] bool isShadowCasting() const { return shadowCasting; }
    // Drawn by the cameras whose mask shares a bit with it.
    void setVisibilityMask(uint64_t mask);
    [[nodiscard]] uint64_t getVisibilityMask() const { return visibilityMask; }
    void restrictVisibilityMask(uint64_t mask);

    // Technics whose material changed a value since the renderer last took the names.
    void addChangedTechnicName(const std::string& name) { changedTechnicNames.insert(name); }
    [[nodiscard]] TechnicNames getChangedTechnicNames() const { return changedTechnicNames; }
    [[nodiscard]] bool hasChangedTechnics() const { return !changedTechnicNames.empty(); }
    [[nodiscard]] TechnicNames takeChangedTechnics();

    // The content changes without a change of the model: redrawn in every frame.
    void setContentChanged(bool changed) { contentChanged = changed; }
    [[nodiscard]] bool isContentChanged() const { return contentChanged; }
    // The drawable begins or ends a clipping region.
    void setSimpleClipStart(bool start) { simpleClipStart = start; }
    [[nodiscard]] bool isSimpleClipStart() const { return simpleClipStart; }
    void setSimpleClipEnd(bool end) { simpleClipEnd = end; }
    [[nodiscard]] bool isSimpleClipEnd() const { return simpleClipEnd; }

    [[nodiscard]] const SelfReference<Drawable>& getSelfReference() const { return selfReference; }

private:
    SmartPtr<Geometry> geometry;
    Materials materials;
    CacheSlot cache;
    bool lightReceiving = true;
    bool shadowCasting = true;
    uint64_t visibilityMask = ~uint64_t(0);
    TechnicNames changedTechnicNames;
    bool contentChanged = false;
    bool simpleClipStart = false;
    bool simpleClipEnd = false;
    SelfReference<Drawable> selfReference{this};
};

} // namespace Mirath::EngineModel
