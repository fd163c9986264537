import java.lang.reflect.Method;
import java.util.function.*;
import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Layers {
    private static final String NOT_ALLOWED = "Operation not allowed for this type of layer";
    private static final String NO_POSITION = "Position is bigger than Layers list size";

    /** The values of all its built-in properties. */
    static Map<String, String> valuesOf(QELayer layer) {
        Map<String, String> values = new TreeMap<>();
        for (int i = 0; i < layer.getPropertyCount(); i++) {
            values.put(layer.getPropertyName(i), textOf(layer.getProperty(i)));
        }
        return values;
    }

    static String textOf(Object value) {
        if (value instanceof QEProperty property) {
            for (Method getter : property.getClass().getMethods()) {
                if (getter.getName().matches("get|toFloatArray") && getter.getParameterCount() == 0) {
                    return textOf(call(property, getter.getName()));
                }
            }
            return "";
        }
        return Arrays.deepToString(new Object[] {value instanceof QEFloatValue vector ? vector.getData() : value});
    }

    /** The setter changes this property and no other, and the getter reads it. */
    private static void sets(String property, Object expected, Consumer<QELayer> setter, Function<QELayer, Object> getter) {
        QELayer layer = new QELayer();
        layer.setPosition(7, 7, 7); // so that a z that stays is seen
        layer.setScale(7, 7, 7);
        layer.setPivots(7, 7, 7);
        Map<String, String> values = valuesOf(layer);
        Check.that(!textOf(expected).equals(values.put(property, textOf(expected))), property + " must change");
        setter.accept(layer);
        Check.equal(values, valuesOf(layer));
        Check.equal(expected, getter.apply(layer));
    }

    private static Object call(Object target, String method, Object... arguments) {
        Class<?>[] types = Arrays.stream(arguments).map(a -> a instanceof Float ? float.class : a.getClass()).toArray(Class<?>[]::new);
        try {
            return target.getClass().getMethod(method, types).invoke(target, arguments);
        } catch (ReflectiveOperationException failure) {
            throw new AssertionError(failure);
        }
    }

    static void haveAPropertyForEachSetter() {
        Screen.context();
        Object[][] forms = {{new QEVector2f(2, 3)}, {new QEVector3f(2, 3, 4)}, {2f, 3f}, {2f, 3f, 4f}};
        for (int form = 0; form < forms.length; form++) {
            Object[] arguments = forms[form];
            boolean hasZ = form % 2 == 1;
            for (String name : List.of("Position", "Scale", "PositionPivot", "RotationPivot", "ScalePivot")) {
                QEVector3f expected = new QEVector3f(2, 3, hasZ ? 4 : name.equals("Scale") ? 1 : 0);
                sets("QE" + name, expected, layer -> call(layer, "set" + name, arguments), layer -> {
                    Check.equal(new QEVector2f(2, 3), call(layer, "get" + name));
                    return call(layer, "get" + name + "3f");
                });
            }
            QELayer layer = new QELayer();
            call(layer, "setPivots", arguments);
            Check.equal(Collections.nCopies(3, new QEVector3f(2, 3, hasZ ? 4 : 0)),
                    List.of(layer.getPositionPivot3f(), layer.getRotationPivot3f(), layer.getScalePivot3f()));
            Check.equal(textOf(new QEVector2f(2, 3)), valuesOf(layer).get("QETextureScalePivot"));
        }

        QEVector2f size = new QEVector2f(5, 6);
        QEQuaternion rotation = new QEQuaternion(1, 2, 3, 4);
        QEMatrix4f matrix = new QEMatrix4f(new float[] {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16});
        sets("QESize", size, layer -> layer.setSize(size), QELayer::getSize);
        sets("QESize", size, layer -> layer.setSize(5, 6), QELayer::getSize);
        sets("QERotation", rotation, layer -> layer.setRotation(rotation), QELayer::getRotation);
        sets("QELocalTransform", matrix, layer -> layer.setLocalTransform(matrix), QELayer::getLocalTransform);
        sets("QEOpacity", 0.25f, layer -> layer.setOpacity(0.25f), QELayer::getOpacity);
        sets("QEInheritOpacity", false, layer -> layer.setInheritOpacity(false), QELayer::isInheritOpacity);
        sets("QEVisibility", false, layer -> layer.setVisibility(false), QELayer::getVisibility);
        sets("QEClipChildren", true, layer -> layer.setChildrenClipping(true), QELayer::isChildrenClippingEnabled);
        sets("QECameraVisibilityMask", 0x8000000100000002L, layer -> layer.setVisibilityMask(0x8000000100000002L), QELayer::getVisibilityMask);
        sets("QEGeometryGeneratorParam", 0.75f, layer -> layer.setGeometryGeneratorParam(0.75f), QELayer::getGeometryGeneratorParam);

        QELayer layer = new QELayer(new RectF(10, 20, 110, 70));
        Check.equal(List.of(new QEVector2f(10, 20), new QEVector2f(100, 50)), List.of(layer.getPosition(), layer.getSize()));
        for (int hint : new int[] {1, 3, 2, -1}) {
            layer.setTransformationHint(hint);
            Check.equal(hint == 1 || hint == 2 ? hint : 0, layer.getTransformationHint());
        }
        for (int bits = 0; bits < 4; bits++) {
            boolean depth = bits % 2 == 1;
            boolean stencil = bits >= 2;
            layer.setFiltersOptions(depth, stencil);
            layer.setScreenShotOptions(stencil, !depth);
            Check.equal(List.of(depth, stencil, stencil, !depth), List.of(layer.isFiltersAttachDepthBuffer(),
                    layer.isFiltersAttachStencilBuffer(), layer.isScreenShotAttachDepthBuffer(), layer.isScreenShotAttachStencilBuffer()));
        }
    }

    /** Turns a point about one axis. */
    private static float[] turned(float[] p, int axis, float angle) {
        int a = (axis + 1) % 3;
        int b = (axis + 2) % 3;
        float[] result = p.clone();
        result[a] = (float) (p[a] * Math.cos(angle) - p[b] * Math.sin(angle));
        result[b] = (float) (p[a] * Math.sin(angle) + p[b] * Math.cos(angle));
        return result;
    }

    private static void turnsBy(QELayer layer, float x, float y, float z) {
        float[] m = layer.getFullTransform().getData();
        for (int axis = 0; axis < 3; axis++) {
            float[] unit = new float[3];
            unit[axis] = 1;
            Kit.near(turned(turned(turned(unit, 0, x), 1, y), 2, z), m[axis], m[4 + axis], m[8 + axis]);
        }
        Kit.near(new float[] {x, y, z}, layer.getRotation3f().getData());
    }

    static void turnAsThreeMatricesDo() {
        Screen.context();
        QELayer layer = new QELayer();
        layer.setRotation(0.3f, -0.7f, 2.1f);
        turnsBy(layer, 0.3f, -0.7f, 2.1f);
        layer.setRotationX(0.4f);
        turnsBy(layer, 0.4f, 0, 0);
        layer.setRotationY(0.5f);
        turnsBy(layer, 0, 0.5f, 0);
        layer.setRotationZ(-3);
        turnsBy(layer, 0, 0, -3);
    }

    /** Child i is a cross of row i and column i, so the picture shows which of any two is in front. */
    static void stackAsAListDoes() {
        int count = 4;
        try (Screen screen = new Screen(count, count)) {
            QELayer parent = new QELayer();
            screen.root.addL(parent);
            QELayer[] layers = new QELayer[count];
            for (int i = 0; i < count; i++) {
                layers[i] = new QELayer();
                Kit.addRectangle(layers[i], i, 0, 1, count, 0xFF000000 + i);
                Kit.addRectangle(layers[i], 0, i, count, 1, 0xFF000000 + i);
            }
            List<Integer> order = new ArrayList<>();
            BiConsumer<Runnable, String> step = (operation, expected) -> {
                operation.run();
                order.clear();
                expected.chars().forEach(digit -> order.add(digit - '0'));
                int[] picture = new int[count * count];
                Arrays.setAll(picture, i -> {
                    int front = Math.max(order.indexOf(i % count), order.indexOf(i / count));
                    return front < 0 ? 0 : 0xFF000000 + order.get(front);
                });
                Check.that(Arrays.equals(picture, screen.draw()), expected);
            };
            step.accept(() -> Arrays.stream(layers, 0, 3).forEach(parent::addL), "012");
            step.accept(() -> parent.addL(layers[3], 1), "0312");
            step.accept(() -> parent.bringLayerToF(1), "0123");
            step.accept(() -> parent.bringLayerToF(layers[0]), "1230");
            step.accept(layers[2]::bringToF, "1302");
            step.accept(() -> parent.sendLayerToB(2), "0132");
            step.accept(() -> parent.sendLayerToB(layers[2]), "2013");
            step.accept(layers[1]::sendToB, "1203");
            step.accept(() -> parent.swapL(layers[1], layers[0]), "0213");
            step.accept(() -> parent.swapL(1, 3), "0312");
            step.accept(() -> parent.addL(layers[3]), "0123");
            step.accept(() -> parent.removeL(layers[0]), "123");
            step.accept(() -> parent.removeL(1), "13");
            step.accept(layers[1]::delete, "13");
            step.accept(parent::removeAllL, "");
            step.accept(layers[3]::bringToF, "");
        }
    }

    private static float[] edgesOf(RectF rect) {
        return new float[] {rect.left, rect.top, rect.right, rect.bottom};
    }

    private static float[] offsetOf(QEMatrix4f matrix) {
        return new float[] {matrix.getData()[3], matrix.getData()[7]};
    }

    static void areFoundAndMeasured() {
        try (Screen screen = new Screen(64, 64)) {
            QELayer outer = Kit.addRectangle(screen.root, 10, 20, 40, 30, Kit.RED);
            QELayer inner = Kit.addRectangle(outer, 5, 6, 10, 12, Kit.GREEN);
            QELayer other = new QELayer(new RectF(1, 2, 3, 4));
            int id = screen.root.addL(other);
            inner.setName("t\u00e4\uD83D\uDE00");
            other.setName(inner.getName());
            Check.that(screen.root.findLayerByName("t\u00e4\uD83D\uDE00") == inner, "depth first");
            Check.that(screen.root.findLayerById(id) == other && outer.findLayerById(id) == null, "by id");
            Check.that(inner.getParent() == outer && inner.getSurface() == screen.surface && inner.isAddedToSurface(), "its place");

            Kit.near(new float[] {15, 26, 25, 38}, edgesOf(inner.getScreenBounds()));
            Kit.near(new float[] {5, 6, 15, 18}, edgesOf(inner.getParentBounds()));
            Kit.near(new float[] {2, 4}, inner.getLocationInWindow(17, 30).getData());
            Kit.near(new float[] {7, 10}, outer.getLocationInWindow(new QEVector2f(17, 30)).getData());
            Kit.near(new float[] {5, 6}, offsetOf(inner.getRelativeTransform(outer)));
            Kit.near(new float[] {15, 26}, offsetOf(inner.getRelativeTransform(null)));
            Kit.near(new float[] {9, 18}, offsetOf(inner.getRelativeToAnotherParentTransform(other)));
            QEVector2f point = new QEVector2f(17, 30);
            Check.that(screen.root.getLayerAtPoint(point) == inner, "the front-most");
            inner.setVisibility(false);
            Check.that(screen.root.getLayerAtPoint(point) == outer, "the one behind a hidden one");

            inner.delete();
            Check.equal(null, screen.root.findLayerByName(other.getName()));
        }
    }

    /** Also once other widgets have taken its address. */
    static void forgetAWidgetThatHasEnded() {
        try (Screen screen = new Screen(8, 8)) {
            for (boolean staysOnShow : new boolean[] {true, false}) {
                QEWidget widget = new QEWidget(new QEVector2f(4, 4));
                if (staysOnShow) {
                    screen.surface.addW(widget);
                }
                QELayer layer = new QELayer();
                QEWidgetDecorator decorator = new QEWidgetDecorator(widget);
                decorator.addL(layer);
                Check.that(layer.getParentWidget() == widget, "its widget");
                decorator.delete();
                widget.delete();
                for (int i = 0; i < 100; i++) {
                    screen.surface.addW(new QEWidget(new QEVector2f(4, 4)));
                }
                Check.equal(null, layer.getParentWidget());
                screen.root.addL(layer);
                Check.that(layer.getParent() == screen.root && layer.getParentWidget() == null, "an ordinary child again");
            }
        }
    }

    static void shareWhatTheyAreDrawnWith() {
        Screen.context();
        QELayer layer = new QELayer();
        int builtIn = layer.getPropertyCount();
        QEFloatProperty first = new QEFloatProperty(1);
        layer.setProperty("first", first);
        layer.setProperty("second", new QEIntProperty(2));
        first.set(3);
        Check.equal(3f, ((QEFloatProperty) layer.getProperty("first")).get());
        layer.removeProperty("QEOpacity");
        layer.removeProperty(builtIn);
        Check.equal(List.of(builtIn + 1, "second"), List.of(layer.getPropertyCount(), layer.getPropertyName(builtIn)));
        layer.removeProperty("second");
        Check.equal(null, layer.getProperty("second"));

        QEShaderProgramProperty program = new QEShaderProgramProperty(new QEStringShaderProperty(0, "a"), new QEStringShaderProperty(1, "b"));
        layer.setProgramProperty(program);
        Check.equal(program.getHandle(), layer.getProgramProperty().getHandle());
        layer.setProgramProperty(null);
        Check.equal(null, layer.getProgramProperty());

        List<QEMaterial> materials = List.of(new QEMaterial(), new QEMaterial(), new QEMaterial());
        materials.forEach(layer::addMaterial);
        layer.removeMaterial(3);
        layer.removeMaterial(materials.get(1));
        layer.removeMaterial(0);
        Check.equal(List.of(1, materials.get(2).getId()), List.of(layer.getMaterialsCount(), layer.getMaterial(0).getId()));
        layer.removeAllMaterials();
        Check.equal(0, layer.getMaterialsCount());
    }

    static void refuseBadInputAndChangeNothing() {
        try (Screen screen = new Screen(8, 8)) {
            QESurface surface = screen.surface;
            QELayer root = screen.root;
            QELayer layer = Kit.addRectangle(root, 0, 0, 4, 4, Kit.RED);
            QELayer child = Kit.addRectangle(layer, 1, 1, 2, 2, Kit.GREEN);
            QELayer stranger = new QELayer();
            QELayer deleted = new QELayer();
            deleted.delete();
            Bitmap bitmap = Kit.bitmap(4, 4);
            QERay ray = Kit.rayAt(1, 1);
            int[] before = screen.draw();

            BiConsumer<String, Runnable> isNull = (text, action) -> Check.fails(NullPointerException.class, text, action);
            isNull.accept("Object is null", () -> deleted.setOpacity(1));
            isNull.accept("Object is null", () -> new QELayer(null));
            isNull.accept("Object is null", () -> new QESurface(new QEVector2f(1, 1), null));
            isNull.accept("Object is null", () -> layer.traceRay(null, new QETraceRayListenerBase()));
            isNull.accept("Array is null", () -> layer.setPosition((QEVector3f) null));
            isNull.accept("null string", () -> layer.setName(null));
            isNull.accept("parameter Rect is null", () -> layer.makeScreenShot(null, (Rect) null));
            isNull.accept("Qenx::VILayer const & reference is null", () -> layer.addL(null));
            isNull.accept("Qenx::VILayer const & reference is null", () -> layer.removeL(deleted));
            isNull.accept("Qenx::Property const & reference is null", () -> layer.setProperty("a", null));
            isNull.accept("Qenx::Material const & reference is null", () -> layer.addMaterial(null));
            isNull.accept("Qenx::Filter const & reference is null", () -> layer.addFilter(null));
            isNull.accept("Qenx::Animation const & reference is null", () -> layer.addAnimation(null));
            isNull.accept("Qenx::FilterPass const & reference is null", () -> layer.addAnimation(null, Kit.fade(1)));
            isNull.accept("Qenx::TraceRayListener & reference is null", () -> surface.traceRay(ray, null));
            isNull.accept("Qenx::AsyncPickListener & reference is null", () -> layer.asyncTraceRay(ray, null));
            isNull.accept("Qenx::SurfaceChangesDrawnListener & reference is null", () -> surface.addChangesDrawnListener(null));
            isNull.accept("Qenx::BackgroundPropertyListenerBase & reference is null", () -> surface.enqueueTexture(bitmap, true, null, 0));
            isNull.accept("Qenx::AsyncScreenshotPropertyListener & reference is null",
                    () -> layer.makeScreenShot((QEScreenshotPropertyListenerBase) null));
            isNull.accept("Qenx::AsyncScreenshotGraphicBufferListener & reference is null",
                    () -> surface.makeScreenShot(bitmap, (QEGraphicBufferScreenshotListenerBase) null));
            isNull.accept("Qenx::Property & reference is null", () -> new QEScreenshotPropertyListenerBase().onCompleted(0));
            isNull.accept("std::vector< Qenx::VILayer * > const & reference is null", () -> new QEAsyncPickListenerBase().onCompleted(null));

            Kit.refused(NOT_ALLOWED, () -> new QELayerCamera().addL(child));
            Kit.refused(NOT_ALLOWED, () -> new QELayerCamera().sendLayerToB(child));
            Kit.refused(NOT_ALLOWED, () -> stranger.addL(root));
            Kit.refused(NOT_ALLOWED, () -> root.removeL(surface.getDefaultCamera()));
            Kit.refused("First Layer layer is not in the list", () -> layer.swapL(root, child));
            Kit.refused("Impossible to insert layer itself to itself", () -> child.addL(layer));
            Kit.refused("Layer position is out of range", () -> root.addL(child, -1));
            Kit.refused("Layer is not child", () -> layer.bringLayerToF(stranger));
            Kit.refused("Layer is not in the list", () -> root.removeL(child));
            Kit.refused(NO_POSITION, () -> layer.removeL(1));
            Kit.refused(NO_POSITION, () -> layer.swapL(0, -1));
            Kit.refused("requested parent was not found", () -> child.getRelativeTransform(stranger));
            Kit.refused("Replacing default QEOpacity property", () -> layer.setProperty("QEOpacity", new QEIntProperty(0)));
            Kit.refused("Property index is out of range", () -> layer.getProperty(-1));
            Kit.refused("Can not get material, index is out of range", () -> layer.getMaterial(0));
            Kit.refused("Can not get filter, index is out of range", () -> layer.getFilter(0));
            Kit.refused("parameter bitmap is null", () -> layer.makeScreenShot((Bitmap) null));
            Kit.refused("Your buffer space  and format", () -> layer.makeScreenShot(Bitmap.createBitmap(4, 4, Bitmap.Config.RGB_565)));
            Kit.refused("Can not capture layer, there is no glue logic in this layer.", stranger::makeScreenShot);
            Kit.refused("There is no glue logic in this layer.", () -> stranger.traceRay(ray, new QETraceRayListenerBase()));
            Kit.refused("Seems that You've hadn't set additional threads",
                    () -> surface.enqueueTexture(bitmap, true, new QEBackgroundPropertyListenerBase(), 0));
            surface.pushQueue();

            Check.that(!bitmap.isRecycled() && child.getParent() == layer, "as before");
            screen.expect(before, screen.draw(), 0);
        }
    }
}
