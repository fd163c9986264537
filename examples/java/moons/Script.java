package moons;

import com.corvane.android.sdk.zel.ui.QEKeyEvent;
import com.corvane.android.sdk.zel.vi.QESurface;
import com.corvane.android.sdk.zel.vi.QESurfaceChangesDrawnListenerBase;
import java.util.ArrayList;
import java.util.List;
import java.util.function.Consumer;

/** Plays the user. Each step begins when the one before has come to rest in the window, however long that takes. */
final class Script {
    private static final int READING_MILLIS = 1400;
    private static final int KEY_MILLIS = 200;

    private final QESurface surface;
    private final Motion motion;
    private final Recorder recorder;
    /** A step is given what to run when it is done. */
    private final List<Consumer<Runnable>> steps = new ArrayList<>();

    Script(QESurface surface, Motion motion, Recorder recorder) {
        this.surface = surface;
        this.motion = motion;
        this.recorder = recorder;
    }

    Script press(int key) {
        steps.add(done -> {
            surface.onKeyEvent(new QEKeyEvent(key, QEKeyEvent.ACTION_DOWN));
            surface.onKeyEvent(new QEKeyEvent(key, QEKeyEvent.ACTION_UP));
            motion.whenAtRest(() -> whenDrawn(() -> recorder.hold(KEY_MILLIS, picture -> done.run())));
        });
        return this;
    }

    Script still(String name) {
        steps.add(done -> whenDrawn(() -> recorder.hold(READING_MILLIS, picture -> {
            recorder.writeStill(picture, name + ".png");
            done.run();
        })));
        return this;
    }

    void play(Runnable end) {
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
