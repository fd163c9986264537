import android.content.res.AssetManager;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.io.*;
import java.lang.ref.WeakReference;
import java.nio.*;
import java.nio.file.*;
import java.util.*;
import java.util.concurrent.Callable;
import java.util.function.*;
import testing.Check;
import testing.Screen;

/** Scene files, from their readers to their listeners. */
final class Scenes {
    private static final String NAME = "ship.s3d";
    private static final List<String> EVENTS = List.of(
            "node ship 1 2 3", "node sail 0 0 0", "geometry 10", "material cloth",
            "texture KIND_0 a.png", "texture KIND_2 b.png", "texture KIND_2 c.png", "texture KIND_3 d.png",
            "color KIND_0 80402010", "color KIND_1 ff00ff00", "material end", "target full 1", "pose full blow 4.0",
            "end", "node flag 0 0 0", "geometry 1", "material plain", "material end", "end", "skeletal roll 2000",
            "skeleton mast boom", "node boat 0 0 0", "end", "end", "camera eye ff336699 0 0 5 perspective");

    private static native byte[] wholeScene();

    /** Writes down what it hears, and asks `takes` after each event. */
    private static final class Recorder extends QESceneParserListener {
        private final List<String> events;
        private final Predicate<String> takes;

        Recorder(List<String> events, Predicate<String> takes) {
            this.events = events;
            this.takes = takes;
        }

        private boolean hear(String event) {
            events.add(event);
            return takes.test(event);
        }

        private static String placeOf(QEMatrix4f matrix) {
            float[] m = matrix.getData();
            return (int) m[3] + " " + (int) m[7] + " " + (int) m[11];
        }

        @Override
        public void onCamera(QESceneNode.QECameraInfo camera) {
            hear("camera " + camera.mName + " " + Integer.toHexString(camera.mColor) + " " + placeOf(camera.mWorld)
                    + (camera.mProjection.getData()[15] == 0 ? " perspective" : " flat"));
        }

        @Override
        public boolean onNodeStart(String name, QEMatrix4f place) {
            return hear("node " + name + " " + placeOf(place));
        }

        @Override
        public void onNodeEnd() {
            hear("end");
        }

        @Override
        public boolean onMaterialStart(String name) {
            return hear("material " + name);
        }

        @Override
        public void onTexture(QESceneMaterialTextureTypes kind, String name) {
            hear("texture " + kind + " " + name);
        }

        @Override
        public void onColor(QESceneMaterialColorTypes kind, int color) {
            hear("color " + kind + " " + Integer.toHexString(color));
        }

        @Override
        public void onMaterialEnd() {
            hear("material end");
        }

        @Override
        public void onSkeleton(QEBone root) {
            hear("skeleton " + root.getName() + " " + root.findBoneById(2).getName());
        }

        @Override
        public void onGeometry(QEGeometry geometry) {
            hear("geometry " + geometry.getBuffersCount());
        }

        @Override
        public void onSkeletalAnimation(QEAnimationClip clip) {
            hear("skeletal " + clip.getName() + " "
                    + QEAnimationFactory.createSkeletalAnimation((QEClipBoneParams) clip).getDuration());
        }

        @Override
        public void onPoseTarget(String name, QEGeometry geometry) {
            hear("target " + name + " " + geometry.getBuffersCount());
        }

        @Override
        public void onPoseAnimation(String target, QEAnimationClip clip) {
            hear("pose " + target + " " + clip.getName() + " " + ((QEPoseAnimationClip) clip).getKeyFrame(1));
        }
    }

    /** Gives a few bytes at a time, so that it is still needed while events come. */
    private static class SlowReader extends QEDataReaderBase {
        static int closed;
        private final ByteBuffer bytes;

        SlowReader(byte[] bytes) {
            this.bytes = ByteBuffer.wrap(bytes);
        }

        @Override
        public long getSize() {
            return bytes.capacity();
        }

        @Override
        public int read(ByteBuffer buffer) {
            Check.that(buffer.isDirect() && buffer.order() == ByteOrder.nativeOrder(), "the engine's own memory");
            while (buffer.position() < 7 && buffer.hasRemaining() && bytes.hasRemaining()) {
                buffer.put(bytes.get());
            }
            return buffer.position();
        }

        @Override
        public void seek(long position) {
            bytes.position((int) position);
        }

        @Override
        public void close() {
            closed++;
        }
    }

    private static QESceneResourceProviderBase provide(Callable<QEDataReaderBase> open) {
        return new QESceneResourceProviderBase() {
            @Override
            public QEDataReaderBase getStream(String name) {
                Check.equal(NAME, name);
                try {
                    return open.call();
                } catch (Exception failure) {
                    throw new IllegalStateException(failure);
                }
            }
        };
    }

    private static QESceneResourceProviderBase provideScene() {
        return provide(() -> new SlowReader(wholeScene()));
    }

    static void giveTheSameEventsThroughEveryReader() throws IOException {
        Path folder = Files.createTempDirectory("scenes");
        Path file = Files.write(folder.resolve(NAME), wholeScene());
        AssetManager assets = new AssetManager(folder.toString());
        List<Callable<QEDataReaderBase>> ways = List.of(() -> {
            QEAssetDataReaderNative reader = new QEAssetDataReaderNative();
            reader.init(assets, NAME);
            return reader;
        }, () -> {
            QEAssetDataReaderNative reader = new QEAssetDataReaderNative();
            reader.init(assets.open(NAME));
            return reader;
        }, () -> {
            QEFileDataReaderNative reader = new QEFileDataReaderNative();
            reader.init(new FileInputStream(file.toFile()));
            Check.equal(Files.size(file), reader.getSize());
            Check.equal(0, reader.read(ByteBuffer.allocate(8)));
            return reader;
        }, () -> new SlowReader(wholeScene()));
        try {
            for (Callable<QEDataReaderBase> way : ways) {
                List<String> events = new ArrayList<>();
                QESceneImporter importer = new QESceneImporter(provide(way), new Recorder(events, event -> {
                    if (event.startsWith("node s")) {
                        Check.collectGarbage();
                    }
                    return true;
                }));
                for (int load = 0; load < 2; load++) {
                    Check.collectGarbage();
                    events.clear();
                    importer.load(NAME);
                    Check.equal(EVENTS, events);
                }
            }
        } finally {
            Files.delete(file);
            Files.delete(folder);
        }
    }

    static void passOverWhatTheListenerDeclines() {
        Object[][] cases = {{"node ship 1 2 3", 1, 24}, {"node sail 0 0 0", 2, 14}, {"material cloth", 4, 11}};
        for (Object[] declined : cases) {
            List<String> events = new ArrayList<>();
            new QESceneImporter(provideScene(), new Recorder(events, event -> !event.equals(declined[0]))).load(NAME);
            List<String> expected = new ArrayList<>(EVENTS);
            expected.subList((int) declined[1], (int) declined[2]).clear();
            Check.equal(expected, events);
        }
    }

    static void failAloudOnlyWithoutAListener() {
        QESceneResourceProviderBase deleted = provideScene();
        Object[][] cases = {
            {null, "ResourceProvider is null pointer."},
            {provide(() -> null), "Can not open scene file - 'ship.s3d'."},
            {provide(() -> new SlowReader(new byte[100])), "Invalid file format."},
            {deleted, "Can not open scene file - 'ship.s3d'."},
        };
        for (Object[] failure : cases) {
            List<String> events = new ArrayList<>();
            QESceneResourceProviderBase provider = (QESceneResourceProviderBase) failure[0];
            QESceneImporter alone = new QESceneImporter(provider, null);
            QESceneImporter heard = new QESceneImporter(provider, new Recorder(events, event -> true));
            if (provider == deleted) {
                deleted.delete();
            }
            Kit.refused((String) failure[1], () -> alone.load(NAME));
            String log = Screen.logOf(() -> heard.load(NAME));
            Check.that(log.contains((String) failure[1]), log);
            Check.equal(List.of(), events);
            Check.fails(NullPointerException.class, "null string", () -> heard.load(null));
        }
    }

    static void surviveCallBacksThatThrowOrDelete() {
        for (String deed : List.of("throw", "importer", "provider", "listener", "reader")) {
            Map<String, WeakReference<QEProxy>> parts = new HashMap<>();
            List<String> events = new ArrayList<>();
            QESceneImporter importer = importerThatDoes(deed, parts, events);
            SlowReader.closed = 0;
            String thrown = "";
            try {
                importer.load(NAME);
            } catch (RuntimeException failure) {
                thrown = failure.getMessage();
            }
            boolean goesOn = deed.equals("importer") || deed.equals("provider");
            Check.equal(goesOn ? EVENTS : EVENTS.subList(0, 2), events);
            String expected = Map.of("throw", "overboard", "reader", "Object of DataReader class is NULL").get(deed);
            Check.that(expected == null ? thrown.isEmpty() : thrown.contains(expected), deed + ": " + thrown);
            Check.equal(deed.equals("reader") ? 0 : 1, SlowReader.closed);

            importer.delete();
            Check.eventually(() -> parts.get("listener").get() == null && parts.get("reader").get() == null,
                    "something is still kept after " + deed);
        }
    }

    /** At the second event its listener throws, or deletes the part of this name. Only the importer keeps them. */
    private static QESceneImporter importerThatDoes(
            String deed, Map<String, WeakReference<QEProxy>> parts, List<String> events) {
        QESceneResourceProviderBase provider = provide(() -> {
            SlowReader reader = new SlowReader(wholeScene());
            parts.put("reader", new WeakReference<>(reader));
            return reader;
        });
        Recorder listener = new Recorder(events, event -> {
            if (events.size() == 2) {
                if (deed.equals("throw")) {
                    throw new IllegalStateException("overboard");
                }
                parts.get(deed).get().delete();
            }
            return true;
        });
        QESceneImporter importer = new QESceneImporter(provider, listener);
        Map.of("importer", importer, "provider", provider, "listener", listener)
                .forEach((name, part) -> parts.put(name, new WeakReference<>(part)));
        return importer;
    }

    /** Only a failure to close does not end the load. */
    static void surviveReadersThatThrow() {
        for (String failing : List.of("getSize", "read", "seek", "close")) {
            Set<String> failures = new HashSet<>();
            Consumer<String> enter = method -> {
                if (failures.remove(method)) {
                    throw new IllegalStateException("no " + method);
                }
            };
            SlowReader reader = new SlowReader(wholeScene()) {
                @Override
                public long getSize() {
                    enter.accept("getSize");
                    return super.getSize();
                }

                @Override
                public int read(ByteBuffer buffer) {
                    enter.accept("read");
                    return super.read(buffer);
                }

                @Override
                public void seek(long position) {
                    enter.accept("seek");
                    super.seek(position);
                }

                @Override
                public void close() {
                    super.close();
                    enter.accept("close");
                }
            };
            List<String> events = new ArrayList<>();
            QESceneImporter importer = new QESceneImporter(provide(() -> reader), new Recorder(events, event -> true));
            SlowReader.closed = 0;
            importer.load(NAME); // leaves the reader at the end
            failures.add(failing);
            if (failing.equals("close")) {
                String log = Screen.logOf(() -> importer.load(NAME));
                Check.that(log.contains("no close"), log);
            } else {
                Kit.refused("no " + failing, () -> importer.load(NAME));
            }
            events.clear();
            importer.load(NAME);
            Check.equal(List.of(EVENTS, 3), List.of(events, SlowReader.closed));
        }
    }

    /** The leak sanitizer would find the bone, the geometries and the clips that nobody takes. */
    static void dropWhatAListenerDoesNotOverride() {
        QESceneParserListenerBase listener = new QESceneParserListenerBase() {
            @Override
            public boolean onNodeStart(String name, QEMatrix4f place) {
                return true;
            }
        };
        Check.fails(RuntimeException.class,
                "Attempted to invoke pure virtual method Qenx::SceneParserListenerBase::onGeometry.",
                () -> new QESceneImporter(provideScene(), listener).load(NAME));
    }

    static void haveExportsThatReachTheOverrides() {
        SlowReader reader = new SlowReader(new byte[0]);
        new QESceneResourceProviderBase() {
            @Override
            public QEDataReaderBase getStream(String name) {
                return reader;
            }

            @Override
            public Object getTexture(String name) {
                return name + "!";
            }

            void ask() {
                Check.that(super.getStream("a") == reader, "the very reader");
                Check.equal("a!", super.getTexture("a"));
            }
        }.ask();

        new QESceneParserListenerBase() {
            private QESceneNode.QECameraInfo heard;

            @Override
            public void onCamera(QESceneNode.QECameraInfo camera) {
                heard = camera;
            }

            void ask() {
                QESceneNode.QECameraInfo camera = new QESceneNode.QECameraInfo();
                camera.mName = "eye";
                camera.mColor = Kit.RED;
                camera.mWorld = QEMatrix4f.identity();
                Check.fails(NullPointerException.class, "Array is null", () -> super.onCamera(camera));
                Check.fails(NullPointerException.class, "Qenx::CameraInfo const & reference is null",
                        () -> super.onCamera(null));
                camera.mProjection = new QEMatrix4f();
                super.onCamera(camera);
                Check.equal(new Object[] {"eye", Kit.RED, camera.mWorld.getData(), new float[16]},
                        new Object[] {heard.mName, heard.mColor, heard.mWorld.getData(), heard.mProjection.getData()});
                Check.fails(RuntimeException.class,
                        "Attempted to invoke pure virtual method Qenx::SceneParserListenerBase::onNodeEnd.",
                        this::onNodeEnd);
            }
        }.ask();
    }

    /** Makes a layer of each node. A mesh has its material's last colour, or is red. */
    private static final class Builder extends QESceneParserListener {
        final Map<String, QELayer> layers = new HashMap<>();
        private final Deque<QELayer> open = new ArrayDeque<>();

        Builder(QELayer root) {
            open.push(root);
        }

        @Override
        public boolean onNodeStart(String name, QEMatrix4f place) {
            QELayer layer = name.equals("sail") || name.equals("flag") ? new QELayerImage() : new QELayer();
            layer.setLocalTransform(place);
            open.peek().addL(layer);
            open.push(layer);
            layers.put(name, layer);
            return true;
        }

        @Override
        public void onNodeEnd() {
            open.pop();
        }

        @Override
        public void onGeometry(QEGeometry geometry) {
            open.peek().setGeometryGenerator(QEGeometryGeneratorFactory.createStaticGeometryGenerator(geometry));
            ((QELayerImage) open.peek()).setColor(Kit.RED);
        }

        @Override
        public void onColor(QESceneMaterialColorTypes kind, int color) {
            ((QELayerImage) open.peek()).setColor(color);
        }
    }

    static void becomeLayersThatAreDrawnAndHit() {
        try (Screen screen = new Screen(64, 64)) {
            screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
            QELayer stage = new QELayer();
            stage.setScale(16, 16, 1);
            screen.root.addL(stage);
            Builder builder = new Builder(stage);
            new QESceneImporter(provideScene(), builder).load(NAME);
            builder.layers.get("flag").setPosition(1, 0);
            Check.collectGarbage();

            // The sail is the triangle (16, 32), (32, 32), (16, 48), and the flag the same 16 to the right.
            int[] picture = screen.draw();
            Object[][] points = {{19, 35, Kit.GREEN, "sail"}, {35, 35, Kit.RED, "flag"}, {29, 45, Kit.BLUE, null},
                {19, 29, Kit.BLUE, null}};
            for (Object[] point : points) {
                int x = (int) point[0];
                int y = (int) point[1];
                Check.equal(point[2], picture[y * screen.width + x]);
                List<QELayer> hits = new ArrayList<>();
                QERay ray = Kit.rayAt(x, y);
                ray.mIsGeometryIntersect = true;
                screen.surface.traceRay(ray, new QETraceRayListener() {
                    @Override
                    public boolean onLayer(QELayer hit) {
                        return hits.add(hit);
                    }
                });
                Check.equal(point[3] == null ? List.of() : List.of(builder.layers.get(point[3])), hits);
            }
        }
    }
}
