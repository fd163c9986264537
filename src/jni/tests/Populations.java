package com.corvane.android.sdk.zel.base;

import java.util.stream.IntStream;
import testing.Check;

/** When the library asks for a collection. */
final class Populations {
    private static final long MEGABYTE = 1_000_000;

    private Populations() {}

    private static int add(int megabytes) {
        return (int) IntStream.range(0, megabytes).filter(i -> Population.isCollectionDue(MEGABYTE)).count();
    }

    private static void remove(int megabytes, boolean isCollected) {
        IntStream.range(0, megabytes).forEach(i -> Population.remove(MEGABYTE, isCollected));
    }

    static void aCollectionIsDueWhenTheMemoryHasDoubled() {
        Check.equal(2, add(200));
        Check.equal(0, add(199)); // whoever keeps it is left alone
        remove(240, false);
        Check.equal(0, add(240)); // and so is whoever deletes it and makes others
        Check.equal(1, add(1));

        remove(280, true);
        Check.equal(0, add(119));
        Check.equal(1, add(1)); // twice the 120 that the collection has left
    }

    private static final class Node extends QENode {
        Node(boolean owns) {
            super(1, owns);
        }

        @Override
        protected void destroy(long address) {}
    }

    static void memoryCountsOnceAndAsLongAsAnyProxyHoldsIt() {
        Node texture = new Node(true);
        texture.setWeight(99 * MEGABYTE);
        texture.setWeight(60 * MEGABYTE);
        new Node(false).setWeight(60 * MEGABYTE); // another's
        Check.equal(0, add(39));
        remove(39, false);

        Node layer = new Node(true);
        layer.setWeight(0);
        layer.weighTexture(texture);
        layer.weighTexture(texture);
        texture.delete();
        texture.delete();
        texture.setWeight(90 * MEGABYTE);
        Check.equal(0, add(39));
        Check.equal(1, add(1));

        layer.weighPicture(20 * MEGABYTE); // 60 are gone
        remove(40, true);
        layer.delete();
        Check.equal(0, add(99));
        Check.equal(1, add(1));
    }
}
