import static testing.Check.equal;
import static testing.Check.fails;
import static testing.Check.that;

import android.content.res.AssetManager;
import android.graphics.Bitmap;
import android.graphics.Rect;
import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.io.FileInputStream;
import java.io.IOException;
import java.nio.ByteBuffer;
import java.util.Arrays;
import java.util.List;

/** Pictures come out pixel for pixel. Their widths are odd, so that no row is as long as its stride. */
final class Textures {
    private static final int EDGE = QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE;

    private Textures() {}

    private static QEBitmapTexture2DProperty texture(Bitmap bitmap, boolean recycle) {
        QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(EDGE, EDGE);
        texture.setMinFilter(QETextureProperty.TEXTURE_FILTER_NEAREST);
        texture.setMagFilter(QETextureProperty.TEXTURE_FILTER_NEAREST);
        texture.setBitmap(bitmap, recycle);
        return texture;
    }

    private static QESharedTextureProperty shared(int width, int height) {
        return new QESharedTextureProperty(width, height, Bitmap.Config.ARGB_8888, 0, 0, EDGE, EDGE);
    }

    private static boolean contains(Rect rect, int x, int y) {
        return x >= rect.left && x < rect.right && y >= rect.top && y < rect.bottom;
    }

    static void showABitmapAndItsPatches() {
        Bitmap picture = Scene.bitmap(1, 7, 5);
        Bitmap patch = Scene.bitmap(2, 5, 5);
        Bitmap corner = Scene.bitmap(3, 1, 1);
        QEBitmapTexture2DProperty texture = texture(picture, true);
        equal(List.of(7, 5, 10, 2, 0), List.of(texture.getWidth(), texture.getHeight(), texture.getInternalFormat(),
                texture.getDataFormat(), texture.getDataType()));
        try (Scene scene = new Scene(7, 5)) {
            scene.show(Scene.textured("sampler2D", texture));
            that(!picture.isRecycled(), "it is not uploaded yet");
            scene.expect((x, y) -> Scene.pattern(1, x, y));
            that(picture.isRecycled(), "it is uploaded");

            texture.addPatch(patch, new QEVector2i(3, 1), new Rect(4, 4, 1, 2), true); // corners in any order
            texture.addPatch(corner, new QEVector2i(0, 0), null, false);
            scene.expect((x, y) -> x + y == 0 ? Scene.pattern(3, 0, 0)
                    : contains(new Rect(3, 1, 6, 3), x, y) ? Scene.pattern(2, x - 2, y + 1) : Scene.pattern(1, x, y));
            equal(List.of(true, false), List.of(patch.isRecycled(), corner.isRecycled()));
        }
    }

    private static void checkAtlas(Scene scene, QETextureAtlas atlas, String sampler) {
        that(atlas.isEmpty() && !atlas.isFilled(), "it is new");
        long first = atlas.addRect(Scene.bitmap(1, 5, 4), true);
        long second = atlas.addRect(3, 4);
        that(atlas.isFilled(), "both fit exactly");
        equal(0L, atlas.addRect(1, 1));
        that(atlas.addPatch(second, Scene.bitmap(2, 9, 9), null, true), "it is placed");
        that(atlas.addPatch(second, Scene.bitmap(3, 3, 4), new QEVector2i(2, 1), true), "it is placed");

        Rect rect = atlas.getRect(second);
        RectF coords = atlas.getTextureCoords(second);
        equal(List.of(5, 0, 8, 4, 8, 4),
                List.of(rect.left, rect.top, rect.right, rect.bottom, atlas.getWidth(), atlas.getHeight()));
        equal(List.of(.625f, 0f, 1f, 1f), List.of(coords.left, coords.top, coords.right, coords.bottom));
        scene.show(Scene.textured(sampler, atlas.getTexture()));
        scene.expect((x, y) -> x < 5 ? Scene.pattern(1, x, y)
                : x == 5 && y < 3 ? Scene.pattern(3, 2, y + 1) : Scene.pattern(2, x - 5, y));

        equal(List.of(true, false, 0),
                List.of(atlas.removeRect(first), atlas.removeRect(first), atlas.getRect(first).right));
        atlas.clear();
        that(atlas.isEmpty(), "it is cleared");
    }

    static void showTheRectanglesOfAnAtlas() {
        try (Scene scene = new Scene(8, 4)) {
            checkAtlas(scene, new QETextureAtlas(texture(Scene.bitmap(0, 8, 4), true)), "sampler2D");
            checkAtlas(scene, new QETextureAtlas(shared(8, 4)), "samplerExternalOES");
        }
        QETextureAtlas places = new QETextureAtlas(100, 100);
        equal(null, places.getTexture());
        for (int side : new int[] {65537, 32768, -1, -65535}) {
            equal(List.of(0L, 0L), List.of(places.addRect(side, 1), places.addRect(1, side)));
        }
    }

    static void showEachFaceOfACube() {
        Bitmap[] faces = new Bitmap[6];
        Arrays.setAll(faces, face -> Scene.bitmap(face, 3, 3));
        QECubeMapTextureProperty cube = new QECubeMapTextureProperty(0, 0, EDGE, EDGE, EDGE);
        cube.setBitmaps(faces[0], faces[1], faces[2], faces[3], faces[4], faces[5], true);
        equal(List.of(3, 1, 10, 2, 0), List.of(cube.getSize(0), cube.getNumMipmaps(), cube.getInternalFormat(5),
                cube.getDataFormat(5), cube.getDataType(5)));

        Bitmap good = Scene.bitmap(9, 5, 5);
        Bitmap bad = Scene.bitmap(9, 5, 4);
        Refusals.engine("CubeMapTextureProperty::setTextures: invalid size of texture",
                () -> cube.setBitmaps(good, good, good, good, good, bad, true));
        Refusals.engineNull(
                "parameter bitmap is null", () -> cube.setBitmaps(good, good, good, good, good, null, true));
        that(!good.isRecycled() && !bad.isRecycled(), "they were refused");

        // The direction in which each face has its texel (s, t), by the table of OpenGL ES.
        String[] directions = {"1, -t, -s", "-1, -t, s", "s, 1, t", "s, -1, -t", "s, -t, 1", "-s, -t, -1"};
        try (Scene scene = new Scene(3, 3)) {
            for (int i = 0; i < 6; ++i) {
                int face = i;
                QEMaterial material =
                        Scene.material("uniform samplerCube cube; vec3 towards(float s, float t) { return vec3("
                                        + directions[face] + "); }",
                                "textureCube(cube, towards(place.x * 2.0 - 1.0, place.y * 2.0 - 1.0))");
                material.setProperty("cube", cube);
                scene.show(material);
                scene.expect((x, y) -> Scene.pattern(face, x, y));
                that(faces[face].isRecycled(), "it is uploaded");
            }
        }
    }

    static void showWhatIsWrittenIntoSharedMemory() {
        try (Scene scene = new Scene(7, 5)) {
            Bitmap start = Scene.bitmap(9, 7, 5);
            QESharedTextureProperty texture = new QESharedTextureProperty(start, 0, 0, EDGE, EDGE, true);
            that(start.isRecycled(), "it is copied at once");
            scene.show(Scene.textured("samplerExternalOES", texture));
            scene.expect((x, y) -> Scene.pattern(9, x, y));

            ByteBuffer pixels = texture.getBufferAndLock();
            equal(texture.getSize(), pixels.capacity());
            for (int y = 0; y < 5; ++y) {
                for (int x = 0; x < 7; ++x) {
                    pixels.putInt(
                            y * texture.getStride() + 4 * x, Integer.reverseBytes(Scene.pattern(1, x, y) << 8 | 255));
                }
            }
            texture.unlockNative();
            texture.textureUpdated();
            scene.expect((x, y) -> Scene.pattern(1, x, y));

            texture.addPatch(Scene.bitmap(2, 3, 2), new QEVector2i(4, 3), null, true);
            scene.expect((x, y) -> x >= 4 && y >= 3 ? Scene.pattern(2, x - 4, y - 3) : Scene.pattern(1, x, y));
            long address = texture.lockNative();
            texture.unlockNative();
            that(address != 0 && texture.getBuffer() != 0 && texture.getBuffer() != address,
                    "pixels and buffer are two things");
        }
    }

    /** The first camera draws two strips into a target, where only its depth buffer keeps the nearer one. */
    static void showWhatAnotherCameraDrew() {
        QETexture2DAttachmentProperty texture = Scene.attachment();
        QERenderTarget target = new QERenderTargetToTexture();
        target.setSize(3, 3);
        target.attachTexture2D(QERenderTarget.ATTACHMENT_POINT_COLOR_0, texture, 0);
        target.attachRenderBuffer(QERenderTarget.ATTACHMENT_POINT_DEPTH, new QERenderBuffer());
        target.attachTexture2D(12, Scene.attachment(), 0);
        QECamera camera = Scene.camera(3, 3);
        camera.setTechnicName("inner");
        camera.setPriority(1);
        camera.setRenderTarget(target);
        try (Scene scene = new Scene(3, 3)) {
            scene.stage.addCamera(camera);
            scene.show(Scene.textured("sampler2D", texture));
            for (int color : new int[] {Scene.RED, Scene.GREEN}) {
                QEDepthProperty depth = new QEDepthProperty();
                depth.setDepthTestEnabled(true);
                QEMaterial material = Scene.plain(color);
                material.setTechnicName("inner");
                material.setProperty("depth", depth);
                scene.stage.add(color == Scene.RED ? Scene.strip(0, 1 / 3f, 0) : Scene.strip(0, 2 / 3f, .5f), material);
            }
            scene.expect((x, y) -> x == 0 ? Scene.RED : x == 1 ? Scene.GREEN : Scene.BLACK);
            target.detach(QERenderTarget.ATTACHMENT_POINT_DEPTH);
            scene.expect((x, y) -> x < 2 ? Scene.GREEN : Scene.BLACK);
        }
    }

    static void showACompressedFileFromEachSource() throws IOException {
        AssetManager assets = new AssetManager(QEEngine.getTextureFolder());
        FileInputStream file = new FileInputStream(QEEngine.getTextureFolder() + "/gradient.ktx");
        List<QEBitmapTexture2DProperty> textures =
                List.of(QECompressedTextureFactory.createTexture(assets, "gradient.ktx"),
                        QECompressedTextureFactory.createTextureAsset(assets.open("gradient.ktx")),
                        QECompressedTextureFactory.createTexture(file));
        that(!file.getFD().valid(), "the caller's stream is closed");
        try (Scene scene = new Scene(32, 16)) {
            scene.show(Scene.textured("sampler2D", textures.get(0)));
            scene.expect(8, (x, y) -> 8 * x << 16 | 128 << 8 | 255 - 8 * x);
            int[] first = scene.stage.draw();
            for (QEProperty texture : textures) {
                scene.show(Scene.textured("sampler2D", texture));
                scene.stage.expect(first, 0);
            }

            // One block of ETC1 whose texels are all (138, 70, 36).
            Bitmap block = Bitmap.createCompressed(4, 4, 0x8D64, new byte[] {(byte) 0x88, 0x44, 0x22, 0, 0, 0, 0, 0});
            scene.show(Scene.textured("sampler2D", texture(block, true)));
            scene.expect(0x8A4624);
        }
    }

    static void recycleNoBitmapThatTheyRefuse() {
        Bitmap bitmap = Scene.bitmap(1, 3, 3);
        QETextureAtlas small = new QETextureAtlas(2, 2);
        equal(0L, small.addRect(bitmap, true));
        equal(false, small.addPatch(12345, bitmap, null, true));
        fails(RuntimeException.class, null, () -> shared(2, 2).addPatch(bitmap, new QEVector2i(), null, true));
        fails(NullPointerException.class, "Array is null", () -> shared(4, 4).addPatch(bitmap, null, null, true));

        QETextureAtlas packed = new QETextureAtlas(new QESharedTextureProperty(4, 4, Bitmap.Config.RGB_565));
        fails(RuntimeException.class, null, () -> packed.addRect(bitmap, true));
        that(packed.isEmpty(), "no rectangle stays without an owner");

        QEBitmapTexture2DProperty uploaded = texture(Scene.bitmap(0, 4, 4), false);
        QEEngine.makeReadOnly(uploaded);
        String readOnly = "GraphicBufferTexture2DProperty::%s(): graphic buffer is not user modifiable";
        Refusals.engine(readOnly.formatted("setGraphicBuffer"), () -> uploaded.setBitmap(bitmap, true));
        Refusals.engine(readOnly.formatted("addPatch"), () -> new QETextureAtlas(uploaded).addRect(bitmap, true));

        QEBitmapTexture2DProperty texture = texture(Scene.bitmap(0, 4, 4), false);
        QEBitmapTexture2DProperty wide = texture(Scene.bitmap(0, 8, 4), false);
        QEBitmapTexture2DProperty high = texture(Scene.bitmap(0, 4, 8), false);
        QETextureAtlas atlas = new QETextureAtlas(texture);
        Bitmap packedPixels = Bitmap.createBitmap(3, 3, Bitmap.Config.RGB_565);
        Refusals.engine("The patch has another format than its texture, or reaches beyond it",
                () -> texture.addPatch(packedPixels, new QEVector2i(0, 0), null, true),
                () -> wide.addPatch(bitmap, new QEVector2i(0, 2), null, true),
                () -> high.addPatch(bitmap, new QEVector2i(2, 0), null, true),
                () -> texture.addPatch(bitmap, new QEVector2i(0, -1), new Rect(0, 0, 1, 1), true),
                () -> atlas.addRect(packedPixels, true),
                () -> atlas.addPatch(atlas.addRect(1, 1), packedPixels, null, true));
        QEBitmapTexture2DProperty empty = new QEBitmapTexture2DProperty(EDGE, EDGE);
        fails(NullPointerException.class, null, () -> empty.addPatch(bitmap, new QEVector2i(0, 0), null, true));

        Bitmap gray = Bitmap.createBitmap(3, 3, Bitmap.Config.ALPHA_8);
        fails(RuntimeException.class, null, () -> new QESharedTextureProperty(gray, 0, 0, EDGE, EDGE, true));
        for (Bitmap refused : List.of(bitmap, packedPixels, gray)) {
            that(!refused.isRecycled(), refused.getConfig() + " can still go elsewhere");
        }
    }
}
