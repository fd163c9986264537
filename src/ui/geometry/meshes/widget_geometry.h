#pragma once

// Where the mesh of a layer is put together. One thread at a time.

#include "ui/geometry/meshes/array_geometry.h"

namespace Mirath::UIEngine {

class WidgetGeometry : public ArrayGeometry {
public:
    [[nodiscard]] std::size_t getBuffersCount() const override { return commonBufferCount; }
    [[nodiscard]] const std::string& getBufferName(std::size_t index) const override;

    virtual void resizeIndexBuffer(std::size_t count);
    // What the source lacks stays as it is. Throws unless the source is of this kind.
    virtual void copyFrom(const SmartPtr<Geometry>& source);
};

// What a layer draws of it: positions and texture coordinates in one buffer, with its indices or else as a
// strip.
[[nodiscard]] SmartPtr<EngineModel::Geometry> interleaveStrip(const WidgetGeometry& mesh);

} // namespace Mirath::UIEngine
