import static testing.Check.equal;
import static testing.Check.fails;
import static testing.Check.that;

import android.content.res.AssetManager;
import android.graphics.Bitmap;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.util.List;

/** Bad input gets an exception, changes nothing and tells nobody. */
final class Refusals {
    private static final String BAD_CAST = "Bad cast, properties types mismatch";
    private static final String UNSUPPORTED = "operation not supported by this buffer type";
    private static final String NO_MEMORY = "std::bad_alloc";

    private Refusals() {}

    private static void each(Class<? extends Throwable> type, String message, Runnable... calls) {
        for (Runnable call : calls) {
            fails(type, message, call);
        }
    }

    private static void isNull(String text, Runnable... calls) {
        each(NullPointerException.class, text, calls);
    }

    private static void standard(String text, Runnable... calls) {
        each(RuntimeException.class, "ZEL Exception: " + text, calls);
    }

    static void engine(String text, Runnable... calls) {
        each(RuntimeException.class, "ZEL Exception: Module: Core::EngineModel Message: " + text, calls);
    }

    static void engineNull(String text, Runnable... calls) {
        isNull("ZEL Exception: Module: Core::Runtime Message: " + text, calls);
    }

    static void ofPropertiesChangeNothing() {
        QEVectorfProperty vector = new QEVectorfProperty(new float[] {1, 2, 3});
        QEMatrixfProperty matrix = new QEMatrixfProperty(new float[] {1, 2, 3, 4});
        QEVectorfArrayProperty array = new QEVectorfArrayProperty(new float[] {1, 2, 3}, 3);
        QELineWidthProperty line = new QELineWidthProperty(2);
        QEFloatProperty number = new QEFloatProperty(5);
        List<QEWatcher> watchers = List.of(vector, matrix, array, line, number).stream().map(QEWatcher::new).toList();
        QEVector3f shortVector = new QEVector3f() {
            @Override
            public float[] getData() {
                return new float[2];
            }
        };

        standard("incorrect dimension",
                () -> new QEVectorfProperty(1),
                () -> new QEVectoriProperty(5),
                () -> new QEVectorfProperty(new float[5]),
                () -> new QEVectoriProperty(new int[0]),
                () -> new QEMatrixfProperty(-2),
                () -> new QEMatrixfProperty(new float[10]),
                () -> new QEMatrixfProperty(new float[25]),
                () -> new QEVectorfArrayProperty(new float[4], 0),
                () -> new QEMatrixfArrayProperty(new float[25], 5),
                () -> vector.set(1, 2), () -> vector.set(new QEVector4f()), () -> array.set(new QEVector2f[0]));
        standard("Array length is too short", () -> vector.set(new float[2]), () -> matrix.set(new float[3]));
        each(ArrayIndexOutOfBoundsException.class, null, () -> array.set(new QEVector3f[] {shortVector}));
        isNull("Array is null",
                () -> vector.set((float[]) null),
                () -> vector.set((QEVector3f) null),
                () -> array.set((float[]) null),
                () -> array.set((QEVector3f[]) null), () -> new QEIntArrayProperty(null));
        isNull("Array element is null", () -> array.set(new QEVector3f[] {new QEVector3f(), null}));
        standard("Invalid line width. Must be positive.",
                () -> line.setWidth(0), () -> line.setWidth(Float.NaN), () -> new QELineWidthProperty(-1));
        standard(NO_MEMORY, () -> new QEFloatArrayProperty(-1), () -> new QEFloatArrayProperty(1 << 29));

        equal(0L, new QEProperty().getHandle());
        engineNull("Object is null",
                () -> new QEArrayProperty().getNumElements(), () -> new QEArrayProperty().invalidate());
        QEIntProperty deleted = new QEIntProperty();
        deleted.delete();
        isNull("Object is null", deleted::get, () -> deleted.set(1));
        QEShaderProperty shader = new QEStringShaderProperty(0, "");
        QEShaderProgramProperty program = new QEShaderProgramProperty(shader, shader);
        program.delete();
        isNull("Object is null", () -> new QEMaterial().setProgramProperty(program)); // not taken for "remove it"

        // Proxies of the wrong class over a property.
        long ofNumber = QEProxy.getCPtr(number);
        long ofVector = QEProxy.getCPtr(vector);
        engine(BAD_CAST,
                () -> new QEIntProperty(ofNumber, false).set(1),
                () -> new QEVector4fProperty(ofVector, false).get(),
                () -> new QEMatrixfProperty(ofVector, false).set(new float[9]),
                () -> new QEDepthProperty(ofNumber, false).setWriteEnabled(true),
                () -> new QETextureProperty(ofNumber, false).setMinFilter(0),
                () -> new QEArrayProperty(ofVector, false).invalidate());
        QEVectorfProperty withoutDimension = new QEVectorfProperty(ofNumber, false);
        withoutDimension.set(new float[4]);
        new QEVectorfArrayProperty(ofNumber, false).set(new float[4]);
        equal(List.of(0, 0, 0), List.of(withoutDimension.getDimension(), withoutDimension.toFloatArray().length,
                new QEVectorfArrayProperty(ofNumber, false).get().length));

        equal(new Object[] {new float[] {1, 2, 3}, new float[] {1, 2, 3, 4}, new float[] {1, 2, 3}, 2f, 5f},
                new Object[] {
                        vector.toFloatArray(), matrix.toFloatArray(), array.get(), line.getWidth(), number.get()});
        watchers.forEach(watcher -> equal(0, watcher.takeCount()));
    }

    private static QECompositeVertexBufferBuilder compose(QEVertexBuffer... buffers) {
        return new QECompositeVertexBufferBuilder(new String[] {"a", "b"}, buffers, 0);
    }

    static void ofBuffersChangeNothing() {
        QEVertexBuffer vertices = Scene.vertices(2, 1, 2, 3, 4);
        QEIndexBuffer indices = new QEIndexBuffer(6, 3, 6);
        standard("Invalid componentsPerElement", () -> new QEVertexBuffer(0, 6, 3, 1));
        standard(NO_MEMORY,
                () -> new QEVertexBuffer(1, 6, 3, -1),
                () -> new QEVertexBuffer(-1, 7, 3, Integer.MAX_VALUE),
                () -> new QEVertexBuffer(1, 99, 3, -1),
                () -> new QEVertexBuffer(1, 0, 3, Integer.MAX_VALUE),
                () -> vertices.setVertexCount(1 << 28),
                () -> vertices.setVertexCount(-1),
                () -> new QEIndexBuffer(6, 3, -1),
                () -> indices.setSize(1 << 30),
                () -> compose(new QEVertexBuffer(1 << 16, 0, 3, 1), new QEVertexBuffer(1, 0, 3, 1 << 15)));

        QEVertexBuffer deleted = Scene.vertices(1);
        deleted.delete();
        standard("Array size mismatch", () -> compose(vertices));
        isNull("Array element null", () -> compose(vertices, null), () -> compose(vertices, deleted));
        isNull("Array is null", () -> compose((QEVertexBuffer[]) null));
        standard("invalid buffer type", () -> compose(vertices, new QEVertexBuffer(QEProxy.getCPtr(indices), false)));

        QECompositeVertexBufferBuilder builder = compose(vertices, vertices);
        QEPartVertexBuffer part = builder.getBuffer(0);
        standard(UNSUPPORTED, part::getBuffer, part::getUsageType, part::invalidate, () -> vertices.swap(part),
                () -> builder.getCompositeVertexBuffer().getDataType(),
                () -> QEEngine.makeForeignGeometry().getVertexBuffer(0).setVertexCount(1));
        each(RuntimeException.class, null, () -> builder.getBuffer(2), () -> builder.getBufferName(-1));
        engineNull("Object is null",
                () -> new QEBuffer().getBuffer(),
                () -> new QEBuffer().getDataType(), () -> vertices.swap(new QEBuffer()));
        isNull("Qenx::Buffer const & reference is null", () -> vertices.swap(null));

        QEGeometry geometry = new QEGeometry(6);
        builder.exportBuffers(geometry);
        engine("GeometryHolder, addBuffer error - buffer a is already in list", () -> builder.exportBuffers(geometry));
        engineNull("GeometryHolder, addBuffer error - null buffer is forbidden",
                () -> geometry.addBuffer("c", new QEBuffer()));
        isNull("null string", () -> geometry.addBuffer(null, null));
        engineNull("buffer is null", geometry::getIndexBuffer, () -> geometry.getVertexBuffer("c"));
        standard("invalid buffer type", () -> geometry.getVertexBuffer("a"));
        engine("GeometryHolder, getBuffer - index is out of list size", () -> geometry.getVertexBuffer(-1));
        isNull("Array is null", () -> geometry.setBoundingBox(null));

        equal(List.of(2, 4f, 12, 2), List.of(vertices.getVertexCount(), vertices.getBuffer().getFloat(12),
                indices.getBuffer().capacity(), geometry.getBuffersCount()));
    }

    static void ofMaterialsTexturesAndCamerasChangeNothing() {
        QEMaterial material = new QEMaterial();
        isNull("null string", () -> material.setProperty(null, null), () -> material.setTechnicName(null),
                () -> new QEStringShaderProperty(0, null), () -> QECompressedTextureFactory.createTexture(null, null));
        isNull("Qenx::Property & reference is null", () -> material.setProperty("", null));
        engine("Can not add property with empty name to material", () -> material.setProperty("", new QEProperty()));
        engine("Can not add empty property to material", () -> material.setProperty("a", new QEProperty()));
        engine("PropertyHolder, getProperty - index is outside the list",
                () -> material.getProperty(-1), () -> material.removeProperty(0));
        isNull("Array element is null", () -> new QETransformFeedbackProgramProperty(new String[1], null, null));
        isNull("Qenx::ShaderProperty & reference is null",
                () -> new QEShaderProgramProperty(new QEStringShaderProperty(0, ""), null));
        equal(0, material.getPropertyCount());

        engineNull("parameter bitmap is null", () -> new QEBitmapTexture2DProperty(2, 2).setBitmap(null, true));
        standard("Unsupported bitmap format", () -> new QESharedTextureProperty(1, 1, Bitmap.Config.ALPHA_8));
        standard("Object is null", () -> new QESharedTextureProperty(1, 1, null));
        standard(NO_MEMORY,
                () -> new QESharedTextureProperty(-1, 0, Bitmap.Config.RGB_565),
                () -> new QESharedTextureProperty(1, -1, Bitmap.Config.RGB_565),
                () -> new QESharedTextureProperty(1 << 15, 1 << 14, Bitmap.Config.ARGB_8888));
        standard("Negative width argument", () -> new QETextureAtlas(-1, -1));
        standard("Negative height argument", () -> new QETextureAtlas(1, -1));
        engine("SkylineBinPacker, the bin is too large", () -> new QETextureAtlas(65537, 1));

        AssetManager assets = new AssetManager("/usr/share/fonts/truetype");
        engineNull("parameter assetManager is null", () -> QECompressedTextureFactory.createTexture(null, "a"));
        engineNull("parameter assetInputStream is null", () -> QECompressedTextureFactory.createTextureAsset(null));
        standard("Parameter is NULL", () -> QECompressedTextureFactory.createTexture(null));
        standard("Can't open asset", () -> QEFontManagerTTF.loadFontDataAsset(assets, "missing"));
        each(RuntimeException.class, null,
                () -> QECompressedTextureFactory.createTexture(assets, "dejavu/DejaVuSans.ttf"));

        QECamera camera = new QECamera();
        isNull("Array is null", () -> camera.setViewport(new QEVector2f(1, 2), null), () -> camera.setProjection(null));
        isNull("Qenx::RenderTarget const & reference is null", () -> camera.setRenderTarget(null));
        that(camera.getViewportPosition().equals(new QEVector2f()) && camera.getProjection().getData()[0] != 0,
                "the camera is as it was");
    }
}
