package com.corvane.android.sdk.zel.base;

import java.util.stream.IntStream;
import testing.Check;

/** When the library asks for a collection. */
final class Populations {
    private Populations() {}

    private static int add(int count) {
        return (int) IntStream.range(0, count).filter(i -> Population.isCollectionDue()).count();
    }

    private static void remove(int count, boolean isCollected) {
        IntStream.range(0, count).forEach(i -> Population.remove(isCollected));
    }

    static void aCollectionIsDueWhenNodesHaveDoubled() {
        Check.equal(2, add(10_000));
        Check.equal(0, add(9_999)); // whoever keeps them is left alone
        remove(12_000, false);
        Check.equal(0, add(12_000)); // and so is whoever deletes them and makes others
        Check.equal(1, add(1));

        remove(14_000, true);
        Check.equal(0, add(5_999));
        Check.equal(1, add(1)); // twice the 6,000 that the collection has left
    }
}
