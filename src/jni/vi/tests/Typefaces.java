import com.corvane.android.sdk.zel.vi.QETypeface;
import testing.Check;
import testing.Screen;

final class Typefaces {
    static void areSharedUntilTheyAreReset() {
        Screen.context();
        long bold = QETypeface.create(QETypeface.BOLD).getHandle();
        QETypeface typeface = QETypeface.create(null, QETypeface.BOLD);
        Check.equal(bold, typeface.getHandle());
        Check.equal(QETypeface.NORMAL, QETypeface.create(7).getStyle());
        Check.equal(QETypeface.NORMAL, QETypeface.create("", -1).getStyle());

        QETypeface copy = new QETypeface(typeface);
        QETypeface.resetDefault(typeface, "DejaVu Serif", QETypeface.ITALIC);
        QETypeface.reinitDefaultFonts();
        Check.equal("DejaVu Serif", typeface.getFamilyName());
        Check.equal(QETypeface.ITALIC, typeface.getStyle());
        Check.equal(bold, copy.getHandle());
    }
}
