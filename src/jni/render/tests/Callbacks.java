import static testing.Check.collectGarbage;
import static testing.Check.equal;
import static testing.Check.eventually;
import static testing.Check.that;

import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.lang.ref.WeakReference;
import java.nio.charset.StandardCharsets;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;

/** The renderer asks Java for shaders, programs, drawing and video frames. */
final class Callbacks {
    private Callbacks() {}

    private static List<String> take(List<String> events) {
        List<String> taken = List.copyOf(events);
        events.clear();
        return taken;
    }

    /** Answers every name: fragment shaders paint red. */
    private static class Provider extends QERenderDataProvider {
        final List<String> asked = new ArrayList<>();
        final Map<String, byte[]> programs = new HashMap<>();

        @Override
        public byte[] loadShaderData(String name) {
            asked.add(name);
            String source = name.endsWith(".vert") ? Scene.VERTEX_SOURCE
                    : name.equals("empty.frag") ? "" : Scene.fragmentSource("", "vec4(1.0, 0.0, 0.0, 1.0)");
            return source.getBytes(StandardCharsets.UTF_8);
        }

        @Override
        public byte[] loadProgram(String firstKey, String secondKey) {
            return programs.get(firstKey + " " + secondKey);
        }

        @Override
        public void saveProgram(String firstKey, String secondKey, byte[] data) {
            programs.put(firstKey + " " + secondKey, data);
        }
    }

    /** Green with the built-in Color.frag. */
    private static QEMaterial named(String vertex, String fragment) {
        QEMaterial material =
                Scene.material(new QEResourceShaderProperty(0, vertex), new QEResourceShaderProperty(1, fragment));
        material.setProperty("QEColor", new QEVectorfProperty(new QEVector4f(0, 1, 0, 1)));
        material.setProperty("QEOpacity", new QEFloatProperty(1));
        return material;
    }

    static void supplyTheShadersThatAreNotBuiltIn() {
        that(new String(QERenderDataProvider.loadBuiltinShaderData("Color.frag"), StandardCharsets.UTF_8)
                        .trim()
                        .endsWith("}"),
                "a source");
        equal(null, QERenderDataProvider.loadBuiltinShaderData("color.frag"));

        Provider provider = new Provider();
        List<String> asked = provider.asked;
        WeakReference<Provider> weak = new WeakReference<>(provider);
        try (Scene scene = new Scene(2, 2, provider)) {
            provider = null; // the renderer alone keeps it
            collectGarbage();
            scene.show(named("own.vert", "Color.frag"));
            scene.expect(Scene.GREEN);
            scene.show(named("own.vert", "color.frag"));
            scene.expect(Scene.RED);
            equal(List.of("own.vert", "own.vert", "color.frag"), take(asked));
            QELog log = new QELog();
            scene.show(named("own.vert", "empty.frag"));
            scene.expect(Scene.BLACK);
            scene.expect(Scene.BLACK);
            equal(1, log.countLinesWith("There is no shader \"empty.frag\""));
            log.delete();

            weak.get().delete();
            asked.clear();
            QEMaterial builtIn = named("own.vert", "Color.frag");
            builtIn.setProgramProperty(new QEShaderProgramProperty(new QEStringShaderProperty(0, Scene.VERTEX_SOURCE),
                    new QEResourceShaderProperty(1, "Color.frag")));
            scene.show(builtIn);
            scene.stage.add(Scene.strip(0, 1, 0), named("own.vert", "color.frag"));
            scene.expect(Scene.GREEN);
            equal(List.of(), asked);
        }
    }

    static void keepProgramsForTheNextRenderer() {
        Provider provider = new Provider();
        try (Scene scene = new Scene(2, 2, provider)) {
            scene.show(named("own.vert", "own.frag"));
            scene.expect(Scene.RED);
            equal(List.of("own.vert", "own.frag"), take(provider.asked));
            equal(List.of("own.vert own.frag"), List.copyOf(provider.programs.keySet()));
            scene.stage.restartRender();
            scene.expect(Scene.RED);
            equal(List.of(), provider.asked);
        }
    }

    static void whoseStoreFailsStillGetTheirPicture() {
        Provider provider = new Provider() {
            @Override
            public byte[] loadProgram(String firstKey, String secondKey) {
                throw new IllegalStateException("unreadable");
            }

            @Override
            public void saveProgram(String firstKey, String secondKey, byte[] data) {
                throw new IllegalStateException("disk full");
            }
        };
        QELog log = new QELog();
        try (Scene scene = new Scene(2, 2, provider)) {
            scene.show(named("own.vert", "own.frag"));
            scene.expect(Scene.RED);
            scene.expect(Scene.RED);
        }
        equal(List.of(1, 1), List.of(log.countLinesWith("unreadable"), log.countLinesWith("disk full")));
        log.delete();
    }

    /** Its release throws. */
    private static final class Painter extends QERenderInterface {
        private final List<String> events;
        private final int color;

        Painter(List<String> events, int color) {
            this.events = events;
            this.color = color;
        }

        @Override
        public boolean needRedraw() {
            return !super.needRedraw();
        }

        @Override
        public void draw() {
            events.add("draw");
            QEEngine.clear(color);
        }

        @Override
        public void init() {
            events.add("init");
        }

        @Override
        public void release() {
            events.add("release");
            throw new IllegalStateException("not ready to go");
        }
    }

    static void drawWithOpenGl() {
        List<String> events = new ArrayList<>();
        QETexture2DAttachmentProperty texture = Scene.attachment();
        Painter red = new Painter(events, Scene.RED);
        Painter green = new Painter(events, Scene.GREEN);
        try (Scene scene = new Scene(2, 2)) {
            scene.show(Scene.textured("sampler2D", texture));
            scene.stage.setRenderer(texture, red);
            scene.expect(Scene.RED);
            scene.stage.setRenderer(texture, red);
            scene.expect(Scene.RED);
            equal(List.of("init", "draw", "draw"), take(events));

            scene.stage.setRenderer(texture, green);
            scene.expect(Scene.GREEN);
            equal(List.of("release", "init", "draw"), take(events));
            green.delete();
            scene.stage.draw();
            QERenderInterface neverAsking = new QERenderInterface() {
                @Override
                public void draw() {
                    events.add("draw");
                }
            };
            scene.stage.setRenderer(texture, neverAsking);
            scene.stage.draw();
            neverAsking.delete();
            equal(List.of(), events);
        }
    }

    /** Its onDestroyTexture throws. */
    private static final class Producer extends QESurfaceRendererBase {
        private final List<String> events;
        private final QETexture2DVideoPropertyWeakRef texture;

        Producer(List<String> events, QETexture2DVideoPropertyWeakRef texture) {
            this.events = events;
            this.texture = texture;
        }

        @Override
        public void onCreateTexture(int textureId) {
            events.add(textureId != 0 && textureId == QEEngine.getBoundVideoTexture() ? "create" : "create unbound");
        }

        @Override
        public void onDraw(int textureId) {
            events.add(textureId == QEEngine.getBoundVideoTexture() ? "draw" : "draw unbound");
            texture.updateTextureMatrix(new QEMatrix4f(new float[] {2, 0, 0, 1, 0, 3, 0, 4, 0, 0, 1, 0, 0, 0, 0, 1}));
        }

        @Override
        public void onDestroyTexture() {
            events.add("destroy");
            throw new IllegalStateException("not ready to go");
        }
    }

    static void liveAsLongAsTheirVideoTexture() {
        List<String> events = new ArrayList<>();
        QETexture2DVideoProperty video = new QETexture2DVideoProperty("part");
        QETexture2DVideoPropertyWeakRef weakVideo = new QETexture2DVideoPropertyWeakRef(video);
        QEMaterial material = Scene.textured("samplerExternalOES", video);
        try (Scene scene = new Scene(2, 2)) {
            scene.show(material);
            scene.stage.draw();
            Producer producer = new Producer(events, weakVideo);
            WeakReference<Producer> weak = new WeakReference<>(producer);
            video.setUpdater(producer);
            producer = null;
            for (int i = 0; i < 10; ++i) {
                collectGarbage();
            }
            scene.stage.draw();
            equal(List.of("create", "draw"), take(events));
            equal(new QEVector4f(1, 4, 3, 7), QEEngine.getVisiblePart(video));
            QEWatcher watcher = new QEWatcher(video);
            equal(List.of(true, 1), List.of(weakVideo.textureUpdated(), watcher.takeCount()));

            scene.stage.removeAll();
            List.of(watcher, material, video).forEach(QEProxy::delete);
            collectGarbage();
            that(weak.get() != null && events.isEmpty(), "it has yet to hear of the end");
            scene.stage.draw();
            equal(List.of("destroy"), events);
            equal(List.of(false, false),
                    List.of(weakVideo.textureUpdated(), weakVideo.updateTextureMatrix(new QEMatrix4f())));
            eventually(() -> weak.get() == null, "nothing holds the producer");
        }
    }

    static void areCalledWithoutAllocating() {
        int[] frames = {0};
        QERenderInterface renderer = new Painter(null, 0);
        QESurfaceRendererBase updater = new QESurfaceRendererBase() {
            @Override
            public void onDraw(int textureId) {
                ++frames[0];
            }
        };
        QEEngine.askForFrame(renderer, updater);
        long before = QEEngine.getAllocationCount();
        QEEngine.askForFrame(renderer, updater);
        equal(List.of(before, 2), List.of(QEEngine.getAllocationCount(), frames[0]));
    }
}
