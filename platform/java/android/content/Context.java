package android.content;

/** What an application knows of its surroundings. */
public abstract class Context {
    public abstract Context getApplicationContext();

    public abstract ClassLoader getClassLoader();
}
