#pragma once

// Compressed textures and fonts from assets and files. Each call opens its source, reads it on the caller's
// thread and closes it, also a stream of the caller's.

#include "api/base/readers/data_reader.h"
#include "api/render/textures/bitmap_textures.h"

#include <jni.h>
#include <string>

namespace Qenx {

class CompressedTextureFactory {
public:
    [[nodiscard]] static BitmapTexture2DProperty createTexture(DataReader& reader);
    [[nodiscard]] static BitmapTexture2DProperty createTexture(jobject assetManager,
                                                               const std::string& fileName);
    // From an object that has `getFD`.
    [[nodiscard]] static BitmapTexture2DProperty createTexture(jobject source);
    [[nodiscard]] static BitmapTexture2DProperty createTextureAsset(jobject assetInputStream);
};

// A name keeps its first font. A file that is no font is only logged.
class FontManagerTTF {
public:
    static void loadFontData(DataReader& reader, const std::string& fontName);
    static void loadFontData(jobject assetManager, const std::string& fileName, const std::string& fontName);
    // From an object that has `getFD`.
    static void loadFontData(jobject source, const std::string& fontName);
    static void loadFontDataAsset(jobject assetManager, const std::string& name) {
        loadFontData(assetManager, name, name);
    }
};

} // namespace Qenx
