package com.corvane.android.sdk.zel.base;

import java.util.stream.LongStream;
import testing.Check;

/** When the library asks for a collection. */
final class Populations {
    private static final long MEGABYTE = 1_000_000;

    private Populations() {}

    /** How many collections are due while the memory grows. */
    private static long grow(long from, long to) {
        return LongStream.rangeClosed(from, to).filter(size -> Population.isCollectionDue(size * MEGABYTE)).count();
    }

    static void aCollectionIsDueWhenTheMemoryHasDoubled() {
        Check.equal(2L, grow(0, 200));
        Check.equal(0L, grow(200, 399)); // whoever keeps it is left alone
        Check.equal(0L, grow(160, 399)); // and so is whoever deletes it and makes others
        Population.shrink(0); // a proxy of something that others hold
        Check.equal(0L, grow(160, 399));

        Population.shrink(1);
        Check.equal(0L, grow(120, 239));
        Check.equal(1L, grow(240, 240)); // twice the 120 that the collection has left
        Population.shrink(1);
        Check.equal(0L, grow(20, 99));
        Check.equal(1L, grow(100, 199));
    }
}
