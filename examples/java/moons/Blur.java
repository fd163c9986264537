package moons;

import com.corvane.android.sdk.zel.animation.QEAnimationFactory;
import com.corvane.android.sdk.zel.animation.QEFloatAnimation;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.render.QEFloatProperty;
import com.corvane.android.sdk.zel.render.QEShaderProgramProperty;
import com.corvane.android.sdk.zel.render.QEShaderProperty;
import com.corvane.android.sdk.zel.render.QEStringShaderProperty;
import com.corvane.android.sdk.zel.render.QEVectorfProperty;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.ui.QEWidgetDecorator;
import com.corvane.android.sdk.zel.vi.QEFilter;
import com.corvane.android.sdk.zel.vi.QEFilterPass;

/** A filter that blurs and dims a widget with all below it: one pass across, one down. */
final class Blur {
    private static final float PIXELS_BETWEEN_SAMPLES = 2;

    private static final String VERTEX_SHADER = """
            attribute vec2 QEPositions;
            uniform mat4 QEWorldViewProjection;
            varying vec2 at;
            void main() {
                at = QEPositions;
                gl_Position = QEWorldViewProjection * vec4(at, 0.0, 1.0);
            }""";

    /** QETexture is the picture so far; the other uniforms are the pass's properties of the same names. */
    private static final String FRAGMENT_SHADER = """
            precision highp float;
            uniform sampler2D QETexture;
            uniform vec2 stride;
            uniform float strength;
            varying vec2 at;
            void main() {
                vec4 sum = vec4(0.0);
                for (float i = -6.0; i <= 6.0; i++)
                    sum += exp(-i * i / 18.0) * vec4(texture2D(QETexture, at + i * strength * stride).rgb, 1.0);
                gl_FragColor = vec4(sum.rgb / sum.a * (1.0 - vec3(0.17, 0.15, 0.08) * strength), 1.0);
            }""";

    private final QEWidget widget;
    private final QEFilter filter = new QEFilter();

    Blur(QEWidget widget) {
        this.widget = widget;
        filter.addFilterPass(pass(new QEVector2f(PIXELS_BETWEEN_SAMPLES / widget.getSize().getX(), 0)));
        filter.addFilterPass(pass(new QEVector2f(0, PIXELS_BETWEEN_SAMPLES / widget.getSize().getY())));
    }

    void fadeIn(int millis, Motion motion) {
        new QEWidgetDecorator(widget).addFilter(filter);
        animate(0, 1, millis, motion);
    }

    /** A filter costs its passes in every frame, so it is taken off when it no longer shows. */
    void fadeOut(int millis, Motion motion) {
        animate(1, 0, millis, motion);
        motion.whenAtRest(() -> new QEWidgetDecorator(widget).removeFilter(filter));
    }

    private void animate(float from, float to, int millis, Motion motion) {
        for (int i = 0; i < filter.getFilterPassCount(); i++) {
            QEFloatAnimation strength = QEAnimationFactory.createCustomFloatAnimation("strength");
            strength.setStartValue(from);
            strength.setEndValue(to);
            widget.addAnimation(filter.getFilterPass(i), motion.timed(millis, strength));
        }
    }

    private static QEFilterPass pass(QEVector2f stride) {
        QEFilterPass pass = new QEFilterPass();
        pass.setProgramProperty(new QEShaderProgramProperty(
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_VERTEX, VERTEX_SHADER),
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_FRAGMENT, FRAGMENT_SHADER)));
        pass.setProperty("stride", new QEVectorfProperty(stride));
        pass.setProperty("strength", new QEFloatProperty(0));
        return pass;
    }
}
