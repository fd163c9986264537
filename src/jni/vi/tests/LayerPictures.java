import android.graphics.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

/** What image, canvas and OpenGL layers show. */
final class LayerPictures {
    private static final int WHITE = 0xFFFFFFFF;

    /** As if it had been decoded from a compiled nine-patch. */
    static Bitmap withChunk(int width, int height, byte[] chunk) {
        try {
            var create = Bitmap.class.getDeclaredMethod("create", int.class, int.class, Bitmap.Config.class, byte[].class);
            create.setAccessible(true);
            return (Bitmap) create.invoke(null, width, height, Bitmap.Config.ARGB_8888, chunk);
        } catch (ReflectiveOperationException failure) {
            throw new AssertionError(failure);
        }
    }

    private static Bitmap row(int... colors) {
        Bitmap bitmap = Kit.bitmap(colors.length, 1);
        for (int x = 0; x < colors.length; x++) {
            bitmap.setPixel(x, 0, colors[x]);
        }
        return bitmap;
    }

    private static void shows(Screen screen, int... colors) {
        screen.expect(colors, screen.draw(), 1);
    }

    static void comeFromBitmapsAndTextures() {
        try (Screen screen = new Screen(2, 1)) {
            QELayerImage image = Kit.addRectangle(screen.root, 0, 0, 2, 1, WHITE);
            image.setBitmap(null, true);
            image.setTexture(null);
            Check.that(!image.isPreMultipliedRGBAEnabled(), "no picture leaves it as it is");

            Bitmap lent = row(Kit.RED, Kit.GREEN);
            image.setBitmap(lent, false);
            Check.that(image.isPreMultipliedRGBAEnabled(), "a bitmap is premultiplied");
            shows(screen, Kit.RED, Kit.GREEN);
            Bitmap given = row(Kit.GREEN, Kit.BLUE);
            image.setBitmap(given, true);
            shows(screen, Kit.GREEN, Kit.BLUE);
            Kit.refused("nine patch data is absent", () -> image.setBitmap(withChunk(2, 1, new byte[31]), true));
            shows(screen, Kit.GREEN, Kit.BLUE);
            image.setBitmap(null, false);
            shows(screen, WHITE, WHITE);

            QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(
                    QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE, QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE);
            texture.setBitmap(row(Kit.BLUE, 0), true);
            image.setPreMultipliedRGBAEnabled(false);
            image.setTexture(texture);
            Check.that(image.isPreMultipliedRGBAEnabled(), "a texture is premultiplied");
            image.setColor(0xFF400080);
            shows(screen, 0xFF000080, 0);
            image.setBlendMode(QELayerImage.BLEND_ADD);
            shows(screen, Kit.BLUE, 0xFF400080);
            image.setBlendMode(QELayerImage.BLEND_ONE);
            shows(screen, 0xFF4000FF, 0xFF400080);
            image.setTexture(null);
            image.setBlendMode(QELayerImage.BLEND_MULTIPLY);
            shows(screen, 0xFF400080, 0xFF400080);

            screen.root.removeL(image);
            image.delete();
            Screen.waitUntil(() -> screen.draw() != null && given.isRecycled(), "the bitmap that was given away");
            Check.that(!lent.isRecycled(), "the bitmap that was only lent");
        }
    }

    static void areCutToTheContentRectangle() {
        int[] colors = {Kit.RED, Kit.GREEN, Kit.BLUE, WHITE};
        try (Screen screen = new Screen(2, 2)) {
            QELayerImage image = Kit.addRectangle(screen.root, 0, 0, 2, 1, WHITE);
            image.setBitmap(row(colors), true);
            QELayerCanvas canvas = new QELayerCanvas(new RectF(0, 1, 2, 2));
            canvas.setCanvasScale(new QEVector2f(2, 1));
            canvas.setRedrawListener(new QELayerCanvasRedrawListener() {
                @Override
                public void onDraw(QELayer parent, Canvas target) {
                    target.drawBitmap(row(colors), 0, 0, null);
                }
            });
            screen.root.addL(canvas);

            image.setContentRect(new RectF(0.5f, 0, 1, 1));
            canvas.setContentRect(new RectF(0.75f, 0, 0.25f, 1));
            shows(screen, Kit.BLUE, WHITE, Kit.BLUE, Kit.GREEN);

            image.setContentRect(new RectF(0, 0, 1, 1));
            image.setContentRectScale(new QEVector2f(0.5f, 1));
            image.setContentRectPivot(new QEVector2f(0.5f, 0));
            canvas.setContentRect(new RectF(0, 0, 1, 1));
            canvas.setContentRectScale(new QEVector2f(0.5f, 1));
            canvas.setContentRectPivot(new QEVector2f(0, 0));
            shows(screen, Kit.GREEN, Kit.BLUE, Kit.RED, Kit.GREEN);
        }
    }

    static void patchACanvasAsIfItWereRedrawnWhole() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(16, 16, Screen.configuration(renderThread))) {
                Paint paint = new Paint();
                paint.setColor(Kit.RED);
                Set<QELayer> parents = new HashSet<>();
                QELayerCanvasRedrawListener listener = new QELayerCanvasRedrawListener() {
                    @Override
                    public void onDraw(QELayer parent, Canvas canvas) {
                        parents.add(parent);
                        canvas.drawColor(Kit.BLUE);
                        canvas.drawRect(8, 6, 12, 10, paint);
                    }
                };
                QELayerCanvas layer = new QELayerCanvas(new RectF(0, 0, 16, 16));
                layer.setRedrawListener(listener);
                screen.root.addL(layer);
                Check.equal(Kit.RED, screen.draw()[7 * 16 + 9]);
                Check.equal(Set.of(screen.root), parents);

                paint.setColor(Kit.GREEN);
                layer.invalidate(new RectF(6, 4, 10, 12));
                int[] half = screen.draw();
                Check.equal(List.of(Kit.GREEN, Kit.RED), List.of(half[7 * 16 + 9], half[7 * 16 + 11]));
                layer.invalidate(new RectF(10, 5, 14, 11));
                int[] patched = screen.draw();
                layer.invalidate();
                screen.expect(patched, screen.draw(), 0);

                listener.delete();
                layer.invalidate(new RectF(6, 4, 10, 12));
                screen.expect(patched, screen.draw(), 0);
            }
        }
    }

    static void ofACanvasHaveAlphaUnlessTheirFormatHasNone() {
        try (Screen screen = new Screen(3, 1)) {
            screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
            QELayerCanvas canvas = new QELayerCanvas(new RectF(0, 0, 3, 1));
            canvas.setRedrawListener(new QELayerCanvasRedrawListener() {
                @Override
                public void onDraw(QELayer parent, Canvas target) {
                    target.drawBitmap(row(Kit.GREEN, 0x80FF0000), 0, 0, null);
                }
            });
            screen.root.addL(canvas);
            shows(screen, Kit.GREEN, 0xFF80007F, Kit.BLUE);
            canvas.setFormat(Bitmap.Config.RGB_565);
            screen.expect(new int[] {Kit.GREEN, 0xFF800000, 0xFF000000}, screen.draw(), 8);
        }
    }

    /** Draws once after each init: its colour above a transparent row. */
    private static final class Renderer extends QERenderInterface {
        private final int color;
        private final List<String> calls = Collections.synchronizedList(new ArrayList<>());
        private final Set<Thread> threads = Collections.synchronizedSet(new HashSet<>());
        private volatile boolean isStale;

        Renderer(int color) {
            this.color = color;
        }

        private void note(String call) {
            calls.add(call);
            threads.add(Thread.currentThread());
        }

        void expect(String... expected) {
            Check.equal(List.of(expected), calls);
            calls.clear();
        }

        @Override
        public void init() {
            note("init");
            isStale = true;
        }

        @Override
        public boolean needRedraw() {
            return isStale;
        }

        @Override
        public void draw() {
            note("draw");
            isStale = false;
            QEInside.clearRows(0, 1, 0);
            QEInside.clearRows(1, 1, color);
        }

        @Override
        public void release() {
            note("release");
        }
    }

    private static QELayerOGL addColumn(Screen screen, int x, QELayerOGL layer) {
        layer.setPosition(x, 0);
        layer.setSize(1, 2);
        screen.root.addL(layer);
        return layer;
    }

    static void ofARendererHaveAlphaUnlessTheirModeHasNone() {
        int black = 0xFF000000;
        try (Screen screen = new Screen(5, 2)) {
            screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
            addColumn(screen, 0, new QELayerOGL(new Renderer(Kit.RED)));
            int[] modes = {QELayerOGL.MODE_RGBA, QELayerOGL.MODE_RGB, 2, 7};
            for (int i = 0; i < modes.length; i++) {
                addColumn(screen, 1 + i, new QELayerOGL(new Renderer(Kit.GREEN), modes[i]));
            }
            shows(screen, Kit.RED, Kit.GREEN, Kit.GREEN, Kit.GREEN, Kit.GREEN, Kit.BLUE, Kit.BLUE, black, black, Kit.BLUE);
        }
    }

    static void followTheirRenderer() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(1, 2, Screen.configuration(renderThread))) {
                screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
                QELayerOGL layer = addColumn(screen, 0, new QELayerOGL());
                layer.setRenderer(null);
                String log = Screen.logOf(() -> shows(screen, Kit.BLUE, Kit.BLUE));
                Check.that(log.contains("Invalid Renderer. Call setRenderer() method"), log);

                Renderer red = new Renderer(Kit.RED);
                layer.setRenderer(red);
                shows(screen, Kit.RED, Kit.BLUE);
                red.expect("init", "draw");
                layer.setRenderer(red);
                shows(screen, Kit.RED, Kit.BLUE);
                red.expect();
                red.isStale = true;
                shows(screen, Kit.RED, Kit.BLUE);
                red.expect("draw");

                Renderer green = new Renderer(Kit.GREEN);
                layer.setRenderer(green);
                shows(screen, Kit.GREEN, Kit.BLUE);
                red.expect("release");
                green.expect("init", "draw");
                Check.equal(List.of(1, !renderThread), List.of(red.threads.size(), red.threads.contains(Thread.currentThread())));

                green.delete();
                green.isStale = true;
                shows(screen, Kit.GREEN, Kit.BLUE);
                layer.setRenderer(red);
                shows(screen, Kit.RED, Kit.BLUE);
                layer.setRenderer(null);
                screen.draw();
                red.expect("init", "draw", "release");
                green.expect();
            }
        }
    }
}
