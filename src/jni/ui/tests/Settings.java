import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import com.corvane.android.sdk.zel.within.QEWithin;
import java.util.*;
import java.util.function.*;
import testing.Check;
import testing.Screen;

final class Settings {
    /** The public method of this name that takes the arguments. */
    static Object call(Object target, String name, Object... arguments) {
        for (java.lang.reflect.Method method : target.getClass().getMethods()) {
            try {
                if (method.getName().equals(name)) {
                    return method.invoke(target, arguments);
                }
            } catch (IllegalArgumentException anotherForm) {
                continue;
            } catch (ReflectiveOperationException failure) {
                throw new AssertionError(failure);
            }
        }
        throw new AssertionError("no " + name);
    }

    private static String textOf(Object value) {
        if (value instanceof QEProperty property) {
            return Arrays.stream(property.getClass().getMethods())
                    .filter(getter -> getter.getName().matches("get|toFloatArray") && getter.getParameterCount() == 0)
                    .map(getter -> textOf(call(property, getter.getName()))).findAny().orElse("");
        }
        return value instanceof RectF r ? List.of(r.left, r.top, r.right, r.bottom).toString()
                : Arrays.deepToString(new Object[] {value});
    }

    private static Map<String, String> valuesOf(QEWidget widget) {
        QEWidgetDecorator decorator = new QEWidgetDecorator(widget);
        Map<String, String> values = new TreeMap<>();
        for (int i = 0; i < decorator.getPropertyCount(); i++) {
            values.put(decorator.getPropertyName(i), textOf(decorator.getProperty(i)));
        }
        return values;
    }

    /** The setter changes these properties and no other, and the getter then reads the expected value. */
    private static void sets(QEWidget widget, String properties, String getter, Object expected, String setter, Object... arguments) {
        widget.setPosition(7, 7, 7); // so that a z that stays is seen
        widget.setScale(7, 7, 7);
        widget.setPivots(7, 7, 7);
        Map<String, String> before = valuesOf(widget);
        call(widget, setter, arguments.length > 0 ? arguments : new Object[] {expected});
        Map<String, String> changed = valuesOf(widget);
        changed.entrySet().removeAll(before.entrySet());
        Check.equal(List.of(setter, properties, textOf(expected)),
                List.of(setter, String.join(" ", changed.keySet()), textOf(call(widget, getter))));
    }

    private static void sets(QEWidget widget, String property, String name, Object value) {
        sets(widget, property, (value instanceof Boolean ? "is" : "get") + name, value, "set" + name);
    }

    static void reachTheirOwnProperties() {
        Screen.context();
        QEWidget widget = new QEWidget(Kit.SIZE);
        for (String name : List.of("Position", "Scale", "PositionPivot", "RotationPivot", "ScalePivot", "Pivots")) {
            boolean all = name.equals("Pivots");
            String properties = all ? "QEPositionPivot QERotationPivot QEScalePivot" : "QE" + name;
            String getter = "get" + (all ? "ScalePivot" : name);
            QEVector3f flat = new QEVector3f(1, 2, name.equals("Scale") ? 1 : 0);
            QEWidget image = new QEWidgetImage(Kit.SIZE, Kit.RED); // it has a pivot for its content too
            sets(image, properties, getter + "3f", flat, "set" + name, 1f, 2f);
            sets(image, properties, getter + "3f", flat, "set" + name, new QEVector2f(1, 2));
            sets(image, properties, getter + "3f", new QEVector3f(1, 2, 3), "set" + name, 1f, 2f, 3f);
            sets(image, properties, getter, new QEVector2f(1, 2), "set" + name, new QEVector3f(1, 2, 3));
        }
        float sine = (float) Math.sin(0.5);
        float cosine = (float) Math.cos(0.5);
        sets(widget, "QERotation", "getRotation", new QEQuaternion(sine, 0, 0, cosine), "setRotationX", 1f);
        sets(widget, "QERotation", "getRotation", new QEQuaternion(0, sine, 0, cosine), "setRotationY", 1f);
        sets(widget, "QERotation", "getRotation", new QEQuaternion(0, 0, sine, cosine), "setRotationZ", 1f);
        widget.setRotation(0.3f, -0.7f, 1.1f);
        float[] angles = widget.getRotation3f().getData();
        Check.that(Math.abs(angles[0] - 0.3) + Math.abs(angles[1] + 0.7) + Math.abs(angles[2] - 1.1) < 1e-4, "the angles");
        sets(widget, "QESize", "getSize", new QEVector2f(0, 5), "setSize", -1f, 5f);
        sets(widget, "QEOpacity", "Opacity", 0.25f);
        sets(widget, "QEInheritOpacity", "InheritOpacity", !widget.isInheritOpacity());
        sets(widget, "QEClipChildren", "isChildrenClippingEnabled", true, "setChildrenClipping");
        sets(widget, "QELocalTransform", "LocalTransform", new QEMatrix4f(new float[16]));
        sets(widget, "QECameraVisibilityMask", "VisibilityMask", 1L << 40);
        sets(widget, "", "TransformationHint", QELayer.HINT_PIXEL_ALIGN);
        sets(widget, "", "TouchFocusable", true);
        sets(widget, "", "Name", "a name");
        sets(widget, "", "isFiltersAttachDepthBuffer", false, "setFiltersOptions", false, true);
        widget.setVisibility(QEWidget.GONE);
        Check.equal(List.of(2, false), List.of(widget.getVisibility(), widget.isVisible()));

        QEWidget image = new QEWidgetImage(Kit.SIZE, Kit.RED);
        sets(image, "QEColor", "Color", 0x80123456);
        sets(image, "QEBlendMode", "BlendMode", 1);
        sets(image, "QEPremultiplied", "PreMultipliedRGBAEnabled", true);
        sets(image, "QEAlphaBlendEnabled", "AlphaBlendingEnabled", false);
        for (QEWidget kind : List.of(image, new QEWidgetCanvas(Kit.SIZE, Kit.ARGB), new QEWidgetSurface(Kit.SIZE, new Kit.Renderer()))) {
            Check.equal(Kit.SIZE, kind.getSize());
            sets(kind, "QETextureRect", "ContentRect", new RectF(0.1f, 0.2f, 0.3f, 0.4f));
            sets(kind, "QETextureScalePivot", "ContentRectPivot", new QEVector2f(0.6f, 0.7f));
            sets(kind, "QETextureScale", "ContentRectScale", new QEVector2f(2, 3));
        }
    }

    static void ofADecoratorOutliveTheWidget() {
        Screen.context();
        QEWidget widget = new QEWidget(Kit.SIZE);
        QEWidgetDecorator decorator = new QEWidgetDecorator(widget);
        widget.delete();
        int builtIn = decorator.getPropertyCount();
        decorator.setProperty("first", new QEFloatProperty(3));
        decorator.setProperty("second", new QEFloatProperty(4));
        decorator.removeProperty(builtIn);
        Check.equal(List.of(builtIn + 1, 4f), List.of(decorator.getPropertyCount(), ((QEFloatProperty) decorator.getProperty("second")).get()));
        decorator.removeProperty("second");
        Check.equal(null, decorator.getProperty("second"));

        List<QEMaterial> materials = List.of(new QEMaterial(), new QEMaterial(), new QEMaterial());
        materials.forEach(decorator::addMaterial);
        decorator.removeMaterial(materials.get(1));
        decorator.removeMaterial(0);
        Check.equal(List.of(1, materials.get(2).getHandle()), List.of(decorator.getMaterialsCount(), decorator.getMaterial(0).getHandle()));
        decorator.setGeometryGeneratorParam(5);
        Check.equal(5f, decorator.getGeometryGeneratorParam());

        QELayer outer = new QELayer();
        QELayer inner = new QELayer();
        int id = outer.addL(inner);
        decorator.addL(outer);
        Check.that(decorator.findLayerById(id) == inner && outer.getParentWidget() == null, "found in depth");
    }

    static void ofASurfaceOrderItsWidgets() {
        try (Screen screen = new Screen(16, 8)) {
            QEWidget first = Kit.add(screen, new QEWidget(Kit.SIZE));
            QEWidget second = new QEWidget(Kit.SIZE);
            BiConsumer<QEWidget, Runnable> fronts = (expected, change) -> {
                change.run();
                Check.that(screen.surface.getWidgetAtPoint(new QEVector2f(1, 1)) == expected, "the front");
            };
            fronts.accept(first, () -> screen.surface.addW(second, 0));
            fronts.accept(second, () -> screen.surface.bringWToF(second));
            fronts.accept(first, () -> screen.surface.sendWToB(second));
            fronts.accept(second, second::bringToF);
            fronts.accept(first, second::sendToB);
            fronts.accept(second, () -> screen.surface.removeW(first));
            Check.that(first.getSurface() == screen.surface && !first.isAddedToSurface(), "it remembers its surface");
            fronts.accept(null, second::delete);
        }
    }

    /** All lie on each other and have one name, so the searches give the front-most child and the back-most layer. */
    static void ofChildrenAndOwnLayersAgreeWithLists() {
        try (Screen screen = new Screen(16, 8)) {
            QEWidget parent = Kit.add(screen, new QEWidget(Kit.SIZE));
            QEWidgetDecorator decorator = new QEWidgetDecorator(parent);
            List<QEWidget> children = new ArrayList<>();
            List<QELayer> layers = new ArrayList<>();
            Random random = new Random(1);
            for (int step = 0; step < 600; step++) {
                QELayer layer = new QELayer();
                layer.setName("own");
                change(random, children, new QEWidget(Kit.SIZE), parent, "W");
                change(random, layers, layer, decorator, "L");
                Check.that(parent.getWidgetAtPoint(new QEVector2f(1, 1))
                        == (children.isEmpty() ? parent : children.get(children.size() - 1)), "the front at " + step);
                Check.that(decorator.findLayerByName("own") == (layers.isEmpty() ? null : layers.get(0)), "the back at " + step);
                Check.equal(layers.size(), QEWithin.getLayersCount(parent));
                layers.forEach(own -> Check.that(own.getParentWidget() == parent && own.getParent() == null, "marked"));
            }
        }
    }

    private static <T> void change(Random random, List<T> list, T fresh, Object target, String sort) {
        int index = list.isEmpty() ? 0 : random.nextInt(list.size());
        Object either = list.isEmpty() || random.nextBoolean() ? (Object) index : list.get(index);
        switch (list.size() < 3 ? random.nextInt(2) : random.nextInt(7)) {
            case 0 -> { call(target, "add" + sort, fresh); list.add(fresh); }
            case 1 -> { call(target, "add" + sort, fresh, index); list.add(index, fresh); }
            case 2 -> { call(target, "bring" + sort + "ToF", either); list.add(list.remove(index)); }
            case 3 -> { call(target, "send" + sort + "ToB", either); list.add(0, list.remove(index)); }
            case 4 -> {
                int other = (index + 1) % list.size();
                call(target, "swap" + sort, list.get(index), list.get(other));
                Collections.swap(list, index, other);
            }
            default -> { call(target, "remove" + sort, either); list.remove(index); }
        }
    }

    static void refuseBadInputAndChangeNothing() {
        try (Screen screen = new Screen(16, 8)) {
            QEWidgetCanvas widget = new QEWidgetCanvas(Kit.SIZE, Kit.ARGB);
            QEWidget child = Kit.add(widget, new QEWidget(Kit.SIZE));
            QEWidget stranger = new QEWidget(Kit.SIZE);
            QEWidget deleted = new QEWidget(Kit.SIZE);
            deleted.delete();
            QEWidgetDecorator decorator = new QEWidgetDecorator(widget);
            Map<String, String> before = valuesOf(widget);
            Kit.refused("Object is null", () -> deleted.addW(child));
            Kit.refused("Object is null", () -> child.getRelativeTransform(deleted));
            Kit.refused("Qenx::Widget & reference is null", () -> widget.addW(deleted));
            Kit.refused("Qenx::Widget & reference is null", () -> widget.removeW(null));
            Kit.refused("Qenx::Widget & reference is null", () -> screen.surface.addW(null));
            Kit.refused("Qenx::Widget & reference is null", () -> new QEWidgetDecorator(null));
            Kit.refused("Qenx::Widget const & reference is null", () -> widget.bringWToF(null));
            Kit.refused("Qenx::KeyEvent const & reference is null", () -> widget.onKeyEvent(null));
            Kit.refused("Qenx::SurfaceRenderer & reference is null", () -> new QEWidgetSurface(Kit.SIZE, null));
            Kit.refused("Array is null", () -> widget.setSize(null));
            Kit.refused("null string", () -> new QEKeyEvent(1, 1, 1, null));
            Kit.refused("ZEL Exception: Object is null", () -> widget.setFormat(null));
            Kit.refused("Index is out of bounds", () -> widget.removeW(1));
            Kit.refused("Widget position is out of range", () -> widget.addW(stranger, 2));
            Kit.refused("Impossible to insert widget itself to itself", () -> widget.addW(widget));
            Kit.refused("Widget is not child", () -> widget.sendWToB(stranger));
            Kit.refused("Widget is not child", () -> screen.surface.bringWToF(stranger));
            Kit.refused("requested parent was not found", () -> child.getRelativeTransform(stranger));
            Kit.refused("WidgetLayer isn't attached to any surface", () -> widget.getLocationInWindow(1, 1, false));
            Kit.refused("Operation not allowed for this type of layer", () -> decorator.addL(screen.root));
            Kit.refused("Layer position is out of range", () -> decorator.addL(new QELayer(), 1));
            Kit.refused("Id is bigger than Layers list size", () -> decorator.removeL(0));
            Kit.refused("Layer is not in a list", () -> decorator.removeL(new QELayer()));
            Check.equal(before, valuesOf(widget));
            Check.that(child.getParent() == widget && stranger.getParent() == null && widget.addW(child) == -1, "the tree");
        }
    }
}
