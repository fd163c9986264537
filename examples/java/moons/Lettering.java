package moons;

import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.vi.QELayer;
import com.corvane.android.sdk.zel.vi.QELayerText;
import java.util.List;

/** Text layers. The engine finds a font for each script, joins its letters and sets them in their direction. */
final class Lettering {
    private static final List<String> MOON_IN_FIVE_SCRIPTS = List.of("قمر جميل", "ירח מלא", "चाँद की रात", "明月几时有", "🚀🔭🌍");

    private Lettering() {}

    static QELayerText line(String text, float size, float x, float y) {
        QELayerText layer = new QELayerText(new RectF(x, y, x + 340, y + 1.6f * size));
        layer.setTextSize(size);
        layer.setTextColor(0xFF141A38);
        layer.setTextGravity(QELayerText.GRAVITY_LEFT);
        layer.setText(text);
        return layer;
    }

    static QELayerText paragraph(String text, RectF bounds) {
        QELayerText layer = new QELayerText(bounds);
        layer.setTextSize(18);
        layer.setTextColor(0xFF141A38);
        layer.setMaxLinesCount(6); // what does not fit gives way to an ellipsis
        layer.setShadow(new QEVector2f(0, 2), 0x40141A38, 2, 0);
        layer.setText(text);
        return layer;
    }

    static QELayer scripts(float x, float y) {
        QELayer lines = new QELayer();
        lines.setPosition(x, y);
        for (int i = 0; i < MOON_IN_FIVE_SCRIPTS.size(); i++) {
            QELayerText line = line(MOON_IN_FIVE_SCRIPTS.get(i), 22, i % 3 * 120, i / 3 * 44);
            line.setSize(120, 40);
            lines.addL(line);
        }
        return lines;
    }
}
