/*
 * Turns Java assets, files and streams into compressed textures and loaded fonts. Each overload
 * that takes a jobject sets up a reader on its own stack, calls `init` on it and hands it to the
 * overload that takes a DataReader, where the engine reads the stream. The reader has to be
 * initialised before that step, and it lives until the engine's call has returned.
 */
#include "api/render/loaders.h"

#include "api/base/log_failure.h"
#include "api/base/readers/asset_data_reader.h"
#include "api/base/readers/file_data_reader.h"
#include "core/runtime/exception.h"
#include "import/font/font_manager_factory.h"
#include "import/texture/compressed_texture_factory.h"

namespace Qenx {

BitmapTexture2DProperty CompressedTextureFactory::createTexture(DataReader& reader) {
    return BitmapTexture2DProperty(Mirath::CompressedTextureFactory::createTexture(reader.getStream(false)));
}

BitmapTexture2DProperty CompressedTextureFactory::createTexture(jobject assetManager,
                                                                const std::string& fileName) {
    if (assetManager == nullptr)
        throw Mirath::Runtime::NullPointerException("parameter assetManager is null");
    AssetDataReader reader;
    reader.init(assetManager, fileName);
    return createTexture(reader);
}

BitmapTexture2DProperty CompressedTextureFactory::createTexture(jobject source) {
    FileDataReader reader;
    reader.init(source);
    return createTexture(reader);
}

// Has a name of its own because `createTexture(jobject)` already stands for a source read through
// FileDataReader; two overloads with one jobject could not be told apart.
BitmapTexture2DProperty CompressedTextureFactory::createTextureAsset(jobject assetInputStream) {
    if (assetInputStream == nullptr)
        throw Mirath::Runtime::NullPointerException("parameter assetInputStream is null");
    AssetDataReader reader;
    reader.init(assetInputStream);
    return createTexture(reader);
}

void FontManagerTTF::loadFontData(DataReader& reader, const std::string& fontName) {
    // A refused font does not throw, so the caller goes on as after a success. For the name
    // `title` the log gets `"title" can not be loaded`; that temporary string lives until
    // `logFailure` returns.
    if (!Mirath::Image::FontManagerFactoryTtf().getFontManagerTtf()->loadFont(reader.getStream(false),
                                                                              fontName))
        logFailure("FontManagerTTF::loadFontData", ('"' + fontName + "\" can not be loaded").c_str());
}

void FontManagerTTF::loadFontData(jobject assetManager, const std::string& fileName,
                                  const std::string& fontName) {
    AssetDataReader reader;
    reader.init(assetManager, fileName);
    loadFontData(reader, fontName);
}

void FontManagerTTF::loadFontData(jobject source, const std::string& fontName) {
    FileDataReader reader;
    reader.init(source);
    loadFontData(reader, fontName);
}

} // namespace Qenx
