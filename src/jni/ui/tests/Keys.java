import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import com.corvane.android.sdk.zel.within.QEWithin;
import java.util.*;
import java.util.function.*;
import testing.Check;
import testing.Screen;

final class Keys {
    private static final long LONGEST = 9_000_000_000_000_000L;
    private static final String CLEF = "\uD834\uDD1E";
    private static final int[] ENGINE_FLAGS = {0, 32, 256, 16, 1024, 8, 4, 128, 2, 512, 64, 1, 0, 0};
    private static final List<String> MODIFIERS = List.of("LeftCtrlPressed", "RightCtrlPressed", "LeftShiftPressed",
            "RightShiftPressed", "LeftAltPressed", "RightAltPressed", "FunctionPressed", "MetaPressed", "SymPressed",
            "NumLockOn", "CapsLockOn", "ScrollLockOn", "System", "Printable");

    private static String describe(QEKeyEvent e) {
        StringBuilder text = new StringBuilder(e.getKeyCode() + " " + e.getKeyAction() + " " + e.getKeyFlag() + " "
                + e.getRepeatCount() + " " + e.getEventTime() + " " + e.getDownTime() + " " + e.getCharacter() + " ");
        MODIFIERS.forEach(name -> text.append((Boolean) Settings.call(e, "is" + name) ? 1 : 0));
        return text.toString();
    }

    static void arriveAsTheyWereSent() {
        try (Screen screen = new Screen(16, 8)) {
            String[] seen = {null};
            QEWidget editor = Kit.add(Kit.add(screen, new QEWidget(Kit.SIZE)), new QEWidget(Kit.SIZE) {
                @Override public boolean dispatchKeyEvent(QEKeyEvent e) {
                    e.setKeyEvent(e.getKeyCode() + 1, e.getKeyAction(), e.getEventTime(), e.getCharacter(), e.getKeyFlag());
                    return super.dispatchKeyEvent(e);
                }
            });
            QEWithin.addKeyProbe(Kit.add(editor, new QEWidget(Kit.SIZE) {
                @Override public boolean dispatchKeyEvent(QEKeyEvent e) {
                    seen[0] = describe(e);
                    return super.dispatchKeyEvent(e);
                }
            }));
            for (int i = 0; i < MODIFIERS.size(); i++) {
                QEKeyEvent event = new QEKeyEvent(40, QEKeyEvent.ACTION_UP, 5, CLEF, i);
                event.setDownTime(-7);
                event.setRepeatCount(3);
                Settings.call(event, "set" + MODIFIERS.get(i), true);
                String one = "0".repeat(i) + "1" + "0".repeat(13 - i);
                Check.equal("40 1 " + i + " 3 5 -7 " + CLEF + " " + one, describe(event));
                Check.that(screen.surface.onKeyEvent(event), "consumed");
                String carried = CLEF + " " + (i < 12 ? one : "0".repeat(14));
                Check.equal("41 1 " + (i < 12 ? i : 0) + " 0 5 -7 " + carried, seen[0]);
                Check.equal("41 2 " + ENGINE_FLAGS[i] + " 0 62167219200005000 62167219199993000 " + carried,
                        QEWithin.getProbedKey());
            }

            QEKeyEvent extreme = new QEKeyEvent(40, Integer.MAX_VALUE, Long.MAX_VALUE, "", -1);
            extreme.setDownTime(Long.MIN_VALUE);
            screen.surface.onKeyEvent(extreme);
            Check.equal("41 2147483647 0 0 " + LONGEST + " " + -LONGEST + "  00000000000000", seen[0]);
            extreme.resetKeyEvent();
            Check.that(describe(extreme).startsWith("0 3 0 0 ")
                    && Math.abs(extreme.getDownTime() - System.currentTimeMillis()) < 3_600_000, describe(extreme));
        }
    }

    static void areOnlyLent() {
        try (Screen screen = new Screen(16, 8)) {
            List<QEKeyEvent> kept = new ArrayList<>();
            QEWidget widget = Kit.add(screen, new QEWidget(Kit.SIZE) {
                @Override public boolean onKeyEvent(QEKeyEvent event) {
                    kept.add(event);
                    throw new IllegalStateException("thrown by the test");
                }
            });
            widget.setKeyEventListener(new QEWidgetListener() {
                @Override public boolean onKeyEvent(QEKeyEvent event, QEWidget from) { return !kept.add(event); }
            });
            Kit.focus(widget);
            Kit.refused("thrown by the test", () -> Kit.press(screen, Kit.LETTER));
            Check.equal(2, kept.size());
            kept.forEach(event -> Check.fails(NullPointerException.class, "Object is null", event::getKeyCode));
        }
    }

    static void passAListenerWithoutItsMethod() {
        try (Screen screen = new Screen(16, 8)) {
            boolean[] handled = {false};
            QEWidget widget = Kit.add(screen, new QEWidget(Kit.SIZE) {
                @Override public boolean onKeyEvent(QEKeyEvent event) { return handled[0] = true; }
            });
            widget.setKeyEventListener(new QEWidgetListenerBase() {});
            Kit.focus(widget);
            Check.fails(RuntimeException.class, "Attempted to invoke pure virtual method Qenx::WidgetListener::onKeyEvent.",
                    () -> Kit.press(screen, Kit.LETTER));
            Check.that(handled[0], "the widget's own handler");
        }
    }
}
