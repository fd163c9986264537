import com.corvane.android.sdk.zel.vi.QELayer;
import com.corvane.android.sdk.zel.vi.QELayerImage;
import testing.Screen;

/** The Java side of the group "vi". */
final class LayerCalls {
    private final Screen screen;
    private final QELayerImage[] layers;
    private int turn;

    LayerCalls(int side, int layerCount) {
        screen = new Screen(side, side);
        layers = new QELayerImage[layerCount];
        for (int i = 0; i < layerCount; i++) {
            layers[i] = new QELayerImage();
            layers[i].setSize(4, 4);
            screen.root.addL(layers[i]);
        }
    }

    void move() {
        turn ^= 1;
        for (int i = 0; i < layers.length; i++) {
            layers[i].setPosition(i % 40 * 6 + turn, i / 40 * 6);
        }
    }

    void draw() {
        Screen.waitUntilDrawn(screen.surface);
    }

    void moveAndDraw() {
        move();
        draw();
    }

    void makeAndDelete() {
        for (int i = 0; i < layers.length; i++) {
            QELayer layer = new QELayer();
            screen.root.addL(layer);
            screen.root.removeL(layer);
            layer.delete();
        }
    }

    void close() {
        screen.close();
    }
}
