package testing;

/** Binds the native methods of the engine's classes, as an application does when it starts. */
final class NativeLibrary {
    private NativeLibrary() {}

    static void load() {
        System.loadLibrary("Zel");
    }
}
