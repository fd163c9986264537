#pragma once

// Shows the pixels of an image as a graphic buffer, without a copy, and keeps the image alive. Textures share
// it; one thread at a time.

#include "image/image.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Mirath::EngineModel {

class GraphicBufferImageWrap : public GraphicBuffer {
public:
    explicit GraphicBufferImageWrap(const SmartPtr<Image::Image>& image)
        : GraphicBuffer(image->getWidth(), image->getHeight(), image->getSpace(), image->getFormat(), 0),
          image(image) {
        setSize(image->getDataSize());
    }

    [[nodiscard]] ANativeWindowBuffer* getNativeBuffer() const override { return nullptr; }
    [[nodiscard]] void* lock() override { return image->getData(); }
    void unlock() override {}
    [[nodiscard]] uint32_t getStride() const override { return 0; }

private:
    SmartPtr<Image::Image> image;
};

} // namespace Mirath::EngineModel
