import static testing.Check.equal;

import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.util.List;
import java.util.function.Consumer;

/** What Java writes into buffers, and the states that it sets, are what the renderer draws. */
final class Meshes {
    private static final String POSITIONS = "QEPositions";

    private Meshes() {}

    private static QEMaterial colored() {
        return Scene.material("attribute vec3 QEPositions; attribute vec2 redGreen; varying vec2 place; void main() {"
                        + "place = redGreen; gl_Position = vec4(QEPositions.xy * 2.0 - 1.0, 0.0, 1.0); }",
                "", "vec4(place, 0.0, 1.0)");
    }

    /** The left half of the window and the right one, four corners each. */
    private static QEVertexBuffer halves() {
        return Scene.vertices(3, 0, 0, 0, .5f, 0, 0, 0, 1, 0, .5f, 1, 0, .5f, 0, 0, 1, 0, 0, .5f, 1, 0, 1, 1, 0);
    }

    private static QEIndexBuffer indices(int... values) {
        QEIndexBuffer buffer = new QEIndexBuffer(
                QEGeometry.PRIMITIVE_TYPE_TRIANGLES, QEBuffer.BUFFER_USAGE_STATIC_DRAW, values.length);
        for (int i = 0; i < values.length; ++i) {
            buffer.getBuffer().putShort(2 * i, (short) values[i]);
        }
        return buffer;
    }

    static void lookTheSameFromSeparateAndFromCompositeBuffers() {
        QEVertexBuffer colors = Scene.vertices(2, 1, 0, 1, 0, 1, 0, 1, 0, 0, 1, 0, 1, 0, 1, 0, 1);
        QEIndexBuffer indices = indices(0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7);
        QEGeometry separate = new QEGeometry(indices);
        separate.addBuffer(POSITIONS, halves());
        separate.addBuffer("redGreen", colors);
        equal(List.of(2, "redGreen", colors.getHandle(), colors.getHandle(), indices.getHandle(), 6, 3),
                List.of(separate.getBuffersCount(), separate.getBufferName(1), separate.getVertexBuffer(1).getHandle(),
                        separate.getVertexBuffer("redGreen").getHandle(), separate.getIndexBuffer().getHandle(),
                        separate.getPrimitiveType(), indices.getDataType()));
        equal(new float[] {0, 0, 0, 1, 1, 0}, separate.getBoundingBox().getData());
        separate.setBoundingBox(new QEBox3f(new float[] {-1, -2, -3, 4, 5, 6}));
        equal(new float[] {-1, -2, -3, 4, 5, 6}, separate.getBoundingBox().getData());

        QECompositeVertexBufferBuilder builder =
                new QECompositeVertexBufferBuilder(new String[] {POSITIONS, "redGreen"},
                        new QEVertexBuffer[] {halves(), colors}, QEBuffer.BUFFER_USAGE_STREAM_DRAW);
        QEGeometry composite = new QEGeometry(indices);
        builder.exportBuffers(composite);
        QEPartVertexBuffer part = builder.getBuffer(1);
        QECompositeVertexBuffer block = builder.getCompositeVertexBuffer();
        equal(List.of(2, "redGreen", 20, 12, 2, 6, block.getHandle(), 0),
                List.of(builder.getBuffersCount(), builder.getBufferName(1), part.getStride(), part.getOffset(),
                        part.getComponentsPerElement(), part.getDataType(), part.getCompositeBuffer().getHandle(),
                        block.getUsageType()));
        builder.delete();

        try (Scene scene = new Scene(4, 2)) {
            for (QEGeometry geometry : List.of(separate, composite)) {
                scene.stage.removeAll();
                scene.stage.add(geometry, colored());
                scene.expect((x, y) -> x < 2 ? Scene.RED : Scene.GREEN);
            }
            for (int vertex = 4; vertex < 8; ++vertex) {
                block.getBuffer().putFloat(vertex * part.getStride() + part.getOffset(), 1);
            }
            block.invalidate();
            composite.invalidate();
            scene.expect((x, y) -> x < 2 ? Scene.RED : Scene.RED | Scene.GREEN);
        }
    }

    static void followPartialChangesAndResizes() {
        QEVertexBuffer positions = halves();
        QEVertexBuffer colors = Scene.vertices(2, new float[16]);
        QEIndexBuffer indices = indices(0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7);
        QEGeometry geometry = new QEGeometry(indices);
        geometry.addBuffer(POSITIONS, positions);
        geometry.addBuffer("redGreen", colors);
        try (Scene scene = new Scene(4, 2)) {
            scene.stage.add(geometry, colored());
            scene.expect(Scene.BLACK);

            for (int vertex = 0; vertex < 8; ++vertex) {
                colors.getBuffer().putFloat(vertex * 8, 1);
            }
            colors.invalidate(4);
            geometry.invalidate();
            equal(new int[] {4 * 8}, scene.stage.drawAndListUploads());
            scene.expect((x, y) -> x < 2 ? Scene.RED : Scene.BLACK);
            colors.invalidate(-1);
            geometry.invalidate();
            scene.expect(Scene.RED);
            geometry.invalidate(6);
            scene.expect((x, y) -> x < 2 ? Scene.RED : Scene.BLACK);

            // A green triangle over the top row; what was there stays.
            positions.setVertexCount(11);
            colors.setVertexCount(11);
            indices.setSize(15);
            positions.getBuffer().asFloatBuffer().put(24, new float[] {-9, .5f, 0, 9, .5f, 0, 0, 9, 0});
            colors.getBuffer().asFloatBuffer().put(16, new float[] {0, 1, 0, 1, 0, 1});
            indices.getBuffer().asShortBuffer().put(12, new short[] {8, 9, 10});
            List.of(positions, colors, indices).forEach(QEBuffer::invalidate);
            geometry.invalidate();
            scene.expect((x, y) -> y == 0 ? Scene.RED : Scene.GREEN);
            equal(11, colors.getVertexCount());

            // The GPU's buffers are traded, so the other one's colours show without an upload.
            QEVertexBuffer dark = Scene.vertices(2, new float[22]);
            QEGeometry hidden = new QEGeometry(indices(0, 0, 0));
            hidden.addBuffer(POSITIONS, positions);
            hidden.addBuffer("redGreen", dark);
            scene.stage.add(hidden, colored());
            scene.stage.draw();
            colors.swap(dark);
            geometry.invalidate();
            scene.expect(Scene.BLACK);
        }
        colors.setVertexCount(0);
        equal(0, colors.getBuffer().capacity());
    }

    /** The material covers the window behind a blue left half; the state is switched after the first frame. */
    private static void check(Scene scene, QEProperty state, Consumer<Boolean> enable, int left, int right) {
        QEDepthProperty depth = new QEDepthProperty();
        depth.setDepthTestEnabled(true);
        QEStencilProperty mark = new QEStencilProperty();
        mark.setStencilPropertyEnabled(true);
        mark.setFunction(QEStencilProperty.STENCIL_FUNCTION_ALWAYS, 5, -1);
        mark.setStencilOperation(0, 0, QEStencilProperty.STENCIL_OPERATION_REPLACE);
        QEMaterial half = Scene.plain(Scene.BLUE);
        half.setProperty("depth", depth);
        half.setProperty("mark", mark);
        QEMaterial yellow = Scene.plain(0xFFFFFF00);
        yellow.setProperty("state", state);
        scene.stage.removeAll();
        scene.stage.add(Scene.strip(0, .5f, 0), half);
        scene.stage.add(Scene.strip(0, 1, .5f), yellow);

        enable.accept(false);
        scene.expect(0xFFFFFF00);
        enable.accept(true);
        scene.expect(1, (x, y) -> x == 0 ? left : right);
        enable.accept(false);
        scene.expect(0xFFFFFF00);
    }

    static void followTheirRenderStates() {
        try (Scene scene = new Scene(2, 2)) {
            QEAlphaBlendProperty blend = new QEAlphaBlendProperty();
            blend.setFactors(QEAlphaBlendProperty.BLEND_FACTOR_CONSTANT_COLOR,
                    QEAlphaBlendProperty.BLEND_FACTOR_ONE_MINUS_CONSTANT_COLOR);
            blend.setBlendColor(new QEVector4f(.2f, .4f, .6f, 1));
            check(scene, blend, blend::setAlphaBlendingEnabled, 0x336666, 0x336600);

            QEColorMaskProperty mask = new QEColorMaskProperty();
            mask.setWriteState(true, false, false, true);
            check(scene, mask, mask::setColorMaskingEnabled, Scene.RED | Scene.BLUE, Scene.RED);

            QECullFaceProperty cull = new QECullFaceProperty();
            cull.setCullType(QECullFaceProperty.CULL_TYPE_FRONT);
            check(scene, cull, cull::setFaceCullingEnabled, Scene.BLUE, Scene.BLACK);

            QEDepthProperty depth = new QEDepthProperty();
            check(scene, depth, depth::setDepthTestEnabled, Scene.BLUE, 0xFFFF00);

            QEStencilProperty stencil = new QEStencilProperty();
            stencil.setFunction(QEStencilProperty.STENCIL_FUNCTION_EQUAL, 5, -1);
            check(scene, stencil, stencil::setStencilPropertyEnabled, 0xFFFF00, Scene.BLACK);
        }
    }

    static void withAWrongCodeAreLeftOutAlone() {
        QEAlphaBlendProperty blend = new QEAlphaBlendProperty();
        QEMaterial left = Scene.plain(Scene.RED);
        left.setProperty("blend", blend);
        try (Scene scene = new Scene(2, 1)) {
            scene.stage.add(Scene.strip(0, .5f, 0), left);
            scene.stage.add(Scene.strip(.5f, 1, 0), Scene.plain(Scene.GREEN));
            scene.expect((x, y) -> x == 0 ? Scene.RED : Scene.GREEN);
            blend.setFactors(99, 0);
            scene.expect((x, y) -> x == 0 ? Scene.BLACK : Scene.GREEN);
        }
    }
}
