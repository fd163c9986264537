package moons;

import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import android.graphics.Canvas;
import android.graphics.Paint;
import java.io.ByteArrayOutputStream;
import java.nio.ByteBuffer;
import java.util.Random;
import java.util.function.IntBinaryOperator;
import java.util.zip.CRC32;

/** The pictures that an application would bring as files. Nothing here concerns the engine. */
final class Artwork {
    private static final int CORNER = 16;

    private Artwork() {}

    /** A moon, lit from the upper left, on nothing. */
    static Bitmap disc(Moon moon, int size) {
        float radius = size / 2f;
        return paint(size, size, (column, row) -> {
            double x = (column + 0.5) / radius - 1;
            double y = (row + 0.5) / radius - 1;
            double z = Math.sqrt(Math.max(0, 1 - x * x - y * y));
            int lit = mix(0xFF141A38, ground(moon, x, y, z), 0.15 + z * 0.72 - x * 0.55 - y * 0.35);
            return mix(lit & 0xFFFFFF, lit, (1 - Math.hypot(x, y)) * radius);
        });
    }

    /** The colour of a moon at a point of the unit sphere: ridges of ever finer waves. */
    static int ground(Moon moon, double x, double y, double z) {
        double height = 0;
        for (int octave = 1; octave <= 16; octave *= 2) {
            double phase = moon.kilometres() + octave;
            height += Math.abs(Math.sin(octave * (1.3 * x + y) + phase + 1.4 * Math.sin(octave * (2 * z - y) + phase)
                    + Math.sin(octave * (2.1 * y - x)))) / Math.sqrt(octave);
        }
        return mix(moon.dark(), moon.light(), height * 0.6 - 0.45);
    }

    static Bitmap sky(int width, int height) {
        Bitmap sky = paint(width, height, (x, y) -> mix(0xFF0B1030, 0xFF2B2A66, (x * 0.3 + y) / (width * 0.3 + height)));
        Canvas canvas = new Canvas(sky);
        Paint paint = new Paint();
        paint.setAntiAlias(true);
        Random random = new Random(7);
        for (int star = 0; star < width * height / 1100; star++) {
            paint.setColor(mix(0x30FFFFFF, 0xFFFFFFFF, random.nextDouble()));
            canvas.drawCircle(random.nextInt(width), random.nextInt(height), 0.5f + random.nextFloat() * 0.7f, paint);
        }
        return sky;
    }

    /** A white card with round corners, as a compiled nine-patch: only its middle stretches. */
    static Bitmap card() {
        int size = 2 * CORNER + 4;
        Bitmap card = paint(size, size, (x, y) -> mix(0x00FFFFFF, 0xFFFFFFFF, CORNER - 0.5 - Math.hypot(
                Math.max(0, Math.abs(x + 0.5 - size / 2) - 2), Math.max(0, Math.abs(y + 0.5 - size / 2) - 2))));
        ByteArrayOutputStream stream = new ByteArrayOutputStream();
        card.compress(Bitmap.CompressFormat.PNG, 100, stream);
        byte[] png = stream.toByteArray();

        ByteBuffer chunk = ByteBuffer.allocate(4 + 32 + 4 * (4 + 9));
        chunk.put(new byte[] {'n', 'p', 'T', 'c', 0, 2, 2, 9}).position(4 + 32);
        chunk.putInt(CORNER).putInt(size - CORNER).putInt(CORNER).putInt(size - CORNER);
        while (chunk.hasRemaining())
            chunk.putInt(1); // no area has a single colour
        CRC32 sum = new CRC32();
        sum.update(chunk.array());
        int header = 33;
        byte[] file = ByteBuffer.allocate(png.length + chunk.capacity() + 8).put(png, 0, header)
                .putInt(chunk.capacity() - 4).put(chunk.array()).putInt((int) sum.getValue())
                .put(png, header, png.length - header).array();
        return BitmapFactory.decodeByteArray(file, 0, file.length);
    }

    static Bitmap paint(int width, int height, IntBinaryOperator colorAt) {
        Bitmap bitmap = Bitmap.createBitmap(width, height, Bitmap.Config.ARGB_8888);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                bitmap.setPixel(x, y, colorAt.applyAsInt(x, y));
        return bitmap;
    }

    private static int mix(int from, int to, double share) {
        double t = Math.max(0, Math.min(1, share));
        int color = 0;
        for (int shift = 0; shift < 32; shift += 8)
            color |= (int) Math.round((from >> shift & 255) * (1 - t) + (to >> shift & 255) * t) << shift;
        return color;
    }
}
