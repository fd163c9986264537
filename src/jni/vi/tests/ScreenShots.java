import java.lang.reflect.Method;
import java.util.stream.IntStream;
import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

final class ScreenShots {
    private static final int WIDTH = 16;
    private static final int HEIGHT = 8;
    private static final int CLEAR = 0xFF204060;
    private static final Rect REGION = new Rect(4, 2, 12, 6);
    private static final QEVector2i HALF = new QEVector2i(8, 4);

    /** What a form has delivered: a bitmap or a texture. */
    private static Object result;

    private static final class BitmapListener extends QEGraphicBufferScreenshotListenerBase {
        @Override
        public void onCompleted(Bitmap bitmap) {
            result = bitmap;
        }
    }

    private static final class TextureListener extends QEScreenshotPropertyListener {
        @Override
        public void onCompleted(QETexture2DAttachmentProperty texture) {
            result = texture;
        }
    }

    /** The content at a pixel of the whole: two rectangles that no mirroring or shift leaves alike. */
    private static int colorAt(int x, int y, int background) {
        return x < 6 && y < 4 ? Kit.RED : x >= 8 && y >= 4 ? Kit.GREEN : background;
    }

    private static Object shoot(Object source, Object... arguments) throws ReflectiveOperationException {
        for (Method form : source.getClass().getMethods()) {
            Class<?>[] types = form.getParameterTypes();
            if (form.getName().equals("makeScreenShot") && types.length == arguments.length
                    && IntStream.range(0, types.length).allMatch(i -> types[i].isInstance(arguments[i]))) {
                result = null;
                Object returned = form.invoke(source, arguments);
                if (arguments.length > 0 && arguments[arguments.length - 1] instanceof QEProxy) {
                    arguments[arguments.length - 1] = null; // the request alone keeps its listener
                    System.gc();
                    Screen.waitUntil(() -> result != null, "no screenshot");
                    Check.that(!(result instanceof Bitmap) || result == arguments[0], "the very bitmap");
                    return result;
                }
                return returned != null ? returned : arguments[0];
            }
        }
        throw new NoSuchMethodException(Arrays.toString(arguments));
    }

    private static int[] show(Screen screen, QEProperty texture, int width, int height) {
        QELayerImage viewer = Kit.addRectangle(screen.root, 100, 0, width, height, 0xFFFFFFFF);
        viewer.setTexture(texture);
        Bitmap bitmap = Kit.bitmap(width, height);
        viewer.makeScreenShot(bitmap);
        screen.root.removeL(viewer);
        return Kit.pixelsOf(bitmap);
    }

    /** When a texture is enlarged, the edge of the red rectangle blurs over the length of one texel. */
    private static int[] sizeOf(Screen screen, QEProperty texture, int background) {
        int side = 64;
        int[] enlarged = show(screen, texture, side, side);
        return IntStream.of(1, side).map(step -> side / (int) IntStream.range(0, side)
                .filter(i -> enlarged[i * step] != Kit.RED && enlarged[i * step] != background).count()).toArray();
    }

    private record Form(boolean ofRegion, int width, int height, Object... arguments) {}

    private static List<Form> forms() {
        return List.of(new Form(false, WIDTH, HEIGHT, Kit.bitmap(WIDTH, HEIGHT)),
                new Form(true, 8, 4, Kit.bitmap(8, 4), REGION),
                new Form(false, WIDTH, HEIGHT),
                new Form(false, 8, 4, HALF),
                new Form(true, WIDTH, HEIGHT, REGION),
                new Form(true, 8, 4, REGION, HALF),
                new Form(true, WIDTH, HEIGHT, REGION, new QEVector2i(0, 4)),
                new Form(false, WIDTH, HEIGHT, Kit.bitmap(WIDTH, HEIGHT), new BitmapListener()),
                new Form(true, 8, 4, Kit.bitmap(8, 4), REGION, new BitmapListener()),
                new Form(false, WIDTH, HEIGHT, new TextureListener()),
                new Form(false, WIDTH, 4, new QEVector2i(-1, 4), new TextureListener()),
                new Form(true, 8, HEIGHT, REGION, new QEVector2i(8, -1), new TextureListener()));
    }

    static void comeInElevenForms() throws ReflectiveOperationException {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(WIDTH, HEIGHT, Screen.configuration(renderThread))) {
                screen.surface.getDefaultCamera().setClearColor(CLEAR);
                QELayer page = new QELayer(new RectF(0, 0, WIDTH, HEIGHT));
                screen.root.addL(page);
                Kit.addRectangle(page, 0, 0, 6, 4, Kit.RED);
                Kit.addRectangle(page, 8, 4, 8, 4, Kit.GREEN);
                // The surface was never resized.
                screen.expect(screen.draw(), Kit.pixelsOf((Bitmap) shoot(screen.surface, Kit.bitmap(WIDTH, HEIGHT))), 0);
                checkForms(screen, screen.surface, CLEAR);
                checkForms(screen, page, 0);
            }
        }
        result = null;
    }

    private static void checkForms(Screen screen, Object source, int background) throws ReflectiveOperationException {
        for (Form form : forms()) {
            String name = source.getClass().getSimpleName() + Arrays.toString(form.arguments);
            Rect part = form.ofRegion ? REGION : new Rect(0, 0, WIDTH, HEIGHT);
            int[] expected = new int[form.width * form.height];
            Arrays.setAll(expected, i -> colorAt(part.left + i % form.width * (part.right - part.left) / form.width,
                    part.top + i / form.width * (part.bottom - part.top) / form.height, background));
            Object shot = shoot(source, form.arguments);
            if (shot instanceof QETexture2DAttachmentProperty texture) {
                Check.equal(new int[] {form.width, form.height}, sizeOf(screen, texture, background));
            }
            int[] actual = shot instanceof Bitmap bitmap
                    ? Kit.pixelsOf(bitmap) : show(screen, (QEProperty) shot, form.width, form.height);
            Check.that(Arrays.equals(expected, actual), name + Arrays.toString(actual));
        }
    }

    static void fillBitmapsOfAnyWidth() throws ReflectiveOperationException {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(WIDTH, HEIGHT, Screen.configuration(renderThread))) {
                Kit.addRectangle(screen.root, 0, 0, 6, 4, Kit.RED);
                Kit.addRectangle(screen.root, 8, 4, 8, 4, Kit.GREEN);
                for (int width = 5; width <= 12; width++) {
                    int[] expected = new int[width * HEIGHT];
                    int columns = width;
                    Arrays.setAll(expected, i -> colorAt(i % columns, i / columns, 0));
                    Rect part = new Rect(0, 0, width, HEIGHT);
                    Check.equal(expected, Kit.pixelsOf((Bitmap) shoot(screen.root, Kit.bitmap(width, HEIGHT), part)));
                    Check.equal(expected, Kit.pixelsOf((Bitmap) shoot(screen.root, Kit.bitmap(width, HEIGHT), part,
                            new BitmapListener())));
                }
            }
        }
        result = null;
    }

    static void clipOnlyWithAStencilBuffer() {
        try (Screen screen = new Screen(8, 1)) {
            QELayer frame = Kit.addRectangle(screen.root, 0, 0, 4, 1, Kit.RED);
            frame.setChildrenClipping(true);
            Kit.addRectangle(frame, 0, 0, 8, 1, Kit.GREEN);
            Check.equal(0, screen.draw()[6]);
            Bitmap bitmap = Kit.bitmap(8, 1);
            for (boolean stencil : new boolean[] {true, false}) {
                screen.surface.setScreenShotOptions(!stencil, stencil);
                screen.surface.makeScreenShot(bitmap);
                Check.equal(stencil ? 0 : Kit.GREEN, bitmap.getPixel(6, 0));
            }
        }
    }
}
