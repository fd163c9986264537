#include "api/ui/widget_surface.h"

#include "api/ui/widget_ext.h"

namespace Qenx {

namespace {

class WidgetSurfaceExt final : public WidgetExtOf<UIEngine::WidgetVideo> {
public:
    using WidgetExtOf::WidgetExtOf;
};

} // namespace

WidgetSurface::WidgetSurface(const Vector2f& size, SurfaceRenderer& renderer)
    : WidgetKind(makeBound<WidgetSurfaceExt>(size, SurfaceRenderer::getSurfaceRendererImpl(&renderer))) {}

} // namespace Qenx
