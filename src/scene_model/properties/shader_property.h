#pragma once

// One stage of a program: GLSL ES source, or the name under which the application's render data provider has
// it. Not copyable: programs and copies of materials share a shader, and with it what was compiled. Owners
// and threads as for Property.

#include "scene_model/codes.h"
#include "scene_model/properties/cachable_property.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::EngineModel {

class ShaderProperty : public CachableProperty {
public:
    ShaderProperty() = default;

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] bool isCopyable() const override { return false; }
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::ShaderProperty"; }

    [[nodiscard]] virtual const char* getData() const = 0;
    [[nodiscard]] virtual std::size_t getDataSize() const = 0;
    [[nodiscard]] virtual uint32_t getDataType() const = 0;   // a ShaderDataType
    [[nodiscard]] virtual uint32_t getShaderType() const = 0; // a ShaderType

    // Carried along for the application; no program is made from them.
    void addDefinition(const std::string& definition) { definitions.push_back(definition); }
    [[nodiscard]] const std::string& getDefinition(std::size_t index) const;
    [[nodiscard]] std::size_t getDefinitionCount() const { return definitions.size(); }

    // The bytes of source that the renderer last compiled; only the renderer uses it.
    void setSourceSize(uint64_t size) { sourceSize = size; }
    [[nodiscard]] uint64_t getSourceSize() const { return sourceSize; }

protected:
    // A copy was not compiled yet.
    ShaderProperty(const ShaderProperty& source)
        : CachableProperty(source), definitions(source.definitions) {}

private:
    std::vector<std::string> definitions;
    std::atomic<uint64_t> sourceSize = 0; // several surfaces may compile it at the same time
};

// Both concrete shaders are a type and a text.
template <typename Self, uint32_t dataType>
class TextShaderProperty : public ShaderProperty {
public:
    TextShaderProperty(uint32_t shaderType, const std::string& text) : shaderType(shaderType), text(text) {}

    [[nodiscard]] SmartPtr<Property> clone() const override {
        return SmartPtr<Property>(new Self(static_cast<const Self&>(*this)));
    }
    [[nodiscard]] const char* getData() const override { return text.data(); }
    [[nodiscard]] std::size_t getDataSize() const override { return text.size(); }
    [[nodiscard]] uint32_t getDataType() const override { return dataType; }
    [[nodiscard]] uint32_t getShaderType() const override { return shaderType; }

private:
    const uint32_t shaderType;
    const std::string text;
};

class StringShaderProperty : public TextShaderProperty<StringShaderProperty, ShaderDataType::SourceText> {
public:
    using TextShaderProperty::TextShaderProperty;
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::StringShaderProperty";
    }
};

class ExternalResourceShaderProperty
    : public TextShaderProperty<ExternalResourceShaderProperty, ShaderDataType::ExternalResource> {
public:
    using TextShaderProperty::TextShaderProperty;
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::ExternalResourceShaderProperty";
    }
};

} // namespace Mirath::EngineModel
