package moons;

import android.graphics.Bitmap;
import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEWidgetDecorator;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;
import com.corvane.android.sdk.zel.vi.QELayer;
import com.corvane.android.sdk.zel.vi.QELayerImage;
import com.corvane.android.sdk.zel.vi.QELayerText;
import com.corvane.android.sdk.zel.vi.QESurface;
import java.util.Locale;
import java.util.Map;
import java.util.stream.Collectors;

/** The second page: a moon with a flag on its pole, and what there is to say about it. */
final class MoonPage extends QEWidgetImage {
    private static final int TEXT_LEFT = 420;
    private static final int MAST_HEIGHT = 92;

    private final Map<Moon, Bitmap> maps = Moon.ALL.stream().collect(Collectors.toMap(moon -> moon, Artwork::map));
    private final Globe globe = new Globe(290);
    private final Pennant pennant = new Pennant();
    private final QELayerText kind = Lettering.line("", 11, Theme.GOLD, TEXT_LEFT, 40);
    private final QELayerText name = Lettering.heading("", 46, Theme.WHITE, TEXT_LEFT - 2, 56);
    private final QELayerText story = Lettering.paragraph("", new RectF(TEXT_LEFT, 124, 766, 240));

    MoonPage() {
        super(new QEVector2f(Theme.WIDTH, Theme.HEIGHT), Theme.WHITE);
        setBitmap(Artwork.sky(Theme.WIDTH, Theme.HEIGHT), true);
        setFocusable(true);
        globe.setPosition(56, 122);
        QEWidgetDecorator layers = new QEWidgetDecorator(this);
        for (QELayer layer : new QELayer[] {mast(), globe, kind, name, story, Lettering.phrasebook(TEXT_LEFT, 254)})
            layers.addL(layer);
    }

    void prepare(Moon moon, QESurface surface) {
        kind.setText("A MOON OF " + moon.planet().toUpperCase(Locale.ROOT));
        name.setText(moon.name());
        story.setText(moon.story());
        globe.setUp(maps.get(moon), surface);
    }

    void animate() {
        globe.spin();
        pennant.wave();
    }

    void close() {
        globe.takeDown();
    }

    private QELayer mast() {
        QELayerImage mast = new QELayerImage();
        mast.setColor(Theme.MIST);
        mast.setSize(3, MAST_HEIGHT);
        mast.setPosition(159, 46);
        mast.setRotationZ(-0.18f);
        pennant.setPosition(3, 3 + Pennant.HEIGHT / 2f);
        mast.addL(pennant);
        return mast;
    }
}
