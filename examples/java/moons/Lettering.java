package moons;

import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.vi.QELayer;
import com.corvane.android.sdk.zel.vi.QELayerText;
import com.corvane.android.sdk.zel.vi.QETypeface;

/** Text layers. The engine finds a font for each script, joins its letters and sets them in their direction. */
final class Lettering {
    private static final String[][] MOONLIGHT = {
        {"Arabic", "ضوء القمر"},
        {"Hebrew", "אור ירח"},
        {"Hindi", "चाँदनी"},
        {"Chinese", "月光"},
        {"Emoji", "🌒🌓🌔🌕🌖🌗🌘"},
    };

    private Lettering() {}

    static QELayerText line(String text, float size, int color, float x, float y) {
        QELayerText layer = new QELayerText(new RectF(x, y, x + 340, y + 2 * size));
        layer.setTextSize(size);
        layer.setTextColor(color);
        layer.setTextGravity(QELayerText.GRAVITY_LEFT); // or Arabic and Hebrew would stand at the right edge
        layer.setText(text);
        return layer;
    }

    static QELayerText heading(String text, float size, int color, float x, float y) {
        QELayerText layer = line(text, size, color, x, y);
        layer.setTypeface(QETypeface.create("serif", QETypeface.BOLD));
        return layer;
    }

    static QELayerText paragraph(String text, RectF bounds) {
        QELayerText layer = new QELayerText(bounds);
        layer.setTextSize(16);
        layer.setTextColor(Theme.WHITE);
        layer.setMaxLinesCount(5); // what does not fit gives way to an ellipsis
        layer.setShadow(new QEVector2f(0, 2), 0xFF000010, 3, 0.2f);
        layer.setText(text);
        return layer;
    }

    /** One word in five scripts, a line for each. */
    static QELayer phrasebook(float x, float y) {
        QELayer table = new QELayer();
        table.setPosition(x, y);
        table.addL(line("HOW TO SAY MOONLIGHT", 11, Theme.GOLD, 0, 0));
        for (int row = 0; row < MOONLIGHT.length; row++) {
            table.addL(line(MOONLIGHT[row][0], 13, Theme.MIST, 0, 27 + 27 * row));
            table.addL(line(MOONLIGHT[row][1], 18, Theme.WHITE, 84, 23 + 27 * row));
        }
        return table;
    }
}
