package android.app;

import android.content.Context;

/** The context that lives as long as the process. */
public class Application extends Context {
    @Override
    public Context getApplicationContext() {
        return this;
    }

    @Override
    public ClassLoader getClassLoader() {
        return getClass().getClassLoader();
    }
}
