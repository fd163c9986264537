#pragma once

// What shapes the page of an element that is not flat, and writes it into a mesh. The element owns it and
// calls it whenever its animated value has changed.

#include "core/system/non_copyable.h"
#include "ui/transitions/meshes/transition_geometry.h"

#include <memory>

namespace Mirath::UIEngine {

// Where a model writes.
class AnimationModelBuildParam {
public:
    virtual ~AnimationModelBuildParam() = default;

    void setGeometry(const SmartPtr<TransitionGeometry>& mesh) { geometry = mesh; }
    [[nodiscard]] const SmartPtr<TransitionGeometry>& getGeometry() const { return geometry; }

private:
    SmartPtr<TransitionGeometry> geometry;
};

// How it writes.
class AnimationModelUpdateParam {
public:
    virtual ~AnimationModelUpdateParam() = default;

    virtual void reset() = 0;
};

class AnimationModel : private System::NonCopyable {
public:
    virtual ~AnimationModel() = default;

    // Lays out the flat page; the constructor calls it.
    virtual void build() = 0;
    // Shapes it.
    virtual void calculate() = 0;
    // Writes it, unless the mesh is too small for all of it.
    virtual void update() = 0;

    // The model owns them.
    void setBuildParam(AnimationModelBuildParam* param) { buildParam.reset(param); }
    void setUpdateParam(AnimationModelUpdateParam* param) { updateParam.reset(param); }
    [[nodiscard]] AnimationModelBuildParam* getBuildParam() const { return buildParam.get(); }
    [[nodiscard]] AnimationModelUpdateParam* getUpdateParam() const { return updateParam.get(); }

protected:
    // Null when there is none with room for so many cells.
    [[nodiscard]] TransitionGeometry* findMesh(std::size_t cellCount) const {
        TransitionGeometry* const mesh = buildParam ? buildParam->getGeometry().get() : nullptr;
        return mesh != nullptr && mesh->holdsCells(cellCount) ? mesh : nullptr;
    }

private:
    std::unique_ptr<AnimationModelUpdateParam> updateParam;
    std::unique_ptr<AnimationModelBuildParam> buildParam;
};

} // namespace Mirath::UIEngine
