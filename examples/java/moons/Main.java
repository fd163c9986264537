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
import moons.playback.Recorder;
import moons.playback.Script;

/**
 * Starts the engine, shows the application in a window, and lets a script play its user. Begin reading here, then take
 * any of these:
 *
 * <ul>
 *   <li>{@link MoonList}: widgets on nine-patches, the focus, implicit animations
 *   <li>{@link Lettering}: text layers in five scripts, with an ellipsis and a shadow
 *   <li>{@link Postcard}: pictures clipped to a rounded rectangle
 *   <li>{@link Blur}: a filter, behind the {@link Dialog}
 *   <li>{@link Globe}: a lit 3D object and a camera layer
 *   <li>{@link Pennant}: a mesh that a skeleton bends
 *   <li>{@link Title}: a word that morphs into another
 *   <li>{@link Pages}: a page transition
 * </ul>
 */
public final class Main {
    private Main() {}

    public static void main(String[] arguments) throws IOException {
        Path folder = Files.createDirectories(Path.of(arguments.length > 0 ? arguments[0] : "."));

        // The thread that makes the first context is the UI thread, and needs a message loop.
        Looper.prepareMainLooper();
        QEContext context = new QEContext(new Application());
        QESurfaceConfiguration configuration = new QESurfaceConfiguration();
        configuration.mSampleBuffers = 1; // smooth edges for shapes and clips
        configuration.mSamples = 4;
        Surface window = new Surface(Theme.WIDTH, Theme.HEIGHT);
        QESurface surface = new QESurface(new QEVector2f(Theme.WIDTH, Theme.HEIGHT), configuration);
        try {
            context.attachToNativeWindow(surface, window, configuration);
        } catch (RuntimeException noDriver) {
            System.err.println(
                    "There is no OpenGL ES driver: install the Debian packages libegl1, libgles2 and libgl1-mesa-dri.");
            System.exit(1);
        }

        Motion motion = new Motion();
        new Guide(motion).showOn(surface);
        surface.setSize(surface.getSize()); // drawing begins here

        Recorder recorder = new Recorder(surface, window, folder);
        new Script(surface, motion::whenAtRest, recorder)
                .still("1-list", 1200)
                .press(Keys.DOWN).press(Keys.DOWN).press(Keys.DOWN).press(Keys.UP)
                .still("2-focus", 600)
                .press(Keys.ENTER)
                .still("3-page", 2600)
                .press(Keys.ENTER)
                .still("4-dialog", 1000)
                .press(Keys.BACK).press(Keys.BACK)
                .still("5-back", 800)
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
