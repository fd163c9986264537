import static com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory.*;

import android.content.res.AssetManager;
import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import java.io.*;
import java.lang.ref.WeakReference;
import java.util.*;
import java.util.concurrent.ConcurrentHashMap;
import java.util.function.*;
import testing.Check;
import testing.Screen;

final class Generators {
    private static final float[] NONE = {};
    private static final RectF WHOLE = new RectF(0, 0, 1, 1);

    /** From the left edge to this fraction of the width. */
    private static QEGeometry strip(float right) {
        QEVertexBuffer corners =
                new QEVertexBuffer(3, QEBuffer.BUFFER_DATA_TYPE_FLOAT, QEBuffer.BUFFER_USAGE_DYNAMIC_DRAW, 4);
        corners.getBuffer().asFloatBuffer().put(new float[] {0, 0, 0, right, 0, 0, 0, 1, 0, right, 1, 0});
        QEGeometry geometry = new QEGeometry(QEGeometry.PRIMITIVE_TYPE_TRIANGLE_STRIP);
        geometry.addBuffer("QEPositions", corners);
        geometry.keep("corners", corners);
        return geometry;
    }

    /**
     * It keeps all that it makes. The thread sanitizer does not see that a collection orders threads, and takes the end
     * of something that the running frame has made for a race.
     */
    static class Strip extends QEGeometryGenerator {
        volatile float right = 0.5f;
        volatile float[] arguments;
        volatile QEGeometry lent;
        volatile UnaryOperator<QEGeometry> answer = current -> keep(new Object(), strip(right));

        @Override
        public QEGeometry generate(float param, QEGeometry current, float height, float width) {
            arguments = new float[] {param, height, width};
            lent = current;
            return answer.apply(current);
        }

        @Override
        public boolean isBelongsToGeometry(QEVector2f point) {
            return point.getData()[0] < right;
        }
    }

    /** It covers the window, and clips a red child that does too. */
    private static QELayer addClipping(Screen screen, QEGeometryGenerator generator) {
        screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
        QELayer clipping = new QELayer();
        clipping.setSize(16, 8);
        clipping.setChildrenClipping(true);
        clipping.setGeometryGenerator(generator);
        screen.root.addL(clipping);
        Kit.addRectangle(clipping, 0, 0, 16, 8, Kit.RED);
        return clipping;
    }

    private static void expectColumns(Screen screen, int red) {
        int[] expected = new int[16 * 8];
        Arrays.setAll(expected, i -> i % 16 < red ? Kit.RED : Kit.BLUE);
        screen.expect(expected, screen.draw(), 0);
    }

    static void clipWithAShapeFromJava() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(16, 8, Screen.configuration(renderThread))) {
                Strip generator = new Strip();
                QELayer clipping = addClipping(screen, generator);
                clipping.setGeometryGeneratorParam(3);
                expectColumns(screen, 8);
                Check.equal(new float[] {3, 8, 16}, generator.arguments);
                generator.right = 0.25f;
                generator.invalidate();
                expectColumns(screen, 4);
                Check.fails(NullPointerException.class, "Object is null", generator.lent::getBuffersCount);

                clipping.removeAllL();
                Check.that(screen.root.getLayerAtPoint(new QEVector2f(2, 4)) == clipping, "on the shape");
                Check.that(screen.root.getLayerAtPoint(new QEVector2f(6, 4)) != clipping, "beside it");
            }
        }
    }

    static void keepTheLastShapeWhenTheyGiveNoOther() {
        Map<String, UnaryOperator<QEGeometry>> answers = Map.of(
                "", current -> current,
                "VisualLayer: Generated geometry is null", current -> null,
                "out of shapes", current -> {
                    throw new IllegalStateException("out of shapes");
                });
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            answers.forEach((complaint, answer) -> {
                try (Screen screen = new Screen(16, 8, Screen.configuration(renderThread))) {
                    Strip generator = new Strip();
                    QELayer clipping = addClipping(screen, generator);
                    expectColumns(screen, 8);
                    String log = Screen.logOf(() -> {
                        generator.answer = answer;
                        clipping.setGeometryGeneratorParam(1);
                        expectColumns(screen, 8);
                    });
                    Check.that(complaint.isEmpty() ? !log.contains("geometry") : log.contains(complaint), log);
                    Check.equal(1f, generator.arguments[0]);

                    generator.answer = current -> strip(0.25f);
                    generator.invalidate();
                    expectColumns(screen, 4);
                }
            });
        }
    }

    static void hearOfTheWeightsOfPoses() {
        Strip deaf = new Strip();
        Map<String, Float> heard = new ConcurrentHashMap<>();
        Strip listening = new Strip() {
            @Override
            public QEGeometry generate(float param, QEGeometry current, float height, float width, Map<String, Float> weights) {
                heard.putAll(weights);
                return strip(weights.get("narrow") * width / height);
            }
        };
        Map<String, Float> weights = Map.of("narrow", 0.125f, "t\u00e4ll", 0.75f);
        Map<String, QEPoseAnimationClip> clips = new HashMap<>();
        weights.forEach((name, weight) -> {
            clips.put(name, new QEPoseAnimationClip(name, 1_000_000));
            clips.get(name).addKeyFrame(0, weight);
            clips.get(name).addKeyFrame(1, weight);
        });
        try (Screen screen = new Screen(16, 8)) {
            QELayer clipping = addClipping(screen, listening);
            clipping.addAnimation(QEAnimationFactory.createPoseAnimation(clips));
            Screen.waitUntil(() -> !heard.isEmpty(), "no weights");
            expectColumns(screen, 4);
            weights.forEach((name, weight) -> Kit.near(new float[] {weight}, heard.get(name)));
            clipping.setGeometryGenerator(deaf);
            expectColumns(screen, 8);
        }
    }

    /** The engine reads a result only after the call, when another surface may have asked again. */
    static void keepAResultForEachThreadThatDraws() throws InterruptedException {
        try (Screen first = new Screen(16, 8); Screen second = new Screen(16, 8)) {
            Map<Thread, WeakReference<QEGeometry>> results = new ConcurrentHashMap<>();
            Strip generator = new Strip();
            generator.answer = current -> {
                QEGeometry result = strip(0.5f);
                results.put(Thread.currentThread(), new WeakReference<>(result));
                return result;
            };
            List.of(first, second).forEach(screen -> addClipping(screen, generator));
            List.of(first, second).forEach(screen -> expectColumns(screen, 8));
            Check.endDroppedProxies();
            Check.equal(2L, results.values().stream().filter(result -> result.get() != null).count());
        }
    }

    /** The search goes on behind what has left, and names nothing that has ended. */
    static void mayEndTheirLayersInAHitTest() {
        QEVector2f point = new QEVector2f(1, 1);
        for (boolean belongs : new boolean[] {true, false}) {
            for (int leaving = 0; leaving < 2; leaving++) {
                try (Screen screen = new Screen(8, 8)) {
                    QELayer behind = Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.RED);
                    QELayer parent = Kit.addRectangle(screen.root, 4, 4, 4, 4, Kit.RED);
                    QELayer shaped = Kit.addRectangle(parent, -4, -4, 4, 4, Kit.RED);
                    QELayer top = leaving == 0 ? shaped : parent;
                    shaped.setGeometryGenerator(new Strip() {
                        @Override
                        public boolean isBelongsToGeometry(QEVector2f at) {
                            top.getParent().removeL(top);
                            List.of(shaped, top, this).forEach(QEProxy::delete);
                            return belongs;
                        }
                    });
                    Check.that(screen.root.getLayerAtPoint(point) == behind, belongs + " " + leaving);
                }
            }
        }
    }

    static void liveAsLongAsTheirLayersHaveThem() {
        try (Screen screen = new Screen(16, 8)) {
            QELayer clipping = addClipping(screen, null);
            WeakReference<Strip> first = install(clipping::setGeometryGenerator);
            QEWidget widget = new QEWidget(new QEVector2f(16, 8));
            WeakReference<Strip> ofWidget = install(new QEWidgetDecorator(widget)::setGeometryGenerator);
            for (int i = 0; i < 10; i++) {
                Check.collectGarbage();
            }
            Check.that(first.get() != null, "the layer keeps its generator");
            Check.that(ofWidget.get() != null && !widget.isFocusable(), "the widget keeps its generator");
            expectColumns(screen, 8);

            Strip second = new Strip();
            second.right = 0.75f;
            clipping.setGeometryGenerator(second);
            expectColumns(screen, 12);
            Check.eventually(() -> first.get() == null, "the replaced generator");

            second.delete();
            String log = Screen.logOf(() -> {
                clipping.setGeometryGeneratorParam(7);
                expectColumns(screen, 12);
            });
            Check.that(!log.contains("geometry"), log);
            clipping.removeAllL();
            Check.that(screen.root.getLayerAtPoint(new QEVector2f(2, 4)) != clipping, "no point lies on an orphan");
        }
    }

    private static WeakReference<Strip> install(Consumer<QEGeometryGenerator> setter) {
        Strip generator = new Strip();
        setter.accept(generator);
        return new WeakReference<>(generator);
    }

    private static QEVector3f[] row(float y, float... xs) {
        QEVector3f[] row = new QEVector3f[xs.length];
        Arrays.setAll(row, i -> new QEVector3f(xs[i], y, 0));
        return row;
    }

    private static QENurbsSurface patch(QEVector3f[]... rows) {
        return new QENurbsSurface(rows, new float[0][], 2, 2, NONE, NONE);
    }

    /** One component of all vertices. */
    private static float[] column(QEGeometry geometry, String buffer, int component) {
        QEVertexBuffer vertices = geometry.getVertexBuffer(buffer);
        float[] column = new float[vertices.getVertexCount()];
        for (int i = 0; i < column.length; i++) {
            column[i] = vertices.getBuffer().asFloatBuffer().get(i * vertices.getComponentsPerElement() + component);
        }
        return column;
    }

    private static float[] xsOf(QEGeometry geometry) {
        return column(geometry, "QEPositions", 0);
    }

    private static float[] ysOf(QEGeometry geometry) {
        return column(geometry, "QEPositions", 1);
    }

    /** The least and the greatest. */
    private static float[] spanOf(float[] values) {
        Arrays.sort(values);
        return new float[] {values[0], values[values.length - 1]};
    }

    private static void expectSpan(float least, float greatest, QEGeometry geometry) {
        Kit.near(new float[] {least, greatest}, spanOf(xsOf(geometry)));
    }

    private static void expectSpan(float least, float greatest, QEGeometryGenerator generator) {
        expectSpan(least, greatest, generator.generate(0.5f, null, 10, 10));
    }

    static void comeFromTheFactory() {
        Screen.context();
        RectF reversed = new RectF(0.75f, 1, 0.25f, 0);
        expectSpan(0.25f, 0.75f, createRectGeometryGenerator(reversed, reversed));
        expectSpan(0.25f, 0.75f, createRoundRectGeometryGenerator(reversed, 4, 0.1f, 0.2f));
        expectSpan(0.25f, 0.75f, createRoundBorderGeometryGenerator(reversed, 4, 0.1f, 0.2f, 0.05f, 0.1f));
        expectSpan(0.3f, 0.5f, createCircleGeometryGenerator(new QEVector2f(0.4f, 0.5f), 8, 0.2f));
        expectSpan(0.1f, 0.9f,
                createTriangleGeometryGenerator(new QEVector2f(0.1f, 0), new QEVector2f(0.9f, 0), new QEVector2f(0.5f, 1)));
        expectSpan(0, 0.3f, createStaticGeometryGenerator(strip(0.3f)));
        expectSpan(0, 0.75f, createNurbsMorphingGeometryGenerator(
                patch(row(0, 0, 1), row(1, 0, 1, 9)), patch(row(0, 0, 0.5f), row(1, 0, 0.5f))));

        QEGeometryGenerator poses = createPoseGeometryGenerator(strip(1), Map.of("narrow", strip(0.2f)));
        expectSpan(0, 0.6f, poses.generate(0, null, 1, 1, Map.of("narrow", 0.5f)));
        expectSpan(0, 1, poses.generate(0, null, 1, 1, null));
        QEGeometryGenerator rect = createRectGeometryGenerator(reversed, reversed);
        Check.that(rect.isBelongsToGeometry(new QEVector2f(0.5f, 0.5f)), "inside");
        Check.that(!rect.isBelongsToGeometry(new QEVector2f(0.1f, 0.5f)), "outside");
        QEGeometry textured = createRectGeometryGenerator(WHOLE, reversed).generate(0, null, 1, 1);
        Kit.near(new float[] {0.25f, 0.75f}, spanOf(column(textured, "QETextureCoords", 0)));
    }

    /** At a quarter of the way the radius is 0.15 and the border 0.075. The outline begins on the right. */
    static void growTheirCornersAndBorders() {
        Screen.context();
        float[] rect = ysOf(createRoundRectGeometryGenerator(WHOLE, 5, 0.2f, 0.6f).generate(0.25f, null, 9, 9));
        Kit.near(new float[] {4 * 5 + 1, 0.85f}, rect.length, rect[1]);
        QEGeometry band = createRoundBorderGeometryGenerator(WHOLE, 5, 0.2f, 0.6f, 0.1f, 0.3f).generate(0.25f, null, 9, 9);
        Kit.near(new float[] {8 * 5, 0.85f, 0.925f}, xsOf(band).length, ysOf(band)[0], xsOf(band)[1]);
    }

    private static QEGeometry sample(QENurbsSurface surface) {
        return createNurbsMorphingGeometryGenerator(surface, surface).generate(0, null, 1, 1);
    }

    /** Each span is sampled in thirds, and vertices run fastest across the rows. */
    static void bendByWeightsAndKnots() {
        Screen.context();
        QEVector3f[][] square = {row(0, 0, 1), row(1, 0, 1)};
        float[] xs = xsOf(sample(new QENurbsSurface(square, new float[][] {{1, 3}, {1, 3, 9}}, 2, 2, NONE, NONE)));
        Kit.near(new float[] {0, 3 / 5f, 6 / 7f, 1}, xs[0], xs[4], xs[8], xs[12]);

        // The fourth sample is at half the inner knot k, where the third point counts a quarter of k.
        QEVector3f[][] step = {row(0, 0, 0, 1, 1), row(1, 0, 0, 1, 1)};
        for (float k : new float[] {0.2f, 0.6f}) {
            float[] knotsV = {0, 0, 0, k, 1, 1, 1};
            QEGeometry bent = sample(new QENurbsSurface(step, new float[0][], 2, 3, new float[] {0, 0, 1, 1}, knotsV));
            Kit.near(new float[] {k / 4}, xsOf(bent)[12]);
        }
    }

    private static QEGeometry label(String font, int style, int variant, float spacing, float progress) {
        return createTextMorphingGeometryGenerator("HH", "OL", font, Kit.RED, HORIZONTAL_ALIGNMENT_RIGHT,
                VERTICAL_ALIGNMENT_TOP, style, variant, 50, spacing).generate(progress, null, 200, 400);
    }

    static void morphTextsInALoadedFont() throws IOException {
        Screen.context();
        Check.equal(NONE, xsOf(label("never loaded", GLYPH_STYLE_FILLED, MORPH_VARIANT_REGIONS, 0, 0)));
        for (String name : List.of("arial", "other")) {
            QEFontManagerTTF.loadFontData(new FileInputStream("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"), name);
        }
        QEGeometryGenerator plain = createTextMorphingGeometryGenerator("H", "HH");
        QEGeometry one = plain.generate(0, null, 200, 400);
        Kit.near(new float[] {64 / 200f}, spanOf(ysOf(one))[1] - spanOf(ysOf(one))[0]);
        expectSpan(0, 2 * spanOf(xsOf(one))[1] + 5 / 400f, plain.generate(1, null, 200, 400));

        QEGeometry tight = label("other", GLYPH_STYLE_FILLED, MORPH_VARIANT_REGIONS, 0, 0);
        Kit.near(new float[] {0, 50 / 200f}, spanOf(ysOf(tight)));
        expectSpan(spanOf(xsOf(tight))[0] - 40 / 400f, 1, label("other", GLYPH_STYLE_FILLED, MORPH_VARIANT_REGIONS, 40, 0));
        Set<String> shapes = new HashSet<>();
        for (int style : new int[] {GLYPH_STYLE_FILLED, GLYPH_STYLE_OUTLINED}) {
            for (int variant : new int[] {MORPH_VARIANT_REGIONS, MORPH_VARIANT_THROUGH_REFERENCE, MORPH_VARIANT_OUTLINES}) {
                Check.that(shapes.add(Arrays.toString(xsOf(label("other", style, variant, 0, 0.5f)))), style + " " + variant);
            }
        }
    }

    /** It is the surface's only layer, so no other has left a program that it could share. */
    static void fillAnImageLayerWithALabel() {
        try (Screen screen = new Screen(16, 8)) {
            QEFontManagerTTF.loadFontData(new AssetManager("/usr/share/fonts/truetype/dejavu"), "DejaVuSans.ttf", "sans");
            QELayerImage label = Kit.addRectangle(screen.root, 0, 0, 16, 8, Kit.RED);
            label.setGeometryGenerator(createTextMorphingGeometryGenerator("I", "I", "sans", 0, HORIZONTAL_ALIGNMENT_LEFT,
                    VERTICAL_ALIGNMENT_TOP, GLYPH_STYLE_FILLED, MORPH_VARIANT_OUTLINES, 30, 0));
            screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
            expectColumns(screen, 4);
        }
    }

    static void refuseBadInput() {
        Screen.context();
        Map<String, Runnable> nulls = Map.of(
                "Array is null", () -> createRoundRectGeometryGenerator(null, 4, 0, 1),
                "Array element null", () -> patch(row(0, 0, 1), null),
                "Array element is null", () -> patch(new QEVector3f[1]),
                "Map is null", () -> createPoseGeometryGenerator(strip(1), null),
                "Map value is null", () -> createPoseGeometryGenerator(strip(1), Collections.singletonMap("a", null)),
                "Qenx::Geometry const & reference is null", () -> createStaticGeometryGenerator(null),
                "Qenx::NurbsSurface const & reference is null", () -> createNurbsMorphingGeometryGenerator(null, null),
                "null string", () -> createTextMorphingGeometryGenerator("a", null));
        nulls.forEach((text, call) -> Check.fails(NullPointerException.class, text, call));
        Kit.refused("Array is empty", () -> patch());
        Kit.refused("Array is too short", () -> patch(row(0, 0, 1, 2), row(1, 0, 1)));
    }
}
