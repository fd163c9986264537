package moons;

import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;
import java.util.ArrayList;
import java.util.List;

/** A moon before the stars, clipped to a frame. */
final class Portrait extends QEWidget {
    private final List<QEWidget> discs = new ArrayList<>();
    private int shown;

    Portrait(int width, int height) {
        super(new QEVector2f(width, height));
        setChildrenClipping(true);

        QEWidgetImage sky = new QEWidgetImage(getSize(), 0xFFFFFFFF);
        sky.setBitmap(Artwork.sky(width, height), true);
        addW(sky);
        for (Moon moon : Moon.ALL) {
            QEWidgetImage disc = new QEWidgetImage(new QEVector2f(height, height), 0xFFFFFFFF);
            disc.setBitmap(Artwork.disc(moon, height), true);
            disc.setPosition(width * 0.16f, height * 0.2f); // it reaches beyond the frame
            disc.setOpacity(discs.isEmpty() ? 1 : 0);
            discs.add(disc);
            addW(disc);
        }
    }

    void show(Moon moon, Motion motion) {
        motion.glide(450, () -> discs.get(shown).setOpacity(0));
        shown = Moon.ALL.indexOf(moon);
        motion.glide(450, () -> discs.get(shown).setOpacity(1));
    }
}
