import android.graphics.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;
import com.corvane.android.sdk.zel.vi.*;
import java.util.Arrays;
import testing.Screen;

/**
 * One of each kind of change, made on a surface at rest. Other tests ask for a frame after a change, and so do not
 * notice one that forgets to; these only watch the window.
 */
final class ChangesAtRest {
    private final Screen screen;

    private ChangesAtRest(Screen screen) {
        this.screen = screen;
    }

    private void shows(String what, Runnable change) {
        screen.draw();
        long start = System.nanoTime();
        Screen.waitUntil(() -> System.nanoTime() - start > 20_000_000, "the last frames");
        int[] before = Screen.readWindow(screen.window);
        change.run();
        Screen.waitUntil(() -> !Arrays.equals(before, Screen.readWindow(screen.window)), what + " does not show");
    }

    static void reachTheWindow() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(32, 32, Screen.configuration(renderThread))) {
                ChangesAtRest changes = new ChangesAtRest(screen);
                changes.ofTheSurface();
                changes.ofLayers();
                changes.ofPictures();
                changes.ofShapesAndShaders();
            }
        }
    }

    private void ofTheSurface() {
        QESurface surface = screen.surface;
        QELayerCamera camera = surface.getDefaultCamera();
        shows("a clear colour", () -> camera.setClearColor(Kit.BLUE));
        shows("the surface's opacity", () -> surface.setOpacity(0.5f));

        Indicators.Overlay overlay = new Indicators.Overlay();
        shows("a frame-rate indicator", () -> surface.setFpsIndicator(overlay));
        shows("hiding it", () -> surface.setFpsIndicatorVisible(false));
        shows("showing it", () -> surface.setFpsIndicatorVisible(true));
        shows("removing it", () -> surface.setFpsIndicator(null));

        QEWidgetImage widget = new QEWidgetImage(new QEVector2f(8, 8), Kit.GREEN);
        shows("a widget", () -> surface.addW(widget));
        shows("a moved widget", () -> widget.setPosition(9, 9));
        shows("a removed widget", () -> surface.removeW(widget));

        Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED);
        shows("a viewport", () -> camera.setViewport(new QEVector2f(0, 0), new QEVector2f(16, 16)));
        shows("a camera", () -> screen.root.addL(Cameras.lookingAt(0, 0, 8, 8)));
        screen.root.removeAllL();
        surface.setSize(new QEVector2f(31, 31)); // sets the camera up anew
        surface.setSize(new QEVector2f(32, 32));
    }

    private void ofLayers() {
        QELayerImage page = Kit.addRectangle(screen.root, 4, 4, 16, 16, Kit.RED);
        QELayerImage child = Kit.addRectangle(page, 8, 8, 16, 16, Kit.GREEN);
        shows("a new layer", () -> Kit.addRectangle(screen.root, 1, 1, 8, 8, Kit.BLUE));
        shows("the order", page::bringToF);
        shows("a position", () -> page.setPosition(5, 5));
        shows("a size", () -> page.setSize(12, 12));
        shows("a scale", () -> page.setScale(new QEVector2f(0.5f, 0.5f)));
        shows("a rotation", () -> page.setRotationZ(0.5f));
        shows("a transform", () -> page.setLocalTransform(
                new QEMatrix4f(new float[] {1, 0, 0, 2, 0, 1, 0, 2, 0, 0, 1, 0, 0, 0, 0, 1})));
        shows("an opacity", () -> page.setOpacity(0.5f));
        shows("an opacity that is not inherited", () -> child.setInheritOpacity(false));
        shows("clipping", () -> page.setChildrenClipping(true));
        shows("a layer hidden", () -> page.setVisibility(false));
        shows("a layer shown", () -> page.setVisibility(true));
        shows("another mask", () -> child.setVisibilityMask(0));
        shows("a removed layer", () -> screen.root.removeL(page));
        QELayer faded = Kit.addRectangle(screen.root, 0, 0, 16, 16, Kit.RED);
        shows("an animation", () -> faded.addAnimation(Kit.fade(1)));
        screen.root.removeAllL();
    }

    private void ofPictures() {
        QELayerImage image = Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED);
        shows("a colour", () -> image.setColor(0xFFFFFFFF));
        shows("a bitmap", () -> image.setBitmap(painted(Kit.GREEN), true));
        QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(
                QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE, QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE);
        texture.setBitmap(painted(Kit.BLUE), true);
        shows("a texture", () -> image.setTexture(texture));
        shows("its new bitmap", () -> texture.setBitmap(painted(Kit.RED), true));

        int[] paint = {Kit.GREEN};
        QELayerCanvas canvas = new QELayerCanvas(new RectF(8, 0, 16, 8));
        canvas.setRedrawListener(new QELayerCanvasRedrawListener() {
            @Override
            public void onDraw(QELayer layer, Canvas target) {
                target.drawColor(paint[0]);
            }
        });
        shows("a canvas", () -> screen.root.addL(canvas));
        paint[0] = Kit.BLUE;
        shows("a canvas painted again", canvas::invalidate);

        QELayerText text = new QELayerText(new RectF(0, 8, 32, 32));
        screen.root.addL(text);
        shows("a text", () -> text.setText("H"));
        shows("its size", () -> text.setTextSize(20));
        shows("its colour", () -> text.setTextColor(Kit.GREEN));
        shows("its shadow", () -> text.setShadow(new QEVector2f(2, 2), Kit.RED, 1, 1));
        screen.root.removeAllL();
    }

    private static Bitmap painted(int color) {
        Bitmap bitmap = Kit.bitmap(8, 8);
        bitmap.eraseColor(color);
        return bitmap;
    }

    private void ofShapesAndShaders() {
        QELayerImage layer = Kit.addRectangle(screen.root, 0, 0, 16, 16, Kit.RED);
        Generators.Strip generator = new Generators.Strip();
        shows("a generator", () -> layer.setGeometryGenerator(generator));
        generator.right = 0.25f;
        shows("its new shape", generator::invalidate);

        QEFilter filter = new QEFilter();
        QEFilterPass pass = Filters.bluing(1);
        filter.addFilterPass(pass);
        shows("a filter", () -> layer.addFilter(filter));
        shows("its uniform", () -> ((QEFloatProperty) pass.getProperty("amount")).set(0.5f));
        shows("a removed filter", layer::removeAllFilters);

        QEMaterial material = new QEMaterial();
        material.setTechnicName("default");
        QEVectorfProperty color = new QEVectorfProperty(new QEVector4f(0, 1, 0, 1));
        material.setProperty("QEColor", color);
        shows("a material", () -> layer.addMaterial(material));
        shows("its uniform", () -> color.set(new QEVector4f(0, 0, 1, 1)));
        shows("a removed material", () -> layer.removeMaterial(material));
    }
}
