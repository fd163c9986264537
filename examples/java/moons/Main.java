package moons;

import android.app.Application;
import android.os.Looper;
import android.view.Surface;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.vi.QEContext;
import com.corvane.android.sdk.zel.vi.QESurface;
import com.corvane.android.sdk.zel.vi.QESurfaceConfiguration;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;

/** Starts the engine, shows the application in a window, and lets a script play its user. Begin reading here. */
public final class Main {
    static final int WIDTH = 800;
    static final int HEIGHT = 450;

    private Main() {}

    public static void main(String[] arguments) throws IOException {
        Path folder = Files.createDirectories(Path.of(arguments.length > 0 ? arguments[0] : "."));

        // The thread that makes the first context is the UI thread, and needs a message loop.
        Looper.prepareMainLooper();
        QEContext context = new QEContext(new Application());
        QESurfaceConfiguration configuration = new QESurfaceConfiguration();
        Surface window = new Surface(WIDTH, HEIGHT);
        QESurface surface = new QESurface(new QEVector2f(WIDTH, HEIGHT), configuration);
        try {
            context.attachToNativeWindow(surface, window, configuration);
        } catch (RuntimeException failure) {
            System.err.println("There is no OpenGL ES driver (" + failure.getMessage()
                    + "): install the Debian packages libegl1, libgles2 and libgl1-mesa-dri.");
            System.exit(1);
        }

        Motion motion = new Motion();
        new Guide(surface, motion).open();
        surface.setSize(surface.getSize()); // drawing begins here

        Recorder recorder = new Recorder(surface, window, folder);
        new Script(surface, motion, recorder)
                .still("1-list")
                .press(Keys.DOWN).press(Keys.DOWN).press(Keys.DOWN).press(Keys.UP)
                .still("2-focus")
                .press(Keys.ENTER)
                .still("3-page")
                .press(Keys.ENTER)
                .still("4-dialog")
                .press(Keys.BACK).press(Keys.BACK)
                .play(() -> Looper.myLooper().quit());
        try {
            Looper.loop();
        } finally {
            surface.destroy(); // a program ends only after its surfaces
        }
        recorder.writeFilm("moons.gif");
        System.out.println("\rThe stills and moons.gif are in " + folder.toRealPath());
    }
}
