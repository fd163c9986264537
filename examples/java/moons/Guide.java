package moons;

import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEKeyEvent;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.vi.QESurface;

/** The application: a page to choose a moon, a page about it and a dialog, and the keys that lead between them. */
final class Guide extends QEWidget {
    private final Motion motion;
    private final ListPage listPage;
    private final MoonPage moonPage = new MoonPage();
    private final Pages pages;
    private final Dialog dialog;

    Guide(Motion motion) {
        super(new QEVector2f(Theme.WIDTH, Theme.HEIGHT));
        this.motion = motion;
        listPage = new ListPage(motion);
        pages = new Pages(listPage);
        dialog = new Dialog(pages);
        addW(pages);
        addW(dialog);
    }

    void showOn(QESurface surface) {
        surface.getDefaultCamera().setClearColor(Theme.INK);
        surface.addW(this);
        surface.setFocus(true);
        listPage.list.takeFocus();
    }

    /** A key passes every widget on its way down to the one with the focus. */
    @Override
    public boolean dispatchKeyEvent(QEKeyEvent event) {
        if (event.getKeyAction() != QEKeyEvent.ACTION_DOWN)
            return true; // or the release of an arrow key would move the focus once more
        int key = event.getKeyCode();
        if (key != Keys.ENTER && key != Keys.BACK)
            return super.dispatchKeyEvent(event);
        if (!motion.isAtRest())
            return true;
        if (key == Keys.ENTER)
            goOn();
        else
            goBack();
        return true;
    }

    private void goOn() {
        if (pages.shows(listPage)) {
            // A transition works on still pictures of both pages: the globe must be drawn before, and move after.
            moonPage.prepare(listPage.list.getChosen(), getSurface());
            motion.whenDrawn(getSurface(), () -> {
                pages.turnTo(moonPage, Pages.FORWARD, motion);
                moonPage.setFocus();
                motion.whenAtRest(moonPage::animate);
            });
        } else if (!dialog.isOpen()) {
            dialog.setOpen(true, motion);
        }
    }

    private void goBack() {
        if (dialog.isOpen()) {
            dialog.setOpen(false, motion);
        } else if (pages.shows(moonPage)) {
            pages.turnTo(listPage, Pages.BACKWARD, motion);
            moonPage.close();
            listPage.list.takeFocus();
        }
    }
}
