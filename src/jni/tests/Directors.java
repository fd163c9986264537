package com.corvane.android.sdk.zel.probe;

import java.lang.ref.WeakReference;
import testing.Check;

/** The exports that connect a director, which no proxy calls in these ways. */
final class Directors {
    private static QECallback answering(float answer) {
        return new QECallback() {
            @Override
            public float onFloat(float value) {
                return answer;
            }
        };
    }

    static void connectOnceAndChangeOwnership() {
        QEJNI.QECallback_director_connect(answering(0), 0, true, true);
        QEJNI.QECallback_change_ownership(answering(0), 0, true);
        QEJNI.delete_QECallback(0);

        long director = QEJNI.new_QECallback();
        QECallback peer = answering(1);
        WeakReference<QECallback> weak = new WeakReference<>(peer);
        QEJNI.QECallback_director_connect(peer, director, true, true);
        QEJNI.QECallback_director_connect(answering(2), director, true, false);
        QEJNI.QECallback_change_ownership(peer, director, false);
        peer = null;
        Check.collectGarbage();
        Check.that(weak.get() != null, "a director that owns its peer keeps it");
        Check.equal(1f, QEJNI.QECallback_onFloat(director, null, 0));

        QEJNI.QECallback_change_ownership(weak.get(), director, true);
        Check.eventually(() -> !reachesPeer(director), "one that Java owns does not");
        QEJNI.delete_QECallback(director);
    }

    private static boolean reachesPeer(long director) {
        try {
            return QEJNI.QECallback_onFloat(director, null, 0) == 1;
        } catch (NullPointerException gone) {
            Check.equal("null upcall object in Qenx::Callback::onFloat ", gone.getMessage());
            return false;
        }
    }
}
