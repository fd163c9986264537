package com.corvane.android.sdk.zel.base;

/** Opens the library's own registrator to the tests. */
public final class RegistratorInUse {
    private RegistratorInUse() {}

    public static QERegistrator get() {
        return Registrators.getNewest();
    }
}
