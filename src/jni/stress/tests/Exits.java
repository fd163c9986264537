import android.graphics.*;
import android.os.Looper;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.Random;
import testing.Screen;

/** The ways out of a process whose surface animates and uploads in the background. Each is a process's whole life. */
final class Exits {
    private static final int STATUS = 7;
    private static int uploads;

    /** From now on the process has only so long to live. */
    private static native void startClock();

    static void returnFromMain() {
        Screen screen = showBusyScreen();
        startClock();
        screen.surface.destroy();
    }

    static void exitOnTheUiThread() {
        showBusyScreen();
        exit();
    }

    static void exitInAListener() {
        showBusyScreen().surface.setDrawFrameListener(new QESurfaceListenerBase() {
            @Override
            public void onFrameEnd() {
                exit();
            }
        });
        Looper.loop();
    }

    static void exitInATimingFunction() {
        QEFloatAnimation fade = Storm.fade(100_000, 0);
        fade.setTimingFunction(new QEAnimationTimingFunction() {
            @Override
            public float getInterpolationTime(float time) {
                exit();
                return time;
            }
        });
        showBusyScreen().root.addAnimation(fade);
        Looper.loop();
    }

    static void exitOnAnotherThread() {
        showBusyScreen();
        new Thread(Exits::exit).start();
        Looper.loop();
    }

    private static void exit() {
        startClock();
        System.exit(STATUS);
    }

    /** Returns at a moment that the seed chooses; every other seed has no render thread. */
    private static Screen showBusyScreen() {
        QESurfaceConfiguration configuration = Screen.configuration(Run.SEED % 2 == 0);
        configuration.mBackgroundThreadCount = 2;
        Screen screen = new Screen(64, 64, configuration);
        for (int i = 0; i < 4; i++) {
            QELayerImage layer = new QELayerImage();
            layer.setSize(64, 64);
            screen.root.addL(layer);
            QEFloatAnimation fade = Storm.fade(1_000_000, 0);
            fade.setTimingFunction(new QEAnimationTimingFunction() {
                @Override
                public float getInterpolationTime(float time) {
                    return time * time;
                }
            });
            layer.addAnimation(fade);
            keepUploading(screen.surface, layer);
        }
        screen.draw();
        int enough = uploads + 1 + new Random(Run.SEED).nextInt(20);
        Screen.waitUntil(() -> uploads >= enough, "uploads");
        return screen;
    }

    private static void keepUploading(QESurface surface, QELayerImage layer) {
        surface.enqueueTexture(Bitmap.createBitmap(256, 256, Bitmap.Config.ARGB_8888), true, new QEBackgroundPropertyListener() {
            @Override
            public void onFinish(QEBitmapTexture2DProperty texture, int id) {
                uploads++;
                layer.setTexture(texture);
                keepUploading(surface, layer);
            }
        }, 0);
        surface.pushQueue();
    }
}
