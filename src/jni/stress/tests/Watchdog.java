import java.io.*;
import java.nio.file.*;

/**
 * Ends the process when a call hangs or memory runs away, and writes the calls of the round to a file, where they
 * outlast a crash.
 */
final class Watchdog {
    interface Work {
        void run(Watchdog watchdog) throws Exception;
    }

    private static final long PATIENCE_NANOS = 180_000_000_000L;
    private static final long MOST_KILOBYTES = 2 << 20;

    private final Thread watched = Thread.currentThread();
    private final Thread thread = new Thread(this::watch);
    private final Path trailPath = Files.createTempFile(Path.of("").toAbsolutePath(), "last_calls_", ".txt");
    private final RandomAccessFile trail = new RandomAccessFile(trailPath.toFile(), "rw");
    private volatile long lastSign = System.nanoTime();
    private volatile String lastCall;

    private Watchdog() throws IOException {}

    /** The file stays unless the work returns. */
    static void guard(Work work) throws Exception {
        Watchdog watchdog = new Watchdog();
        System.out.println("After a failure the last calls are in " + watchdog.trailPath);
        watchdog.thread.start();
        try (watchdog.trail) {
            work.run(watchdog);
        } finally {
            watchdog.thread.interrupt();
        }
        Files.delete(watchdog.trailPath);
    }

    /** At once: Runtime.halt runs the handlers of exit, while the call goes on. */
    private static native void endProcess();

    void beginRound() throws IOException {
        trail.setLength(0);
    }

    void note(String call) {
        long now = System.nanoTime();
        if (now - lastSign > 5_000_000_000L && lastCall != null) {
            System.out.printf("slow, %d ms: %s%n", (now - lastSign) / 1_000_000, lastCall);
        }
        lastSign = now;
        lastCall = call;
        try {
            trail.write((call + "\n").getBytes());
        } catch (IOException failure) {
            throw new AssertionError(failure);
        }
    }

    private void watch() {
        try {
            while (System.nanoTime() - lastSign < PATIENCE_NANOS && peakKilobytes() < MOST_KILOBYTES) {
                Thread.sleep(50);
            }
            AssertionError failure = new AssertionError("hangs or takes too much, " + peakKilobytes() + " kB: " + lastCall);
            failure.setStackTrace(watched.getStackTrace());
            failure.printStackTrace();
            endProcess();
        } catch (InterruptedException | IOException closed) {
            // The run is over.
        }
    }

    private static long peakKilobytes() throws IOException {
        return Long.parseLong(Files.readString(Path.of("/proc/self/status")).replaceAll("(?s).*VmHWM:\\s*(\\d+).*", "$1"));
    }
}
