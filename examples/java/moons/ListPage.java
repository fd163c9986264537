package moons;

import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.ui.QEWidgetDecorator;
import com.corvane.android.sdk.zel.ui.QEWidgetImage;

/** The first page: the list, and beside it a postcard from the moon that has the focus. */
final class ListPage extends QEWidgetImage {
    final MoonList list;

    private final Motion motion;
    private final Postcard postcard = new Postcard();
    private final Title title = new Title(Moon.ALL.get(0).name());

    ListPage(Motion motion) {
        super(new QEVector2f(Theme.WIDTH, Theme.HEIGHT), Theme.PAPER);
        this.motion = motion;
        list = new MoonList(motion, this::show);
        list.setPosition(26, 128);
        addW(list);

        postcard.setPosition(348, 32);
        title.setPosition(380, 351);
        QEWidgetDecorator layers = new QEWidgetDecorator(this);
        layers.addL(Lettering.heading("Moons", 46, Theme.INK, 35, 32));
        layers.addL(Lettering.line("Four worlds worth the journey", 15, Theme.FADED_INK, 37, 92));
        layers.addL(postcard);
        layers.addL(Lettering.line("GREETINGS FROM", 11, Theme.GOLD, 380, 323));
        layers.addL(title);
    }

    private void show(Moon moon) {
        postcard.slideTo(moon, motion);
        title.morphTo(moon.name(), motion);
    }
}
