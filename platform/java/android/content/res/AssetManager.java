package android.content.res;

import java.io.FileNotFoundException;
import java.io.IOException;
import java.io.InputStream;
import java.nio.charset.StandardCharsets;
import java.util.Objects;

/** The files that come with an application. Here they are those below a folder. */
public final class AssetManager {
    /** In UTF-8, as native code takes all names. */
    private final byte[] folder;

    /** Not the platform's, whose assets lie in the application's package. */
    public AssetManager(String folder) {
        this.folder = folder.getBytes(StandardCharsets.UTF_8);
    }

    /** A name that is missing or leaves the folder opens nothing. */
    public InputStream open(String name) throws IOException {
        // The VM finds the native methods below through this library, which is linked with libandroid.so.
        System.loadLibrary("Zel");
        long asset = openAsset(folder, name.getBytes(StandardCharsets.UTF_8));
        if (asset == 0) {
            throw new FileNotFoundException(name);
        }
        return new AssetInputStream(asset);
    }

    /** Native code may read the same asset through the field mAsset; both move one position. */
    public static final class AssetInputStream extends InputStream {
        private long mAsset;

        private AssetInputStream(long asset) {
            mAsset = asset;
        }

        @Override
        public int read() throws IOException {
            byte[] one = new byte[1];
            return read(one, 0, 1) < 0 ? -1 : one[0] & 0xFF;
        }

        @Override
        public synchronized int read(byte[] bytes, int offset, int count) throws IOException {
            Objects.checkFromIndexSize(offset, count, bytes.length);
            int done = readAsset(getAsset(), bytes, offset, count);
            if (done < 0) {
                throw new IOException("Asset reading error");
            }
            return done == 0 && count > 0 ? -1 : done;
        }

        @Override
        public synchronized int available() throws IOException {
            return (int) Math.min(getRemaining(getAsset()), Integer.MAX_VALUE);
        }

        @Override
        public synchronized void close() {
            if (mAsset != 0) {
                closeAsset(mAsset);
                mAsset = 0;
            }
        }

        private long getAsset() throws IOException {
            if (mAsset == 0) {
                throw new IOException("Stream closed");
            }
            return mAsset;
        }
    }

    private static native long openAsset(byte[] folder, byte[] name);

    private static native int readAsset(long asset, byte[] bytes, int offset, int count);

    private static native long getRemaining(long asset);

    private static native void closeAsset(long asset);
}
