/** How a run is asked for: ZEL_SEED chooses another one, ZEL_SECONDS a long one. */
final class Run {
    static final long SEED = read("ZEL_SEED", 1);
    private static final long SECONDS = read("ZEL_SECONDS", 0);

    private final long start = System.nanoTime();
    private final int leastRounds;

    /** Without ZEL_SECONDS it has this many rounds, however fast the machine is. */
    Run(int leastRounds) {
        this.leastRounds = leastRounds;
        System.out.println("ZEL_SEED=" + SEED);
    }

    boolean hasRound(int round) {
        return round < leastRounds || System.nanoTime() - start < SECONDS * 1_000_000_000L;
    }

    /** An exception is allowed: what a call-back throws may come out anywhere. An Error is not. */
    static void survive(Runnable action) {
        try {
            action.run();
        } catch (RuntimeException allowed) {
            // The process lives, which is all that is asked.
        }
    }

    private static long read(String name, long otherwise) {
        String value = System.getenv(name);
        return value != null ? Long.parseLong(value) : otherwise;
    }
}
