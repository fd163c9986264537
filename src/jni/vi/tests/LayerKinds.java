import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.reflect.Method;
import java.util.*;
import java.util.concurrent.atomic.AtomicReference;
import testing.Check;
import testing.Screen;

final class LayerKinds {
    private static Method method(QELayer layer, String pattern) {
        return Arrays.stream(layer.getClass().getMethods()).filter(m -> m.getName().matches(pattern)).findFirst().orElseThrow();
    }

    /** Names and values in turn. Each setter changes what its getter answers, and no other answer. */
    private static void sets(QELayer layer, Object... table) throws ReflectiveOperationException {
        java.util.function.IntFunction<Method> getter = i -> method(layer, "(get|is)" + table[i] + "(Enabled)?");
        Object[] expected = table.clone();
        for (int i = 0; i < table.length; i += 2) {
            expected[i + 1] = getter.apply(i).invoke(layer);
        }
        for (int i = 0; i < table.length; i += 2) {
            Check.that(!table[i + 1].equals(expected[i + 1]), table[i] + " must change");
            expected[i + 1] = table[i + 1];
            method(layer, "(set|enable)" + table[i]).invoke(layer, table[i + 1]);
            for (int j = 0; j < table.length; j += 2) {
                Check.equal(Arrays.asList(table[j], expected[j + 1]), List.of(table[j], getter.apply(j).invoke(layer)));
            }
        }
    }

    static void keepEachSettingApart() throws ReflectiveOperationException {
        Screen.context();
        QEVector2f a = new QEVector2f(2, 3);
        QEVector2f b = new QEVector2f(4, 5);
        sets(new QELayerImage(), "Color", 0x80123456, "BlendMode", QELayerImage.BLEND_ADD, "AlphaBlendingEnabled", false,
                "PreMultipliedRGBAEnabled", true, "ContentRectPivot", a, "ContentRectScale", b);
        sets(new QELayerCanvas(), "Format", Bitmap.Config.RGB_565, "CanvasScale", a, "ContentRectScale", b);
        sets(new QELayerText(), "Text", "Hi", "TextSize", 7f, "TextColor", 1, "MaxLinesCount", -1, "TextGravity", 15,
                "SelectionTextColor", 2, "ShadowRadius", 25f, "ShadowThickness", 1f, "ShadowColor", 3, "ShadowOffset", a);
        QELayerCamera camera = new QELayerCamera();
        camera.setZNear(3);
        camera.setZFar(40);
        camera.setFovY(0.5f);
        camera.setAspect(2);
        // These are read back from the projection, and so are rounded.
        Kit.near(new float[] {3, 40, 0.5f, 2}, camera.getZNear(), camera.getZFar(), camera.getFovY(), camera.getAspect());
        sets(camera, "ClearColor", 0x80123456, "ClearDepth", false,
                "ClearStencil", false, "ClearStencilValue", 5, "ClearColorPremultiply", false, "Scissors", true,
                "FrustumCulling", true, "Priority", -1, "SurfaceAlphaApplyMode", 2, "TechnicName", "other");
        camera.setViewport(a, b);
        camera.setScissorsRect(b, a);
        Check.equal(List.of(a, b, b, a), List.of(camera.getViewportPosition(), camera.getViewportSize(),
                camera.getScissorsPosition(), camera.getScissorsSize()));
        Check.equal(null, camera.getRenderTarget());
    }

    static void patchACanvasAsIfItWereRedrawnWhole() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(16, 16, Screen.configuration(renderThread))) {
                Paint paint = new Paint();
                paint.setColor(Kit.RED);
                Set<QELayer> parents = new HashSet<>();
                QELayerCanvasRedrawListener listener = new QELayerCanvasRedrawListener() {
                    @Override
                    public void onDraw(QELayer parent, Canvas canvas) {
                        parents.add(parent);
                        canvas.drawColor(Kit.BLUE);
                        canvas.drawRect(8, 6, 12, 10, paint);
                    }
                };
                QELayerCanvas layer = new QELayerCanvas(new RectF(0, 0, 16, 16));
                layer.setRedrawListener(listener);
                screen.root.addL(layer);
                Check.equal(Kit.RED, screen.draw()[7 * 16 + 9]);
                Check.equal(Set.of(screen.root), parents);

                paint.setColor(Kit.GREEN);
                layer.invalidate(new RectF(6, 4, 10, 12));
                int[] half = screen.draw();
                Check.equal(List.of(Kit.GREEN, Kit.RED), List.of(half[7 * 16 + 9], half[7 * 16 + 11]));
                layer.invalidate(new RectF(10, 5, 14, 11));
                int[] patched = screen.draw();
                layer.invalidate();
                screen.expect(patched, screen.draw(), 0);

                listener.delete();
                layer.invalidate(new RectF(6, 4, 10, 12));
                screen.expect(patched, screen.draw(), 0);
            }
        }
    }

    static void changeBoneListenersDuringAnAnimation() {
        try (Screen screen = new Screen(8, 8)) {
            QELayerSkeleton layer = new QELayerSkeleton();
            Check.equal(null, layer.getSkeleton());
            layer.setSkeleton(new QEBone(0, "hip"));
            screen.root.addL(layer);
            QEClipBoneParams clip = new QEClipBoneParams("walk", 1_000_000);
            clip.addKeyFrame(0, new QEBoneParams(1));
            clip.addKeyFrame(1, new QEBoneParams(1));
            clip.complete();
            layer.addAnimation(QEAnimationFactory.createSkeletalAnimation(clip));
            Thread ui = Thread.currentThread();
            for (int round = 0; round < 10; round++) {
                AtomicReference<QEBone> lent = new AtomicReference<>();
                QEBoneParamsChangeListener listener = new QEBoneParamsChangeListener() {
                    @Override
                    public void onBoneParamsChanged(QEBone root) {
                        if (root.getName().equals("hip") && Thread.currentThread() != ui) {
                            lent.set(root);
                        }
                    }
                };
                layer.setBoneParamsChangeListener(listener);
                Screen.waitUntil(() -> lent.get() != null, "a pose on the render thread");
                if (round % 2 == 0) {
                    layer.setBoneParamsChangeListener(null);
                }
                listener.delete();
                Check.equal(0L, QEBone.getCPtr(lent.get()));
            }
        }
    }
}
