#pragma once

// What an application asks of the magnifier. The surface keeps one on the UI thread and copies what changed
// into the visual logic's, under the model lock.

#include "core/system/non_copyable.h"
#include "image/image.h"
#include "ui/base/property_invalidator.h"

#include <string>

namespace Mirath::UIEngine {

struct MagnifierConfiguration {
    Vector2f size;          // of the lens, when no mask is given
    Vector2f anchor;        // the point of the lens that lies at the requested position
    Vector2f contentOffset; // shifts what is shown
    Vector2f lensOffset;    // shifts where it is shown
    float zoom = 1;
    SmartPtr<Image::Image> image;
    SmartPtr<Image::Image> mask;
    bool clampToSurface = false;
    // Resources of the application; "Magnifier.vert" and "Magnifier.frag" when empty.
    std::string vertexShaderName;
    std::string fragmentShaderName;
};

class MagnifierInfo final : private System::NonCopyable,
                            private PropertyInvalidator,
                            public PositionInvalidator,
                            public VisibilityInvalidator,
                            public MagnifierConfigurationInvalidator {
public:
    MagnifierInfo() {
        PositionInvalidator::attach(this, false);
        VisibilityInvalidator::attach(this, false);
        MagnifierConfigurationInvalidator::attach(this, false);
    }

    // The setters do not compare.
    void setPosition(const Vector2f& point) {
        position = point;
        PositionInvalidator::invalidate();
    }
    void setVisible(bool shown) {
        visible = shown;
        VisibilityInvalidator::invalidate();
    }
    // False when an earlier configuration was still waiting.
    bool setConfiguration(const MagnifierConfiguration& newConfiguration) {
        configuration = newConfiguration;
        return MagnifierConfigurationInvalidator::invalidate();
    }

    [[nodiscard]] const Vector2f& getPosition() const { return position; }
    [[nodiscard]] bool isVisible() const { return visible; }
    [[nodiscard]] const MagnifierConfiguration& getConfiguration() const { return configuration; }
    void clearInvalidation() { setInvalidationMask(0, false); }

private:
    Vector2f position;
    bool visible = false;
    MagnifierConfiguration configuration;
};

} // namespace Mirath::UIEngine
