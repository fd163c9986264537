package moons;

import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import android.graphics.Canvas;
import android.graphics.Paint;
import java.io.ByteArrayOutputStream;
import java.nio.ByteBuffer;
import java.util.Arrays;
import java.util.Random;
import java.util.function.DoubleBinaryOperator;
import java.util.function.IntBinaryOperator;
import java.util.zip.CRC32;

/** The pictures that an application would bring as files. Nothing here concerns the engine. */
final class Artwork {
    private static final int NIGHT = 0xFF0C102C;
    private static final int STARRY_WIDTH = 410; // none among the letters

    private Artwork() {}

    /** A moon, lit from the upper left, on nothing. */
    static Bitmap disc(Moon moon, int size) {
        double radius = size / 2.0;
        return paint(size, size, (column, row) -> {
            double x = (column + 0.5) / radius - 1;
            double y = (row + 0.5) / radius - 1;
            double z = Math.sqrt(Math.max(0, 1 - x * x - y * y));
            int lit = mix(Theme.INK, ground(moon, x / 2, y / 2, z / 2), 0.3 + z * 0.62 - x * 0.45 - y * 0.3);
            return fade(lit, (1 - Math.hypot(x, y)) * radius);
        });
    }

    /** All of a moon's ground, by longitude and latitude. */
    static Bitmap map(Moon moon) {
        return paint(768, 384, (x, y) -> {
            double[] point = pointOnSphere(x / 767.0, y / 383.0);
            return ground(moon, point[0], point[1], point[2]);
        });
    }

    /** Where a point of the map lies on the unit sphere. */
    static double[] pointOnSphere(double u, double v) {
        double ring = Math.sin(Math.PI * v);
        return new double[] {ring * Math.sin(2 * Math.PI * u), Math.cos(Math.PI * v), ring * Math.cos(2 * Math.PI * u)};
    }

    /** The view from a moon: its planet behind five ranges of hills. */
    static Bitmap landscape(Moon moon, int width, int height) {
        int seed = moon.kilometres();
        double[][] crests = new double[5][width];
        for (int range = 0; range < crests.length; range++)
            for (int x = 0; x < width; x++)
                crests[range][x] = height * (0.5 + 0.06 * range)
                        + (62 - 10 * range) * Math.abs(clouds(x / 130.0, 7.3 * range, seed, 3)) - 16;
        Bitmap sky = starry(paint(width, height, (x, y) -> mix(NIGHT, moon.glow(), Math.pow(y / (0.6 * height), 1.7))));
        return paint(width, height, (x, y) -> {
            int color = planet(moon, sky.getPixel(x, y), x - 190 - seed % 7 * 14, y - (moon.seesRings() ? 112 : 138));
            for (int range = 0; range < crests.length; range++) {
                double depth = y - crests[range][x];
                double shade = range / 4.0 + Math.min(depth, 60) / 500;
                int hill = mix(mix(moon.light(), moon.dark(), 2.2 * shade), Theme.INK, 1.7 * shade - 0.75);
                color = mix(color, hill, depth);
            }
            return color;
        });
    }

    static Bitmap sky(int width, int height) {
        return starry(paint(width, height, (x, y) -> mix(0xFF34479A, 0xFF151A45, Math.hypot(x - 170, y - 250) / 620)));
    }

    /** A swallow-tailed flag with a crescent. */
    static Bitmap cloth(int width, int height) {
        double middle = height / 2.0;
        return paint(width, height, (x, y) -> {
            double across = Math.abs(y + 0.5 - middle);
            double crescent = Math.min(20 - Math.hypot(x - 42, across), Math.hypot(x - 51, y - middle + 5) - 17);
            double inside = Math.min(middle - 1 - 0.085 * x - across, width - 44 + 3 * across - x);
            return fade(mix(mix(Theme.GOLD, 0xFFFF8A4C, (double) x / width), Theme.INK, crescent), inside / 2);
        });
    }

    /** A white card with round corners, and a margin of ten pixels for its shadow. */
    static Bitmap card() {
        int corner = 28;
        DoubleBinaryOperator outside = (x, y) -> Math.hypot(
                Math.max(0, Math.abs(x - corner - 0.5) - 5), Math.max(0, Math.abs(y - corner - 0.5) - 5)) - 14;
        return ninePatch(corner, paint(2 * corner + 2, 2 * corner + 2, (x, y) -> {
            double cover = 0.5 - outside.applyAsDouble(x, y);
            double shadow = 0.13 * Math.pow(Math.max(0, 1 - (outside.applyAsDouble(x, y - 2) + 2) / 10), 2);
            return cover > 0 ? fade(Theme.WHITE, cover + Math.min(shadow, 0.13)) : fade(Theme.INK, shadow);
        }));
    }

    /** The picture as the resource compiler would store it, with a note that only its middle stretches. */
    private static Bitmap ninePatch(int corner, Bitmap picture) {
        ByteArrayOutputStream stream = new ByteArrayOutputStream();
        picture.compress(Bitmap.CompressFormat.PNG, 100, stream);
        byte[] png = stream.toByteArray();

        ByteBuffer chunk = ByteBuffer.allocate(4 + 32 + 4 * (4 + 9));
        chunk.put(new byte[] {'n', 'p', 'T', 'c', 0, 2, 2, 9}).position(4 + 32);
        chunk.putInt(corner).putInt(picture.getWidth() - corner).putInt(corner).putInt(picture.getHeight() - corner);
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

    /** Lays a banded planet over the colour, and Saturn's rings; x and y count from its centre. */
    private static int planet(Moon moon, int color, double x, double y) {
        boolean ringed = moon.seesRings();
        double radius = ringed ? 62 : 96;
        double along = (x * 0.95 - y * 0.31) / radius;
        double down = (x * 0.31 + y * 0.95) / radius;
        double distance = Math.hypot(along, down);
        double orbit = Math.hypot(along, down / 0.24);
        double inRing = Math.min(Math.min(orbit - 1.3, 2.1 - orbit), Math.abs(orbit - 1.83) - 0.015);
        double ring = ringed ? Math.min(1, inRing * 22) * (0.72 + 0.12 * Math.sin(17 * orbit)) : 0;
        color = mix(color, 0xFFFFE9C4, down < 0 ? ring : 0);
        if (distance < 1) {
            double latitude = down - 0.2 * Math.sqrt(1 - distance * distance) + 0.025 * noise(5 * along, 9 * down, 1);
            int band = mix(0xFFFFEBC8, ringed ? 0xFFDDA871 : 0xFFC9714B, 0.45 + 1.2 * clouds(6 * latitude, 0.5, 3, 2));
            int lit = mix(band, mix(NIGHT, moon.glow(), 0.35), 1.1 * Math.hypot(along + 0.55, down + 0.45) - 0.85);
            color = mix(color, lit, (1 - distance) * radius);
        }
        return mix(color, 0xFFFFE9C4, down < 0 ? 0 : ring);
    }

    /** Plains and highlands, with craters of two sizes. */
    private static int ground(Moon moon, double x, double y, double z) {
        double seed = moon.kilometres();
        double height = 0.7 + 0.55 * clouds(1.9 * x + seed, 1.9 * y, 1.9 * z, 6);
        height += 0.3 * crater(2.3 * x + seed, 2.3 * y, 2.3 * z) + 0.22 * crater(6.1 * x, 6.1 * y + seed, 6.1 * z);
        return mix(moon.dark(), moon.light(), height);
    }

    /** Each unit cube holds a ball of its own size, which leaves a bowl with a rim where the ground cuts it. */
    private static double crater(double x, double y, double z) {
        double radius = 0.32 + 0.12 * noise(Math.floor(x), Math.floor(y), Math.floor(z));
        double distance = Math.sqrt(Math.pow(x - Math.floor(x) - 0.5, 2) + Math.pow(y - Math.floor(y) - 0.5, 2)
                + Math.pow(z - Math.floor(z) - 0.5, 2)) / radius;
        return distance < 1 ? 1.5 * Math.pow(distance, 6) - 1 : 0.5 * Math.max(0, 1 - (distance - 1) / 0.14);
    }

    private static Bitmap starry(Bitmap sky) {
        Canvas canvas = new Canvas(sky);
        Paint paint = new Paint();
        paint.setAntiAlias(true);
        Random random = new Random(7);
        for (int star = 0; star < sky.getHeight() / 4; star++) {
            paint.setColor(fade(Theme.WHITE, 0.2 + 0.7 * random.nextDouble()));
            canvas.drawCircle(random.nextInt(STARRY_WIDTH), random.nextInt(sky.getHeight()),
                    0.6f + random.nextFloat() * 0.6f, paint);
        }
        return sky;
    }

    /** Noise with so many layers of ever finer detail. */
    private static double clouds(double x, double y, double z, int layers) {
        return layers == 0 ? 0 : 0.6 * noise(x, y, z) + 0.5 * clouds(2.1 * y + 5, 2.1 * z + 3, 2.1 * x + 1, layers - 1);
    }

    /** From -1 to 1: chance at the corners of each unit cube, and smooth in between. */
    private static double noise(double... point) {
        double sum = 0;
        for (int corner = 0; corner < 8; corner++) {
            double weight = 1;
            int hash = 0;
            for (int axis = 0; axis < 3; axis++) {
                int at = (int) Math.floor(point[axis]) + (corner >> axis & 1);
                double near = 1 - Math.abs(point[axis] - at);
                weight *= near * near * (3 - 2 * near);
                hash = (hash ^ hash >>> 15 ^ at) * 0x9E3779B1;
            }
            sum += weight * ((hash ^ hash >>> 13) * 0x85EBCA6B) / Integer.MAX_VALUE;
        }
        return sum;
    }

    private static Bitmap paint(int width, int height, IntBinaryOperator colorAt) {
        int[] colors = new int[width * height];
        Arrays.parallelSetAll(colors, i -> colorAt.applyAsInt(i % width, i / width));
        Bitmap bitmap = Bitmap.createBitmap(width, height, Bitmap.Config.ARGB_8888);
        bitmap.setPixels(colors, 0, width, 0, 0, width, height);
        return bitmap;
    }

    private static int fade(int color, double opacity) {
        return mix(color & 0xFFFFFF, color, opacity);
    }

    private static int mix(int from, int to, double share) {
        double t = Math.max(0, Math.min(1, share));
        int color = 0;
        for (int shift = 0; shift < 32; shift += 8)
            color |= (int) Math.round((from >> shift & 255) * (1 - t) + (to >> shift & 255) * t) << shift;
        return color;
    }
}
