package moons.playback;

import java.awt.image.BufferedImage;
import java.awt.image.DataBuffer;
import java.awt.image.IndexColorModel;
import java.util.Comparator;
import java.util.PriorityQueue;
import java.util.stream.IntStream;

/** Chooses the 255 colours of a frame: the group of pixels that its mean serves worst is cut in two, again and again. */
final class Palette {
    private Palette() {}

    /** Pixels that are 0 become the transparent entry 0. */
    static BufferedImage reduce(int[] pixels, int width) {
        PriorityQueue<Group> groups = new PriorityQueue<>(Comparator.comparingDouble(group -> -group.error));
        groups.add(new Group(pixels, IntStream.range(0, pixels.length).filter(i -> pixels[i] != 0).toArray()));
        while (groups.size() < 255 && groups.peek().error >= 1) {
            Group worst = groups.poll();
            groups.add(worst.half(true));
            groups.add(worst.half(false));
        }

        int[] colors = new int[256];
        byte[] entries = new byte[pixels.length];
        for (int entry = 1; !groups.isEmpty(); entry++) {
            Group group = groups.poll();
            colors[entry] = group.mean;
            for (int place : group.places)
                entries[place] = (byte) entry;
        }
        BufferedImage image = new BufferedImage(width, pixels.length / width, BufferedImage.TYPE_BYTE_INDEXED,
                new IndexColorModel(8, colors.length, colors, 0, false, 0, DataBuffer.TYPE_BYTE));
        image.getRaster().setDataElements(0, 0, width, image.getHeight(), entries);
        return image;
    }

    private static final class Group {
        final int[] pixels;
        final int[] places;
        int mean;
        /** The squared deviations in the channel that varies most, where that lies in a pixel, and its mean. */
        double error;
        int shift;
        double middle;

        Group(int[] pixels, int[] places) {
            this.pixels = pixels;
            this.places = places;
            for (int channel = 0; channel < 24; channel += 8) {
                long sum = 0;
                long squares = 0;
                for (int place : places) {
                    int value = pixels[place] >> channel & 255;
                    sum += value;
                    squares += value * value;
                }
                double average = (double) sum / Math.max(1, places.length);
                mean |= (int) Math.round(average) << channel;
                if (squares - sum * average > error) {
                    error = squares - sum * average;
                    shift = channel;
                    middle = average;
                }
            }
        }

        Group half(boolean upper) {
            return new Group(pixels,
                    IntStream.of(places).filter(i -> (pixels[i] >> shift & 255) > middle == upper).toArray());
        }
    }
}
