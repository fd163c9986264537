// Textures, and the atlas that shares one among many pictures.

%{
#include "api/render/textures/bitmap_textures.h"
#include "api/render/textures/shared_texture_property.h"
#include "api/render/textures/texture_2d_attachment_property.h"
#include "api/render/textures/texture_2d_video_property.h"
#include "api/render/textures/texture_atlas.h"
%}

%typemap(javacode) Qenx::TextureProperty %{
  /** One grey value. */
  public static final int INTERNAL_FORMAT_LUMINANCE = 0;
  /** A grey value and alpha. */
  public static final int INTERNAL_FORMAT_LUMINANCE_ALPHA = 1;
  /** A depth, as precise as the driver likes. */
  public static final int INTERNAL_FORMAT_DEPTH = 2;
  /** A depth of 16 bits. */
  public static final int INTERNAL_FORMAT_DEPTH_16 = 3;
  /** A depth of 24 bits. The renderer refuses it. */
  public static final int INTERNAL_FORMAT_DEPTH_24 = 4;
  /** A depth of 32 bits. The renderer refuses it. */
  public static final int INTERNAL_FORMAT_DEPTH_32 = 5;
  /** A stencil value, as large as the driver likes. */
  public static final int INTERNAL_FORMAT_STENCIL = 6;
  /** A stencil value of 8 bits. */
  public static final int INTERNAL_FORMAT_STENCIL_8 = 7;
  /** A depth of 24 bits and a stencil value of 8. */
  public static final int INTERNAL_FORMAT_DEPTH_24_STENCIL_8 = 8;
  /** Red, green and blue. */
  public static final int INTERNAL_FORMAT_RGB = 9;
  /** Red, green, blue and alpha. */
  public static final int INTERNAL_FORMAT_RGBA = 10;
  /** Red alone. */
  public static final int INTERNAL_FORMAT_RED = 11;
  /** Red and green. */
  public static final int INTERNAL_FORMAT_RED_GREEN = 12;
  /** Four floats. The renderer refuses it. */
  public static final int INTERNAL_FORMAT_RGBA32F = 13;
  /** Three floats. The renderer refuses it. */
  public static final int INTERNAL_FORMAT_RGB32F = 14;

  /** Red, green, blue. */
  public static final int DATA_FORMAT_RGB = 0;
  /** Blue, green, red. The renderer refuses it. */
  public static final int DATA_FORMAT_BGR = 1;
  /** Red, green, blue, alpha. */
  public static final int DATA_FORMAT_RGBA = 2;
  /** Blue, green, red, alpha, where the driver has that extension. */
  public static final int DATA_FORMAT_BGRA = 3;
  /** One grey value. */
  public static final int DATA_FORMAT_LUMINANCE = 4;
  /** A grey value, alpha. */
  public static final int DATA_FORMAT_LUMINANCE_ALPHA = 5;
  /** One depth. */
  public static final int DATA_FORMAT_DEPTH = 6;
  /** A depth, a stencil value. */
  public static final int DATA_FORMAT_DEPTH_STENCIL = 7;
  /** Red alone. */
  public static final int DATA_FORMAT_RED = 8;
  /** Red, green. */
  public static final int DATA_FORMAT_RED_GREEN = 9;

  /** Each component is unsigned, of 8 bits: the usual type. */
  public static final int DATA_TYPE_UNSIGNED_BYTE = 0;
  /** Each component is signed, of 8 bits. */
  public static final int DATA_TYPE_BYTE = 1;
  /** Each component is unsigned, of 16 bits. */
  public static final int DATA_TYPE_UNSIGNED_SHORT = 2;
  /** Each component is signed, of 16 bits. */
  public static final int DATA_TYPE_SHORT = 3;
  /** Each component is unsigned, of 32 bits. */
  public static final int DATA_TYPE_UNSIGNED_INT = 4;
  /** Each component is signed, of 32 bits. */
  public static final int DATA_TYPE_INT = 5;
  /** Each component is a float. */
  public static final int DATA_TYPE_FLOAT = 6;
  /** A pixel has 5 bits of red, 6 of green and 5 of blue. */
  public static final int DATA_TYPE_PACKED_565 = 7;
  /** A pixel has 4 bits each of red, green, blue and alpha. */
  public static final int DATA_TYPE_PACKED_4444 = 8;
  /** A pixel has 24 bits of depth and 8 of stencil. */
  public static final int DATA_TYPE_PACKED_24_8 = 9;

  /** The nearest texel. */
  public static final int TEXTURE_FILTER_NEAREST = 0;
  /** A mix of the four nearest texels. */
  public static final int TEXTURE_FILTER_LINEAR = 1;
  /** The nearest texel of the nearest mipmap; only for drawing smaller. */
  public static final int TEXTURE_FILTER_NEAREST_MIPMAP_NEAREST = 2;
  /** A mix of four texels of the nearest mipmap; only for drawing smaller. */
  public static final int TEXTURE_FILTER_LINEAR_MIPMAP_NEAREST = 3;
  /** A mix of the nearest texels of two mipmaps; only for drawing smaller. */
  public static final int TEXTURE_FILTER_NEAREST_MIPMAP_LINEAR = 4;
  /** A mix of four texels each of two mipmaps; only for drawing smaller. */
  public static final int TEXTURE_FILTER_LINEAR_MIPMAP_LINEAR = 5;

  /** The renderer refuses it, although it is 0: use {@link #TEXTURE_WRAP_CLAMP_TO_EDGE}. */
  public static final int TEXTURE_WRAP_CLAMP = 0;
  /** The renderer refuses it: use {@link #TEXTURE_WRAP_CLAMP_TO_EDGE}. */
  public static final int TEXTURE_WRAP_CLAMP_TO_BORDER = 1;
  /** Outside 0 to 1 the texels of the edge go on. */
  public static final int TEXTURE_WRAP_CLAMP_TO_EDGE = 2;
  /** The picture repeats, every second time mirrored. */
  public static final int TEXTURE_WRAP_MIRRORED_REPEAT = 3;
  /** The picture repeats. */
  public static final int TEXTURE_WRAP_REPEAT = 4;
%}

%typemap(javacode) Qenx::SharedTextureProperty %{
  /** The pixels have no alpha. */
  public static final int SPACE_RGB = 0;
  /** The pixels have alpha. */
  public static final int SPACE_RGBA = 2;

  /** A byte for each component. */
  public static final int FORMAT_BYTE = 1;
  /** 16 bits for each pixel. */
  public static final int FORMAT_RGB565 = 7;
%}

CALLED_IN_FRAMES(void updateTextureMatrix, )
CALLED_IN_FRAMES(bool updateTextureMatrix, return)

namespace Qenx {

/**
 * What all textures share. Where a call takes a bitmap and recycle is true, the bitmap is recycled once it
 * is no longer needed, unless the call refuses it.
 */
class TextureProperty : public Property {
public:
    /** The INTERNAL_FORMAT: how the GPU stores the texels. */
    unsigned int getInternalFormat() const;
    /** The DATA_FORMAT: the components of the pixels that are given. */
    unsigned int getDataFormat() const;
    /** The DATA_TYPE of a component of the pixels that are given. */
    unsigned int getDataType() const;
    /** The TEXTURE_FILTER where the texture is drawn smaller. */
    unsigned int getMinFilter() const;
    /** The TEXTURE_FILTER where the texture is drawn larger. */
    unsigned int getMagFilter() const;
    /** The TEXTURE_WRAP of the first coordinate. */
    unsigned int getWrapS() const;
    /** The TEXTURE_WRAP of the second coordinate. */
    unsigned int getWrapT() const;
    /** The TEXTURE_WRAP of the third coordinate. */
    unsigned int getWrapR() const;
    /** Sets the TEXTURE_FILTER for drawing smaller. */
    void setMinFilter(unsigned int filter);
    /** Sets the TEXTURE_FILTER for drawing larger. */
    void setMagFilter(unsigned int filter);
};

/** A texture from bitmaps, which are read when they are uploaded, not when they are set. */
class BitmapTexture2DProperty : public TextureProperty {
public:
    /** Without pixels; with linear filters, and a TEXTURE_WRAP for each coordinate, such as CLAMP_TO_EDGE. */
    BitmapTexture2DProperty(unsigned int wrapS, unsigned int wrapT);
    /** Replaces the picture, with its size and format. */
    void setBitmap(JavaBitmap bitmap, bool recycle);
    /**
     * Copies a rectangle of the bitmap, all of it for null, to the position. A rectangle without area means
     * the whole bitmap too. The bitmap must have the format of the picture, and must not reach beyond it.
     */
    void addPatch(JavaBitmap bitmap, const Vector2i& position, const Recti* sourceRect, bool recycle);
    /** Its width in pixels. */
    unsigned int getWidth() const;
    /** Its height in pixels. */
    unsigned int getHeight() const;
    /** Whether the renderer makes the smaller levels. */
    bool isGenerateMipmapsEnabled() const;
    /** Has the renderer make the smaller levels. Switched on after the upload, they come with the next pixels. */
    void setGenerateMipmapsEnabled(bool enabled);
    /** Sets the TEXTURE_WRAP of both coordinates. */
    void setWrapType(unsigned int wrapS, unsigned int wrapT);
};

/**
 * Six square pictures as the faces of a cube. The getters of a face throw once the texture was handed to
 * the render side.
 */
class CubeMapTextureProperty : public TextureProperty {
public:
    /** Without faces; with linear filters, clamped to the edges. */
    CubeMapTextureProperty();
    /** Without faces; with these TEXTURE_FILTERs and TEXTURE_WRAPs. */
    CubeMapTextureProperty(unsigned int minFilter, unsigned int magFilter, unsigned int wrapS,
                           unsigned int wrapT, unsigned int wrapR);
    /** Replaces the faces by six squares of one size, which are read when they are uploaded. */
    void setBitmaps(JavaBitmap positiveX, JavaBitmap negativeX, JavaBitmap positiveY,
                    JavaBitmap negativeY, JavaBitmap positiveZ, JavaBitmap negativeZ, bool recycle);
    /** The INTERNAL_FORMAT of a face from 0 to 5. */
    unsigned int getInternalFormat(unsigned int face) const;
    /** The DATA_FORMAT of a face from 0 to 5. */
    unsigned int getDataFormat(unsigned int face) const;
    /** The DATA_TYPE of a face from 0 to 5. */
    unsigned int getDataType(unsigned int face) const;
    /** The number of levels that were given: always 1. */
    unsigned int getNumMipmaps() const;
    /** The edge in pixels; the level must be 0. */
    unsigned int getSize(unsigned int level) const;
    /** Whether the renderer makes the smaller levels. */
    bool isGenerateMipmapsEnabled() const;
    /** Has the renderer make the smaller levels. Switched on after the upload, they come with the next pixels. */
    void setGenerateMipmapsEnabled(bool enabled);
};

/**
 * A texture whose memory the application writes itself. Shaders need a samplerExternalOES for it, and it
 * keeps the filters of its first frame.
 */
class SharedTextureProperty : public TextureProperty {
public:
    %extend {
        /** For ARGB_8888 or RGB_565; with linear filters, clamped to the edges. */
        SharedTextureProperty(int width, int height, JavaBitmapConfig config) {
            const int format = getTextureFormat(nullptr, config);
            return new Qenx::SharedTextureProperty(width, height,
                                                   Qenx::SharedTextureProperty::getSpaceOf(format), format);
        }
        /** For ARGB_8888 or RGB_565; with these TEXTURE_FILTERs and TEXTURE_WRAPs. */
        SharedTextureProperty(int width, int height, JavaBitmapConfig config, unsigned int minFilter,
                              unsigned int magFilter, unsigned int wrapS, unsigned int wrapT) {
            const int format = getTextureFormat(nullptr, config);
            return new Qenx::SharedTextureProperty(width, height,
                                                   Qenx::SharedTextureProperty::getSpaceOf(format), format,
                                                   minFilter, magFilter, wrapS, wrapT);
        }
    }
    /** With the size, the format and a copy of the pixels of the bitmap. */
    SharedTextureProperty(JavaBitmap bitmap, unsigned int minFilter, unsigned int magFilter, unsigned int wrapS,
                          unsigned int wrapT, bool recycle);
    /** Its width in pixels. */
    unsigned int getWidth() const;
    /** Its height in pixels. */
    unsigned int getHeight() const;
    /** The SPACE: whether the pixels have alpha. */
    int getSpace() const;
    /** The FORMAT: a byte for each component, or 16 bits for a pixel. */
    int getFormat() const;
    /** The bytes from one row to the next. */
    unsigned int getStride() const;
    /** The bytes of all rows. */
    unsigned int getSize() const;
    /** The address of the platform's buffer, not of its pixels. */
    NativeAddress getBuffer() const;
    /** Locks the pixels and gives their address; 0, and no lock, when they cannot be had. */
    NativeAddress lockNative();
    %extend {
        /**
         * Locks the pixels and gives them. The result does not keep this object alive, and is void after
         * unlockNative.
         */
        JavaByteBuffer getBufferAndLock() {
            return $self->getBufferAndLock([](DirectBytes pixels) {
                return createDirectByteBuffer(nullptr, pixels.data(), pixels.size());
            });
        }
    }
    /** Gives one lock back. */
    void unlockNative();
    /** Makes sure that what was written shows. */
    void textureUpdated();
    /**
     * Copies a rectangle of the bitmap, all of it for null, to the position. A rectangle without area means
     * nothing.
     */
    void addPatch(JavaBitmap bitmap, const Vector2i& position, const Recti* sourceRect, bool recycle);
};

/**
 * A texture whose frames a surface renderer draws. Shaders need a samplerExternalOES for it, and it keeps
 * the filters of its first frame. A material does not listen to it: later frames show only where a layer
 * holds it itself.
 */
class Texture2DVideoProperty : public TextureProperty {
public:
    /** The name is that of the uniform which receives the visible part of a frame. */
    Texture2DVideoProperty(const std::string& uniformName);
    /**
     * Sets who draws the frames; null for nobody. The texture keeps the renderer alive, so the renderer keeps only a
     * {@link QETexture2DVideoPropertyWeakRef} to it.
     */
    void setUpdater(SurfaceRenderer* renderer);
    /** Takes the visible part from the transform of a frame. On the UI thread, or inside onDraw. */
    void updateTextureMatrix(const Matrix4f& matrix);
    /** Announces a new frame. On the UI thread. */
    void textureUpdated();
};

/** Lets a producer of frames reach a video texture without keeping it alive. */
class Texture2DVideoPropertyWeakRef {
public:
    /** Refers to the texture. */
    Texture2DVideoPropertyWeakRef(const Texture2DVideoProperty& property);
    /** Announces a new frame; false when the texture is gone. On the UI thread. */
    bool textureUpdated() const;
    /** Passes the transform of a frame on; false when the texture is gone. On the UI thread, or inside onDraw. */
    bool updateTextureMatrix(const Matrix4f& matrix) const;
};

/** A texture that a render target draws into; it has the target's size. */
class Texture2DAttachmentProperty : public TextureProperty {
public:
    /** From the codes of QETextureProperty. */
    Texture2DAttachmentProperty(bool generateMipmaps, unsigned int internalFormat, unsigned int dataFormat,
                                unsigned int dataType, unsigned int minFilter, unsigned int magFilter,
                                unsigned int wrapS, unsigned int wrapT);
    /** Whether the renderer makes the smaller levels. */
    bool isGenerateMipmapsEnabled() const;
    /** Sets whether the renderer makes the smaller levels. */
    void setGenerateMipmapsEnabled(bool enabled);
    /** The application's own OpenGL ES texture, or 0. */
    unsigned int getExternalId() const;
    /** Draws into this OpenGL ES texture; into one of the renderer's for 0. */
    void setExternalId(unsigned int id);
};

/**
 * Many small pictures in one texture, each in a rectangle that is known by an id; 0 names none. Made on the
 * thread of a context.
 */
class TextureAtlas {
public:
    /** Over a texture that has a bitmap. */
    TextureAtlas(BitmapTexture2DProperty& texture);
    /** Over a shared texture. */
    TextureAtlas(SharedTextureProperty& texture);
    /** Without a texture: only the places count. */
    TextureAtlas(int width, int height);
    /** Whether every pixel is taken. */
    bool isFilled() const;
    /** Whether no pixel is taken. */
    bool isEmpty() const;
    /** Its width in pixels. */
    int getWidth() const;
    /** Its height in pixels. */
    int getHeight() const;
    /** The texture, or null. */
    Property getTexture() const;
    /** A rectangle in texture coordinates; zeros for an unknown id. */
    Rect getTextureCoords(long long id) const;
    /** A rectangle in pixels; zeros for an unknown id. */
    Recti getRect(long long id) const;
    /** Reserves a rectangle; 0 when there is no room. */
    long long addRect(int width, int height);
    /** Copies the bitmap, of the texture's format, into a new rectangle; 0, and nothing recycled, without room. */
    long long addRect(JavaBitmap bitmap, bool recycle);
    /** Copies the bitmap, from the offset on unless that is null, into a rectangle; false for an unknown id. */
    bool addPatch(long long id, JavaBitmap bitmap, const Vector2i* offset, bool recycle);
    /** Frees a rectangle; false for an unknown id. */
    bool removeRect(long long id);
    /** Frees all rectangles; the texture keeps its pixels. */
    void clear();
};

} // namespace Qenx

%clear void updateTextureMatrix, bool updateTextureMatrix;
