import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import com.corvane.android.sdk.zel.within.QEWithin;
import java.util.*;
import java.util.function.*;
import testing.Check;
import testing.Screen;

final class Pictures {
    static void ofAButtonFollowTheFocus() {
        try (Screen screen = new Screen(16, 8)) {
            Kit.add(screen, new QEWidgetCanvas(Kit.SIZE, Kit.ARGB) {
                @Override public void onDraw(Canvas canvas) { canvas.drawColor(isInFocus() ? 0xFF3060C0 : 0xFF808080); }
                @Override public void onFocusChanged() { invalidate(); }
            }).setFocusable(true);
            Check.equal(0xFF808080, screen.draw()[40]);
            Kit.press(screen, Kit.RIGHT);
            Check.equal(0xFF3060C0, screen.draw()[40]);
        }
    }

    /** Six by six, white in a blue frame of two; only the white stretches. */
    private static Bitmap ninePatch() throws ReflectiveOperationException {
        java.nio.ByteBuffer chunk = java.nio.ByteBuffer.allocate(48).order(java.nio.ByteOrder.nativeOrder());
        chunk.put(new byte[] {1, 2, 2, 0}).position(32).putInt(2).putInt(4).putInt(2).putInt(4);
        var create = Bitmap.class.getDeclaredMethod("create", int.class, int.class, Bitmap.Config.class, byte[].class);
        create.setAccessible(true);
        Bitmap bitmap = (Bitmap) create.invoke(null, 6, 6, Kit.ARGB, chunk.array());
        bitmap.eraseColor(Kit.BLUE);
        for (int i = 0; i < 4; i++) {
            bitmap.setPixel(2 + i % 2, 2 + i / 2, Kit.WHITE);
        }
        return bitmap;
    }

    static void ofAPageEqualAComposedOne() throws ReflectiveOperationException {
        int side = 96;
        var composed = new java.awt.image.BufferedImage(side, side, java.awt.image.BufferedImage.TYPE_INT_ARGB);
        java.awt.Graphics2D pen = composed.createGraphics();
        int[][] boxes = {{0xFF202020, 0, 0, side, side}, {Kit.GREEN, 4, 4, 30, 20}, {Kit.BLUE, 20, 10, 40, 30},
                {Kit.WHITE, 22, 12, 36, 26}, {0xFFFFFF00, 70, 6, 10, 30}, {Kit.RED, 0, 0, 40, 20}};
        for (int[] box : boxes) {
            if (box[0] == Kit.RED) {
                pen.translate(30, 50);
                pen.rotate(0.5);
            }
            pen.setColor(new java.awt.Color(box[0]));
            pen.fillRect(box[1], box[2], box[3], box[4]);
        }

        try (Screen screen = new Screen(side, side)) {
            QEWidget page = Kit.add(screen, new QEWidgetImage(new QEVector2f(side, side), 0xFF202020));
            QEWidgetImage framed = Kit.add(page, new QEWidgetImage(new QEVector2f(40, 30), Kit.WHITE));
            framed.setPosition(20, 10);
            framed.setBitmap(ninePatch(), true);
            Check.that(framed.isPreMultipliedRGBAEnabled(), "a bitmap is premultiplied");
            QEWidget turned = Kit.add(page, new QEWidgetImage(new QEVector2f(40, 20), Kit.RED));
            turned.setPosition(30, 50);
            turned.setRotationZ(0.5f);
            QELayerImage layer = new QELayerImage();
            layer.setPosition(4, 4);
            layer.setSize(30, 20);
            layer.setColor(Kit.GREEN);
            new QEWidgetDecorator(page).addL(layer);
            Kit.focus(page);
            page.showCursor(new QEVector2f(70, 6), new QEVector2f(10, 30), 0xFFFFFF00);

            // The message loop does not turn meanwhile, so the cursor cannot blink.
            Bitmap shot = Bitmap.createBitmap(side, side, Kit.ARGB);
            page.makeScreenShot(shot);
            for (int y = 2; y < side - 2; y++) {
                for (int x = 2; x < side - 2; x++) {
                    if (Arrays.stream(composed.getRGB(x - 2, y - 2, 5, 5, null, 0, 5)).distinct().count() == 1
                            && (composed.getRGB(x, y) != Kit.WHITE || x > 31 && x < 48 && y > 19 && y < 30)) {
                        Check.that(composed.getRGB(x, y) == shot.getPixel(x, y),
                                x + ", " + y + ": " + Integer.toHexString(shot.getPixel(x, y)));
                    }
                }
            }
            Check.equal(List.of(Kit.BLUE, Kit.BLUE), List.of(shot.getPixel(20, 30), shot.getPixel(40, 39)));
            Check.that((shot.getPixel(24, 25) >> 16 & 255) > 100, "the frame does not stretch");
            Check.that(screen.surface.getWidgetAtPoint(new QEVector2f(40, 65)) == turned, "the turned one");

            page.moveCursor(new QEVector2f(80, 60), new QEVector2f(6, 30), Kit.GREEN);
            page.makeScreenShot(shot);
            Check.equal(List.of(0xFF202020, Kit.GREEN), List.of(shot.getPixel(75, 85), shot.getPixel(83, 85)));
            page.hideCursor();
            page.makeScreenShot(shot);
            Check.equal(0xFF202020, shot.getPixel(83, 85));
        }
    }

    static void ofACanvasAddUpFromPatchesAndOutliveIt() {
        for (Bitmap.Config format : List.of(Kit.ARGB, Bitmap.Config.RGB_565)) {
            try (Screen screen = new Screen(32, 32)) {
                List<RectF> spots = new ArrayList<>();
                int[] width = {0};
                QEWidget parent = Kit.add(screen, new QEWidget(Kit.SIZE));
                QEWidgetCanvas canvas = Kit.add(parent, new QEWidgetCanvas(new QEVector2f(32, 32), format) {
                    @Override public void onDraw(Canvas on) {
                        width[0] = on.getWidth();
                        on.drawColor(Kit.BLUE);
                        Paint paint = new Paint();
                        paint.setColor(Kit.RED);
                        spots.forEach(r -> on.drawRect(r.left * 1.5f, r.top * 1.5f, r.right * 1.5f, r.bottom * 1.5f, paint));
                    }
                });
                canvas.setCanvasScale(1.5f, 1.5f);
                screen.draw();
                int[] patched = null;
                for (RectF spot : List.of(new RectF(2, 4, 8, 10), new RectF(20, 6, 30, 12), new RectF(10, 20, 16, 32))) {
                    spots.add(spot);
                    canvas.invalidate(new RectF(spot.left - 1, spot.top - 1, spot.right + 1, spot.bottom + 1));
                    patched = screen.draw();
                    Check.that(width[0] < 48, "only a patch");
                }
                Check.equal(List.of(Kit.RED, Kit.BLUE, format), List.of(patched[8 * 32 + 25], patched[0], canvas.getFormat()));
                canvas.invalidate();
                screen.expect(patched, screen.draw(), 0);
                Check.equal(48, width[0]);
                canvas.delete();
                parent.invalidate();
                screen.expect(patched, screen.draw(), 0);
            }
        }
    }

    static void ofARendererAreAskedForAgain() {
        try (Screen screen = new Screen(16, 8)) {
            QEWidgetSurface[] widget = {null};
            Kit.Renderer renderer = new Kit.Renderer() {
                @Override public void onDraw(int texture) {
                    widget[0].updateTextureMatrix(QEMatrix4f.identity());
                    super.onDraw(texture);
                }
            };
            widget[0] = new QEWidgetSurface(Kit.SIZE, renderer);
            screen.surface.addW(widget[0]);
            for (Runnable cause : List.<Runnable>of(() -> {}, widget[0]::invalidate, () -> widget[0].invalidate(new RectF(0, 0, 1, 1)))) {
                int before = renderer.frames.get();
                cause.run();
                screen.draw();
                Check.that(renderer.frames.get() > before, "a new frame");
            }
        }
    }

    /** The region is the green half of a red widget; the first pixel tells which was taken. */
    static void areTakenInElevenForms() {
        try (Screen screen = new Screen(16, 8)) {
            QEWidget widget = Kit.add(screen, new QEWidgetImage(Kit.SIZE, Kit.RED));
            Kit.add(widget, new QEWidgetImage(new QEVector2f(8, 8), Kit.GREEN)).setPosition(8, 0);
            QEWidgetImage viewer = Kit.add(screen, new QEWidgetImage(Kit.SIZE, Kit.WHITE));
            Bitmap bitmap = Bitmap.createBitmap(8, 8, Kit.ARGB);
            Rect region = new Rect(8, 0, 16, 8);
            QEVector2i size = new QEVector2i(8, 4);
            Object[] result = {null};
            var filled = new QEGraphicBufferScreenshotListenerBase() {
                @Override public void onCompleted(Bitmap taken) { result[0] = taken; }
            };
            var made = new QEScreenshotPropertyListener() {
                @Override public void onCompleted(QETexture2DAttachmentProperty taken) { result[0] = taken; }
            };
            Object[][] forms = {{bitmap}, {bitmap, region}, {}, {size}, {region}, {region, size}, {bitmap, filled},
                    {bitmap, region, filled}, {made}, {size, made}, {region, size, made}};
            for (Object[] form : forms) {
                List<Object> arguments = List.of(form);
                bitmap.eraseColor(0);
                result[0] = null;
                Object taken = Settings.call(widget, "makeScreenShot", form);
                if (arguments.contains(filled) || arguments.contains(made)) {
                    Screen.waitUntil(() -> result[0] != null, "no screenshot");
                    taken = result[0];
                }
                if (taken instanceof QEProperty texture) {
                    viewer.setTexture(texture);
                    viewer.makeScreenShot(bitmap);
                }
                Check.equal(List.of(arguments, arguments.contains(region) ? Kit.GREEN : Kit.RED, Kit.GREEN),
                        List.of(arguments, bitmap.getPixel(1, 4), bitmap.getPixel(6, 4)));
            }
        }
    }
}
