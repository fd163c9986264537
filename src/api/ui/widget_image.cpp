#include "api/ui/widget_image.h"

#include "api/ui/widget_ext.h"
#include "api/vi/pictures.h"

namespace Qenx {

namespace {

class WidgetImageExt final : public WidgetExtOf<UIEngine::WidgetImage> {
public:
    using WidgetExtOf::WidgetExtOf;
};

} // namespace

WidgetImage::WidgetImage(const Vector2f& size, std::uint32_t argb)
    : WidgetKind(makeBound<WidgetImageExt>(Mirath::Image::Color(argb), size)) {}

void WidgetImage::setBitmap(jobject bitmap, bool recycle) {
    showBitmap(*hold(), bitmap, recycle);
}

void WidgetImage::setTexture(const Property* texture) {
    hold()->setTexture(texture != nullptr ? toNative<EngineModel::Property>(*texture) : nullptr);
}

} // namespace Qenx
