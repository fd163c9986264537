import android.graphics.Bitmap;
import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.awt.*;
import java.awt.image.BufferedImage;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.List;
import java.util.function.Consumer;
import java.util.function.IntBinaryOperator;
import testing.Check;
import testing.Screen;

/**
 * One page with a bit of everything, drawn by the engine and by java.awt. No edge passes through the centre of a pixel,
 * so every pixel is compared.
 */
final class Page {
    private static final int WIDTH = 256;
    private static final int HEIGHT = 192;
    private static final int GROUND = 0xFF203040;
    private static final int WHITE = 0xFFFFFFFF;
    /** Beside the page, where only the second camera looks. */
    private static final int BACKSTAGE = 1000;
    /** Every frame draws these two, so they lie side by side. */
    private static final Rectangle INSET = new Rectangle(140, 80, 40, 32);
    private static final Point FILTERED = new Point(104, 68);

    private static final BufferedImage PHOTO = picture(30, 20, (x, y) -> (255 - 8 * x) << 24 | 8 * x << 16 | 12 * y << 8 | 200);
    private static final BufferedImage TILES = picture(32, 16, (x, y) -> (x / 4 + y / 4) % 2 == 0 ? 0xFFFF8000 : 0xFF00C040 + 4 * x);
    /** Its middle is of one colour well beyond the columns 5 to 7 and the rows 6 to 8, which stretch. */
    private static final BufferedImage FRAME =
            picture(12, 14, (x, y) -> 0xFF000080 | (x < 2 ? 40 : x < 9 ? 140 : 240) << 16 | (y < 3 ? 20 : y < 10 ? 120 : 220) << 8);

    private final Screen screen;
    private final QELayerImage photo;
    private final QELayerImage frame;
    private final Wedge wedge = new Wedge();
    private final QELayerImage filtered;
    private final QELayerImage model;
    private final QELayerImage veil;
    private final QEFpsIndicator overlay = new QEFpsIndicator(new RectF(60, 14, 100, 54), 0.5f) {
        @Override
        public void onDraw(Bitmap bitmap) {
            bitmap.eraseColor(0x80FFFF00);
        }
    };

    /** The triangle below or above the diagonal. */
    private static final class Wedge extends QEGeometryGenerator {
        volatile int isLower = 1;

        @Override
        public QEGeometry generate(float param, QEGeometry current, float height, float width) {
            QEVertexBuffer corners = new QEVertexBuffer(3, QEBuffer.BUFFER_DATA_TYPE_FLOAT, QEBuffer.BUFFER_USAGE_STATIC_DRAW, 3);
            corners.getBuffer().asFloatBuffer().put(new float[] {0, 0, 0, 1, 1, 0, 1 - isLower, isLower, 0});
            QEGeometry geometry = new QEGeometry(QEGeometry.PRIMITIVE_TYPE_TRIANGLE_STRIP);
            geometry.addBuffer("QEPositions", corners);
            return geometry;
        }
    }

    private static BufferedImage picture(int width, int height, IntBinaryOperator colorAt) {
        BufferedImage picture = new BufferedImage(width, height, BufferedImage.TYPE_INT_ARGB);
        for (int i = 0; i < width * height; i++) {
            picture.setRGB(i % width, i / width, colorAt.applyAsInt(i % width, i / width));
        }
        return picture;
    }

    private static QELayerImage addImage(QELayer parent, int x, int y, BufferedImage picture, byte[] chunk) {
        int width = picture.getWidth();
        Bitmap bitmap = LayerPictures.withChunk(width, picture.getHeight(), chunk);
        for (int i = 0; i < width * picture.getHeight(); i++) {
            bitmap.setPixel(i % width, i / width, picture.getRGB(i % width, i / width));
        }
        QELayerImage layer = Kit.addRectangle(parent, x, y, width, picture.getHeight(), WHITE);
        layer.setBitmap(bitmap, true);
        return layer;
    }

    private static QEFilter negative() {
        QEFilterPass pass = new QEFilterPass(true);
        pass.setProgramProperty(new QEShaderProgramProperty(
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_VERTEX,
                        "attribute vec2 QEPositions; uniform mat4 QEWorldViewProjection; varying vec2 at; void main() {"
                                + "at = QEPositions; gl_Position = QEWorldViewProjection * vec4(at, 0.0, 1.0); }"),
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_FRAGMENT,
                        "precision highp float; varying vec2 at; uniform sampler2D QETexture;"
                                + "void main() { gl_FragColor = vec4(1.0 - texture2D(QETexture, at).rgb, 1.0); }")));
        QEFilter filter = new QEFilter();
        filter.addFilterPass(pass);
        return filter;
    }

    private Page(Screen screen) {
        this.screen = screen;
        screen.surface.getDefaultCamera().setClearColor(GROUND);
        ByteBuffer chunk = ByteBuffer.allocate(48).order(ByteOrder.nativeOrder());
        chunk.put(new byte[] {1, 2, 2, 0}).position(32).putInt(5).putInt(7).putInt(6).putInt(8);
        frame = addImage(screen.root, 20, 10, FRAME, chunk.array());
        frame.setSize(60, 30);
        photo = addImage(screen.root, 4, 4, PHOTO, null);

        QELayer clipping = new QELayer(new RectF(110, 10, 142, 26));
        clipping.setChildrenClipping(true);
        clipping.setGeometryGenerator(wedge);
        screen.root.addL(clipping);
        addImage(clipping, 0, 0, TILES, null);

        QELayerImage page = addImage(screen.root, FILTERED.x, FILTERED.y, TILES, null);
        page.addFilter(negative());
        filtered = Kit.addRectangle(page, 2, 3, 8, 5, Kit.RED);

        QELayerCamera camera = Cameras.lookingAt(BACKSTAGE, 0, BACKSTAGE + INSET.width / 2, INSET.height / 2);
        QEVector2f corner = new QEVector2f(INSET.x, HEIGHT - INSET.y - INSET.height);
        QEVector2f size = new QEVector2f(INSET.width, INSET.height);
        camera.setViewport(corner, size);
        camera.setScissorsRect(corner, size);
        camera.setScissors(true);
        camera.setClearColor(WHITE);
        screen.root.addL(camera);
        model = Kit.addRectangle(screen.root, BACKSTAGE + 2, 3, 6, 4, Kit.BLUE);

        veil = Kit.addRectangle(screen.root, 30, 20, 95, 56, Kit.GREEN);
        veil.setOpacity(0.5f);
    }

    private static Rectangle placeOf(QELayer layer) {
        RectF bounds = layer.getParentBounds();
        return new Rectangle((int) bounds.left, (int) bounds.top, (int) (bounds.right - bounds.left), (int) (bounds.bottom - bounds.top));
    }

    private static void fill(Graphics2D g, Shape shape, int color) {
        g.setColor(new Color(color, true));
        g.fill(shape);
    }

    private static void within(Graphics2D g, int x, int y, Consumer<Graphics2D> drawing) {
        Graphics2D moved = (Graphics2D) g.create();
        moved.translate(x, y);
        drawing.accept(moved);
    }

    private static void drawNinePatch(Graphics2D g, Rectangle place) {
        int[] fromX = {0, 5, 7, 12};
        int[] fromY = {0, 6, 8, 14};
        int[] toX = {0, 5, place.width - 5, place.width};
        int[] toY = {0, 6, place.height - 6, place.height};
        for (int cell = 0; cell < 9; cell++) {
            int x = cell % 3;
            int y = cell / 3;
            g.drawImage(FRAME, place.x + toX[x], place.y + toY[y], place.x + toX[x + 1], place.y + toY[y + 1], fromX[x],
                    fromY[y], fromX[x + 1], fromY[y + 1], null);
        }
    }

    private int[] compose() {
        BufferedImage page = picture(WIDTH, HEIGHT, (x, y) -> GROUND);
        Graphics2D g = page.createGraphics();
        g.setRenderingHint(RenderingHints.KEY_STROKE_CONTROL, RenderingHints.VALUE_STROKE_PURE);
        drawNinePatch(g, placeOf(frame));
        g.drawImage(PHOTO, placeOf(photo).x, placeOf(photo).y, null);
        within(g, 110, 10, clipped -> {
            clipped.clip(new Polygon(new int[] {0, 32, 32 - 32 * wedge.isLower}, new int[] {0, 16, 16 * wedge.isLower}, 3));
            clipped.drawImage(TILES, 0, 0, null);
        });
        g.drawImage(picture(32, 16, (x, y) -> (placeOf(filtered).contains(x, y) ? Kit.RED : TILES.getRGB(x, y)) ^ 0xFFFFFF),
                FILTERED.x, FILTERED.y, null);
        fill(g, placeOf(veil), 0x8000FF00);
        fill(g, INSET, WHITE);
        within(g, INSET.x - 2 * BACKSTAGE, INSET.y, seen -> {
            seen.scale(2, 2);
            fill(seen, placeOf(model), Kit.BLUE);
        });
        if (screen.surface.getFpsIndicator() != null) {
            float[] corner = overlay.getPosition().getData();
            fill(g, new Rectangle((int) corner[0], (int) corner[1], 40, 40), 0x40FFFF00);
        }
        return page.getRGB(0, 0, WIDTH, HEIGHT, null, 0, WIDTH);
    }

    private List<Runnable> getChanges() {
        return List.of(
                () -> photo.setPosition(12, 8),
                () -> frame.setSize(33, 47),
                () -> {
                    wedge.isLower = 0;
                    wedge.invalidate();
                },
                () -> filtered.setPosition(20, 9),
                () -> model.setPosition(BACKSTAGE + 11, 10),
                () -> veil.setPosition(24, 17),
                () -> screen.surface.setFpsIndicator(overlay),
                () -> overlay.setPosition(new QEVector2f(20, 60)),
                () -> photo.setPosition(30, 50),
                () -> screen.surface.setFpsIndicator(null));
    }

    /** Until no buffer lacks the last change, so that the next is drawn alone. Returns the most pixels of a frame. */
    private int expectFrames() {
        int[] expected = compose();
        int damage = 0;
        for (int frames = 0; frames < 4; frames++) {
            screen.expect(expected, screen.draw(), 2);
            damage = Math.max(damage, QEInside.getDamage(screen.window));
        }
        return damage;
    }

    private static void drawAndChange(boolean renderThread, boolean partial) {
        try (Screen screen = new Screen(WIDTH, HEIGHT, Screen.configuration(renderThread))) {
            screen.surface.setPartialUpdateEnabled(partial);
            screen.surface.suspend(); // the first frame after it asks the driver for the ages of its buffers
            screen.surface.resume();
            Page page = new Page(screen);
            page.expectFrames();
            for (Runnable change : page.getChanges()) {
                change.run();
                Check.equal(partial, page.expectFrames() < WIDTH * HEIGHT);
            }
        }
    }

    static void equalsItsComposition() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            drawAndChange(renderThread, false);
        }
    }

    static void equalsItsCompositionWhenRedrawnInParts() {
        QEInside.trustTheDriver();
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            drawAndChange(renderThread, true);
        }
    }
}
