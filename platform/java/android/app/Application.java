package android.app;

import android.content.Context;
import android.content.res.AssetManager;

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

    /** Those of the folder that the system property android.assets names, or else of "assets". */
    @Override
    public AssetManager getAssets() {
        return new AssetManager(System.getProperty("android.assets", "assets"));
    }
}
