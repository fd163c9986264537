import android.graphics.*;
import android.os.Handler;
import android.view.*;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.vi.*;
import java.io.*;
import java.util.*;
import java.util.concurrent.atomic.AtomicBoolean;
import testing.Check;
import testing.Screen;

final class WindowPictures {
    private static int copy(Surface window, Bitmap picture) {
        List<Integer> results = new ArrayList<>();
        PixelCopy.request(window, picture, results::add, new Handler());
        Check.that(results.isEmpty(), "the listener waits for the handler");
        Screen.waitUntil(() -> !results.isEmpty(), "the result");
        return results.get(0);
    }

    static void areCopiedOnceThereIsOne() {
        QEContext context = Screen.context();
        Surface window = new Surface(6, 4);
        Bitmap picture = Bitmap.createBitmap(3, 2, Bitmap.Config.ARGB_8888);
        picture.eraseColor(Kit.GREEN);
        Check.equal(PixelCopy.ERROR_SOURCE_NO_DATA, copy(window, picture));

        QESurfaceConfiguration configuration = Screen.configuration(true);
        QESurface surface = new QESurface(new QEVector2f(6, 4), configuration);
        try {
            context.attachToNativeWindow(surface, window, configuration);
            Check.equal(PixelCopy.ERROR_SOURCE_NO_DATA, copy(window, picture));
            Check.equal(Kit.GREEN, picture.getPixel(0, 0));

            surface.getDefaultCamera().setClearColor(0x330000FF);
            Kit.addRectangle(surface.getRoot(), 2, 0, 4, 2, Kit.RED);
            surface.setSize(surface.getSize());
            Screen.waitUntilDrawn(surface);
            Check.equal(PixelCopy.SUCCESS, copy(window, picture));
        } finally {
            surface.destroy();
        }
        int[] pixels = new int[6];
        picture.getPixels(pixels, 0, 3, 0, 0, 3, 2);
        Check.equal(new int[] {0x330000FF, Kit.RED, Kit.RED, 0x330000FF, 0x330000FF, 0x330000FF}, pixels);
        Check.equal(Kit.RED, picture.getPixel(1, 0));

        window.release();
        Check.fails(IllegalArgumentException.class, "Surface isn't valid, source.isValid() == false",
                () -> copy(window, picture));
    }

    static void areFreedWithADroppedSurface() {
        AtomicBoolean released = new AtomicBoolean();
        new Surface(6, 4) {
            @Override
            public void release() {
                super.release();
                released.set(true);
            }
        };
        Check.eventually(released::get, "the release");
    }

    static void areSavedOrTheFailureIsTold() throws IOException {
        Bitmap picture = Bitmap.createBitmap(3, 2, Bitmap.Config.ARGB_8888);
        picture.setPixel(2, 1, 0x33FF0000);
        ByteArrayOutputStream file = new ByteArrayOutputStream();
        Check.that(picture.compress(Bitmap.CompressFormat.PNG, 0, file), "saved");
        Check.equal(0x33FF0000, BitmapFactory.decodeByteArray(file.toByteArray(), 0, file.size()).getPixel(2, 1));

        try (OutputStream full = new FileOutputStream("/dev/full")) {
            Check.that(!picture.compress(Bitmap.CompressFormat.PNG, 100, full), "a full disk");
        }
        Check.fails(IllegalArgumentException.class, "quality must be 0..100",
                () -> picture.compress(Bitmap.CompressFormat.PNG, 101, file));
        picture.recycle();
        Check.fails(IllegalStateException.class, "bitmap is recycled",
                () -> picture.compress(Bitmap.CompressFormat.PNG, 100, file));
    }
}
