#pragma once

// What the device's OpenGL ES and EGL are and can do. Gathered once, through a context of its own, then only
// read, from any thread. The getters throw until gathering has succeeded.

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::GraphicsEngine {

class GLInfo {
public:
    // True when everything could be asked. What the thread had bound stays bound.
    bool gather();
    [[nodiscard]] bool isValid() const { return valid; }

    [[nodiscard]] std::int32_t getMaxTextureSize() const;
    [[nodiscard]] const std::string& getVersion() const;
    [[nodiscard]] const std::string& getVendor() const;
    [[nodiscard]] const std::string& getRenderer() const;
    [[nodiscard]] const std::vector<std::int32_t>& getCompressedTextureFormats() const;
    [[nodiscard]] const std::string& getExtensions() const; // separated by blanks
    [[nodiscard]] const std::string& getEGLVersion() const;
    [[nodiscard]] const std::string& getEGLVendor() const;
    [[nodiscard]] const std::string& getEGLExtensions() const;

private:
    bool queryAll();
    template <typename T>
    const T& require(const T& value, const char* message) const;

    std::atomic<bool> valid = false; // set last
    std::int32_t maxTextureSize = 0;
    std::string glVersion;
    std::string glVendor;
    std::string glRenderer;
    std::vector<std::int32_t> compressedTextureFormats;
    std::string glExtensions;
    std::string eglVendor;
    std::string eglVersion;
    std::string eglExtensions;
};

} // namespace Mirath::GraphicsEngine
