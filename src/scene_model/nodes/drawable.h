#pragma once

// What the renderer draws: a geometry with a list of materials, of which each camera picks those of its
// technic. Geometries and materials keep plain pointers back to their drawables. Not locked, as nodes, except
// that a geometry may invalidate the cache and the box from the application's thread.

#include "scene_model/cache.h"
#include "scene_model/nodes/node.h"
#include "scene_model/nodes/visitor.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::EngineModel {

class Drawable : public Node {
public:
    using Materials = std::vector<SmartPtr<Material>>; // each once, in the order in which they were added
    using TechnicNames = std::vector<std::string>;     // each once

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
    // It is drawn over those added before; one that is there already moves to the end.
    virtual void addMaterial(const SmartPtr<Material>& material);
    // The first of that technic name; an empty pointer when there is none.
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
    void addChangedTechnicName(const std::string& name);
    [[nodiscard]] const TechnicNames& getChangedTechnicNames() const { return changedTechnicNames; }
    [[nodiscard]] bool hasChangedTechnics() const { return !changedTechnicNames.empty(); }
    // Adds them to `names`. Both lists keep their memory, since an animation changes a value in every frame.
    void takeChangedTechnics(TechnicNames& names);

    // The content changes without a change of the model: redrawn in every frame.
    void setContentChanged(bool changed) { contentChanged = changed; }
    [[nodiscard]] bool isContentChanged() const { return contentChanged; }
    // The drawable begins or ends a clipping region.
    void setSimpleClipStart(bool start) { simpleClipStart = start; }
    [[nodiscard]] bool isSimpleClipStart() const { return simpleClipStart; }
    void setSimpleClipEnd(bool end) { simpleClipEnd = end; }
    [[nodiscard]] bool isSimpleClipEnd() const { return simpleClipEnd; }

private:
    // What every frame reads lies together.
    uint64_t visibilityMask = ~uint64_t(0);
    bool contentChanged = false;
    bool simpleClipStart = false;
    bool simpleClipEnd = false;
    bool lightReceiving = true;
    bool shadowCasting = true;
    TechnicNames changedTechnicNames;
    CacheSlot cache;

    SmartPtr<Geometry> geometry;
    Materials materials;
};

} // namespace Mirath::EngineModel
