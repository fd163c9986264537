#pragma once

// Loads the DejaVu fonts of this machine into the process's font manager.

#include "import/font/font_manager_factory.h"
#include "testing/engine/memory_stream.h"

#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace zel_testing {

inline std::string getFontPath(const std::string& face) {
    return "/usr/share/fonts/truetype/dejavu/DejaVu" + face + ".ttf";
}

// `face` is for example "Sans-Bold".
inline void loadFont(const std::string& face, const std::string& name) {
    std::vector<uint8_t> bytes(std::filesystem::file_size(getFontPath(face)));
    std::ifstream(getFontPath(face), std::ios::binary)
        .read(reinterpret_cast<char*>(bytes.data()), bytes.size());
    const Mirath::System::SmartPtr<Mirath::System::Stream> stream(new Mirath::MemoryStream(std::move(bytes)));
    if (!Mirath::Image::FontManagerFactoryTtf().getFontManagerTtf()->loadFont(stream, name))
        throw std::runtime_error("cannot load " + face);
}

} // namespace zel_testing
