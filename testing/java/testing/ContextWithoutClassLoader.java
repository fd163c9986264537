package testing;

import android.app.Application;

/** A context that is not ready yet. */
final class ContextWithoutClassLoader extends Application {
    @Override
    public ClassLoader getClassLoader() {
        return null;
    }
}
