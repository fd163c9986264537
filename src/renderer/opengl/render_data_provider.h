#pragma once

// Where the renderer gets named shader sources and images, and where it keeps compiled programs between runs.
// The public layer implements it on top of the application's Java provider. Called on the render thread.

#include "core/system/smart_ptr.h"

#include <string>
#include <vector>

namespace Mirath::Image {
class Image;
}

namespace Mirath::GraphicsEngine {

class RenderDataProvider {
public:
    virtual ~RenderDataProvider() = default;

    // A program is known by its vertex shader's name and its fragment shader's name or text.
    virtual bool loadProgram(const std::string& vertexKey, const std::string& fragmentKey,
                             std::vector<char>& bytes) = 0;
    virtual void saveProgram(const std::string& vertexKey, const std::string& fragmentKey,
                             const std::vector<char>& bytes) = 0;

    // Reserved: every provider answers false, and nobody asks.
    virtual bool query() = 0;

    virtual bool loadShaderData(const std::string& name, std::vector<char>& bytes) = 0;

    // Reserved: does nothing, and nobody calls it.
    virtual void update() = 0;

    // Asked once, when the renderer is made.
    virtual bool isProgramBinaryCacheEnabled() = 0;

    // Empty when there is no image of that name.
    virtual System::SmartPtr<Image::Image> loadImage(const std::string& name) = 0;
};

} // namespace Mirath::GraphicsEngine
