import static testing.Check.equal;
import static testing.Check.that;

import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import java.util.*;
import java.util.function.*;
import testing.Screen;

/** What is set can be read back, and nothing else changes with it. */
final class Descriptions {
    private Descriptions() {}

    /** The steps are pairs: what is set, and what is read then. */
    private record Setting<O, T>(BiConsumer<O, T> setter, Function<O, T> getter, T first, List<T> steps) {
        void check(O writer, O reader, List<Setting<O, ?>> table) {
            equal(first, getter.apply(reader));
            for (int i = 0; i < steps.size(); i += 2) {
                List<?> others = readOthers(reader, table);
                setter.accept(writer, steps.get(i));
                equal(steps.get(i + 1), getter.apply(reader));
                equal(others, readOthers(reader, table));
            }
        }

        private List<?> readOthers(O reader, List<Setting<O, ?>> table) {
            return table.stream().filter(other -> other != this).map(other -> other.getter.apply(reader)).toList();
        }
    }

    private static final class Table<O> {
        final List<Setting<O, ?>> rows = new ArrayList<>();

        Table<O> number(BiConsumer<O, Integer> setter, Function<O, Integer> getter, int first, Integer... steps) {
            rows.add(new Setting<>(setter, getter, first, List.of(steps)));
            return this;
        }

        Table<O> flag(BiConsumer<O, Boolean> setter, Function<O, Boolean> getter, boolean first) {
            rows.add(new Setting<>(setter, getter, first, List.of(!first, !first, first, first)));
            return this;
        }

        <T> Table<O> object(BiConsumer<O, T> setter, Function<O, T> getter, T one, T other) {
            rows.add(new Setting<>(setter, getter, null, Arrays.asList(one, one, other, other, null, null)));
            return this;
        }

        void check(O writer, O reader) {
            rows.forEach(row -> row.check(writer, reader, rows));
        }
    }

    private static QEGroupAnimation groupOf(QEAnimation member) {
        Screen.startEngine();
        QEGroupAnimation group = QEAnimationFactory.createGroupAnimation(true);
        group.addAnimation(member);
        return group;
    }

    private static QEAnimationTimingFunction linear() {
        return QETimingFunctionFactory.createLinearTimingFunction();
    }

    static void keepTheirSettings() {
        QEGroupAnimation group = groupOf(QEAnimationFactory.createOpacityAnimation());
        final int most = Integer.MAX_VALUE;
        new Table<QEAnimation>()
                .number(QEAnimation::setDuration, QEAnimation::getDuration, 1500, 0, 0, most, most)
                .number(QEAnimation::setOffset, QEAnimation::getOffset, 0, 7, 7)
                .number(QEAnimation::setRepeatCount, QEAnimation::getRepeatCount, 1, 0, -1, 3, 3, -5, -1)
                .number(QEAnimation::setFpsLimit, QEAnimation::getFpsLimit, 0, 30, 30, -1, -1)
                .number(QEAnimation::setDirection, QEAnimation::getDirection, 0, 7, 1, 0, 0)
                .number(QEAnimation::setFillAfterMode, QEAnimation::getFillAfterMode, 0, 1, 1, 3, 0, 2, 2, -1, 0)
                .number(QEAnimation::setOnSuspendBehaviour, QEAnimation::getOnSuspendBehaviour, 0, 9, 9)
                .flag(QEAnimation::setAutoReverseEnabled, QEAnimation::isAutoReverseEnabled, false)
                .flag(QEAnimation::setFillBeforeEnabled, QEAnimation::isFillBeforeEnabled, false)
                .flag(QEAnimation::setDeferredStartEnabled, QEAnimation::isDeferredStartEnabled, false)
                .flag(QEAnimation::setSynchronizedStartEnabled, QEAnimation::isSynchronizedStartEnabled, false)
                .object(QEAnimation::setAnimationListener, QEAnimation::getAnimationListener,
                        new Kit.Listener(), new QEAnimationListenerBase())
                .object(QEAnimation::setTimingFunction, QEAnimation::getTimingFunction, new Kit.Square(), linear())
                .object(QEAnimation::setValueInterpolator, QEAnimation::getValueInterpolator,
                        new Kit.Halfway(), new QELinearValueInterpolator())
                .check(group.getAnimation(0), group.getAnimation(0));

        QETransitionAnimation transition = QEAnimationFactory.createTransitionAnimation(2, most);
        equal(List.of(2, most, 1500),
                List.of(transition.getTransitionType(), transition.getTransitionDirection(), transition.getDuration()));
        equal(0, QEAnimationFactory.createTransitionAnimation(1000).getTransitionDirection());
        new Table<QETransitionAnimation>()
                .flag(QETransitionAnimation::enableAlphaBlending, QETransitionAnimation::isAlphaBlendingEnabled, true)
                .flag(QEAnimation::setSynchronizedStartEnabled, QEAnimation::isSynchronizedStartEnabled, false)
                .check(transition, transition);
    }

    static void ofTransactionsKeepTheirSettingsAndThreadsTheirDefaults() throws Exception {
        Table<QEAnimationTransaction> table = new Table<QEAnimationTransaction>()
                .number((t, v) -> t.setDuration(v), t -> t.getDuration(), 1500, 5, 5)
                .number((t, v) -> t.setOffset(v), t -> t.getOffset(), 0, 6, 6)
                .number((t, v) -> t.setOnSuspendBehaviour(v), t -> t.getOnSuspendBehaviour(), 0, 2, 2)
                .flag((t, v) -> t.setDeferredStartEnabled(v), t -> t.isDeferredStartEnabled(), false)
                .flag((t, v) -> t.setSynchronizedStartEnabled(v), t -> t.isSynchronizedStartEnabled(), false)
                .object((t, v) -> t.setAnimationListener(v), t -> t.getAnimationListener(),
                        new Kit.Listener(), new QEAnimationListenerBase())
                .object((t, v) -> t.setTimingFunction(v), t -> t.getTimingFunction(), new Kit.Square(), linear())
                .object((t, v) -> t.setValueInterpolator(v), t -> t.getValueInterpolator(),
                        new Kit.Halfway(), new QELinearValueInterpolator())
                .flag((t, v) -> QEAnimationTransaction.setDefaultEnabled(v),
                        t -> QEAnimationTransaction.getDefaultEnabled(), false)
                .number((t, v) -> QEAnimationTransaction.setDefaultDuration(v),
                        t -> QEAnimationTransaction.getDefaultDuration(), 0, 7, 7)
                .number((t, v) -> QEAnimationTransaction.setDefaultOffset(v),
                        t -> QEAnimationTransaction.getDefaultOffset(), 0, 8, 8)
                .number((t, v) -> QEAnimationTransaction.setDefaultOnSuspendBehaviour(v),
                        t -> QEAnimationTransaction.getDefaultOnSuspendBehaviour(), 0, 3, 3)
                .flag((t, v) -> QEAnimationTransaction.setDefaultDeferredStartEnabled(v),
                        t -> QEAnimationTransaction.isDefaultDeferredStartEnabled(), false)
                .flag((t, v) -> QEAnimationTransaction.setDefaultSynchronizedStartEnabled(v),
                        t -> QEAnimationTransaction.isDefaultSynchronizedStartEnabled(), false)
                .object((t, v) -> QEAnimationTransaction.setDefaultTimingFunction(v),
                        t -> QEAnimationTransaction.getDefaultTimingFunction(), new Kit.Square(), linear())
                .object((t, v) -> QEAnimationTransaction.setDefaultValueInterpolator(v),
                        t -> QEAnimationTransaction.getDefaultValueInterpolator(),
                        new Kit.Halfway(), new QELinearValueInterpolator());
        // The second thread starts from the first values again.
        for (int round = 0; round < 2; round++) {
            Kit.onAnotherThread(() -> {
                QEAnimationTransaction transaction = new QEAnimationTransaction();
                table.check(transaction, transaction);
                equal(List.of(false, true, true), List.of(transaction.end(), transaction.begin(), transaction.end()));
            });
        }
    }

    static void inAGroupAreCopiesOfTheirOwnClass() {
        Object[][] kinds = {
            {QEAnimationFactory.createGroupAnimation(false), QEGroupAnimation.class, 1500},
            {QEAnimationFactory.createGeometryAnimation(), QEFloatAnimation.class, 1500},
            {QEAnimationFactory.createSizeAnimation(), QEVector2fAnimation.class, 1500},
            {QEAnimationFactory.createCustomVector3fAnimation("v"), QEVector3fAnimation.class, 1500},
            {QEAnimationFactory.createContentRectAnimation(), QEVector4fAnimation.class, 1500},
            {QEAnimationFactory.createRotationAnimation(), QEQuaternionAnimation.class, 1500},
            {QEAnimationFactory.createCustomVector3fArrayAnimation("v"), QEPropertyAnimation.class, 1500},
            {QEAnimationFactory.createCustomQuaternionArrayAnimation("q"), QEPropertyAnimation.class, 1500},
            {QEAnimationFactory.createSpriteAnimation(), QESpriteAnimation.class, 1500},
            {QEAnimationFactory.createSkeletalAnimation(new QEClipBoneParams("c", 20)), QESkeletalAnimation.class, 20},
            {QEAnimationFactory.createPoseAnimation(Map.of()), QEPoseAnimation.class, 0},
        };
        for (Object[] kind : kinds) {
            QEAnimation original = (QEAnimation) kind[0];
            QEGroupAnimation group = groupOf(original);
            original.setDuration(1);
            QEAnimation member = group.getAnimation(0);
            equal(group.getAnimation(0).getHandle(), member.getHandle());
            that(member.getHandle() != original.getHandle(), "a copy");
            group.delete();
            equal(List.of(kind[1], kind[2]), List.of(member.getClass(), member.getDuration()));
        }

        QEGroupAnimation group = QEAnimationFactory.createGroupAnimation(false);
        that(!group.isParallel() && groupOf(group).isParallel(), "the modes");
        int id = group.addAnimation(Kit.fade(1));
        equal(id + 1, group.insertAnimation(0, Kit.fade(2)));
        equal(-1, group.insertAnimation(3, Kit.fade(3)));
        equal(-1, group.insertAnimation(0, QEAnimationFactory.createTransitionAnimation(0)));
        equal(List.of(2, 2), List.of(group.getAnimationCount(), group.getAnimation(0).getDuration()));
        equal(List.of(false, true), List.of(group.removeAnimation(2), group.removeAnimation(0)));
        equal(1, group.getAnimation(0).getDuration());
        group.removeAllAnimations();
        equal(0, group.getAnimationCount());
    }

    static void keepTheirKeyFrames() {
        QEQuaternionAnimation turn = QEAnimationFactory.createRotationAnimation();
        turn.setEndValue(new QEQuaternion(1, 2, 3, 4));
        that(turn.addKeyFrame(1, new QEQuaternion()) && !turn.addKeyFrame(1.5f, new QEQuaternion()), "the times");
        equal(List.of(true, false), List.of(turn.removeKeyFrame(1), turn.removeKeyFrame(1)));
        Kit.near(Kit.flat(turn.getStartValue(), turn.getEndValue()), 0, 0, 0, 1, 1, 2, 3, 4);

        QEQuaternionArrayAnimation turns = QEAnimationFactory.createCustomQuaternionArrayAnimation("turns");
        turns.setStartValue(new QEQuaternion[] {new QEQuaternion(1, 2, 3, 4), new QEQuaternion(5, 6, 7, 8)});
        Kit.near(Kit.flat(turns.getStartValue()), 1, 2, 3, 4, 5, 6, 7, 8);
        equal(0, turns.getEndValue().length);

        QESpriteAnimation sprite = QEAnimationFactory.createSpriteAnimation();
        sprite.setStartIndex(2);
        sprite.setSourceSize(256, 128);
        sprite.setFrameSize(64, 32);
        Kit.near(Kit.flat(sprite.getSourceSize(), sprite.getFrameSize()), 256, 128, 64, 32);
        equal(List.of(2, 15), List.of(sprite.getStartIndex(), sprite.getEndIndex()));
        that(sprite.addKeyFrame(4, 0.5f) && sprite.removeKeyFrame(0.5f), "the index, then the time");
        sprite.setFrameSize(1e-30f, 1e-30f);
        equal(Integer.MAX_VALUE - 1, sprite.getEndIndex());
        sprite.setEndIndex(-3);
        equal(-3, sprite.getEndIndex());
    }
}
