import static com.corvane.android.sdk.zel.vi.QELayerText.*;

import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.vi.*;
import java.awt.Rectangle;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Texts {
    private static final int WIDTH = 200;
    private static final int HEIGHT = 120;

    private static QELayerText addText(Screen screen, String letters) {
        screen.surface.getDefaultCamera().setClearColor(0xFF000000);
        QELayerText text = new QELayerText(new RectF(0, 0, WIDTH, HEIGHT));
        text.setText(letters);
        text.setTextSize(40);
        text.setTextColor(Kit.RED);
        screen.root.addL(text);
        return text;
    }

    /** Around the pixels that have a quarter or more of this pure colour; empty without any. */
    private static Rectangle inkOf(int[] picture, int color) {
        Rectangle box = new Rectangle(-1, -1);
        for (int i = 0; i < picture.length; i++) {
            if ((picture[i] & color & 0xC0C0C0) != 0) {
                box.add(new Rectangle(i % WIDTH, i / WIDTH, 1, 1));
            }
        }
        return box;
    }

    static void takeTheirTypeface() {
        try (Screen screen = new Screen(WIDTH, HEIGHT)) {
            QELayerText text = addText(screen, "HHH");
            int[] plain = screen.draw();
            QETypeface bold = QETypeface.create(QETypeface.BOLD);
            text.setTypeface(bold);
            Check.equal(bold.getHandle(), text.getTypeface().getHandle());
            bold.delete();
            Check.that(inkOf(screen.draw(), Kit.RED).width > inkOf(plain, Kit.RED).width + 3, "bold letters are wider");

            text.setTypeface(null);
            QETypeface standard = getTypefaceDefault();
            Check.equal(List.of(standard.getFamilyName(), QETypeface.NORMAL, QETypeface.NORMAL),
                    List.of(text.getTypeface().getFamilyName(), text.getTypeface().getStyle(), standard.getStyle()));
            screen.expect(plain, screen.draw(), 0);
        }
    }

    static void castAShadowAndShowASelection() {
        try (Screen screen = new Screen(WIDTH, HEIGHT)) {
            QELayerText text = addText(screen, "H");
            int first = (int) inkOf(screen.draw(), Kit.RED).getMaxX();
            text.setText("HHH");
            int third = (int) inkOf(screen.draw(), Kit.RED).getMaxX();
            text.setText("HHHH");
            int[] plain = screen.draw();
            Rectangle letters = inkOf(plain, Kit.RED);

            text.setShadow(new QEVector2f(20, 50), Kit.GREEN, 3, 0.5f);
            Rectangle shadow = inkOf(screen.draw(), Kit.GREEN);
            Check.that(Math.hypot(shadow.getCenterX() - letters.getCenterX() - 20, shadow.getCenterY() - letters.getCenterY() - 50) < 2
                    && shadow.height > letters.height, "moved and spread: " + letters + shadow);
            text.setShadowRadius(0.5f);
            screen.expect(plain, screen.draw(), 0);

            text.setSelectionTextColor(Kit.GREEN);
            text.setTextSelection(1, 2);
            int[] picture = screen.draw();
            Rectangle selected = inkOf(picture, Kit.GREEN);
            Check.that(selected.x > first && selected.x < first + 12 && selected.getMaxX() == third, "two letters: " + selected);
            Check.that(inkOf(picture, Kit.BLUE).contains(selected), "on their background");
            Check.equal(letters, inkOf(picture, Kit.RED));
            text.setTextSelection(0, 0);
            screen.expect(plain, screen.draw(), 0);
        }
    }

    static void standWhereTheirGravitySays() {
        int[] columns = {GRAVITY_LEFT, GRAVITY_CENTER_HORIZONTAL, GRAVITY_RIGHT};
        int[] rows = {GRAVITY_TOP, GRAVITY_CENTER_VERTICAL, GRAVITY_BOTTOM};
        try (Screen screen = new Screen(WIDTH, HEIGHT)) {
            QELayerText text = addText(screen, "H");
            for (int cell = 0; cell < 9; cell++) {
                text.setTextGravity(columns[cell % 3] | rows[cell / 3]);
                int[] picture = screen.draw();
                Rectangle ink = inkOf(picture, Kit.RED);
                Check.equal(0xFF000000, picture[ink.y * WIDTH + (int) ink.getCenterX()]); // between the strokes
                Check.equal(cell, (int) (3 * ink.getCenterY() / HEIGHT) * 3 + (int) (3 * ink.getCenterX() / WIDTH));
            }
        }
    }
}
