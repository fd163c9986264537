package moons;

import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory;
import com.corvane.android.sdk.zel.vi.QELayer;
import com.corvane.android.sdk.zel.vi.QELayerImage;

/** A strip of pictures that slides behind a frame with round corners. */
final class Postcard extends QELayer {
    private static final int WIDTH = 420;
    private static final int HEIGHT = 386;
    private static final float ROUNDING = 0.13f; // the diameter of a corner, as a share of the shorter side

    private final QELayer strip = new QELayer();

    Postcard() {
        // A generator gives a layer its shape, in units in which the layer is 1 by 1; clipping follows that shape.
        setSize(new QEVector2f(WIDTH, HEIGHT));
        setGeometryGenerator(QEGeometryGeneratorFactory.createRoundRectGeometryGenerator(
                new RectF(0, 0, 1, 1), 12, ROUNDING, ROUNDING));
        setChildrenClipping(true);

        for (Moon moon : Moon.ALL) {
            QELayerImage picture = new QELayerImage();
            picture.setBitmap(Artwork.landscape(moon, WIDTH, HEIGHT), true);
            picture.setSize(WIDTH, HEIGHT);
            picture.setPosition(Moon.ALL.indexOf(moon) * WIDTH, 0);
            strip.addL(picture);
        }
        addL(strip);
    }

    void slideTo(Moon moon, Motion motion) {
        motion.glide(700, () -> strip.setPosition(-Moon.ALL.indexOf(moon) * WIDTH, 0));
    }
}
