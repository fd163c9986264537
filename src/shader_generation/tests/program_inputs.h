#pragma once

// Materials and geometries for tests of generated programs, and the texts that come of them.

#include "scene_model/buffer_holders.h"
#include "scene_model/geometry_holder.h"
#include "scene_model/material.h"
#include "scene_model/program_property.h"
#include "scene_model/typed_array_property.h"
#include "scene_model/typed_property.h"

#include <string>
#include <vector>

namespace Mirath::EngineModel {

struct ProgramInputs {
    Material material;
    GeometryHolder geometry{PrimitiveType::TRIANGLES};

    void setProperty(const std::string& name, Property* property) {
        material.setProperty(name, SmartPtr<Property>(property));
    }
    template <class T>
    void setValue(const std::string& name, const T& value) {
        setProperty(name, new TypedPropertyHolder<T>(value));
    }
    template <class T>
    void setArray(const std::string& name, std::size_t count) {
        setProperty(name, new TypedArrayPropertyHolder<TypedArrayProperty<T>>(count));
    }
    void addBuffer(const std::string& name, std::size_t components,
                   uint32_t dataType = BufferDataType::FLOAT) {
        geometry.addBuffer(
            name, SmartPtr<Buffer>(new VertexBufferHolder(components, dataType, BufferUsage::StaticDraw)));
    }
};

inline std::string getSource(const ProgramProperty& program, ShaderType::Code type) {
    const SmartPtr<ShaderProperty> shader = program.getShader(type);
    return {shader->getData(), shader->getDataSize()};
}

} // namespace Mirath::EngineModel
