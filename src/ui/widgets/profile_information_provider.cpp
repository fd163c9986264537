/*
 * Writes a report between a begin and an end line, with a section for each flag that is set. The
 * surface section climbs to the topmost layer and then prints the tree downwards by recursion,
 * parents before their children. Each level is indented one unit further than the last.
 */
#include "ui/widgets/profile_information_provider.h"

#include "core/logging/logging.h"
#include "renderer/context/graphics_engine_manager.h"
#include "ui/frame/layers_surface.h"
#include "ui/widget_layers/widget_layer.h"

#include <string>

namespace Mirath::UIEngine {

using GraphicsEngine::GLInfo;
using Logging::endMessage;
using Logging::ModuleStream;

namespace {

// One unit is two spaces, so indent(2) gives four.
std::string indent(unsigned units) {
    return std::string(2 * std::size_t(units), ' ');
}

void dumpGLInfo(ModuleStream& stream) {
    const GLInfo& info = GraphicsEngine::GraphicsEngineManager::getInstance().getGLInfo();
    const auto write = [&](const char* label, const std::string& fact) {
        stream << indent(2) << label << fact << endMessage;
    };
    stream << "GLInfo:" << endMessage;
    write("GL(ES) Version: ", info.getVersion());
    write("GL(ES) Extensions list: ", info.getExtensions());
    write("GL(ES) Vendor: ", info.getVendor());
    write("EGL Version: ", info.getEGLVersion());
    write("EGL Extensions list: ", info.getEGLExtensions());
    write("EGL Vendor: ", info.getEGLVendor());
}

} // namespace

void ProfileInformationProvider::dump(const LayersSurface& surface, unsigned flags) {
    ModuleStream stream = Logging::getModule("Prof.Info").debug();
    dumpToStream(surface, stream, flags);
}

void ProfileInformationProvider::dumpToStream(const LayersSurface& surface, ModuleStream& stream,
                                              unsigned flags) {
    stream << "********** ProfileInformationProvider dump begin **********" << endMessage;
    // Flags of 3 write both sections, and 0 leaves just the begin and end lines.
    if ((flags & GLInfoSection) != 0)
        dumpGLInfo(stream);
    if ((flags & SurfaceSection) != 0) {
        // The base root layer may have parents, so the climb goes on until a layer has none, and
        // the dump covers those above it too.
        const WidgetLayer* top = surface.getBaseRootLayer();
        while (top->getParent() != nullptr)
            top = top->getParent();
        // The message is left open after "RootLayer:", so the first text of dumpLayer continues on
        // the same line.
        stream << "Surface:" << endMessage << indent(2) << "RootLayer:";
        dumpLayer(*top, stream, 1);
    }
    stream << "********** ProfileInformationProvider dump end  **********" << endMessage;
}

void ProfileInformationProvider::dumpLayer(const WidgetLayer& layer, ModuleStream& stream, unsigned depth) {
    const std::string gap = indent(1);
    const Vector3f position = layer.getPosition();
    const Vector2f size = layer.getSize();
    stream << indent(depth) << layer.getClassName() << gap << "[" << layer.getName() << "]" << gap
           << "Position: " << position.x << "x" << position.y << "x" << position.z << gap
           << "Size: " << size.x << "x" << size.y << gap
           << "Visibility: " << (layer.getVisibility() ? "true" : "false") << endMessage;
    // The counts stand four units deeper than the layer's own line: at depth 1 that is 10 spaces
    // against 2.
    stream << indent(depth + 4) << "Animations count: " << layer.getAnimationsCount() << gap
           << "Filters count: " << layer.getFilterCount() << gap << "Layers count: " << layer.getLayersCount()
           << endMessage;
    // Children are printed in index order, one unit deeper, right after their parent's two lines.
    for (std::size_t i = 0; i < layer.getLayersCount(); ++i)
        dumpLayer(*layer.getLayer(i), stream, depth + 1);
}

} // namespace Mirath::UIEngine
