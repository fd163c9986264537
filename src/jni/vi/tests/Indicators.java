import android.graphics.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.ref.WeakReference;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Indicators {
    static final class Overlay extends QEFpsIndicator {
        final Set<Bitmap> bitmaps = Collections.synchronizedSet(Collections.newSetFromMap(new IdentityHashMap<>()));
        volatile int color = 0x80FF0000;
        volatile Runnable then = () -> {};

        Overlay() {
            super(new RectF(2, 1, 6, 4), 0.5f);
        }

        @Override
        public void onDraw(Bitmap bitmap) {
            bitmaps.add(bitmap);
            bitmap.eraseColor(color);
            then.run();
        }
    }

    /** In a new frame, on blue. */
    private static void expect(Screen screen, Rect place, int color) {
        int[] expected = new int[16 * 8];
        Arrays.setAll(expected,
                i -> i % 16 >= place.left && i % 16 < place.right && i / 16 >= place.top && i / 16 < place.bottom
                        ? color
                        : Kit.BLUE);
        screen.expect(expected, screen.draw(), 2);
    }

    static void paintAnOverlay() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(16, 8, Screen.configuration(renderThread))) {
                screen.surface.setPartialUpdateEnabled(renderThread);
                Kit.addRectangle(screen.root, 0, 0, 16, 8, Kit.BLUE);
                Overlay overlay = new Overlay();
                screen.surface.setFpsIndicator(overlay);
                expect(screen, new Rect(2, 1, 6, 4), 0xFF4000BF);
                overlay.color = Kit.GREEN;
                expect(screen, new Rect(2, 1, 6, 4), 0xFF008080);
                overlay.setPosition(new QEVector2f(9, 3));
                expect(screen, new Rect(9, 3, 13, 6), 0xFF008080);
                Check.equal(1, overlay.bitmaps.size());
                overlay.setSize(new QEVector2f(2, 4));
                expect(screen, new Rect(9, 3, 11, 7), 0xFF008080);
                Check.equal(2, overlay.bitmaps.size());
                Check.equal(List.of(new QEVector2f(9, 3), new QEVector2f(2, 4)), List.of(overlay.getPosition(), overlay.getSize()));

                String log = Screen.logOf(() -> {
                    overlay.then = () -> {
                        throw new IllegalStateException("out of paint");
                    };
                    screen.draw();
                });
                Check.that(log.contains("out of paint"), log);
                overlay.then = () -> {};
                overlay.color = Kit.RED;
                expect(screen, new Rect(9, 3, 11, 7), 0xFF800080);

                overlay.delete();
                expect(screen, new Rect(0, 0, 0, 0), 0);
                Check.equal(null, screen.surface.getFpsIndicator());
            }
        }
    }

    static void serveTwoSurfaces() {
        Rect place = new Rect(2, 1, 6, 4);
        try (Screen first = new Screen(16, 8); Screen second = new Screen(16, 8)) {
            Overlay overlay = new Overlay();
            for (Screen screen : List.of(first, second, first)) {
                screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
                screen.surface.setFpsIndicator(overlay);
                screen.root.addAnimation(Kit.fade(1_000_000)); // keeps both drawing
                expect(screen, place, 0xFF4000BF);
            }
            Check.equal(2, overlay.bitmaps.size());
            first.surface.setFpsIndicator(null);
            expect(first, new Rect(0, 0, 0, 0), 0);
            expect(second, place, 0xFF4000BF);
        }
    }

    /** The OpenGL ES calls of all threads that make an object while the action runs, each name once. */
    private static native String listMakingCalls(Runnable action);

    static void makeNothingAfterTheirFirstFrame() {
        try (Screen screen = new Screen(16, 8)) {
            screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
            screen.draw();
            Overlay overlay = new Overlay();
            String first = listMakingCalls(() -> {
                screen.surface.setFpsIndicator(overlay);
                screen.draw();
            });
            Check.that(first.contains("glGenTextures") && first.contains("glCreateProgram"), first);
            Check.equal("", listMakingCalls(() -> {
                for (int x = 0; x < 10; x++) {
                    overlay.setPosition(new QEVector2f(x, 0));
                    expect(screen, new Rect(x, 0, x + 4, 3), 0xFF4000BF);
                }
            }));
            Check.equal(1, overlay.bitmaps.size());
        }
    }

    private static final class Plain extends QEFpsIndicator {
        volatile int framesWithoutBitmap;

        Plain() {
            super(false);
        }

        @Override
        public void onDraw(Bitmap bitmap) {
            framesWithoutBitmap += bitmap == null ? 1 : 0;
        }
    }

    private static WeakReference<Plain> installPlain(QESurface surface) {
        Plain plain = new Plain();
        Check.equal(0f, plain.getFps());
        surface.setFpsIndicator(plain);
        return new WeakReference<>(plain);
    }

    static void hearOfFramesWhileTheyAreInstalled() {
        try (Screen screen = new Screen(16, 8)) {
            WeakReference<Plain> plain = installPlain(screen.surface);
            Check.collectGarbage();
            Check.that(plain.get() != null && screen.surface.getFpsIndicator() == plain.get(), "the very indicator");
            screen.root.addAnimation(Kit.fade(1_000_000));
            Screen.waitUntil(() -> plain.get().framesWithoutBitmap > 1 && plain.get().getFps() > 0, "a frame rate");
            Check.equal(new float[] {16, 8}, plain.get().getScreenSize().getData());
            screen.surface.setFpsIndicator(null);
            Check.eventually(() -> plain.get() == null, "the removed indicator");
        }
    }
}
