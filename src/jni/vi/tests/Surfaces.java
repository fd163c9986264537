import android.app.Application;
import android.view.Surface;
import java.lang.ref.WeakReference;
import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Surfaces {
    private static WeakReference<QESurface> showFirstScreen(Surface window) {
        QEContext context = new QEContext(new Application());
        QESurfaceConfiguration configuration = new QESurfaceConfiguration();
        QESurface surface = new QESurface(new QEVector2f(480, 320), configuration);
        surface.getDefaultCamera().setClearColor(0xFFFFFFFF);
        QELayerText hello = new QELayerText(new RectF(20, 20, 460, 80));
        hello.setText("Hello");
        hello.setTextSize(48);
        surface.getRoot().addL(hello);
        context.attachToNativeWindow(surface, window, configuration);
        surface.setSize(surface.getSize());
        return new WeakReference<>(surface);
    }

    static void showTheFirstScreenAfterItsVariablesAreGone() throws InterruptedException {
        Surface window = new Surface(480, 320);
        WeakReference<QESurface> surface = showFirstScreen(window);
        Check.endDroppedProxies();
        Screen.waitUntilDrawn(surface.get());

        int[] picture = Screen.readWindow(window);
        java.awt.Rectangle ink = new java.awt.Rectangle(-1, -1);
        for (int i = 0; i < picture.length; i++) {
            if (picture[i] != 0xFFFFFFFF) {
                ink.add(i % 480, i / 480);
            }
        }
        Check.that(new java.awt.Rectangle(20, 20, 160, 60).contains(ink) && ink.width > 90 && ink.height > 30, ink.toString());
        Check.that(Arrays.stream(picture).filter(pixel -> pixel == 0xFF000000).count() > 500, "black letters");
        surface.get().delete();
        window.release();
    }

    static void limitTheirBackgroundThreads() {
        QESurfaceConfiguration configuration = Screen.configuration(true);
        configuration.mBackgroundThreadCount = 200;
        try (Screen screen = new Screen(8, 8, configuration)) {
            screen.draw();
            int threads = new java.io.File("/proc/self/task").list().length;
            screen.surface.destroy();
            Check.that(threads - new java.io.File("/proc/self/task").list().length < 100, threads + " threads");
        }
    }

    static void keepTheirSettings() {
        try (Screen screen = new Screen(8, 8)) {
            QESurface surface = screen.surface;
            java.util.function.Supplier<Object> settings = () -> List.of(surface.getOpacity(), surface.getFpsLimit(),
                    surface.isFpsIndicatorVisible(), surface.isPartialUpdateEnabled(), surface.isContextPreservationEnabled(),
                    surface.isScreenShotAttachDepthBuffer(), surface.isScreenShotAttachStencilBuffer());
            Check.equal(List.of(1f, 0, false, false, false, true, true), settings.get());
            surface.setOpacity(0.5f);
            surface.setFpsLimit(90);
            surface.setPartialUpdateEnabled(true);
            surface.setScreenShotOptions(false, true);
            Check.equal(List.of(0.5f, 90, false, true, false, false, true), settings.get());
            surface.setContextPreservationEnabled(true);
            surface.setScreenShotOptions(true, false);
            Check.equal(List.of(0.5f, 90, false, true, true, true, false), settings.get());
            surface.setFpsIndicatorVisible(true);
            Check.equal(true, surface.isFpsIndicatorVisible());
            int oneProcessor = Integer.lowestOneBit(surface.getAffinityMask());
            surface.setAffinityMask(oneProcessor);
            Check.equal(oneProcessor, surface.getAffinityMask());

            surface.setSize(new QEVector2f(6.7f, 5.2f));
            for (QEVector2f size : List.of(surface.getSize(), screen.root.getSize(), QEInside.getRootScreenSize(surface))) {
                Check.equal(new QEVector2f(6, 5), size);
            }
            QEConfiguration.setDebugInfoEnabled(true);
            for (int kind : new int[] {QESurface.PROFILE_GL, QESurface.PROFILE_LAYERS, QESurface.PROFILE_ALL}) {
                String log = Screen.logOf(() -> surface.dumpProfilingInformation(kind));
                Check.equal(kind != QESurface.PROFILE_GL, log.contains("__root__"));
            }
            QEConfiguration.setDebugInfoEnabled(false);

            surface.destroy();
            surface.pauseAnimations(true);
            surface.setDrawFrameListener(new QESurfaceListenerBase());
            Check.equal(List.of(0, -1), List.of(surface.getFpsLimit(), surface.getAffinityMask()));
            Check.equal(null, surface.makeScreenShot());
        }
    }

    static void drawNothingWhileSuspended() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(4, 4, Screen.configuration(renderThread))) {
                QELayerImage layer = Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.RED);
                screen.draw();
                screen.surface.suspend();
                layer.setColor(Kit.GREEN);
                Kit.refused("Can`t shot widget in suspend state", screen.surface::makeScreenShot);
                Check.collectGarbage(); // turns the message loop
                Check.equal(Kit.RED, Screen.readWindow(screen.window)[0]);
                screen.surface.resume();
                Screen.waitUntil(() -> Screen.readWindow(screen.window)[0] == Kit.GREEN, "no frame after resume");
            }
        }
    }

    static void holdTheirAnimationsStill() {
        try (Screen screen = new Screen(4, 4)) {
            Generators.Strip witness = new Generators.Strip();
            QELayer layer = Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.RED);
            layer.setGeometryGenerator(witness);
            QEFloatAnimation growth = QEAnimationFactory.createGeometryAnimation();
            growth.setStartValue(0);
            growth.setEndValue(1000);
            growth.setDuration(1_000_000);
            layer.addAnimation(growth);
            Screen.waitUntil(() -> witness.arguments != null && witness.arguments[0] > 0, "no animation");

            screen.surface.pauseAnimations(true);
            screen.draw();
            float held = witness.arguments[0];
            for (int frame = 0; frame < 10; frame++) {
                screen.draw();
            }
            Check.equal(held, witness.arguments[0]);
            screen.surface.resumeAnimations(true);
            Screen.waitUntil(() -> witness.arguments[0] > held, "still paused");
        }
    }

    static void passOnWhatPacesTheirFrames() {
        try (Screen screen = new Screen(4, 4)) {
            long now = System.nanoTime();
            Kit.onAnotherThread(() -> screen.surface.onVsync(now));
            Check.equal(now, QEInside.getLastVsync());
            for (boolean touching : new boolean[] {true, false}) {
                screen.surface.signalTouchEvent(touching);
                Check.equal(touching, QEInside.isTouchSignalled(screen.surface));
            }
        }
    }

    static void ownTheirRootAndCamera() {
        Screen.context();
        QESurface surface = new QESurface(new QEVector2f(100.7f, 50.2f), new QESurfaceConfiguration());
        QELayer root = surface.getRoot();
        QELayerCamera camera = surface.getDefaultCamera();
        root.delete();
        camera.delete();
        Check.equal(new QEVector2f(100, 50), root.getSize());
        Check.that(root.findLayerByName("__root__") == root && root.findLayerById(0x544F4F52) == root, "the root's names");
        Check.that(root.getSurface() == surface && root.getParent() == null && camera.getParent() == null, "their place");
        QELayer child = new QELayer();
        camera.addL(child);
        Check.that(child.getParent() == camera, "the default camera takes children");

        surface.delete();
        Check.fails(NullPointerException.class, "Object is null", root::getName);
        Check.fails(NullPointerException.class, "Object is null", () -> camera.setClearColor(0));
        Check.that(child.getParent() == null && child.getSurface() == null && !child.isAddedToSurface(), "an orphan");
    }
}
