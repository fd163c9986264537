package moons;

import android.graphics.Bitmap;
import android.graphics.Canvas;
import android.graphics.Paint;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.ui.QEWidgetCanvas;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;
import java.util.function.Consumer;

/**
 * A list of image and canvas widgets on nine-patches. No code here reads a key: the engine answers an arrow key by
 * moving the focus to the nearest focusable sibling in that direction, and the rows only react.
 */
final class MoonList extends QEWidget {
    private static final int WIDTH = 276;
    private static final int FOCUSED_WIDTH = 300;
    private static final int HEIGHT = 84; // with the margin in which the card's shadow lies
    private static final int PITCH = 72;

    private final Motion motion;
    private final Consumer<Moon> onFocus;
    private Row chosen;

    MoonList(Motion motion, Consumer<Moon> onFocus) {
        super(new QEVector2f(FOCUSED_WIDTH, PITCH * Moon.ALL.size()));
        this.motion = motion;
        this.onFocus = onFocus;
        for (Moon moon : Moon.ALL) {
            Row row = new Row(moon);
            row.setPosition(0, Moon.ALL.indexOf(moon) * PITCH);
            addW(row);
            if (chosen == null)
                chosen = row;
        }
        for (Runnable setter : chosen.settersFor(true))
            setter.run();
    }

    /** The one that has the focus, or had it last. */
    Moon getChosen() {
        return chosen.moon;
    }

    /** The list must be on a surface. */
    void takeFocus() {
        chosen.setFocus();
    }

    private final class Row extends QEWidgetImage {
        private final Moon moon;
        private final QEWidgetImage icon = new QEWidgetImage(new QEVector2f(38, 38), Theme.WHITE);

        Row(Moon moon) {
            super(new QEVector2f(WIDTH, HEIGHT), Theme.WHITE);
            this.moon = moon;
            setBitmap(Artwork.card(), true); // a nine-patch: at any size its corners stay round
            setFocusable(true);

            icon.setBitmap(Artwork.disc(moon, 76), true);
            icon.setPivots(0.5f, 0.5f);
            icon.setPosition(45, HEIGHT / 2f);
            addW(icon);
            QEWidget label = new Label(moon);
            label.setPosition(78, 20);
            addW(label);
        }

        @Override
        public void onFocusChanged() {
            if (!isInFocus() || chosen == this)
                return;
            // Implicit animations: plain setters, called inside a transaction.
            motion.glide(350, chosen.settersFor(false));
            motion.glide(350, settersFor(true));
            chosen = this;
            onFocus.accept(moon);
        }

        Runnable[] settersFor(boolean focused) {
            float scale = focused ? 1.2f : 1;
            return new Runnable[] {
                () -> setColor(focused ? Theme.GOLD : Theme.WHITE),
                () -> setSize(focused ? FOCUSED_WIDTH : WIDTH, HEIGHT),
                () -> icon.setScale(scale, scale),
            };
        }
    }

    /** A canvas widget is drawn once, and again only after invalidate. */
    private static final class Label extends QEWidgetCanvas {
        private final Moon moon;

        Label(Moon moon) {
            super(new QEVector2f(180, 44), Bitmap.Config.ARGB_8888);
            this.moon = moon;
        }

        @Override
        public void onDraw(Canvas canvas) {
            Paint paint = new Paint();
            paint.setAntiAlias(true);
            paint.setColor(Theme.INK);
            paint.setTextSize(18);
            canvas.drawText(moon.name(), 0, 19, paint);
            paint.setColor(Theme.FADED_INK);
            paint.setTextSize(12);
            canvas.drawText(moon.planet() + " · " + moon.kilometres() + " km across", 0, 37, paint);
        }
    }
}
