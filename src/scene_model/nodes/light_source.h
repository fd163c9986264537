#pragma once

// Lights are nodes: their world transformation places them. Setters notify a light's listeners when they
// change something. Each light keeps one clone, which every call of `clone` brings up to date. Not locked, as
// nodes.

#include "core/system/listener.h"
#include "scene_model/nodes/node.h"
#include "scene_model/nodes/visitor.h"

#include <string>

namespace Mirath::EngineModel {

class LightSource : public Node, public System::ListenerHolder<LightSource*> {
public:
    LightSource() = default;
    // Without parent, listeners and clone.
    LightSource(const LightSource& source);
    ~LightSource() override = default;

    // That of the parent group, in both spaces. A group leaves lights out of its own box.
    [[nodiscard]] const BoundingBox& getBoundingBox() const override;
    [[nodiscard]] BoundingBox getLocalBoundingBox() const override;
    [[nodiscard]] bool hasBoundingBox() const override { return false; }

    // Listeners are not told. A kind takes its own fields too when the source is of that kind.
    virtual LightSource& operator=(const LightSource& source);
    [[nodiscard]] SmartPtr<LightSource> clone() const;

    void setName(const std::string& newName) { name = newName; }
    [[nodiscard]] const std::string& getName() const { return name; }
    void setColor(const Math::Vector4f& newColor) { change(color, newColor); }
    [[nodiscard]] const Math::Vector4f& getColor() const { return color; }
    // The two factors mean nothing here: they reach the shaders behind the light's direction or position.
    void setFirstFactor(float factor) { change(firstFactor, factor); }
    [[nodiscard]] float getFirstFactor() const { return firstFactor; }
    void setSecondFactor(float factor) { change(secondFactor, factor); }
    [[nodiscard]] float getSecondFactor() const { return secondFactor; }

protected:
    // A new light of the same kind.
    [[nodiscard]] virtual SmartPtr<LightSource> createCopy() const;

    // Scalars are compared exactly, vectors component by component within epsilon.
    template <typename T>
    void change(T& stored, const T& value) {
        if (stored == value)
            return;
        stored = value;
        markChanged();
        notifyListeners(this);
    }

private:
    mutable SmartPtr<LightSource> persistentClone;
    std::string name;
    Math::Vector4f color{1, 1, 1, 1};
    float firstFactor = 0;
    float secondFactor = 0;
};

// What the kinds have in common. `Parameters` is the plain record of a kind's own values; copies take it
// whole.
template <typename Self, typename Base, typename Parameters>
class LightSourceKind : public Base {
public:
    LightSourceKind& operator=(const LightSource& source) override {
        Base::operator=(source);
        if (const auto* light = dynamic_cast<const LightSourceKind*>(&source))
            parameters = light->parameters;
        return *this;
    }
    [[nodiscard]] SmartPtr<Self> clone() const { return SmartPtr<Self>(LightSource::clone()); }

protected:
    [[nodiscard]] SmartPtr<LightSource> createCopy() const override {
        return SmartPtr<LightSource>(new Self(static_cast<const Self&>(*this)));
    }

    Parameters parameters;
};

struct DirectionalLightParameters {
    Math::Vector3f direction;
};

class DirectionalLightSource
    : public LightSourceKind<DirectionalLightSource, LightSource, DirectionalLightParameters> {
public:
    using LightSourceKind::operator=;
    void accept(Visitor& visitor) override { visitor.onDirectionalLightSource(*this); }

    void setDirection(const Math::Vector3f& direction) { change(parameters.direction, direction); }
    [[nodiscard]] const Math::Vector3f& getDirection() const { return parameters.direction; }
};

struct PointLightParameters {
    float constAttenuation = 0;
    float linearAttenuation = 0;
    float quadAttenuation = 0;
};

class PointLightSource : public LightSourceKind<PointLightSource, LightSource, PointLightParameters> {
public:
    using LightSourceKind::operator=;
    void accept(Visitor& visitor) override { visitor.onPointLightSource(*this); }

    void setConstAttenuation(float attenuation) { change(parameters.constAttenuation, attenuation); }
    [[nodiscard]] float getConstAttenuation() const { return parameters.constAttenuation; }
    void setLinearAttenuation(float attenuation) { change(parameters.linearAttenuation, attenuation); }
    [[nodiscard]] float getLinearAttenuation() const { return parameters.linearAttenuation; }
    void setQuadAttenuation(float attenuation) { change(parameters.quadAttenuation, attenuation); }
    [[nodiscard]] float getQuadAttenuation() const { return parameters.quadAttenuation; }
};

struct SpotLightParameters {
    float cutoff = 180.0F;
    float exponent = 0;
    Math::Vector3f direction;
};

class SpotLightSource : public LightSourceKind<SpotLightSource, PointLightSource, SpotLightParameters> {
public:
    using LightSourceKind::operator=;
    void accept(Visitor& visitor) override { visitor.onSpotLightSource(*this); }

    void setCutoff(float cutoff) { change(parameters.cutoff, cutoff); }
    [[nodiscard]] float getCutoff() const { return parameters.cutoff; }
    void setExponent(float exponent) { change(parameters.exponent, exponent); }
    [[nodiscard]] float getExponent() const { return parameters.exponent; }
    void setDirection(const Math::Vector3f& direction) { change(parameters.direction, direction); }
    [[nodiscard]] const Math::Vector3f& getDirection() const { return parameters.direction; }
};

} // namespace Mirath::EngineModel
