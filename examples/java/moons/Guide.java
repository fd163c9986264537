package moons;

import android.graphics.RectF;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEKeyEvent;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.ui.QEWidgetDecorator;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;
import com.corvane.android.sdk.zel.vi.QESurface;

/** The application: a page to choose a moon, a page about it and a dialog, and the keys that lead between them. */
final class Guide extends QEWidget {
    private static final int PAPER = 0xFFF1EEE8;

    private final QESurface surface;
    private final Motion motion;
    private final Portrait portrait = new Portrait(400, 386);
    private final QEWidget listPage = blankPage();
    private final Pages pages = new Pages(listPage);
    private final Dialog dialog = new Dialog(pages);
    private final MoonList list;

    Guide(QESurface surface, Motion motion) {
        super(new QEVector2f(Main.WIDTH, Main.HEIGHT));
        this.surface = surface;
        this.motion = motion;
        list = new MoonList(motion, moon -> portrait.show(moon, motion));
        list.setPosition(36, 116);
        portrait.setPosition(368, 32);
        listPage.addW(list);
        listPage.addW(portrait);
        new QEWidgetDecorator(listPage).addL(Lettering.line("Moons", 48, 36, 32));
        addW(pages);
        addW(dialog);
    }

    void open() {
        surface.getDefaultCamera().setClearColor(0xFF0B1030);
        surface.addW(this);
        surface.setFocus(true);
        list.takeFocus();
    }

    @Override
    public boolean dispatchKeyEvent(QEKeyEvent event) {
        int key = event.getKeyCode();
        if (key != Keys.ENTER && key != Keys.BACK)
            return super.dispatchKeyEvent(event);
        if (event.getKeyAction() != QEKeyEvent.ACTION_DOWN)
            return true;
        if (key == Keys.ENTER)
            goOn();
        else
            goBack();
        return true;
    }

    private void goOn() {
        if (pages.shows(listPage)) {
            QEWidget page = pageAbout(list.getFocusedMoon());
            pages.turnTo(page, 0, motion);
            page.setFocus();
        } else if (!dialog.isOpen()) {
            dialog.setOpen(true, motion);
        }
    }

    private void goBack() {
        if (dialog.isOpen()) {
            dialog.setOpen(false, motion);
        } else if (!pages.shows(listPage)) {
            pages.turnTo(listPage, 1, motion);
            list.takeFocus();
        }
    }

    private QEWidget pageAbout(Moon moon) {
        QEWidget page = blankPage();
        page.setFocusable(true);
        QEWidgetImage sky = new QEWidgetImage(new QEVector2f(380, Main.HEIGHT), 0xFFFFFFFF);
        sky.setBitmap(Artwork.sky(380, Main.HEIGHT), true);
        page.addW(sky);
        QEWidgetImage disc = new QEWidgetImage(new QEVector2f(260, 260), 0xFFFFFFFF);
        disc.setBitmap(Artwork.disc(moon, 260), true);
        disc.setPosition(60, 95);
        page.addW(disc);

        QEWidgetDecorator layers = new QEWidgetDecorator(page);
        layers.addL(Lettering.line(moon.name(), 48, 416, 32));
        layers.addL(Lettering.paragraph(moon.story(), new RectF(416, 120, 770, 290)));
        layers.addL(Lettering.scripts(416, 320));
        return page;
    }

    private static QEWidget blankPage() {
        return new QEWidgetImage(new QEVector2f(Main.WIDTH, Main.HEIGHT), PAPER);
    }
}
