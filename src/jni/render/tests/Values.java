import static testing.Check.equal;
import static testing.Check.that;

import android.graphics.Bitmap;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.nio.ByteBuffer;
import java.util.Arrays;
import java.util.List;
import java.util.function.Consumer;
import java.util.function.Function;

/** Every value reaches the engine: it is set through one proxy and read through another. */
final class Values {
    private Values() {}

    /** A property, and the second proxy that a material hands out for it. */
    private static final class Pair<P extends QEProperty, S extends QEProperty> {
        private final P made;
        private final S second;
        private final Function<S, Object> read;
        private final QEWatcher watcher;

        Pair(P made, Class<S> type, Function<S, Object> read, Object start) {
            this.made = made;
            this.read = read;
            QEMaterial material = new QEMaterial();
            material.setProperty("name", made);
            QEProperty found = material.getProperty("name");
            equal(type, found.getClass());
            equal(made.getHandle(), found.getHandle());
            second = type.cast(found);
            watcher = new QEWatcher(made);
            equal(start, read.apply(second));
        }

        Pair<P, S> after(int notifications, Consumer<P> change, Object expected) {
            change.accept(made);
            equal(expected, read.apply(second));
            equal(notifications, watcher.takeCount());
            return this;
        }

        Pair<P, S> after(Consumer<P> change, Object expected) {
            return after(1, change, expected);
        }
    }

    @SuppressWarnings("unchecked")
    private static <P extends QEProperty> Pair<P, P> pair(P made, Function<P, Object> read, Object start) {
        return new Pair<>(made, (Class<P>) made.getClass(), read, start);
    }

    /** That many different numbers. */
    private static float[] floats(int first, int count) {
        float[] values = new float[count];
        for (int i = 0; i < count; ++i) {
            values[i] = first + i;
        }
        return values;
    }

    private static int[] ints(int first, int count) {
        int[] values = new int[count];
        Arrays.setAll(values, i -> first + i);
        return values;
    }

    private static Object[] all(Object... values) {
        return values;
    }

    private static Pair<QEVectorfProperty, ?> vector(QEVectorfProperty made, float[] start) {
        equal(start.length, made.getDimension());
        return pair(made, QEVectorfProperty::toFloatArray, start);
    }

    private static Pair<QEVectoriProperty, ?> vector(QEVectoriProperty made, int[] start) {
        equal(start.length, made.getDimension());
        return pair(made, QEVectoriProperty::toIntArray, start);
    }

    static void ofOneValueReachTheEngine() {
        pair(new QEBoolProperty(), QEBoolProperty::get, false)
                .after(p -> p.set(true), true)
                .after(p -> p.set(true), true);
        pair(new QEBoolProperty(true), QEBoolProperty::get, true);
        pair(new QEIntProperty(), QEIntProperty::get, 0).after(p -> p.set(-7), -7);
        pair(new QEIntProperty(3), QEIntProperty::get, 3);
        pair(new QEULongProperty(), QEULongProperty::get, 0L).after(p -> p.set(-1), -1L);
        pair(new QEULongProperty(1L << 40), QEULongProperty::get, 1L << 40);
        pair(new QEFloatProperty(), QEFloatProperty::get, 0f).after(p -> p.set(0.5f), 0.5f);
        pair(new QEFloatProperty(2), QEFloatProperty::get, 2f);
        pair(new QEQuaternionProperty(), p -> p.get().getData(), new float[4])
                .after(p -> p.set(1, 2, 3, 4), floats(1, 4))
                .after(p -> p.set(new QEQuaternion(floats(5, 4))), floats(5, 4));
        pair(new QEQuaternionProperty(new QEQuaternion(floats(1, 4))), p -> p.get().getData(), floats(1, 4));

        for (int d = 2; d <= 4; ++d) {
            vector(new QEVectorfProperty(d), new float[d]).after(p -> p.set(floats(1, 40)), floats(1, d));
            vector(new QEVectorfProperty(floats(1, d)), floats(1, d));
            vector(new QEVectoriProperty(d), new int[d]).after(p -> p.set(ints(1, 5)), ints(1, d));
            vector(new QEVectoriProperty(ints(1, d)), ints(1, d));

            float[] identity = new float[d * d];
            for (int i = 0; i < d; ++i) {
                identity[i * d + i] = 1;
            }
            pair(new QEMatrixfProperty(d), QEMatrixfProperty::toFloatArray, identity)
                    .after(p -> p.set(floats(1, 16)), floats(1, d * d));
            pair(new QEMatrixfProperty(floats(1, d * d)),
                    p -> all(p.getDimension(), p.toFloatArray()), all(d, floats(1, d * d)));
        }
        vector(new QEVectorfProperty(new QEVector2f(1, 2)), floats(1, 2))
                .after(p -> p.set(3, 4), floats(3, 2))
                .after(p -> p.set(new QEVector2f(5, 6)), floats(5, 2));
        vector(new QEVectorfProperty(new QEVector3f(1, 2, 3)), floats(1, 3))
                .after(p -> p.set(3, 4, 5), floats(3, 3))
                .after(p -> p.set(new QEVector3f(5, 6, 7)), floats(5, 3));
        vector(new QEVectorfProperty(new QEVector4f(1, 2, 3, 4)), floats(1, 4))
                .after(p -> p.set(3, 4, 5, 6), floats(3, 4))
                .after(p -> p.set(new QEVector4f(5, 6, 7, 8)), floats(5, 4));
        vector(new QEVectoriProperty(2), new int[2])
                .after(p -> p.set(3, 4), ints(3, 2))
                .after(p -> p.set(new QEVector2i(5, 6)), ints(5, 2));
        vector(new QEVectoriProperty(3), new int[3])
                .after(p -> p.set(3, 4, 5), ints(3, 3))
                .after(p -> p.set(new QEVector3i(5, 6, 7)), ints(5, 3));
        vector(new QEVectoriProperty(4), new int[4])
                .after(p -> p.set(3, 4, 5, 6), ints(3, 4))
                .after(p -> p.set(new QEVector4i(5, 6, 7, 8)), ints(5, 4));

        pair(new QEVectorfProperty(floats(1, 2)),
                p -> new QEVector2fProperty(QEProxy.getCPtr(p), false).get().getData(), floats(1, 2));
        pair(new QEVectorfProperty(floats(1, 3)),
                p -> new QEVector3fProperty(QEProxy.getCPtr(p), false).get().getData(), floats(1, 3));
        pair(new QEVectorfProperty(floats(1, 4)),
                p -> new QEVector4fProperty(QEProxy.getCPtr(p), false).get().getData(), floats(1, 4));
        pair(new QEMatrixfProperty(floats(1, 16)),
                p -> new QEMatrix4fProperty(QEProxy.getCPtr(p), false).get().getData(), floats(1, 16));
    }

    private static Pair<QEVectorfArrayProperty, ?> array(QEVectorfArrayProperty made, int d) {
        equal(all(d, 2), all(made.getDimension(), made.getNumElements()));
        return pair(made, QEVectorfArrayProperty::get, floats(1, 2 * d));
    }

    private static Pair<QEVectoriArrayProperty, ?> array(QEVectoriArrayProperty made, int d) {
        equal(all(d, 2), all(made.getDimension(), made.getNumElements()));
        return pair(made, QEVectoriArrayProperty::get, ints(1, 2 * d));
    }

    private static Pair<QEMatrixfArrayProperty, ?> array(QEMatrixfArrayProperty made, int d) {
        equal(all(d, 2), all(made.getDimension(), made.getNumElements()));
        return pair(made, QEMatrixfArrayProperty::get, floats(1, 2 * d * d));
    }

    @SafeVarargs
    @SuppressWarnings("varargs")
    private static <T> T[] of(T... elements) {
        return elements;
    }

    static void ofArraysReachTheEngine() {
        QEFloatArrayProperty floats = new QEFloatArrayProperty(4);
        ByteBuffer buffer = floats.getBuffer();
        pair(floats, p -> all(p.get(), p.getNumElements(), p.getBuffer().capacity()), all(new float[4], 4, 16))
                .after(p -> p.set(floats(1, 3)), all(floats(1, 3), 3, 12))
                .after(0, p -> buffer.asFloatBuffer().put(floats(5, 3)), all(floats(5, 3), 3, 12))
                .after(0, p -> p.setSize(0), all(floats(5, 3), 0, 0))
                .after(0, p -> p.setSize(-1), all(floats(5, 3), 3, 12))
                .after(QEArrayProperty::invalidate, all(floats(5, 3), 3, 12));
        pair(new QEIntArrayProperty(ints(1, 3)), p -> all(p.get(), p.getNumElements()), all(ints(1, 3), 3))
                .after(p -> p.set(ints(2, 5)), all(ints(2, 5), 5))
                .after(0, p -> p.getIntBuffer().asIntBuffer().put(ints(9, 5)), all(ints(9, 5), 5))
                .after(0, p -> p.setSize(2), all(ints(9, 5), 2));

        // One number more than two elements need.
        for (int d = 2; d <= 4; ++d) {
            int n = d;
            array(new QEVectorfArrayProperty(floats(1, 2 * n + 1), n), n)
                    .after(p -> p.set(floats(7, n + 1)), floats(7, n));
            array(new QEVectoriArrayProperty(ints(1, 2 * n + 1), n), n).after(p -> p.set(ints(7, n + 1)), ints(7, n));
            array(new QEMatrixfArrayProperty(floats(1, 2 * n * n + 1), n), n)
                    .after(p -> p.set(floats(7, n * n + 1)), floats(7, n * n))
                    .after(p -> p.set(new float[0]), new float[0]);
        }
        array(new QEVectorfArrayProperty(of(new QEVector2f(1, 2), new QEVector2f(3, 4))), 2)
                .after(p -> p.set(of(new QEVector2f(7, 8))), floats(7, 2));
        array(new QEVectorfArrayProperty(of(new QEVector3f(1, 2, 3), new QEVector3f(4, 5, 6))), 3)
                .after(p -> p.set(of(new QEVector3f(7, 8, 9))), floats(7, 3));
        array(new QEVectorfArrayProperty(of(new QEVector4f(1, 2, 3, 4), new QEVector4f(5, 6, 7, 8))), 4)
                .after(p -> p.set(of(new QEVector4f(6, 7, 8, 9))), floats(6, 4));
        array(new QEVectoriArrayProperty(of(new QEVector2i(1, 2), new QEVector2i(3, 4))), 2)
                .after(p -> p.set(of(new QEVector2i(7, 8))), ints(7, 2));
        array(new QEVectoriArrayProperty(of(new QEVector3i(1, 2, 3), new QEVector3i(4, 5, 6))), 3)
                .after(p -> p.set(of(new QEVector3i(7, 8, 9))), ints(7, 3));
        array(new QEVectoriArrayProperty(of(new QEVector4i(1, 2, 3, 4), new QEVector4i(5, 6, 7, 8))), 4)
                .after(p -> p.set(of(new QEVector4i(6, 7, 8, 9))), ints(6, 4));
        array(new QEMatrixfArrayProperty(of(new QEMatrix2f(floats(1, 4)), new QEMatrix2f(floats(5, 4)))), 2)
                .after(p -> p.set(of(new QEMatrix2f(floats(7, 4)))), floats(7, 4));
        array(new QEMatrixfArrayProperty(of(new QEMatrix3f(floats(1, 9)), new QEMatrix3f(floats(10, 9)))), 3)
                .after(p -> p.set(of(new QEMatrix3f(floats(7, 9)))), floats(7, 9));
        array(new QEMatrixfArrayProperty(of(new QEMatrix4f(floats(1, 16)), new QEMatrix4f(floats(17, 16)))), 4)
                .after(p -> p.set(of(new QEMatrix4f(floats(7, 16)))), floats(7, 16));

        QEQuaternion[] turns = {new QEQuaternion(1, 2, 3, 4), new QEQuaternion(5, 6, 7, 8)};
        pair(new QEQuaternionArrayProperty(turns), QEQuaternionArrayProperty::get, turns)
                .after(p -> p.set(of(turns[1])), of(turns[1]));
        QEVector3f[] points = {new QEVector3f(1, 2, 3), new QEVector3f(4, 5, 6)};
        QEVector3fArrayProperty pointArray = new QEVector3fArrayProperty(points);
        equal(points, pointArray.get());
        new Pair<>(pointArray, QEVectorfArrayProperty.class, QEVectorfArrayProperty::get, floats(1, 6))
                .after(p -> p.set(of(points[1])), floats(4, 3));
    }

    static void ofStatesReachTheEngine() {
        pair(new QEAlphaBlendProperty(),
                p -> all(p.getSourceFactor(), p.getDestinationFactor(), p.getSourceFactorColor(),
                        p.getDestinationFactorColor(), p.getSourceFactorAlpha(), p.getDestinationFactorAlpha()),
                all(6, 7, 6, 7, 1, 7))
                .after(p -> p.setFactorsSeparate(99, 3, 4, 5), all(99, 3, 99, 3, 4, 5))
                .after(p -> p.setFactors(2, 8), all(2, 8, 2, 8, 1, 7));
        pair(new QEAlphaBlendProperty(),
                p -> all(p.isAlphaBlendingEnabled(), p.getBlendEquationColor(), p.getBlendEquationAlpha(),
                        p.getBlendColor().getData()),
                all(true, 0, 0, new float[4]))
                .after(p -> p.setAlphaBlendingEnabled(false), all(false, 0, 0, new float[4]))
                .after(p -> p.setBlendEquation(1, 2), all(false, 1, 2, new float[4]))
                .after(p -> p.setBlendColor(new QEVector4f(1, 2, 3, 4)), all(false, 1, 2, floats(1, 4)));
        pair(new QEBatchingGroupProperty(7), p -> all(p.isBatchingGroupEnabled(), p.getId()), all(false, 7))
                .after(0, p -> p.setBatchingGroupEnabled(true), all(true, 7))
                .after(0, p -> p.setId(-2), all(true, -2));
        pair(new QEColorMaskProperty(),
                p -> all(p.isColorMaskingEnabled(), p.getWriteStateR(), p.getWriteStateG(), p.getWriteStateB(),
                        p.getWriteStateA()),
                all(false, true, true, true, true))
                .after(p -> p.setWriteState(true, true, false, false), all(false, true, true, false, false))
                .after(p -> p.setWriteState(true, false, true, false), all(false, true, false, true, false))
                .after(p -> p.setColorMaskingEnabled(true), all(true, true, false, true, false));
        pair(new QECullFaceProperty(),
                p -> all(p.isFaceCullingEnabled(), p.getCullType(), p.getFrontType()), all(false, 0, 0))
                .after(p -> p.setFaceCullingEnabled(true), all(true, 0, 0))
                .after(p -> p.setCullType(2), all(true, 2, 0))
                .after(p -> p.setFrontType(1), all(true, 2, 1));
        pair(new QEDepthProperty(), p -> all(p.isDepthTestEnabled(), p.isWriteEnabled()), all(false, true))
                .after(p -> p.setDepthTestEnabled(true), all(true, true))
                .after(p -> p.setWriteEnabled(false), all(true, false));
        pair(new QEDitherProperty(), QEDitherProperty::isDitherEnabled, false)
                .after(p -> p.setDitherEnabled(true), true);
        pair(new QEDiscardRasterizerProperty(), QEDiscardRasterizerProperty::isDiscardRasterizerEnabled, false)
                .after(p -> p.setDiscardRasterizerEnabled(true), true);
        pair(new QELineWidthProperty(), p -> all(p.getWidth(), p.isLineWidthPropertyEnabled()), all(1f, true))
                .after(p -> p.setWidth(0.5f), all(0.5f, true))
                .after(p -> p.setLineWidthPropertyEnabled(false), all(0.5f, false));
        pair(new QELineWidthProperty(3), QELineWidthProperty::getWidth, 3f);
        pair(new QEPreMultiplyProperty(), QEPreMultiplyProperty::isPremultiplyEnabled, true)
                .after(0, p -> p.setPremultiplyEnabled(false), false);
        pair(new QEPreMultiplyProperty(false), QEPreMultiplyProperty::isPremultiplyEnabled, false);
        pair(new QEStencilProperty(),
                p -> all(p.isStencilPropertyEnabled(), p.getGlobalMask(), p.getFunction(), p.getReference(),
                        p.getMask(), p.getOperationStencilFail(), p.getOperationDepthFail(), p.getOperationDepthPass()),
                all(false, -1, 0, 0, -1, 0, 0, 0))
                .after(p -> p.setStencilPropertyEnabled(true), all(true, -1, 0, 0, -1, 0, 0, 0))
                .after(p -> p.setGlobalMask(1), all(true, 1, 0, 0, -1, 0, 0, 0))
                .after(p -> p.setFunction(2, 3, 4), all(true, 1, 2, 3, 4, 0, 0, 0))
                .after(p -> p.setStencilOperation(5, 6, 7), all(true, 1, 2, 3, 4, 5, 6, 7));
    }

    private static Object sampler(QETextureProperty p) {
        return all(p.getMinFilter(), p.getMagFilter(), p.getWrapS(), p.getWrapT(), p.getWrapR());
    }

    static void ofShadersAndTexturesReachTheEngine() {
        QEShaderProperty vertex = new QEResourceShaderProperty(0, "name");
        QEShaderProperty fragment = new QEStringShaderProperty(1, "source");
        pair(vertex, p -> all(p.getShaderType(), p.getDataType()), all(0, 2));
        pair(fragment, p -> all(p.getShaderType(), p.getDataType()), all(1, 0));
        String[] outputs = {"b", "a"};
        QETransformFeedbackProgramProperty feedback = new QETransformFeedbackProgramProperty(outputs, vertex, fragment);
        pair(feedback, QETransformFeedbackProgramProperty::getOutputAttrsList, outputs);
        for (QEShaderProgramProperty program : List.of(new QEShaderProgramProperty(vertex, fragment), feedback)) {
            pair(program,
                    p -> all(p.getShader(0).getHandle(), p.getShader(1).getClass(), p.getShader(2), p.getShader(-1)),
                    all(vertex.getHandle(), QEStringShaderProperty.class, null, null));
        }

        pair(new QEBitmapTexture2DProperty(3, 4), Values::sampler, all(1, 1, 3, 4, 2))
                .after(p -> p.setMinFilter(5), all(5, 1, 3, 4, 2))
                .after(0, p -> p.setMinFilter(5), all(5, 1, 3, 4, 2))
                .after(p -> p.setMagFilter(0), all(5, 0, 3, 4, 2))
                .after(p -> p.setWrapType(4, 3), all(5, 0, 4, 3, 2));
        pair(new QEBitmapTexture2DProperty(2, 2), QEBitmapTexture2DProperty::isGenerateMipmapsEnabled, false)
                .after(p -> p.setGenerateMipmapsEnabled(true), true);
        pair(new QECubeMapTextureProperty(), Values::sampler, all(1, 1, 2, 2, 2));
        pair(new QECubeMapTextureProperty(5, 0, 3, 4, 1), Values::sampler, all(5, 0, 3, 4, 1));
        pair(new QETexture2DVideoProperty("part"), Values::sampler, all(1, 1, 2, 2, 2))
                .after(QETexture2DVideoProperty::textureUpdated, all(1, 1, 2, 2, 2));
        pair(new QETexture2DAttachmentProperty(true, 9, 8, 7, 5, 0, 3, 4),
                p -> all(p.isGenerateMipmapsEnabled(), p.getInternalFormat(), p.getDataFormat(), p.getDataType(),
                        sampler(p), p.getExternalId()),
                all(true, 9, 8, 7, all(5, 0, 3, 4, 2), 0));
        pair(Scene.attachment(), QETexture2DAttachmentProperty::getExternalId, 0).after(0, p -> p.setExternalId(7), 7);

        Function<QESharedTextureProperty, Object> shared =
                p -> all(p.getWidth(), p.getHeight(), p.getSpace(), p.getFormat(), sampler(p));
        pair(new QESharedTextureProperty(3, 5, Bitmap.Config.ARGB_8888), shared, all(3, 5, 2, 1, all(1, 1, 2, 2, 2)));
        pair(new QESharedTextureProperty(3, 5, Bitmap.Config.RGB_565, 5, 0, 3, 4), shared,
                all(3, 5, 0, 7, all(5, 0, 3, 4, 2)));
        pair(new QESharedTextureProperty(Scene.bitmap(0, 3, 5), 5, 0, 3, 4, false), shared,
                all(3, 5, 2, 1, all(5, 0, 3, 4, 2)));
    }

    static void ofKindsThatJavaCannotMakeGetTheNearestClass() {
        equal(QEProperty.class, QEEngine.makeProperty("plain").getClass());
        equal(QEShaderProperty.class, QEEngine.makeProperty("shader").getClass());
        equal(QEBitmapTexture2DProperty.class, QEEngine.makeProperty("image").getClass());
        for (String kind : List.of("native", "external")) {
            equal(QETextureProperty.class, QEEngine.makeProperty(kind).getClass());
        }
    }

    private static Object[] settings(QECamera c) {
        return all(c.getTechnicName(), c.getViewportPosition(), c.getViewportSize(), c.getScissorsPosition(),
                c.getScissorsSize(), c.getClearColor(), c.getPriority(), c.getObjectVisibilityMask());
    }

    private static Object[] flags(QECamera c) {
        return all(c.isScissorsEnabled(), c.isClearColorEnabled(), c.isClearDepthEnabled(), c.isClearStencilEnabled(),
                c.isFrustumCullingEnabled());
    }

    static void ofCamerasAndTargetsReachTheEngine() {
        QECamera camera = new QECamera();
        QEVector2f zero = new QEVector2f();
        equal(all("default", zero, zero, zero, zero, 0xFFFFFFFF, 0L, -1L), settings(camera));
        camera.setTechnicName("shadow");
        camera.setViewport(new QEVector2f(1, 2), new QEVector2f(3, 4));
        camera.setScissorsRect(new QEVector2f(5, 6), new QEVector2f(7, 8));
        camera.setClearColor(0x80402010);
        camera.setPriority(-1);
        camera.setObjectVisibilityMask(1L << 63);
        equal(all("shadow", new QEVector2f(1, 2), new QEVector2f(3, 4), new QEVector2f(5, 6), new QEVector2f(7, 8),
                0x80402010, 0xFFFFFFFFL, 1L << 63), settings(camera));

        Object[] expected = all(false, true, true, true, false);
        List<Consumer<Boolean>> setters = List.of(camera::setScissors, camera::setClearColorEnabled,
                camera::setClearDepth, camera::setClearStencil, camera::setFrustumCulling);
        for (int i = 0; i < expected.length; ++i) {
            expected[i] = !(Boolean) expected[i];
            setters.get(i).accept((Boolean) expected[i]);
            equal(expected, flags(camera));
        }

        QEMatrix4f moved = new QEMatrix4f(new float[] {1, 0, 0, 2, 0, 1, 0, 3, 0, 0, 1, 5, 0, 0, 0, 1});
        camera.setWorldTransformation(moved);
        that(Math.abs(camera.getDistance() - 5) < 1e-4, "the distance is " + camera.getDistance());
        camera.setProjection(new QEMatrix4f(floats(1, 16)));
        equal(all(floats(1, 16), moved), all(camera.getProjection().getData(), camera.getWorldTransformation()));
        equal(6, camera.getBoundingBox().getData().length);

        equal(null, camera.getRenderTarget());
        QERenderTarget target = new QERenderTargetToTexture();
        camera.setRenderTarget(target);
        QERenderTarget second = camera.getRenderTarget();
        equal(all(target.getHandle(), 1, 1, 0),
                all(second.getHandle(), second.getWidth(), second.getHeight(), second.getAntiAliasingType()));
        target.setSize(640, -5);
        target.setAntiAliasingType(2);
        equal(all(640, 1, 2), all(second.getWidth(), second.getHeight(), second.getAntiAliasingType()));
        equal(all(3, 10), all(new QERenderBuffer().getInternalFormat(), new QERenderBuffer(10).getInternalFormat()));
    }

    static void stayInTheirMaterial() {
        QEMaterial material = new QEMaterial();
        equal("", material.getTechnicName());
        that(new QEMaterial().getId() > material.getId(), "ids grow");
        for (int i = 0; i < 4; ++i) {
            QEIntProperty property = new QEIntProperty(i);
            material.setProperty("ABCD".substring(i, i + 1), property);
            property.delete();
        }
        material.removeProperty("A");
        material.removeProperty(1);
        equal(all(2, "D", "C", null),
                all(material.getPropertyCount(), material.getPropertyName(0), material.getPropertyName(1),
                        material.getProperty("A")));
        equal(3, ((QEIntProperty) material.getProperty(0)).get());

        QEMaterial drawn = Scene.plain(Scene.RED);
        equal(drawn.getProperty("QEProgram").getHandle(), drawn.getProgramProperty().getHandle());
        drawn.setProgramProperty(null);
        equal(null, drawn.getProgramProperty());
        equal("QEViewport", QERenderModuleConstants.PROPERTY_NAME_VIEW_PORT);
    }

    /** Each column of the window shows the matrix times one axis, and then one element of the array. */
    static void arriveInTheShaderInOrder() {
        QEMaterial material = Scene.material("uniform mat3 matrix; uniform vec3 colors[2];"
                + "vec3 column(float x) { return x < 3.0 ? matrix * vec3(x == 0.0, x == 1.0, x == 2.0)"
                + " : x == 3.0 ? colors[0] : colors[1]; }", "vec4(column(floor(place.x * 5.0)) / 255.0, 1.0)");
        QEMatrixfProperty matrix = new QEMatrixfProperty(3);
        material.setProperty("matrix", matrix);
        material.setProperty("colors", new QEVectorfArrayProperty(floats(0x21, 6), 3));
        try (Scene scene = new Scene(5, 1)) {
            scene.show(material);
            scene.stage.draw();
            matrix.set(floats(1, 9));
            scene.stage.expect(new int[] {0x010203, 0x040506, 0x070809, 0x212223, 0x242526}, 0);
        }
    }

    static void areSetWithoutAllocating() {
        QEFloatProperty number = new QEFloatProperty();
        QEVectorfProperty vector = new QEVectorfProperty(3);
        QEMatrixfProperty matrix = new QEMatrixfProperty(4);
        long before = QEEngine.getAllocationCount();
        number.set(1);
        vector.set(1, 2, 3);
        vector.set(new QEVector3f());
        vector.set(floats(1, 3));
        matrix.set(floats(1, 16));
        equal(before, QEEngine.getAllocationCount());
    }
}
