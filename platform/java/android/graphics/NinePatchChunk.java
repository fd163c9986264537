package android.graphics;

import java.nio.BufferUnderflowException;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;

/**
 * The "npTc" chunk of a compiled nine-patch. A file holds it with a first byte of 0 and big-endian numbers; in memory
 * the first byte is 1, the numbers have the machine's byte order and the offsets of the lists are filled in.
 */
final class NinePatchChunk {
    private static final int PNG_SIGNATURE_LENGTH = 8;
    private static final int TYPE = 0x6e705463; // "npTc"
    private static final int HEADER_LENGTH = 32;

    private NinePatchChunk() {}

    static byte[] findInPng(byte[] file, int offset, int length) {
        ByteBuffer png = ByteBuffer.wrap(file, offset, length).slice();
        try {
            for (int position = PNG_SIGNATURE_LENGTH; position + 8 <= length;) {
                int size = png.getInt(position);
                if (size < 0 || size > length - position - 8)
                    return null;
                if (png.getInt(position + 4) == TYPE)
                    return toMemoryForm(png.slice(position + 8, size));
                position += size + 12; // length, type and check sum
            }
        } catch (IndexOutOfBoundsException | BufferUnderflowException truncated) {
            return null;
        }
        return null;
    }

    private static byte[] toMemoryForm(ByteBuffer stored) {
        byte[] counts = new byte[4];
        stored.get(counts);
        int xLength = 4 * (counts[1] & 0xff);
        int yLength = 4 * (counts[2] & 0xff);
        int colorsOffset = HEADER_LENGTH + xLength + yLength;
        byte[] chunk = new byte[colorsOffset + 4 * (counts[3] & 0xff)];

        ByteBuffer memory = ByteBuffer.wrap(chunk).order(ByteOrder.nativeOrder());
        memory.put(counts).put(0, (byte) 1);
        while (memory.hasRemaining())
            memory.putInt(stored.getInt());
        memory.putInt(4, HEADER_LENGTH).putInt(8, HEADER_LENGTH + xLength).putInt(28, colorsOffset);
        return chunk;
    }
}
