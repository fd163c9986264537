#pragma once

// Visitors that also know the name of what they visit. A scan walks over a whole material or geometry and
// changes neither. Subclasses override the visits of the kinds that they care about. They belong to their
// maker's thread.

#include "scene_model/nodes/visitor.h"
#include "scene_model/properties/property_holder.h"
#include "scene_model/properties/property_visitor.h"

#include <string>

namespace Mirath::EngineModel {

class MaterialScanner : public PropertyVisitor {
public:
    void scanProperties(const PropertyHolder& material);

protected:
    // The entry being visited; only visits may ask for it.
    [[nodiscard]] const PropertyHolder::Entry& getCurrentProperty() const { return *currentProperty; }

private:
    const PropertyHolder::Entry* currentProperty = nullptr;
};

class GeometryScanner : public BufferVisitor {
public:
    // The vertex buffers in their order, then the index buffer.
    void scanBuffers(const Geometry& geometry);

protected:
    // The name of the buffer being visited, empty for the index buffer; only visits may ask for it.
    [[nodiscard]] const std::string& getCurrentBufferName() const { return *currentBufferName; }

private:
    const std::string* currentBufferName = nullptr;
};

} // namespace Mirath::EngineModel
