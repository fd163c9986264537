import static com.corvane.android.sdk.zel.render.QETextureProperty.*;

import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import java.util.function.*;
import testing.Check;
import testing.Screen;

/** Gives absurd sizes to whatever has pixels. Each is refused or left out of the frame, and the surface draws on. */
final class Sizes {
    private static final int SIDE = 8;
    private static final int MOST_LEVELS = 512;
    private static final float[][] ABSURD = {{Integer.MAX_VALUE, Integer.MIN_VALUE}, {1, 1 << 20}, {16_000, 16_000},
        {Float.MAX_VALUE, Float.POSITIVE_INFINITY}, {Float.NaN, -16_000}, {43, 0}};

    private interface Use {
        void give(Screen screen, float width, float height);
    }

    private static Map<String, Use> uses() {
        Map<String, Use> uses = new LinkedHashMap<>();
        uses.put("a target's texture", (screen, width, height) -> addTarget(screen, width, height).attachTexture2D(0,
                new QETexture2DAttachmentProperty(true, INTERNAL_FORMAT_RGBA, DATA_FORMAT_RGBA, DATA_TYPE_UNSIGNED_BYTE,
                        TEXTURE_FILTER_LINEAR_MIPMAP_LINEAR, TEXTURE_FILTER_LINEAR, TEXTURE_WRAP_REPEAT, TEXTURE_WRAP_REPEAT), 0));
        uses.put("a target's buffers", (screen, width, height) -> {
            QERenderTarget target = addTarget(screen, width, height);
            target.attachRenderBuffer(QERenderTarget.ATTACHMENT_POINT_DEPTH, new QERenderBuffer(INTERNAL_FORMAT_DEPTH_24));
            target.attachRenderBuffer(QERenderTarget.ATTACHMENT_POINT_STENCIL, new QERenderBuffer(INTERNAL_FORMAT_DEPTH_24_STENCIL_8));
        });
        uses.put("viewport and scissors", (screen, width, height) -> {
            QEVector2f size = new QEVector2f(width, height);
            for (QEVector2f position : List.of(new QEVector2f(), size, new QEVector2f(-width, -height))) {
                QELayerCamera camera = addCamera(screen);
                camera.setViewport(position, size);
                camera.setScissorsRect(position, size);
                camera.setScissors(true);
            }
        });
        uses.put("a surface", (screen, width, height) -> screen.surface.setSize(new QEVector2f(width, height)));
        uses.put("a window", (screen, width, height) -> screen.window.setSize((int) width, (int) height));
        uses.put("an off-screen surface", (screen, width, height) -> {
            QESurfaceConfiguration configuration = Screen.configuration(false);
            QESurface surface = new QESurface(new QEVector2f(width, height), configuration);
            try {
                Screen.context().attachToSurface(surface, screen.surface, (int) width, (int) height, configuration);
                surface.setSize(surface.getSize());
                Screen.waitUntilDrawn(surface);
                surface.setSize(new QEVector2f(SIDE, SIDE));
                addImage(surface.getRoot());
                surface.makeScreenShot();
                addImage(surface.getRoot());
                Screen.waitUntilDrawn(surface);
            } finally {
                surface.delete();
            }
        });
        uses.put("a canvas", (screen, width, height) -> {
            QELayerCanvas layer = new QELayerCanvas(new RectF(0, 0, width, height));
            layer.setRedrawListener(new QELayerCanvasRedrawListener() {
                @Override
                public void onDraw(QELayer drawn, Canvas canvas) {}
            });
            screen.root.addL(layer);
        });
        uses.put("an indicator", (screen, width, height) -> screen.surface.setFpsIndicator(new QEFpsIndicator(new RectF(0, 0, width, height), 1) {
            @Override
            public void onDraw(Bitmap bitmap) {}
        }));
        uses.put("a texture", (screen, width, height) -> addImage(screen.root).setTexture(new QEBitmapTexture2DProperty((int) width, (int) height)));
        uses.put("a shared texture", (screen, width, height) ->
                addImage(screen.root).setTexture(new QESharedTextureProperty((int) width, (int) height, Bitmap.Config.ARGB_8888)));
        uses.put("an atlas", (screen, width, height) -> addImage(screen.root).setTexture(new QETextureAtlas((int) width, (int) height).getTexture()));
        uses.put("a thin bitmap", (screen, width, height) -> {
            QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(1, 1);
            texture.setMinFilter(TEXTURE_FILTER_LINEAR_MIPMAP_LINEAR);
            texture.setBitmap(Bitmap.createBitmap((int) Math.min(width, 1 << 22), 1, Bitmap.Config.ALPHA_8), false);
            addImage(screen.root).setTexture(texture);
        });
        return uses;
    }

    static void areRefusedOrLeftOut() throws Exception {
        Watchdog.guard(watchdog -> {
            uses().forEach((name, use) -> {
                try (Screen screen = new Screen(SIDE, SIDE)) {
                    for (float[] size : ABSURD) {
                        watchdog.note(name + " of " + Arrays.toString(size));
                        Run.survive(() -> use.give(screen, size[0], size[1]));
                        screen.draw();
                        screen.draw(); // a window's new size holds from its second frame on
                        expectDrawingOn(screen);
                    }
                }
            });
        });
    }

    static void ofTreesEndBeforeTheStackDoes() {
        try (Screen screen = new Screen(SIDE, SIDE)) {
            QELayer layers = nest(QELayer::new, QELayer::addL);
            QEWidget widgets = nest(() -> new QEWidget(new QEVector2f(1, 1)), QEWidget::addW);
            Check.fails(RuntimeException.class, null, () -> screen.root.addL(layers));
            Check.fails(RuntimeException.class, null, () -> screen.surface.addW(widgets));
            Check.equal(0, screen.surface.getWidgetsCount());
            int[] ids = {0};
            nest(() -> new QEBone(ids[0]++, "bone " + ids[0]), QEBone::addBone);

            QELayer last = screen.root;
            for (int level = 2; level < MOST_LEVELS; level++) { // the root has a parent of the engine's
                QELayer child = new QELayer();
                last.addL(child);
                last = child;
            }
            QELayer deepest = last;
            Check.fails(RuntimeException.class, null, () -> deepest.addL(new QELayer()));
            screen.draw();
            expectDrawingOn(screen);
        }
    }

    static void ofAnimationGroupsEndBeforeTheStackDoes() {
        Screen.startEngine();
        QEGroupAnimation top = QEAnimationFactory.createGroupAnimation(true);
        QEGroupAnimation last = top;
        for (int level = 2; level < MOST_LEVELS; level++) { // grown from below, where no group sees its parent
            last.addAnimation(QEAnimationFactory.createGroupAnimation(true));
            last = (QEGroupAnimation) last.getAnimation(0);
        }
        QEFloatAnimation fade = QEAnimationFactory.createOpacityAnimation();
        fade.setDuration(1);
        fade.addKeyFrame(0, 1);
        fade.addKeyFrame(1, 0);
        last.addAnimation(fade);

        QEGroupAnimation other = QEAnimationFactory.createGroupAnimation(true);
        Check.fails(RuntimeException.class, null, () -> other.addAnimation(top));
        Check.equal(0, other.getAnimationCount());
        other.addAnimation(fade);
        QEGroupAnimation deepest = last;
        Check.fails(RuntimeException.class, null, () -> deepest.addAnimation(other));
        try (Screen screen = new Screen(SIDE, SIDE)) {
            QELayer layer = new QELayer();
            screen.root.addL(layer);
            layer.addAnimation(top);
            screen.draw();
            expectDrawingOn(screen);
        }
    }

    /** The top of the longest chain that there may be. */
    private static <T> T nest(Supplier<T> make, BiConsumer<T, T> add) {
        T top = make.get();
        for (int level = 1; level < MOST_LEVELS; level++) {
            T parent = make.get();
            add.accept(parent, top);
            top = parent;
        }
        T chain = top;
        Check.fails(RuntimeException.class, null, () -> add.accept(make.get(), chain));
        return top;
    }

    private static void expectDrawingOn(Screen screen) {
        screen.root.removeAllL();
        screen.surface.setFpsIndicator(null);
        screen.window.setSize(SIDE, SIDE);
        screen.surface.setSize(new QEVector2f(SIDE, SIDE));
        screen.draw();
        addImage(screen.root).setColor(0xFF00FF00);
        Check.equal(0xFF00FF00, screen.draw()[SIDE + 1]);
    }

    private static QELayerImage addImage(QELayer parent) {
        QELayerImage image = new QELayerImage();
        image.setSize(SIDE, SIDE);
        parent.addL(image);
        return image;
    }

    private static QELayerCamera addCamera(Screen screen) {
        QELayerCamera camera = new QELayerCamera();
        camera.setClearColorEnabled(true);
        screen.root.addL(camera);
        return camera;
    }

    private static QERenderTarget addTarget(Screen screen, float width, float height) {
        QERenderTarget target = new QERenderTargetToTexture();
        target.setSize((int) width, (int) height);
        addCamera(screen).setRenderTarget(target);
        return target;
    }
}
