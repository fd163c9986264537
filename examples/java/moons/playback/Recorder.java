package moons.playback;

import android.graphics.Bitmap;
import android.os.Handler;
import android.view.PixelCopy;
import android.view.Surface;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.vi.QESurface;
import com.corvane.android.sdk.zel.vi.QESurfaceListenerBase;
import java.io.IOException;
import java.io.OutputStream;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.function.Consumer;

/** Copies what the window shows: into the film while it changes, and into a still when asked. */
public final class Recorder {
    private static final int SHORTEST_FRAME_MILLIS = 30;

    private final Handler handler = new Handler();
    private final Runnable shoot = () -> copyWindow(picture -> {});
    private final Surface window;
    private final QEVector2f size;
    private final Path folder;
    private final Film film = new Film();
    private long nextShot = now();

    public Recorder(QESurface surface, Surface window, Path folder) {
        this.window = window;
        this.folder = folder;
        size = surface.getSize();
        surface.setDrawFrameListener(new QESurfaceListenerBase() {
            @Override
            public void onFrameEnd() {
                handler.removeCallbacks(shoot);
                handler.postDelayed(shoot, Math.max(0, nextShot - now()));
            }
        });
    }

    public void writeFilm(String name) throws IOException {
        film.write(folder.resolve(name), now());
    }

    void writeStill(String name, Runnable next) {
        copyWindow(picture -> {
            try (OutputStream file = Files.newOutputStream(folder.resolve(name))) {
                if (!picture.compress(Bitmap.CompressFormat.PNG, 100, file))
                    throw new IOException("Cannot write " + name);
            } catch (IOException failure) {
                throw new UncheckedIOException(failure);
            }
            next.run();
        });
    }

    /** Every copy goes into the film. */
    private void copyWindow(Consumer<Bitmap> next) {
        long time = now();
        nextShot = time + SHORTEST_FRAME_MILLIS;
        Bitmap picture = Bitmap.createBitmap((int) size.getX(), (int) size.getY(), Bitmap.Config.ARGB_8888);
        PixelCopy.request(window, picture, result -> {
            if (result != PixelCopy.SUCCESS)
                throw new IllegalStateException("The window shows nothing");
            film.add(picture, time);
            next.accept(picture);
        }, handler);
    }

    private static long now() {
        return System.nanoTime() / 1_000_000;
    }
}
