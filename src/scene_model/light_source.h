#pragma once

// Lights are nodes: their world transformation places them. Setters notify a light's listeners when they
// change something. Each light keeps one clone, which every call of `clone` brings up to date. Not locked, as
// nodes.

#include "core/system/listener.h"
#include "scene_model/node.h"
#include "scene_model/visitor.h"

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

class DirectionalLightSource : public LightSource {
public:
    DirectionalLightSource() = default;
    DirectionalLightSource(const DirectionalLightSource& source) = default;

    void accept(Visitor& visitor) override { visitor.onDirectionalLightSource(*this); }
    DirectionalLightSource& operator=(const LightSource& source) override;
    DirectionalLightSource& operator=(const DirectionalLightSource& source);
    [[nodiscard]] SmartPtr<DirectionalLightSource> clone() const;

    void setDirection(const Math::Vector3f& newDirection) { change(direction, newDirection); }
    [[nodiscard]] const Math::Vector3f& getDirection() const { return direction; }

protected:
    [[nodiscard]] SmartPtr<LightSource> createCopy() const override;

private:
    Math::Vector3f direction;
};

class PointLightSource : public LightSource {
public:
    PointLightSource() = default;
    PointLightSource(const PointLightSource& source) = default;

    void accept(Visitor& visitor) override { visitor.onPointLightSource(*this); }
    PointLightSource& operator=(const LightSource& source) override;
    PointLightSource& operator=(const PointLightSource& source);
    [[nodiscard]] SmartPtr<PointLightSource> clone() const;

    void setConstAttenuation(float attenuation) { change(constAttenuation, attenuation); }
    [[nodiscard]] float getConstAttenuation() const { return constAttenuation; }
    void setLinearAttenuation(float attenuation) { change(linearAttenuation, attenuation); }
    [[nodiscard]] float getLinearAttenuation() const { return linearAttenuation; }
    void setQuadAttenuation(float attenuation) { change(quadAttenuation, attenuation); }
    [[nodiscard]] float getQuadAttenuation() const { return quadAttenuation; }

protected:
    [[nodiscard]] SmartPtr<LightSource> createCopy() const override;

private:
    float constAttenuation = 0;
    float linearAttenuation = 0;
    float quadAttenuation = 0;
};

class SpotLightSource : public PointLightSource {
public:
    SpotLightSource() = default;
    SpotLightSource(const SpotLightSource& source) = default;

    void accept(Visitor& visitor) override { visitor.onSpotLightSource(*this); }
    SpotLightSource& operator=(const LightSource& source) override;
    SpotLightSource& operator=(const SpotLightSource& source);
    [[nodiscard]] SmartPtr<SpotLightSource> clone() const;

    void setCutoff(float newCutoff) { change(cutoff, newCutoff); }
    [[nodiscard]] float getCutoff() const { return cutoff; }
    void setExponent(float newExponent) { change(exponent, newExponent); }
    [[nodiscard]] float getExponent() const { return exponent; }
    void setDirection(const Math::Vector3f& newDirection) { change(direction, newDirection); }
    [[nodiscard]] const Math::Vector3f& getDirection() const { return direction; }

protected:
    [[nodiscard]] SmartPtr<LightSource> createCopy() const override;

private:
    float cutoff = 180.0F;
    float exponent = 0;
    Math::Vector3f direction;
};

} // namespace Mirath::EngineModel
