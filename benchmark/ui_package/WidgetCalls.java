import android.graphics.Bitmap;
import android.graphics.Canvas;
import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.base.QEVector3f;
import com.corvane.android.sdk.zel.ui.*;
import testing.Screen;

/** The Java side of the group "ui". When it is busy, its widgets have a listener and overrides. */
final class WidgetCalls {
    private static final QEVector2f SIZE = new QEVector2f(4, 4);

    private final Screen screen;
    private final QEWidget[] row;
    private final QEWidgetCanvas canvas;
    private final QEKeyEvent letter = new QEKeyEvent(30, QEKeyEvent.ACTION_DOWN);
    private final QEKeyEvent[] arrows = {new QEKeyEvent(21, 0), new QEKeyEvent(22, 0)};
    private QEWidget deepest;
    private int turn;

    WidgetCalls(int side, int count, int depth, boolean busy) {
        screen = new Screen(side, side);
        QEWidget parent = make(false);
        screen.surface.addW(parent);
        QEWidgetListener listener = new QEWidgetListener() {
            @Override
            public void onPositionChanged(QEWidget widget, QEVector3f position) {}
        };
        row = new QEWidget[count];
        for (int i = 0; i < count; i++) {
            row[i] = make(busy);
            row[i].setWidgetTransformationListener(busy ? listener : null);
            parent.addW(row[i]);
        }
        move();
        deepest = make(busy);
        screen.surface.addW(deepest);
        for (int level = 1; level < depth; level++) {
            QEWidget child = make(busy);
            deepest.addW(child);
            deepest = child;
        }
        canvas = new QEWidgetCanvas(new QEVector2f(side, side), Bitmap.Config.ARGB_8888) {
            @Override
            public void onDraw(Canvas on) {
                on.drawColor(0xFF3060C0);
            }
        };
        screen.surface.addW(canvas);
    }

    private static QEWidget make(boolean busy) {
        QEWidget widget = !busy ? new QEWidget(SIZE) : new QEWidget(SIZE) {
            @Override
            public boolean dispatchKeyEvent(QEKeyEvent event) {
                return super.dispatchKeyEvent(event);
            }

            @Override
            public boolean isFocusable() {
                return super.isFocusable();
            }
        };
        widget.setFocusable(true);
        return widget;
    }

    void move() {
        turn ^= 1;
        for (int i = 0; i < row.length; i++) {
            row[i].setPosition(i * 6 + turn, 0);
        }
    }

    void focusDeepest() {
        deepest.setFocus();
    }

    void pressLetter() {
        screen.surface.onKeyEvent(letter);
    }

    void focusRow() {
        row[row.length / 2].setFocus();
    }

    void pressArrow() {
        screen.surface.onKeyEvent(arrows[turn ^= 1]);
    }

    void draw() {
        Screen.waitUntilDrawn(screen.surface);
    }

    void redrawPatch() {
        canvas.invalidate(new RectF(64, 64, 96, 96));
        draw();
    }

    void close() {
        screen.close();
    }
}
