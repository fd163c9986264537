import android.content.res.AssetManager;
import java.io.*;
import java.nio.file.*;
import testing.Check;

/** What an application hands to the native readers. */
final class Sources {
    private static final String FOLDER = "/usr/share/fonts/truetype/dejavu";
    private static final String NAME = "DejaVuSerif.ttf";

    static int closeCount;

    /** For a source that is not a real file stream. */
    private static class Closing implements Closeable {
        @Override
        public void close() {
            closeCount++;
            throw new IllegalStateException("cannot close " + closeCount);
        }
    }

    static Object make(String kind) throws IOException {
        switch (kind) {
            case "manager":
                return new AssetManager(FOLDER);
            case "asset stream":
                InputStream stream = new AssetManager(FOLDER).open(NAME);
                stream.read(); // the reader starts at the beginning all the same
                return stream;
            case "closed asset stream":
                try (InputStream closed = new AssetManager(FOLDER).open(NAME)) {
                    return closed;
                }
            case "file":
                return new FileInputStream(FOLDER + "/" + NAME) {
                    @Override
                    public void close() throws IOException {
                        closeCount++;
                        super.close();
                    }
                };
            case "invalid descriptor":
                return new FileInputStream(new FileDescriptor());
            case "throwing getFD":
                return new Closing() {
                    FileDescriptor getFD() throws IOException {
                        throw new IOException("no descriptor");
                    }
                };
            case "throwing close":
                FileInputStream file = new FileInputStream(FOLDER + "/" + NAME);
                return new Closing() {
                    FileDescriptor getFD() throws IOException {
                        return file.getFD();
                    }
                };
            default:
                return kind.startsWith("/") ? new FileInputStream(kind) : new Object();
        }
    }

    static void assetsAreTheFilesOfAFolder() throws IOException {
        System.setProperty("android.assets", FOLDER);
        AssetManager assets = new android.app.Application().getAssets();
        try (InputStream stream = assets.open(NAME); InputStream another = assets.open("DejaVuSans.ttf")) {
            byte[] expected = Files.readAllBytes(Path.of(FOLDER, NAME));
            another.skip(1000);
            Check.equal(expected.length, stream.available());
            Check.equal(expected, stream.readAllBytes());
        }
        for (String name : new String[] {"missing", "", "../../../../../etc/passwd", "/etc/passwd"}) {
            try {
                throw new AssertionError(name + " gave " + assets.open(name));
            } catch (FileNotFoundException expected) {
                continue;
            }
        }
    }
}
