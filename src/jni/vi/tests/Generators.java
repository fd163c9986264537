import static com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory.*;

import android.graphics.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.ref.WeakReference;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Generators {
    private static final float[] NONE = {};

    /** From the left edge to this fraction of the width. */
    private static QEGeometry strip(float right) {
        QEVertexBuffer corners =
                new QEVertexBuffer(3, QEBuffer.BUFFER_DATA_TYPE_FLOAT, QEBuffer.BUFFER_USAGE_DYNAMIC_DRAW, 4);
        corners.getBuffer().asFloatBuffer().put(new float[] {0, 0, 0, right, 0, 0, 0, 1, 0, right, 1, 0});
        QEGeometry geometry = new QEGeometry(QEGeometry.PRIMITIVE_TYPE_TRIANGLE_STRIP);
        geometry.addBuffer("QEPositions", corners);
        return geometry;
    }

    private static final class Strip extends QEGeometryGenerator {
        volatile float right = 0.5f;
        volatile float[] arguments;
        volatile QEGeometry lent;

        @Override
        public QEGeometry generate(float param, QEGeometry current, float height, float width) {
            arguments = new float[] {param, height, width};
            lent = current;
            return strip(right);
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

    static void liveAsLongAsTheirLayersHaveThem() {
        try (Screen screen = new Screen(16, 8)) {
            QELayer clipping = addClipping(screen, null);
            WeakReference<Strip> first = install(clipping);
            for (int i = 0; i < 10; i++) {
                Check.collectGarbage();
            }
            expectColumns(screen, 8);

            Strip second = new Strip();
            second.right = 0.75f;
            clipping.setGeometryGenerator(second);
            expectColumns(screen, 12);
            Check.eventually(() -> first.get() == null, "the replaced generator");

            second.delete();
            clipping.setGeometryGeneratorParam(7);
            expectColumns(screen, 12);
        }
    }

    private static WeakReference<Strip> install(QELayer layer) {
        Strip generator = new Strip();
        layer.setGeometryGenerator(generator);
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

    /** The least and the greatest x of its positions. */
    private static void expectSpan(float least, float greatest, QEGeometry geometry) {
        QEVertexBuffer positions = geometry.getVertexBuffer("QEPositions");
        DoubleSummaryStatistics xs = new DoubleSummaryStatistics();
        for (int i = 0; i < positions.getVertexCount(); i++) {
            xs.accept(positions.getBuffer().asFloatBuffer().get(i * positions.getComponentsPerElement()));
        }
        Kit.near(new float[] {least, greatest}, (float) xs.getMin(), (float) xs.getMax());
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
        Check.equal(null, createTextMorphingGeometryGenerator("a", "b").generate(0, null, 9, 9)); // no font is loaded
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
