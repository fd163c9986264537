package moons;

import com.corvane.android.sdk.zel.animation.QEAnimationFactory;
import com.corvane.android.sdk.zel.animation.QETransitionAnimation;
import com.corvane.android.sdk.zel.ui.QEWidget;

/** Shows one page at a time, and turns from one to the next with a transition. */
final class Pages extends QEWidget {
    /** The directions in which a leaf turns: to the left, and to the right. */
    static final int FORWARD = 1;
    static final int BACKWARD = 0;

    private QEWidget shown;

    Pages(QEWidget first) {
        super(first.getSize());
        shown = first;
        addW(first);
    }

    boolean shows(QEWidget page) {
        return page == shown;
    }

    /** The transition leads from what the widget showed in the last frame to what it shows in the next. */
    void turnTo(QEWidget page, int direction, Motion motion) {
        addAnimation(motion.timed(1200,
                QEAnimationFactory.createTransitionAnimation(QETransitionAnimation.TYPE_CURVE, direction)));
        removeW(shown);
        addW(page);
        shown = page;
    }
}
