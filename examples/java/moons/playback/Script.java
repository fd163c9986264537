package moons.playback;

import android.os.Handler;
import com.corvane.android.sdk.zel.ui.QEKeyEvent;
import com.corvane.android.sdk.zel.vi.QESurface;
import com.corvane.android.sdk.zel.vi.QESurfaceChangesDrawnListenerBase;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.Executor;
import java.util.function.Consumer;

/** Plays the user. Each step begins when the one before has come to rest in the window, however long that takes. */
public final class Script {
    private static final int MILLIS_BETWEEN_KEYS = 350;

    private final Handler handler = new Handler();
    private final QESurface surface;
    private final Executor whenAtRest;
    private final Recorder recorder;
    /** A step is given what to run when it is done. */
    private final List<Consumer<Runnable>> steps = new ArrayList<>();

    /** The executor runs its work when the application's animations have ended. */
    public Script(QESurface surface, Executor whenAtRest, Recorder recorder) {
        this.surface = surface;
        this.whenAtRest = whenAtRest;
        this.recorder = recorder;
    }

    public Script press(int key) {
        steps.add(done -> {
            surface.onKeyEvent(new QEKeyEvent(key, QEKeyEvent.ACTION_DOWN));
            surface.onKeyEvent(new QEKeyEvent(key, QEKeyEvent.ACTION_UP));
            whenAtRest.execute(() -> handler.postDelayed(done, MILLIS_BETWEEN_KEYS));
        });
        return this;
    }

    /** Saves the window's picture, and gives whoever watches the film so long to look at it. */
    public Script still(String name, int millis) {
        steps.add(done -> whenAtRest.execute(() -> whenDrawn(
                () -> recorder.writeStill(name + ".png", () -> handler.postDelayed(done, millis)))));
        return this;
    }

    public void play(Runnable end) {
        playFrom(0, end);
    }

    private void playFrom(int step, Runnable end) {
        if (step == steps.size()) {
            end.run();
            return;
        }
        System.out.print("\rPlaying step " + (step + 1) + " of " + steps.size());
        steps.get(step).accept(() -> playFrom(step + 1, end));
    }

    private void whenDrawn(Runnable next) {
        surface.addChangesDrawnListener(new QESurfaceChangesDrawnListenerBase() {
            @Override
            public void onChangesDrawn() {
                next.run();
            }
        });
    }
}
