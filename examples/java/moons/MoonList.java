package moons;

import android.graphics.Bitmap;
import android.graphics.Canvas;
import android.graphics.Paint;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEKeyEvent;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.ui.QEWidgetCanvas;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;
import java.util.ArrayList;
import java.util.List;
import java.util.function.Consumer;

/** A list of image and canvas widgets on nine-patches, with a focus that the arrow keys move. */
final class MoonList extends QEWidget {
    private static final int ROW_WIDTH = 300;
    private static final int ROW_HEIGHT = 68;
    private static final int PITCH = 78;
    private static final int GLIDE_MILLIS = 450;

    private final List<QEWidget> rows = new ArrayList<>();
    private final QEWidgetImage marker = card(0xFFFFC857);
    private final Motion motion;
    private final Consumer<Moon> onFocus;
    private int focused;

    MoonList(Motion motion, Consumer<Moon> onFocus) {
        super(new QEVector2f(ROW_WIDTH, PITCH * Moon.ALL.size()));
        this.motion = motion;
        this.onFocus = onFocus;
        // All cards lie under the marker, and all rows above it.
        for (int i = 0; i < Moon.ALL.size(); i++) {
            QEWidget card = card(0xFFFFFFFF);
            card.setPosition(0, i * PITCH);
            addW(card);
        }
        addW(marker);
        for (Moon moon : Moon.ALL)
            addRow(moon);
        rows.get(focused).setScale(1.08f, 1.08f);
    }

    Moon getFocusedMoon() {
        return Moon.ALL.get(focused);
    }

    /** The list must be on a surface. */
    void takeFocus() {
        rows.get(focused).setFocus();
    }

    /** Keys pass every widget on their way down to the focused one. */
    @Override
    public boolean dispatchKeyEvent(QEKeyEvent event) {
        int key = event.getKeyCode();
        if (key != Keys.UP && key != Keys.DOWN)
            return super.dispatchKeyEvent(event);
        if (event.getKeyAction() == QEKeyEvent.ACTION_DOWN)
            moveFocus(Math.floorMod(focused + (key == Keys.DOWN ? 1 : -1), rows.size()));
        return true;
    }

    private void moveFocus(int index) {
        motion.glide(GLIDE_MILLIS, () -> rows.get(focused).setScale(1, 1));
        motion.glide(GLIDE_MILLIS, () -> rows.get(index).setScale(1.08f, 1.08f));
        motion.glide(GLIDE_MILLIS, () -> marker.setPosition(0, index * PITCH));
        focused = index;
        takeFocus();
        onFocus.accept(getFocusedMoon());
    }

    private void addRow(Moon moon) {
        QEWidgetImage icon = new QEWidgetImage(new QEVector2f(44, 44), 0xFFFFFFFF);
        icon.setBitmap(Artwork.disc(moon, 88), true);
        icon.setPosition(14, 12);

        QEWidget row = new QEWidgetCanvas(new QEVector2f(ROW_WIDTH, ROW_HEIGHT), Bitmap.Config.ARGB_8888) {
            @Override
            public void onDraw(Canvas canvas) {
                Paint paint = new Paint();
                paint.setAntiAlias(true);
                paint.setColor(0xFF141A38);
                paint.setTextSize(19);
                canvas.drawText(moon.name(), 72, 31, paint);
                paint.setColor(0xB0141A38);
                paint.setTextSize(13);
                canvas.drawText(moon.planet() + " · " + moon.kilometres() + " km", 72, 51, paint);
            }
        };
        row.addW(icon);
        row.setFocusable(true);
        row.setScalePivot(0, 0.5f);
        row.setPosition(0, rows.size() * PITCH);
        rows.add(row);
        addW(row);
    }

    private static QEWidgetImage card(int color) {
        QEWidgetImage card = new QEWidgetImage(new QEVector2f(ROW_WIDTH, ROW_HEIGHT), color);
        card.setBitmap(Artwork.card(), true);
        return card;
    }
}
