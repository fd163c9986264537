package android.content;

import android.content.res.AssetManager;

/** What an application knows of its surroundings. */
public abstract class Context {
    public abstract Context getApplicationContext();

    public abstract ClassLoader getClassLoader();

    public abstract AssetManager getAssets();
}
