import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.reflect.Method;
import java.util.*;
import java.util.function.BiConsumer;
import testing.Check;
import testing.Screen;

/** The settings of all kinds of layer, and what they refuse. */
final class LayerKinds {
    /** A setter and its getter, with the property that then holds the stored value, if there is one. */
    private record Setting(String name, Object value, String property, Object stored) {}

    private static Setting field(String name, Object value) {
        return new Setting(name, value, null, null);
    }

    private static Setting property(String name, Object value, String property) {
        return new Setting(name, value, property, value);
    }

    private static Object call(QELayer layer, String pattern, Object... arguments) {
        Method method = Arrays.stream(layer.getClass().getMethods())
                .filter(candidate -> candidate.getName().matches(pattern)).findFirst().orElseThrow();
        try {
            Object result = method.invoke(layer, arguments);
            return result instanceof RectF r ? new QEVector4f(r.left, r.top, r.right, r.bottom) : result;
        } catch (ReflectiveOperationException failure) {
            throw new AssertionError(failure);
        }
    }

    /** Its properties, and what the getters of these settings answer. */
    private static Map<String, String> stateOf(QELayer layer, Setting... settings) {
        Map<String, String> state = Layers.valuesOf(layer);
        for (Setting setting : settings) {
            state.put("get" + setting.name, Layers.textOf(call(layer, "(get|is)" + setting.name + "(Enabled)?")));
        }
        return state;
    }

    /** Each setter changes its property and its getter's answer, and nothing else. */
    private static void sets(QELayer layer, Setting... settings) {
        Map<String, String> expected = stateOf(layer, settings);
        for (Setting setting : settings) {
            String answer = Layers.textOf(setting.value instanceof RectF ? setting.stored : setting.value);
            Check.that(!answer.equals(expected.put("get" + setting.name, answer)), setting.name + " must change");
            if (setting.property != null) {
                expected.put(setting.property, Layers.textOf(setting.stored));
            }
            call(layer, "(set|enable)" + setting.name, setting.value);
            Check.equal(expected, stateOf(layer, settings));
        }
    }

    private static final QEVector2f A = new QEVector2f(2, 3);
    private static final QEVector2f B = new QEVector2f(4, 5);
    private static final int COLOR = 0x80123456;
    private static final QEVector4f CHANNELS = new QEVector4f(0x12 / 255f, 0x34 / 255f, 0x56 / 255f, 0x80 / 255f);
    private static final Setting[] CONTENT = {
        new Setting("ContentRect", new RectF(1, 2, 3, 4), "QETextureRect", new QEVector4f(1, 2, 3, 4)),
        property("ContentRectPivot", A, "QETextureScalePivot"),
        property("ContentRectScale", B, "QETextureScale"),
    };
    private static final Setting[] IMAGE = {
        new Setting("Color", COLOR, "QEColor", CHANNELS),
        property("BlendMode", QELayerImage.BLEND_ADD, "QEBlendMode"),
        property("AlphaBlendingEnabled", false, "QEAlphaBlendEnabled"),
        property("PreMultipliedRGBAEnabled", true, "QEPremultiplied"),
    };
    private static final Setting[] CANVAS = {field("Format", Bitmap.Config.RGB_565), field("CanvasScale", A)};
    private static final Setting[] TEXT = {
        field("Text", "t\u00e4\0\uD83D\uDE00"), field("TextSize", 7f), field("TextColor", 1), field("MaxLinesCount", -1),
        field("TextGravity", 15), field("SelectionTextColor", 2), field("ShadowRadius", 25f),
        field("ShadowThickness", 1f), field("ShadowColor", 3), field("ShadowOffset", A),
    };
    private static final Setting[] CAMERA = {
        new Setting("ClearColor", COLOR, "QEClearColor", CHANNELS),
        property("ClearColorEnabled", false, "QEEnableClearColor"),
        property("ClearDepth", false, "QEEnableClearDepth"),
        property("ClearStencil", false, "QEEnableClearStencil"),
        property("ClearStencilValue", 5, "QEStencilClearValue"),
        property("ClearColorPremultiply", false, "QEEnableClearColorPremultiply"),
        property("Scissors", true, "QEEnableScissorTest"),
        property("FrustumCulling", true, "QEEnableFrustumCulling"),
        new Setting("Priority", -1, "QEPriority", 4294967295L),
        property("SurfaceAlphaApplyMode", QELayerCamera.SURFACE_ALPHA_IGNORE, "SurfaceAlphaApplyMode"),
        field("TechnicName", "other"),
    };

    static void keepEachSettingApart() {
        Screen.context();
        sets(new QELayerImage(), IMAGE);
        sets(new QELayerImage(), CONTENT);
        sets(new QELayerCanvas(), CANVAS);
        sets(new QELayerCanvas(), CONTENT);
        sets(new QELayerText(), TEXT);
        sets(new QELayerCamera(), CAMERA);

        QELayerCamera camera = new QELayerCamera();
        List<QEVector2f> areas = List.of(A, B, new QEVector2f(6, 7), new QEVector2f(8, 9));
        camera.setViewport(areas.get(0), areas.get(1));
        camera.setScissorsRect(areas.get(2), areas.get(3));
        Check.equal(areas, List.of(camera.getViewportPosition(), camera.getViewportSize(), camera.getScissorsPosition(),
                camera.getScissorsSize()));
        Check.equal(areas.stream().map(Layers::textOf).toList(),
                List.of("QEViewportPosition", "QEViewportSize", "QEScissorPosition", "QEScissorSize").stream()
                        .map(Layers.valuesOf(camera)::get).toList());

        QELayerText text = new QELayerText();
        text.setShadow(B, COLOR, 6, 0.5f);
        Check.equal(List.of(B, COLOR, 6f, 0.5f, 0x800000FF), List.of(text.getShadowOffset(), text.getShadowColor(),
                text.getShadowRadius(), text.getShadowThickness(), text.getSelectionBackgroundColor()));

        RectF bounds = new RectF(10, 20, 110, 70);
        for (QELayer layer : List.of(new QELayerCanvas(bounds), new QELayerText(bounds))) {
            Check.equal(List.of(new QEVector2f(10, 20), new QEVector2f(100, 50)), List.of(layer.getPosition(), layer.getSize()));
        }
    }

    static void refuseBadInputAndChangeNothing() {
        try (Screen screen = new Screen(32, 16)) {
            QELayerImage image = Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED);
            QELayerCanvas canvas = new QELayerCanvas(new RectF(0, 8, 8, 16));
            canvas.setRedrawListener(new QELayerCanvasRedrawListener() {
                @Override
                public void onDraw(QELayer parent, Canvas target) {
                    target.drawColor(Kit.GREEN);
                }
            });
            QELayerText text = new QELayerText(new RectF(8, 0, 32, 16));
            text.setText("Hi");
            QELayerSkeleton skeleton = new QELayerSkeleton();
            skeleton.setSkeleton(new QEBone(0, "hip"));
            List.of(canvas, text, skeleton).forEach(screen.root::addL);
            QELayerCamera camera = new QELayerCamera();
            QERenderTarget target = new QERenderTargetToTexture();
            camera.setRenderTarget(target);
            Bitmap recycled = Kit.bitmap(2, 2);
            recycled.recycle();
            Bitmap damaged = LayerPictures.withChunk(2, 2, Arrays.copyOf(new byte[] {1, 2, 2}, 40));
            java.util.function.Supplier<Object> state = () -> List.of(stateOf(image, IMAGE), stateOf(canvas, CANVAS),
                    stateOf(text, TEXT), stateOf(camera, CAMERA), camera.getRenderTarget().getHandle(),
                    skeleton.getSkeleton().getName());
            Object before = state.get();
            int[] picture = screen.draw();

            BiConsumer<String, Runnable> isNull = (message, action) -> Check.fails(NullPointerException.class, message, action);
            isNull.accept("Object is null", () -> new QELayerCanvas(null));
            isNull.accept("Object is null", () -> new QELayerText(null));
            isNull.accept("Object is null", () -> canvas.invalidate(null));
            isNull.accept("Object is null", () -> image.setContentRect(null));
            isNull.accept("Array is null", () -> canvas.setCanvasScale(null));
            isNull.accept("Array is null", () -> text.setShadow(null, COLOR, 1, 1));
            isNull.accept("Array is null", () -> camera.setViewport(A, null));
            isNull.accept("Array is null", () -> camera.setScissorsRect(A, null));
            isNull.accept("Array is null", () -> camera.setProjection(null));
            isNull.accept("Array is null", () -> camera.getRay(null));
            isNull.accept("null string", () -> text.setText(null));
            isNull.accept("null string", () -> camera.setTechnicName(null));
            isNull.accept("Qenx::RenderTarget const & reference is null", () -> camera.setRenderTarget(null));
            isNull.accept("Qenx::Bone const & reference is null", () -> skeleton.setSkeleton(null));
            isNull.accept("Qenx::Bone const & reference is null", () -> new QEBoneParamsChangeListenerBase().onBoneParamsChanged(0));

            Kit.refused("Object is null", () -> canvas.setFormat(null));
            Kit.refused("Unsupported bitmap format", () -> canvas.setFormat(Bitmap.Config.ALPHA_8));
            Kit.refused("Widget scaled size (canvasScale * size) must be greater or equal 0.0f",
                    () -> canvas.setCanvasScale(new QEVector2f(2, -1)));
            Kit.refused("Rectangle width and height must be > 0", () -> canvas.invalidate(new RectF(4, 2, 4, 6)));
            Kit.refused("Rectangle width and height must be > 0", () -> canvas.invalidate(new RectF(6, 2, 4, 6)));
            Kit.refused("Bitmap was freed.", () -> image.setBitmap(recycled, true));
            Kit.refused("nine patch data is absent", () -> image.setBitmap(damaged, true));
            Kit.refused("setShadow: Invalid shadow radius.", () -> text.setShadow(A, COLOR, 30, 0.5f));
            Kit.refused("setShadow: Invalid thickness.", () -> text.setShadow(A, COLOR, 5, -0.5f));
            Kit.refused("The radius should be in the range [0; 25].", () -> text.setShadowRadius(Math.nextUp(25f)));
            Kit.refused("The thickness should be in the range [0; 1].", () -> text.setShadowThickness(Float.NaN));

            Check.equal(before, state.get());
            screen.expect(picture, screen.draw(), 0);
            Check.that(!damaged.isRecycled(), "a refused bitmap is still its owner's");
        }
    }
}
