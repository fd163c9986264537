import android.graphics.Bitmap;
import android.os.Looper;
import com.corvane.android.sdk.zel.render.QEBatchingGroupProperty;
import com.corvane.android.sdk.zel.render.QEBitmapTexture2DProperty;
import com.corvane.android.sdk.zel.render.QEBoolProperty;
import com.corvane.android.sdk.zel.render.QETextureProperty;
import com.corvane.android.sdk.zel.vi.QELayerImage;
import com.corvane.android.sdk.zel.vi.QESurfaceChangesDrawnListenerBase;
import java.util.ArrayList;
import java.util.List;
import testing.Screen;

/** The Java side of the group "application": the rectangles of frames/field.h as image layers with one texture. */
final class MovingLayers {
    private static final int COLUMNS = 40;
    private static final int ROWS = 25;
    private static final int SIZE = 10;
    private static final int DISTANCE = 12;

    private final Screen screen;
    private final List<QELayerImage> layers = new ArrayList<>();
    private final QEBitmapTexture2DProperty texture = makeTexture();
    private final QEBatchingGroupProperty group = new QEBatchingGroupProperty(1);
    private boolean drawn;
    private final QESurfaceChangesDrawnListenerBase drawnListener = new QESurfaceChangesDrawnListenerBase() {
        @Override
        public void onChangesDrawn() {
            drawn = true;
        }
    };

    /** Returns with the first picture in the window. */
    MovingLayers(int width, int height, int count, boolean batching, boolean partialRedraw) {
        screen = new Screen(width, height);
        screen.surface.setFpsLimit(0);
        screen.surface.getDefaultCamera().setProperty("QEBatchingEnabled", new QEBoolProperty(batching));
        group.setBatchingGroupEnabled(batching);
        if (partialRedraw) {
            // It is set up in the first frame, which the screen has begun, and after a suspension.
            screen.surface.setPartialUpdateEnabled(true);
            screen.surface.suspend();
            screen.surface.resume();
        }
        add(count);
    }

    private static QEBitmapTexture2DProperty makeTexture() {
        Bitmap bitmap = Bitmap.createBitmap(SIZE, SIZE, Bitmap.Config.ARGB_8888);
        for (int y = 0; y < SIZE; y++) {
            for (int x = 0; x < SIZE; x++) {
                bitmap.setPixel(x, y, 0xFF0000FF | x * 25 << 16 | y * 25 << 8);
            }
        }
        int clamp = QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE;
        QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(clamp, clamp);
        texture.setBitmap(bitmap, true);
        return texture;
    }

    /** Those beyond the first thousand lie over them. */
    void add(int count) {
        for (int i = 0; i < count; i++) {
            QELayerImage layer = new QELayerImage();
            layer.setSize(SIZE, SIZE);
            layer.setTexture(texture);
            layer.setProperty("QEBatchingGroup", group);
            screen.root.addL(layer);
            layers.add(layer);
            move(layers.size() - 1, 0);
        }
        waitUntilDrawn();
    }

    /** Returns with the frame in the window. */
    void drawFrame(int movingCount, int frame) {
        for (int i = 0; i < movingCount; i++) {
            move(i, frame);
        }
        waitUntilDrawn();
    }

    /** Turns the message loop for so long, and counts its messages. */
    static int rest(int millis) {
        int messages = 0;
        for (long end = System.nanoTime() + millis * 1_000_000L; System.nanoTime() < end;) {
            messages += Looper.myLooper().runNext(1) ? 1 : 0;
        }
        return messages;
    }

    static long getUsedHeap() {
        System.gc();
        return Runtime.getRuntime().totalMemory() - Runtime.getRuntime().freeMemory();
    }

    android.view.Surface getWindow() {
        return screen.window;
    }

    void close() {
        screen.close();
        layers.forEach(QELayerImage::delete);
    }

    private void move(int i, int frame) {
        float y = i / COLUMNS % ROWS * DISTANCE + (float) Math.sin((frame + i) / 10f);
        layers.get(i).setPosition(i % COLUMNS * DISTANCE, y);
    }

    private void waitUntilDrawn() {
        drawn = false;
        screen.surface.addChangesDrawnListener(drawnListener);
        Screen.waitUntil(() -> drawn, "no frame");
    }
}
