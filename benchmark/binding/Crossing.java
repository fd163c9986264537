import com.corvane.android.sdk.zel.base.QEProxy;
import com.corvane.android.sdk.zel.measured.QECurve;
import com.corvane.android.sdk.zel.measured.QEDial;

/** The Java side of the group "binding". */
final class Crossing extends QECurve {
    private final QEDial dial = new QEDial();

    @Override
    public float getValue(float time) {
        return time * time;
    }

    void setThroughProxy(int count) {
        for (int i = 0; i < count; i++) {
            dial.setValue(i);
        }
    }

    void setBare(int count) {
        long address = QEProxy.getCPtr(dial);
        for (int i = 0; i < count; i++) {
            setValue(address, i);
        }
    }

    private static native void setValue(long dial, float value);
}
