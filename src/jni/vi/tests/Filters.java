import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.List;
import testing.Check;
import testing.Screen;

final class Filters {
    /** Turns so much of the red into blue. */
    static QEFilterPass bluing(float amount) {
        QEFilterPass pass = new QEFilterPass(true);
        pass.setProgramProperty(new QEShaderProgramProperty(
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_VERTEX,
                        "attribute vec2 QEPositions; uniform mat4 QEWorldViewProjection; varying vec2 at; void main() {"
                                + "at = QEPositions; gl_Position = QEWorldViewProjection * vec4(at, 0.0, 1.0); }"),
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_FRAGMENT,
                        "precision highp float; varying vec2 at; uniform sampler2D QETexture; uniform float amount;"
                                + "void main() { vec4 c = texture2D(QETexture, at);"
                                + "gl_FragColor = mix(c, c.bgra, amount); }")));
        pass.setProperty("amount", new QEFloatProperty(amount));
        return pass;
    }

    private static void expectHalves(Screen screen, int left, int right) {
        int[] picture = screen.draw();
        Check.equal(new int[] {left, right}, new int[] {picture[4 * 16 + 4], picture[4 * 16 + 12]});
    }

    static void areDrawnClonedAndAnimated() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(16, 8, Screen.configuration(renderThread))) {
                QEFilter filter = new QEFilter();
                QEFilterPass pass = bluing(1);
                filter.addFilterPass(pass);
                QELayerImage left = Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED);
                left.addFilter(filter);
                QEFilter clone = filter.clone();
                Kit.addRectangle(screen.root, 8, 0, 8, 8, Kit.RED).addFilter(clone);
                expectHalves(screen, Kit.BLUE, Kit.BLUE);

                ((QEFloatProperty) clone.getFilterPass(0).getProperty("amount")).set(0);
                left.setColor(0xFFFFFF00); // has the original drawn again
                expectHalves(screen, 0xFF00FFFF, Kit.RED);
                clone.addFilterPass(bluing(0));
                Check.equal(clone, filter.clone());
                Check.equal(1, clone.getFilterPassCount());
                expectHalves(screen, 0xFF00FFFF, Kit.BLUE);

                QEFloatAnimation back = QEAnimationFactory.createCustomFloatAnimation("amount");
                back.setStartValue(0);
                back.setEndValue(0);
                back.setDuration(1_000_000);
                left.addAnimation(pass, back);
                Screen.waitUntil(() -> screen.draw()[4 * 16 + 4] == 0xFFFFFF00, "the animated pass");
                expectHalves(screen, 0xFFFFFF00, Kit.BLUE);
            }
        }
    }

    static void keepTheirPassesAndProperties() {
        Screen.context();
        Check.equal(0, new QEFilterPass().getPropertyCount());
        QEFilterPass pass = bluing(1);
        pass.setMipmapGeneration(true);
        QEFilter filter = new QEFilter();
        filter.addFilterPass(pass);
        filter.addFilterPass(pass);
        filter.removeFilterPass(-1);
        filter.removeFilterPass(new QEFilterPass());
        Check.equal(1, filter.getFilterPassCount());
        Check.that(!filter.equals(filter.clone()), "a clone is another filter");

        QEProperty texture = new QEBitmapTexture2DProperty(0, 0);
        pass.setProperty("own", texture);
        QEFilterPass copy = filter.clone().getFilterPass(0);
        Check.equal(texture.getHandle(), copy.getProperty("own").getHandle());
        copy.removeProperty(3);
        Check.that(copy.isAlphaBlendingEnabled() && copy.isMipmapGenerationEnabled(), "the flags that were set");
        Check.that(!copy.isStaticContentEnabled(), "the flag that was not");
        copy.removeProperty("QEAlphaBlend");
        copy.setProgramProperty(null);
        Check.that(!copy.isAlphaBlendingEnabled() && copy.getProgramProperty() == null, "removed");
        Check.equal("amount", copy.getPropertyName(0));
        Check.equal(4, pass.getPropertyCount());
        pass.setAlphaBlendingEnabled(false);
        pass.setMipmapGeneration(false);
        pass.setStaticContentEnabled(true);
        QEFilterPass next = filter.clone().getFilterPass(0);
        Check.equal(List.of(false, false, true),
                List.of(next.isAlphaBlendingEnabled(), next.isMipmapGenerationEnabled(), next.isStaticContentEnabled()));

        Kit.refused("You are trying to get filter pass with wrong position", () -> filter.getFilterPass(-1));
        Kit.refused("getPropertyName - index is outside the list", () -> pass.getPropertyName(3));
        Check.fails(NullPointerException.class, "Qenx::FilterPass const & reference is null",
                () -> filter.addFilterPass(null));
        filter.removeFilterPass(pass);
        Check.equal(0, filter.getFilterPassCount());
    }
}
