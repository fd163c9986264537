#pragma once

// One rendering pass: from where, through which projection, into what part of which target, and what is
// cleared first. Setters notify the camera's listeners when they change something. Not locked, as nodes; the
// render side works on the render copy.

#include "core/math/rectangle.h"
#include "core/system/color.h"
#include "core/system/listener.h"
#include "scene_model/nodes/node.h"
#include "scene_model/nodes/view_frustum.h"
#include "scene_model/nodes/visitor.h"

#include <cstdint>
#include <string>

namespace Mirath::EngineModel {

// Follows the movable and rotatable objects that it is registered with; whoever registered it removes it
// before it goes.
class Camera : public Node,
               public System::ListenerHolder<Camera*>,
               public System::Listener<MovableObject*>,
               public System::Listener<RotatableObject*> {
public:
    // What the renderer keeps for a camera between frames.
    class Cache {
    public:
        virtual ~Cache() = default;
    };

    static constexpr float defaultFieldOfView = 0.7853982F; // a quarter of pi, from top to bottom

    Camera();
    // Without parent, listeners, cache and batching; the given transformation counts for both.
    Camera(const Camera& source);
    ~Camera() override = default;

    void accept(Visitor& visitor) override { visitor.onCamera(*this); }
    void setLocalTransformation(const Math::Matrix4f& transformation) override;
    void setWorldTransformation(const Math::Matrix4f& transformation) override;
    // That of the parent group, in both spaces.
    [[nodiscard]] const BoundingBox& getBoundingBox() const override;
    [[nodiscard]] BoundingBox getLocalBoundingBox() const override;
    bool setParent(Group* group) override;
    bool resetParent(Group* group) override;
    void parentTransformationChanged(Group* group) override;
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::Camera"; }

    // Made on the first call and brought up to date by every call.
    virtual SmartPtr<Camera>& getRenderCopy();
    // Takes every setting of the source; parent, listeners, batching, cache and render copy stay.
    virtual void assign(const SmartPtr<Camera>& source);
    void assign(const Camera& source);
    virtual void updateFrustum() const;

    void onNotify(MovableObject* object) override;
    void onNotify(RotatableObject* object) override;

    void setClearColor(const Image::Color& color) { change(settings.clearColor, color); }
    [[nodiscard]] const Image::Color& getClearColor() const { return settings.clearColor; }
    void setStencilClearValue(uint32_t value) { change(settings.stencilClearValue, value); }
    [[nodiscard]] uint32_t getStencilClearValue() const { return settings.stencilClearValue; }
    void setViewport(const Math::Vector2f& position, const Math::Vector2f& size) {
        change(settings.viewport, {position, size});
    }
    [[nodiscard]] const Math::Vector2f& getViewportPosition() const { return settings.viewport.position; }
    [[nodiscard]] const Math::Vector2f& getViewportSize() const { return settings.viewport.size; }
    void setScissorsRect(const Math::Vector2f& position, const Math::Vector2f& size) {
        change(settings.scissors, {position, size});
    }
    [[nodiscard]] const Math::Vector2f& getScissorsPosition() const { return settings.scissors.position; }
    [[nodiscard]] const Math::Vector2f& getScissorsSize() const { return settings.scissors.size; }
    void setProjection(const Math::Matrix4f& matrix);
    [[nodiscard]] const Math::Matrix4f& getProjection() const { return settings.projection; }
    void setClearColorEnabled(bool enabled) { change(settings.clearColorEnabled, enabled); }
    [[nodiscard]] bool isClearColorEnabled() const { return settings.clearColorEnabled; }
    void setClearDepth(bool enabled) { change(settings.clearDepthEnabled, enabled); }
    [[nodiscard]] bool isClearDepthEnabled() const { return settings.clearDepthEnabled; }
    void setClearStencil(bool enabled) { change(settings.clearStencilEnabled, enabled); }
    [[nodiscard]] bool isClearStencilEnabled() const { return settings.clearStencilEnabled; }
    void setScissors(bool enabled) { change(settings.scissorsEnabled, enabled); }
    [[nodiscard]] bool isScissorsEnabled() const { return settings.scissorsEnabled; }
    void setPriority(uint64_t value) { change(settings.priority, value); }
    [[nodiscard]] uint64_t getPriority() const { return settings.priority; }
    // Only drawables that share a bit with it are drawn.
    void setObjectVisibilityMask(uint64_t mask) { change(settings.objectVisibilityMask, mask); }
    [[nodiscard]] uint64_t getObjectVisibilityMask() const { return settings.objectVisibilityMask; }
    // Empty: the camera draws to the surface.
    void setRenderTarget(const SmartPtr<RenderTarget>& target) { change(settings.renderTarget, target); }
    [[nodiscard]] const SmartPtr<RenderTarget>& getRenderTarget() const { return settings.renderTarget; }

    // These two notify even when nothing changed.
    void setTechnicName(const std::string& name);
    [[nodiscard]] const std::string& getTechnicName() const { return settings.technicName; }
    void setFrustumCulling(bool enabled);
    [[nodiscard]] bool isFrustumCullingEnabled() const { return settings.frustumCullingEnabled; }

    // What follows notifies nobody.
    void setMirrorY(bool enabled) { settings.mirrorY = enabled; }
    [[nodiscard]] bool isMirrorY() const { return settings.mirrorY; }
    void setBatchingEnabled(bool enabled) { batchingEnabled = enabled; }
    [[nodiscard]] bool isBatchingEnabled() const { return batchingEnabled; }
    // Drawn only until the renderer has drawn it once.
    void setRenderOnce(bool enabled) { settings.renderOnce = enabled; }
    [[nodiscard]] bool isRenderOnce() const { return settings.renderOnce; }
    void setRendered(bool rendered = true) { settings.rendered = rendered; }
    [[nodiscard]] bool isRendered() const { return settings.rendered; }

    void setCache(const SmartPtr<Cache>& next) { cache = next; }
    [[nodiscard]] const SmartPtr<Cache>& getCache() const { return cache; }

    [[nodiscard]] const Frustum& getFrustum() const;
    // From the camera to the plane z = 0; means something only for a camera that is not turned.
    float getDistance();

    // For sorting: higher priorities first, empty pointers last.
    [[nodiscard]] static bool comparePriority(const SmartPtr<Camera>& a, const SmartPtr<Camera>& b);

    [[nodiscard]] static SmartPtr<Camera>
    create(const Math::Vector2f& viewportSize, const Math::Matrix4f& projection, const Math::Matrix4f& world);
    // Maps the rectangle from (0, 0) to `size` onto the whole viewport.
    [[nodiscard]] static SmartPtr<Camera> createOrthographic(const Math::Vector2f& size,
                                                             const Math::Vector2f& viewportSize);
    // A perspective view from `distance` in front of the screen's centre that shows exactly the screen.
    static void setupScreenProjection(SmartPtr<Camera>& camera, const Math::Rectangle& screen,
                                      const Math::Rectangle& viewport, bool mirrorY, float distance);
    static void setupScreenProjection(SmartPtr<Camera>& camera, const Math::Vector2f& screenSize,
                                      const Math::Vector2f& viewportSize, bool mirrorY, float distance);

private:
    struct Area {
        Math::Vector2f position;
        Math::Vector2f size;

        bool operator==(const Area&) const = default;
    };

    // What a copy takes.
    struct Settings {
        Image::Color clearColor = Image::Color::white;
        uint32_t stencilClearValue = 0;
        Area viewport;
        Area scissors;
        Math::Matrix4f projection; // the constructor sets the default one
        SmartPtr<RenderTarget> renderTarget;
        bool clearColorEnabled = true;
        bool clearDepthEnabled = true;
        bool clearStencilEnabled = true;
        bool scissorsEnabled = false;
        uint64_t priority = 0;
        float distance = 0; // as last computed
        uint64_t objectVisibilityMask = ~uint64_t(0);
        std::string technicName = "default";
        bool mirrorY = false;
        bool frustumCullingEnabled = false;
        bool rendered = false;
        bool renderOnce = false;
    };

    // Stores a value that differs and tells the listeners.
    template <typename T>
    void change(T& stored, const T& value) {
        if (stored == value)
            return;
        stored = value;
        changed();
    }
    void changed();

    Settings settings;
    mutable Frustum frustum;
    mutable bool frustumStale = true;
    bool batchingEnabled = false;
    SmartPtr<Cache> cache;
    SmartPtr<Camera> renderCopy;
};

} // namespace Mirath::EngineModel
