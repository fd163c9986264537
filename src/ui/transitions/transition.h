#pragma once

// The base of the page transitions: a private scene of elements, drawn into a texture that a quad shows in
// place of a layer's content. It is made on the UI thread; from `start` on only the thread that drives the
// frames may touch it.

#include "core/system/non_copyable.h"
#include "shader_generation/builtin_programs/program_storages.h"
#include "ui/base/fwd.h"
#include "ui/transitions/timing/interpolator.h"

#include <map>
#include <utility>
#include <vector>

namespace Mirath::UIEngine {

class TransitionElement;

class Transition : private System::NonCopyable {
public:
    using Pages = std::pair<SmartPtr<Property>, SmartPtr<Property>>;

    virtual ~Transition();

    // Both pages are set before. Only a reusable transition starts a second time, after a `stop`.
    virtual void start(VisualLayer* layer, const Duration& startTime);
    // Side 0 is the old page, side 1 the new one.
    virtual void setTexture(unsigned side, const SmartPtr<Property>& texture);
    virtual void setLiveTexture(const SmartPtr<Property>& /*texture*/) {}
    [[nodiscard]] virtual bool needsLiveTexture() const { return false; }
    // Restores the starting layout, for another cycle.
    virtual void resetElements() {}
    virtual void stop();
    [[nodiscard]] virtual bool isPrepared() const { return prepared; }

    // Steps every element to that time. True while one of them still has animations.
    bool update(const Duration& now);
    void shiftStartTime(const Duration& delta);

    [[nodiscard]] unsigned getDirection() const { return direction; }
    [[nodiscard]] Duration getDuration() const { return duration; }
    void setInterpolator(const SmartPtr<Animation::Interpolator>& curve) { interpolator = curve; }
    [[nodiscard]] SmartPtr<Animation::Interpolator> getInterpolator() const { return interpolator; }
    // Read when the elements are made, so before `setProgramStorage`.
    void setAlphaBlendingEnabled(bool enabled) { alphaBlendingEnabled = enabled; }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return alphaBlendingEnabled; }
    // Makes the elements anew, unless the transition runs or has ended for good. The storage is the
    // surface's.
    void setProgramStorage(TransitionProgramPropertyStorage* storage);
    void addPendingCommand(const SmartPtr<TransitionCommand>& command);
    [[nodiscard]] SmartPtr<EngineModel::Group> getOutputGroup() const { return outputGroup; }
    // Of the output quad; empty before the first start.
    [[nodiscard]] SmartPtr<EngineModel::StencilProperty> getStencilProperty() const {
        return stencilProperty;
    }
    void setClearColor(uint32_t argb);
    void setReusable() { reusable = true; }
    [[nodiscard]] Pages getPageCache(unsigned index) const;
    void setPageCache(unsigned index, const Pages& pages);

protected:
    // The page is the unit square, with y = 0 at the top. With `aspectCorrect` the scene has the layer's
    // proportions, so that a page keeps its shape while it turns about z.
    Transition(unsigned direction, const Duration& duration, bool aspectCorrect);

    // It is drawn over those added before.
    void addElement(const SmartPtr<TransitionElement>& element);
    // Throws when there is none.
    [[nodiscard]] TransitionProgramPropertyStorage* requireProgramStorage() const;
    // 0 to 3 for the directions 1 to 4; any other counts as 1.
    [[nodiscard]] std::size_t getDirectionIndex() const {
        return direction >= 1 && direction <= 4 ? direction - 1 : 0;
    }

    // Gives the elements their animations.
    virtual void setUp(VisualLayer* layer, const Duration& startTime) = 0;
    virtual void createElements() = 0;
    // After the elements have been stepped.
    virtual void onFrame(const Duration& /*now*/, bool /*finished*/) {}
    [[nodiscard]] virtual float getFieldOfView() const { return 0.927295F; }
    [[nodiscard]] virtual Vector2f getTextureScale() const { return {1, 1}; }
    [[nodiscard]] virtual bool needsStencilBuffer() const { return false; }
    [[nodiscard]] virtual bool needsDepthBuffer() const { return true; }

private:
    void removeElements();

    // transition_start.cpp
    void buildOutput(const VisualLayer& layer, VisualLogic& logic);
    void setUpCamera(const SmartPtr<EngineModel::RenderTarget>& target, const Vector2f& size,
                     float heightScale);
    void addOutputQuad(VisualLogic& logic, const SmartPtr<EngineModel::Texture2DAttachmentProperty>& picture,
                       const Vector2f& scale);
    void runPendingCommands();

    std::vector<SmartPtr<TransitionElement>> elements; // those that still move
    std::vector<SmartPtr<TransitionCommand>> pendingCommands;
    bool started = false;
    const bool aspectCorrect;
    float aspectRatio = 1;
    std::vector<SmartPtr<TransitionElement>> stepBuffer;
    const Duration duration;
    const unsigned direction;
    SmartPtr<Animation::Interpolator> interpolator;
    SmartPtr<EngineModel::Group> outputGroup;
    SmartPtr<EngineModel::Scene> scene;
    SmartPtr<EngineModel::Camera> camera;
    std::map<unsigned, Pages> pageCache;
    bool reusable = false;
    bool running = false;
    TransitionProgramPropertyStorage* programStorage = nullptr;
    bool prepared = false;
    bool alphaBlendingEnabled = true;
    SmartPtr<EngineModel::StencilProperty> stencilProperty;
};

} // namespace Mirath::UIEngine
