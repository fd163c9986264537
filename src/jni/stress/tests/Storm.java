import android.graphics.*;
import android.os.Looper;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.management.ManagementFactory;
import java.util.*;
import java.util.function.*;
import java.util.regex.*;
import javax.management.ObjectName;
import testing.Check;
import testing.Screen;

/**
 * Makes, moves, animates and drops objects while another thread collects garbage without a rest. Nothing is deleted
 * by hand, and no variable keeps what is on show.
 */
final class Storm {
    private static final int SIZE = 32;
    private static final int LAYERS_IN_A_ROUND = 100;
    private static final int WIDGETS_IN_A_ROUND = 20;
    private static final int GREEN = 0xFF00FF00;

    private final Random random = new Random(Run.SEED);
    private final Screen screen = new Screen(SIZE, SIZE);
    private final Screen other = new Screen(SIZE, SIZE);
    /** What the layers of both surfaces may show, the newest of each kind. */
    private final Map<Class<?>, List<QEProxy>> shared = new HashMap<>();
    private final QEShaderProgramProperty copying = program("uniform sampler2D QETexture;", "texture2D(QETexture, at)");
    private int beaconEvents;
    private long made;

    /** Blocks of memory that the engine has allocated and not freed. */
    private static native long countEngineBlocks();

    /** Names that OpenGL ES has given and not got back. */
    static native long countGlNames();

    static QEShaderProgramProperty program(String uniforms, String color) {
        return new QEShaderProgramProperty(
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_VERTEX, "attribute vec2 QEPositions; uniform mat4 QEWorldViewProjection;"
                        + "varying vec2 at; void main() { at = QEPositions; gl_Position = QEWorldViewProjection * vec4(at, 0.0, 1.0); }"),
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_FRAGMENT,
                        "precision highp float; varying vec2 at;" + uniforms + "void main() { gl_FragColor = " + color + "; }"));
    }

    static void leavesNothingBehind() throws Exception {
        Check.that(Runtime.getRuntime().maxMemory() <= 32 << 20, "a small heap");
        Storm storm = new Storm();
        storm.addBeacon();
        clipDeeply(storm.screen);
        clipDeeply(storm.other);
        storm.blow(round -> round < 3); // what is made once and kept: programs, glyphs, classes
        String before = storm.settle();
        storm.blow(new Run(6)::hasRound);
        String after = storm.settle();
        System.out.println(storm.made + " objects made; " + after);
        Check.equal(before, after);
        storm.screen.close();
        storm.other.close();
    }

    /** Stays on show throughout, above the rest: a green pixel with a listener, which only the tree knows. */
    private void addBeacon() {
        for (Screen each : List.of(screen, other)) {
            QELayer ground = new QELayer();
            ground.setName("ground");
            each.root.addL(ground);
        }
        QELayerImage beacon = new QELayerImage();
        beacon.setName("beacon");
        beacon.setSize(1, 1);
        beacon.setTexture(texture(GREEN));
        beacon.setLayerAnimationListener(new QELayerAnimationListener() {
            @Override
            public void onFinished(QELayer layer) {
                beaconEvents++;
            }
        });
        screen.root.addL(beacon);
    }

    /** A surface keeps a stencil test for each level of clipping that it has shown. */
    private static void clipDeeply(Screen where) {
        QELayer outermost = new QELayer();
        QELayer above = outermost;
        for (int level = 0; level < 32; level++) {
            QELayerImage layer = new QELayerImage();
            layer.setSize(4, 4);
            layer.setChildrenClipping(true);
            above.addL(layer);
            above = layer;
        }
        where.root.addL(outermost);
        where.draw();
        where.root.removeL(outermost);
    }

    private void checkBeacon(int x) {
        int before = beaconEvents;
        QELayer beacon = screen.root.findLayerByName("beacon");
        beacon.setPosition(x, 0);
        beacon.addAnimation(fade(1, 1));
        Screen.waitUntil(() -> beaconEvents > before, "the beacon's listener");
        Check.equal(GREEN, screen.draw()[x]);
    }

    private void blow(IntPredicate hasRound) throws InterruptedException {
        Thread collector = new Thread(() -> {
            while (!Thread.interrupted()) {
                long start = System.nanoTime();
                System.gc();
                java.util.concurrent.locks.LockSupport.parkNanos(System.nanoTime() - start); // or nothing else would run
            }
        });
        collector.setDaemon(true);
        collector.start();
        for (int round = 0; hasRound.test(round); round++) {
            playRound(round);
            replaceWidgets();
            checkBeacon(round % SIZE);
            countGlNames(); // empties the record of calls
        }
        collector.interrupt();
        collector.join();
    }

    private void playRound(int round) {
        List<List<QELayer>> trees = List.of(replaceGroup(screen, round), replaceGroup(other, round));
        for (int i = 0; i < LAYERS_IN_A_ROUND; i++) {
            List<QELayer> layers = trees.get(random.nextInt(2));
            QELayer group = layers.get(0);
            QELayer layer = makeLayer();
            QELayer parent = layers.get(random.nextInt(layers.size()));
            if (random.nextInt(8) != 0) { // the others are never shown
                parent.addL(layer);
                layers.add(layer);
            }
            animate(layer);
            if (parent != group && random.nextInt(8) == 0) {
                group.addL(parent);
            }
            Looper.myLooper().runNext(0);
        }
    }

    /** The new one is the first of its tree's layers. */
    private List<QELayer> replaceGroup(Screen where, int round) {
        QELayer ground = where.root.findLayerByName("ground");
        QELayer group = new QELayer();
        group.setName("group " + round % 2);
        QELayer lastButOne = ground.findLayerByName("group " + round % 2);
        if (lastButOne != null) {
            ground.removeL(lastButOne); // with animations that still run
        }
        ground.addL(group);
        group.addL(makeCamera());
        return new ArrayList<>(List.of(group));
    }

    /** One that may be on show elsewhere, or a new one. */
    private <T extends QEProxy> T share(Class<T> kind, Supplier<T> make) {
        List<QEProxy> known = shared.computeIfAbsent(kind, key -> new ArrayList<>());
        if (known.size() == 8 && random.nextInt(4) != 0) {
            return kind.cast(known.get(random.nextInt(8)));
        }
        T fresh = make.get();
        known.add(fresh);
        if (known.size() > 8) {
            known.remove(0);
        }
        return fresh;
    }

    private void replaceWidgets() {
        if (screen.surface.getWidgetsCount() > 1) {
            screen.surface.removeW(0);
        }
        QEWidget panel = new QEWidget(new QEVector2f(SIZE, SIZE));
        panel.setPosition(0, 2); // below the beacon
        screen.surface.addW(panel);
        for (int i = 0; i < WIDGETS_IN_A_ROUND; i++) {
            QEWidget widget = makeWidget(new QEVector2f(4, 4));
            widget.setPosition(random.nextInt(SIZE), random.nextInt(SIZE));
            widget.setWidgetAnimationListener(new QEWidgetListener() {});
            new QEWidgetDecorator(widget).addL(makeLayer());
            panel.addW(widget);
            widget.addAnimation(fade(random.nextBoolean() ? 1 : 100_000, 0));
            made += 4;
        }
    }

    private QEWidget makeWidget(QEVector2f size) {
        return switch (random.nextInt(5)) {
            case 0, 1 -> new QEWidgetImage(size, GREEN);
            case 2, 3 -> new QEWidgetCanvas(size, Bitmap.Config.ARGB_8888) {
                @Override
                public void onDraw(Canvas canvas) {
                    canvas.drawColor(GREEN);
                }
            };
            default -> new QEWidgetSurface(size, new QESurfaceRendererBase() {
                @Override
                public void onCreateTexture(int texture) {}

                @Override
                public void onDraw(int texture) {}

                @Override
                public void onDestroyTexture() {}
            });
        };
    }

    private QELayer makeLayer() {
        QELayer layer = makeKind();
        if (random.nextInt(8) == 0) {
            layer.setGeometryGenerator(makeGenerator(layer));
            layer.setChildrenClipping(random.nextBoolean());
        }
        if (random.nextInt(16) == 0) {
            layer.addFilter(share(QEFilter.class, this::makeFilter));
        }
        layer.setSize(4, 4);
        layer.setLayerAnimationListener(new QELayerAnimationListener() {
            @Override
            public void onFinished(QELayer finished) {
                layer.setOpacity(0.5f); // the listener and its layer know each other
            }
        });
        made += 2;
        return layer;
    }

    /** Each call-back knows its layer, which keeps it in turn. */
    private QELayer makeKind() {
        switch (random.nextInt(16)) {
            case 0, 1 -> {
                QELayerText text = new QELayerText(new RectF(0, 0, 8, 8));
                text.setText("storm");
                return text;
            }
            case 2 -> {
                QELayerCanvas canvas = new QELayerCanvas();
                canvas.setRedrawListener(new QELayerCanvasRedrawListener() {
                    @Override
                    public void onDraw(QELayer drawn, Canvas picture) {
                        picture.drawColor(canvas.hashCode());
                    }
                });
                made++;
                return canvas;
            }
            case 3 -> {
                QELayerOGL drawn = new QELayerOGL();
                drawn.setRenderer(new QERenderInterface() {
                    @Override
                    public boolean needRedraw() {
                        return drawn.hashCode() % 2 == 0;
                    }
                });
                made++;
                return drawn;
            }
            case 4 -> {
                QELayerSkeleton skeleton = new QELayerSkeleton();
                skeleton.setSkeleton(new QEBone(0, "hip"));
                skeleton.addAnimation(walk(random.nextBoolean() ? 1 : 100_000));
                skeleton.setBoneParamsChangeListener(new QEBoneParamsChangeListener() {
                    @Override
                    public void onBoneParamsChanged(QEBone root) {
                        skeleton.hashCode();
                    }
                });
                made += 3;
                return skeleton;
            }
            case 5, 6, 7, 8, 9, 10 -> {
                QELayerImage image = new QELayerImage();
                QEBitmapTexture2DProperty texture = share(QEBitmapTexture2DProperty.class, () -> texture(0xFF0000FF));
                image.setTexture(texture);
                texture.setBitmap(bitmap(random.nextInt()), false); // also for those who show it already
                return image;
            }
            default -> {
                return new QELayer();
            }
        }
    }

    private QEGeometryGenerator makeGenerator(QELayer layer) {
        QEGeometryGenerator circle = QEGeometryGeneratorFactory.createCircleGeometryGenerator(new QEVector2f(0.5f, 0.5f), 8, 1);
        made++;
        if (random.nextBoolean()) {
            return circle;
        }
        QEGeometry shape = circle.generate(0, null, 4, 4);
        made += 2;
        return new QEGeometryGenerator() {
            @Override
            public QEGeometry generate(float param, QEGeometry current, float height, float width) {
                return shape;
            }

            @Override
            public boolean isBelongsToGeometry(QEVector2f point) {
                return layer.getVisibility();
            }
        };
    }

    private QEFilter makeFilter() {
        QEFilter filter = new QEFilter();
        for (int left = 1 + random.nextInt(2); left > 0; left--) {
            QEFilterPass pass = new QEFilterPass(true);
            pass.setProgramProperty(copying);
            filter.addFilterPass(pass);
            made++;
        }
        made++;
        return filter;
    }

    /** It draws into a texture of its own, and so leaves the beacon alone. */
    private QELayerCamera makeCamera() {
        QERenderTarget target = new QERenderTargetToTexture();
        target.setSize(4, 4);
        target.attachRenderBuffer(QERenderTarget.ATTACHMENT_POINT_DEPTH, new QERenderBuffer(QETextureProperty.INTERNAL_FORMAT_DEPTH_16));
        QELayerCamera camera = new QELayerCamera();
        camera.setRenderTarget(target);
        made += 3;
        return camera;
    }

    private void animate(QELayer layer) {
        layer.setPosition(random.nextInt(4), random.nextInt(4));
        QEFloatAnimation fade = fade(random.nextBoolean() ? 1 : 100_000, 0);
        fade.setAnimationListener(new QEAnimationListenerBase() {
            @Override
            public void onStarted(int id) {}
        });
        fade.setTimingFunction(new QEAnimationTimingFunction() {
            @Override
            public float getInterpolationTime(float time) {
                return time * time;
            }
        });
        layer.addAnimation(fade);
        made += 3;
    }

    private QEBitmapTexture2DProperty texture(int color) {
        QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(2, 2);
        texture.setBitmap(bitmap(color), false);
        made++;
        return texture;
    }

    private static Bitmap bitmap(int color) {
        Bitmap bitmap = Bitmap.createBitmap(2, 2, Bitmap.Config.ARGB_8888);
        bitmap.eraseColor(color);
        return bitmap;
    }

    static QEFloatAnimation fade(int milliseconds, float to) {
        QEFloatAnimation fade = QEAnimationFactory.createOpacityAnimation();
        fade.setStartValue(1);
        fade.setEndValue(to);
        fade.setDuration(milliseconds);
        return fade;
    }

    static QESkeletalAnimation walk(int milliseconds) {
        QEClipBoneParams clip = new QEClipBoneParams("walk", milliseconds);
        clip.addKeyFrame(0, new QEBoneParams(1));
        clip.addKeyFrame(1, new QEBoneParams(1));
        clip.complete();
        return QEAnimationFactory.createSkeletalAnimation(clip);
    }

    /** Drops all but the beacon, and gives the counts when they have come to rest. */
    private String settle() throws Exception {
        shared.clear();
        screen.root.findLayerByName("ground").removeAllL();
        other.root.findLayerByName("ground").removeAllL();
        while (screen.surface.getWidgetsCount() > 0) {
            screen.surface.removeW(0);
        }
        int[] moves = {0};
        return countAtRest(() -> {
            checkBeacon(SIZE - 1 - moves[0]++ % 2);
            other.draw();
        });
    }

    /** The counts once they stay the same, between frames that the given action draws. */
    static String countAtRest(Runnable draw) throws Exception {
        String counts = "";
        for (int same = 0, tries = 0; same < 3; tries++) {
            Check.that(tries < 100, "the counts do not come to rest: " + counts);
            draw.run();
            Check.endDroppedProxies();
            String last = counts;
            counts = "OpenGL ES names: " + countGlNames() + ", engine blocks: " + countEngineBlocks() + ", " + countReferences();
            same = counts.equals(last) ? same + 1 : 0;
        }
        return counts;
    }

    private static String countReferences() throws Exception {
        Object threads = ManagementFactory.getPlatformMBeanServer().invoke(new ObjectName("com.sun.management:type=DiagnosticCommand"),
                "threadPrint", new Object[] {new String[0]}, new String[] {String[].class.getName()});
        Matcher line = Pattern.compile("JNI global refs: \\d+, weak refs: \\d+").matcher((String) threads);
        Check.that(line.find(), "the VM tells its references");
        return line.group();
    }
}
