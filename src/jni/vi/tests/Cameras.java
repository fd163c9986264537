import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Cameras {
    private static final float NONE = Float.NaN;
    private static final List<String> PARAMETERS =
            List.of("QEFovY", "QEAspect", "QEZNear", "QEZFar", "QELeft", "QERight", "QETop", "QEBottom");

    /** It sees this part of the plane z = 0, with y pointing down. */
    static QELayerCamera lookingAt(float left, float top, float right, float bottom) {
        QELayerCamera camera = new QELayerCamera();
        camera.setProjection(new QEMatrix4f(new float[] {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}));
        camera.setLeft(left);
        camera.setTop(top);
        camera.setRight(right);
        camera.setBottom(bottom);
        return camera;
    }

    private static void hasParameters(QELayerCamera camera, float... expected) {
        float[] answers = {camera.getFovY(), camera.getAspect(), camera.getZNear(), camera.getZFar(), camera.getLeft(),
            camera.getRight(), camera.getTop(), camera.getBottom()};
        for (int i = 0; i < expected.length; i++) {
            Check.equal(answers[i], ((QEFloatProperty) camera.getProperty(PARAMETERS.get(i))).get());
            // They are read back from the projection, and so are rounded.
            Check.that(Float.isNaN(expected[i]) ? Float.isNaN(answers[i]) : Math.abs(expected[i] - answers[i]) < 1e-3f,
                    Arrays.toString(expected) + Arrays.toString(answers));
        }
    }

    static void keepProjectionAndParametersTogether() {
        Screen.context();
        QELayerCamera camera = new QELayerCamera();
        hasParameters(camera, (float) Math.PI / 4, 1, 0.1f, 32000, NONE, NONE, NONE, NONE);
        camera.setZNear(3);
        camera.setZFar(9);
        camera.setFovY((float) Math.PI / 2);
        camera.setAspect(4);
        camera.setLeft(5);
        hasParameters(camera, (float) Math.PI / 2, 4, 3, 9, NONE, NONE, NONE, NONE);
        Kit.near(new float[] {0.25f, 0, 0, 0, 0, 1, 0, 0, 0, 0, -2, -9, 0, 0, -1, 0}, camera.getProjection().getData());

        camera = lookingAt(2, 3, 6, 11);
        camera.setZNear(-4);
        camera.setZFar(16);
        camera.setFovY(1);
        hasParameters(camera, NONE, NONE, -4, 16, 2, 6, 3, 11);
        Kit.near(new float[] {0.5f, 0, 0, -2, 0, -0.25f, 0, 1.75f, 0, 0, -0.1f, -0.6f, 0, 0, 0, 1}, camera.getProjection().getData());
        Check.equal(Layers.textOf(camera.getProjection()), Layers.valuesOf(camera).get("QEProjection"));
    }

    static void castRaysThroughTheirPixels() {
        try (Screen screen = new Screen(64, 32)) {
            QELayerCamera camera = screen.surface.getDefaultCamera();
            Kit.near(new float[] {500}, camera.getDistance());
            camera.setVisibilityMask(1L << 40 | 1);
            QERay ray = camera.getRay(new QEVector2f(10, 25));
            float[] d = ray.data;
            float steps = -d[2] / d[5];
            Kit.near(new float[] {480, 1, 10, 25}, d[2], d[3] * d[3] + d[4] * d[4] + d[5] * d[5], d[0] + steps * d[3], d[1] + steps * d[4]);
            Check.equal(List.of(1L << 40 | 1, false), List.of(ray.mObjectVisibilityMask, ray.mIsGeometryIntersect));

            camera.setPosition(0, 0, 70);
            Kit.near(new float[] {70}, camera.getDistance());
        }
    }

    static void drawIntoATextureThatALayerShows() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(3, 1, Screen.configuration(renderThread))) {
                screen.surface.getDefaultCamera().setClearColor(Kit.BLUE);
                QETexture2DAttachmentProperty texture = new QETexture2DAttachmentProperty(false,
                        QETextureProperty.INTERNAL_FORMAT_RGBA, QETextureProperty.DATA_FORMAT_RGBA,
                        QETextureProperty.DATA_TYPE_UNSIGNED_BYTE, QETextureProperty.TEXTURE_FILTER_NEAREST,
                        QETextureProperty.TEXTURE_FILTER_NEAREST, QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE,
                        QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE);
                QERenderTarget target = new QERenderTargetToTexture();
                target.setSize(2, 1);
                target.attachTexture2D(QERenderTarget.ATTACHMENT_POINT_COLOR_0, texture, 0);

                QELayerCamera camera = lookingAt(100, 0, 102, 1);
                Check.equal(null, camera.getRenderTarget());
                camera.setRenderTarget(target);
                Check.equal(target.getHandle(), camera.getRenderTarget().getHandle());
                target.delete();
                camera.setViewport(new QEVector2f(0, 0), new QEVector2f(2, 1));
                camera.setClearColor(Kit.GREEN);
                camera.setPriority(1);
                camera.setVisibilityMask(1);
                screen.root.addL(camera);
                QELayer model = Kit.addRectangle(screen.root, 100, 0, 1, 1, Kit.RED);
                QELayerImage monitor = Kit.addRectangle(screen.root, 0, 0, 2, 1, 0xFFFFFFFF);
                monitor.setTexture(texture);
                monitor.setVisibilityMask(2);
                screen.expect(new int[] {Kit.RED, Kit.GREEN, Kit.BLUE}, screen.draw(), 0);

                model.setPosition(101, 0);
                screen.expect(new int[] {Kit.GREEN, Kit.RED, Kit.BLUE}, screen.draw(), 0);
                camera.setClearColorEnabled(false);
                model.setPosition(100, 0);
                screen.expect(new int[] {Kit.RED, Kit.RED, Kit.BLUE}, screen.draw(), 0);
            }
        }
    }
}
