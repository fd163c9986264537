// Compressed textures and fonts from assets and files.

%{
#include "api/render/loaders.h"
%}

namespace Qenx {

/** Makes textures from PKM, ASTC, DDS and KTX files. */
class CompressedTextureFactory {
public:
    /** From an asset. */
    static BitmapTexture2DProperty createTexture(JavaAssetManager assetManager, const std::string& fileName);
    /** From an object that has getFD, such as a FileInputStream, which is closed. */
    static BitmapTexture2DProperty createTexture(JavaDescriptorSource source);
    /** From a stream that an asset manager opened, which is closed. */
    static BitmapTexture2DProperty createTextureAsset(JavaAssetStream assetInputStream);
};

/**
 * Registers TrueType fonts for the process, for the morphing texts of {@code QEGeometryGeneratorFactory}; text layers
 * do not use them. Those look for a name in small letters, so a font under any other is never found. A name keeps its
 * first font; a file that is no font is only logged.
 */
class FontManagerTTF {
public:
    /** From an asset. */
    static void loadFontData(JavaAssetManager assetManager, const std::string& fileName,
                             const std::string& fontName);
    /** From an object that has getFD, such as a FileInputStream, which is closed. */
    static void loadFontData(JavaDescriptorSource source, const std::string& fontName);
    /** From an asset, whose path becomes the font's name, and so has to be in small letters. */
    static void loadFontDataAsset(JavaAssetManager assetManager, const std::string& name);
};

} // namespace Qenx
