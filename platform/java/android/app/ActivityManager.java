package android.app;

/** Tells whose turn it is at the device. */
public class ActivityManager {
    private static volatile int currentUser;

    private ActivityManager() {}

    /** The owner, 0, unless a test has set another user. */
    public static int getCurrentUser() {
        return currentUser;
    }

    /** For tests; the platform has no such method. */
    public static void setCurrentUser(int user) {
        currentUser = user;
    }
}
