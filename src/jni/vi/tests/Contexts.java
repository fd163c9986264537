import android.app.Application;
import android.view.Surface;
import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Contexts {
    private static final String UNBOUND = "Thread isn't attached to any Surface";

    static void needALooperAndAnAttachedThread() {
        if (QEProxy.getUiLooper() == null) { // unless other tests have run in this process
            Kit.onAnotherThread(() -> Check.fails(IllegalStateException.class, null, () -> new QEContext(new Application())));
            Check.fails(NullPointerException.class, "Object is null", () -> new QEContext(null));
            Kit.refused(UNBOUND, QELayer::new);
            Check.equal(null, QEProxy.getUiLooper());
        }
        QEContext context = Screen.context();
        context.attachCurrentThread();
        context.detachCurrentThread();

        Kit.onAnotherThread(() -> {
            Kit.refused(UNBOUND, QELayer::new);
            Kit.refused(UNBOUND, QELayerText::new);
            Kit.refused(UNBOUND, () -> new QESurface(new QEVector2f(4, 4), new QESurfaceConfiguration()));
            String log = Screen.logOf(() -> Kit.refused(UNBOUND, () -> new QEContext(new Application())));
            Check.that(!log.contains("Zel version"), log);
            Kit.refused("Can not dettach threads, absent in ThreadTree", context::detachCurrentThread);
        });
        // None of them detaches at its end, and the next one is likely to get its key.
        for (int i = 0; i < 3; i++) {
            Kit.onAnotherThread(() -> {
                context.attachCurrentThread();
                context.detachCurrentThread();
                new QELayer();
                context.attachCurrentThread();
                context.attachCurrentThread();
                new QELayerText();
            });
        }

        String log = Screen.logOf(() -> new QEContext(new Application()).delete());
        Check.that(log.contains("Zel version 2.1.4 Build type: 64bit Release Build date: "), log);
        try (Screen screen = new Screen(4, 4)) {
            screen.draw();
        }
    }

    static void keepTheirProviderForTheRenderer() throws InterruptedException {
        Screen.context();
        Set<String> asked = Collections.synchronizedSet(new HashSet<>());
        new QEContext(new Application(), new QERenderDataProvider() {
            @Override
            public byte[] loadShaderData(String name) {
                asked.add(name);
                return null;
            }

            @Override
            public byte[] loadProgram(String firstKey, String secondKey) {
                return null;
            }

            @Override
            public void saveProgram(String firstKey, String secondKey, byte[] data) {}
        }).delete();
        Check.endDroppedProxies();
        try (Screen screen = new Screen(4, 4)) {
            Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.RED).setProgramProperty(new QEShaderProgramProperty(
                    new QEResourceShaderProperty(0, "own.vert"), new QEResourceShaderProperty(1, "own.frag")));
            screen.draw();
            Check.that(asked.contains("own.vert"), asked.toString());
        }
        new QEContext(new Application()).delete();
    }

    static void giveTheConfigurationToTheWindow() {
        QESurfaceConfiguration configuration = Screen.configuration(true);
        try (Screen screen = new Screen(4, 4, configuration)) {
            Check.equal(new int[] {8, 8, 8, 8, 16, 8, 0, 0, 1, 0, 0}, QEInside.getConfiguration(screen.surface));
        }
        configuration.mRedSize = 5;
        configuration.mGreenSize = 6;
        configuration.mBlueSize = 4;
        configuration.mAlphaSize = 2;
        configuration.mDepthSize = 24;
        configuration.mStencilSize = 7;
        configuration.mSampleBuffers = 1;
        configuration.mSamples = 3;
        configuration.mRecreateSurfaceOnSizeChange = false;
        configuration.mSimpleClipping = true;
        configuration.mBackgroundThreadCount = -1;
        try (Screen screen = new Screen(4, 4, configuration)) {
            Check.equal(new int[] {5, 6, 4, 2, 24, 7, 1, 3, 0, 0, 1}, QEInside.getConfiguration(screen.surface));
        }
    }

    static void moveASurfaceToAnotherWindowAndOffScreen() {
        QEContext context = Screen.context();
        QESurfaceConfiguration configuration = Screen.configuration(true);
        try (Screen screen = new Screen(8, 8)) {
            QESurface surface = screen.surface;
            Kit.addRectangle(screen.root, 0, 0, 4, 8, Kit.RED);
            int[] first = screen.draw();
            context.detachFromNativeWindow(surface);
            Kit.refused("Can`t shot widget in suspend state", surface::makeScreenShot);

            Surface second = new Surface(8, 8);
            Check.fails(NullPointerException.class, "Object is null", () -> context.attachToNativeWindow(surface, second, null));
            Check.fails(NullPointerException.class, "Qenx::VISurface & reference is null",
                    () -> context.attachToNativeWindow(null, second, configuration));
            Check.equal(false, context.attachToNativeWindow(surface, null, configuration));
            Check.equal(true, context.attachToNativeWindow(surface, second, configuration));
            surface.setSize(surface.getSize());
            Screen.waitUntilDrawn(surface);
            screen.expect(first, Screen.readWindow(second), 0);

            QESurface hidden = new QESurface(new QEVector2f(8, 8), configuration);
            Check.fails(NullPointerException.class, "Qenx::VISurface const & reference is null",
                    () -> context.attachToSurface(hidden, null, 8, 8, configuration));
            context.attachToSurface(hidden, surface, 8, 8, configuration);
            Kit.refused("Trying to reinit offscreen context", () -> context.attachToSurface(hidden, surface, 8, 8, configuration));
            hidden.setSize(hidden.getSize());
            Kit.addRectangle(hidden.getRoot(), 0, 0, 4, 8, Kit.RED);
            Bitmap shot = Kit.bitmap(8, 8);
            hidden.makeScreenShot(shot);
            screen.expect(first, Kit.pixelsOf(shot), 0);
            hidden.delete();
            second.release();
            Check.equal(false, context.attachToNativeWindow(surface, second, configuration));
            surface.destroy();
            Check.equal(false, context.attachToNativeWindow(surface, screen.window, configuration));
        }
    }
}
