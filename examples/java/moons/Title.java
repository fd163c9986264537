package moons;

import static com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory.GLYPH_STYLE_FILLED;
import static com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory.HORIZONTAL_ALIGNMENT_LEFT;
import static com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory.MORPH_VARIANT_OUTLINES;
import static com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory.VERTICAL_ALIGNMENT_TOP;
import static com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory.createTextMorphingGeometryGenerator;

import android.content.res.AssetManager;
import com.corvane.android.sdk.zel.animation.QEAnimationFactory;
import com.corvane.android.sdk.zel.animation.QEFloatAnimation;
import com.corvane.android.sdk.zel.render.QEFontManagerTTF;
import com.corvane.android.sdk.zel.vi.QELayerImage;

/** A word that morphs into the next, letter by letter. It is no text layer: the letters are the layer's shape. */
final class Title extends QELayerImage {
    private static final String FONT = "title";
    private static final float CAPITAL_HEIGHT = 38;
    private static final float SPACING = 3;

    static {
        // Morphing needs the outlines of a TrueType file, which an application would bring as an asset.
        QEFontManagerTTF.loadFontData(new AssetManager("/usr/share/fonts/truetype/dejavu"), "DejaVuSerif-Bold.ttf", FONT);
    }

    private String word;

    Title(String first) {
        word = first;
        setSize(360, 56);
        setColor(Theme.WHITE);
        shapeUpTo(first);
    }

    /** The generator's parameter leads from its first text, at 0, to its second, at 1. */
    void morphTo(String next, Motion motion) {
        shapeUpTo(next);
        QEFloatAnimation morph = QEAnimationFactory.createGeometryAnimation();
        morph.setStartValue(0);
        morph.setEndValue(1);
        addAnimation(motion.timed(900, morph));
    }

    private void shapeUpTo(String next) {
        setGeometryGenerator(createTextMorphingGeometryGenerator(word, next, FONT, Theme.WHITE, HORIZONTAL_ALIGNMENT_LEFT,
                VERTICAL_ALIGNMENT_TOP, GLYPH_STYLE_FILLED, MORPH_VARIANT_OUTLINES, CAPITAL_HEIGHT, SPACING));
        word = next;
    }
}
