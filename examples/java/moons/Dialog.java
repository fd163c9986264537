package moons;

import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.ui.QEWidgetDecorator;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;

/** A card above the pages, which recede behind it. */
final class Dialog extends QEWidgetImage {
    private static final int MILLIS = 500;

    private final QEWidget ground;
    private boolean open;

    Dialog(QEWidget ground) {
        super(new QEVector2f(360, 130), 0xFFFFC857);
        this.ground = ground;
        setBitmap(Artwork.card(), true);
        setPosition(220, 160);
        setOpacity(0);
        QEWidgetDecorator layers = new QEWidgetDecorator(this);
        layers.addL(Lettering.line("Your seat is booked 🚀", 26, 28, 26));
        layers.addL(Lettering.line("The journey takes seven years.", 16, 28, 76));
    }

    boolean isOpen() {
        return open;
    }

    void setOpen(boolean opened, Motion motion) {
        open = opened;
        motion.glide(MILLIS, () -> setOpacity(open ? 1 : 0));
        motion.glide(MILLIS, () -> ground.setOpacity(open ? 0.4f : 1));
    }
}
