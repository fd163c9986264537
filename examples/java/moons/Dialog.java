package moons;

import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.ui.QEWidgetDecorator;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;
import com.corvane.android.sdk.zel.vi.QELayerText;

/** A card that rises before a widget, which is blurred meanwhile. */
final class Dialog extends QEWidgetImage {
    private static final int MILLIS = 500;
    private static final int LEFT = 200;
    private static final int TOP = 114;
    private static final int RISE = 28;

    private final Blur blur;
    private boolean open;

    Dialog(QEWidget ground) {
        super(new QEVector2f(400, 222), Theme.WHITE);
        blur = new Blur(ground);
        setBitmap(Artwork.card(), true);
        setPosition(LEFT, TOP + RISE);
        setOpacity(0);

        // A decorator puts layers on a widget.
        QEWidgetDecorator layers = new QEWidgetDecorator(this);
        layers.addL(Lettering.heading("Your seat is booked", 25, Theme.INK, 40, 38));
        layers.addL(Lettering.line("The journey takes seven years.", 15, Theme.FADED_INK, 40, 78));
        layers.addL(Lettering.line("Bring a book, and a warm coat.", 15, Theme.FADED_INK, 40, 99));
        addW(button("Lift off 🚀"));
    }

    boolean isOpen() {
        return open;
    }

    void setOpen(boolean opened, Motion motion) {
        open = opened;
        motion.glide(MILLIS, () -> setOpacity(open ? 1 : 0), () -> setPosition(LEFT, open ? TOP : TOP + RISE));
        if (open)
            blur.fadeIn(MILLIS, motion);
        else
            blur.fadeOut(MILLIS, motion);
    }

    private static QEWidget button(String text) {
        QEWidgetImage button = new QEWidgetImage(new QEVector2f(150, 62), Theme.GOLD);
        button.setBitmap(Artwork.card(), true);
        button.setPosition(220, 132);
        QELayerText label = Lettering.line(text, 15, Theme.INK, 0, 0);
        label.setSize(button.getSize());
        label.setTextGravity(QELayerText.GRAVITY_CENTER_HORIZONTAL | QELayerText.GRAVITY_CENTER_VERTICAL);
        new QEWidgetDecorator(button).addL(label);
        return button;
    }
}
