import android.app.Application;
import android.graphics.RectF;
import android.os.Looper;
import android.view.Surface;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.QEWidget;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.reflect.*;
import java.util.*;
import java.util.regex.*;
import java.util.stream.*;
import testing.Check;
import testing.Screen;

/**
 * Makes every public call with drawn arguments, beside surfaces that draw. A round has objects of its own and goes
 * through all calls once; round n of a seed is the first round of that seed plus n.
 */
final class RandomCalls {
    private static final int CALLS_FOR_A_SCENE = 300;
    private static final int DEEPEST_MAKING = 3;
    /** But for the answer to a file argument that lacks getFD, an Error shows a broken binding. */
    private static final Pattern ERROR = Pattern.compile("java\\.[\\w.]*Error(?!.*getFD).*");

    private final Api api = new Api();
    private final List<Executable> makers = new ArrayList<>(CallBacks.makeSubclasses(api));
    private final Map<Class<?>, List<Executable>> makersOf = new HashMap<>();
    private final Map<Class<?>, List<Executable>> usersOf = new HashMap<>();
    private final Map<Class<?>, List<Executable>> methodsOf = new HashMap<>();
    private final Set<Executable> unreached = new LinkedHashSet<>(api.calls);
    private final Thread uiThread = Thread.currentThread();
    private final Watchdog watchdog;

    private final Random random = new Random();
    private final Values values = new Values(random, this::pick);
    private final List<Object> pool = new ArrayList<>();
    private final List<Screen> screens = new ArrayList<>();
    private Object receiver;
    private Error brokenBinding;
    private int depth;
    private long returned;
    private long thrown;
    private long answers;

    private RandomCalls(Watchdog watchdog) throws Exception {
        this.watchdog = watchdog;
        makers.addAll(api.calls);
        CallBacks.answer = this::answer;
    }

    static void returnOrThrow() throws Exception {
        Watchdog.guard(watchdog -> {
            int[] firstScreen = drawFirstScreen();
            RandomCalls calls = new RandomCalls(watchdog);
            Run run = new Run(1);
            for (int round = 0; run.hasRound(round); round++) {
                watchdog.beginRound();
                watchdog.note("ZEL_SEED=" + (Run.SEED + round));
                calls.playRound(Run.SEED + round, calls.api.calls);
                Values.closeStreams();
                Check.that(Arrays.equals(firstScreen, drawFirstScreen()), "the first screen has changed");
            }
            for (int attempt = 1; attempt <= 20 && !calls.unreached.isEmpty(); attempt++) {
                calls.playRound(-attempt, calls.unreached);
                Values.closeStreams();
            }
            System.out.printf("%d different calls: %d returned, %d threw%n", calls.api.calls.size(), calls.returned, calls.thrown);
            Check.that(calls.unreached.isEmpty(), "never reached: " + calls.unreached);
        });
    }

    private static int[] drawFirstScreen() {
        new QEContext(new Application()).delete(); // takes the last provider's place
        try (Screen screen = new Screen(160, 60)) {
            screen.surface.getDefaultCamera().setClearColor(0xFFFFFFFF);
            QELayerText hello = new QELayerText(new RectF(0, 0, 160, 60));
            hello.setText("Hello");
            hello.setTextSize(48);
            screen.root.addL(hello);
            int[] picture = screen.draw();
            Check.that(Arrays.stream(picture).filter(pixel -> pixel == 0xFF000000).count() > 500, "black letters");
            return picture;
        }
    }

    private void playRound(long seed, Collection<Executable> calls) {
        Random plan = new Random(seed);
        List<Executable> order = new ArrayList<>(calls);
        Collections.shuffle(order, plan);
        // Short scenes: before long the calls have spoilt a surface so that it draws nothing.
        for (int first = 0; first < order.size(); first += CALLS_FOR_A_SCENE) {
            List<Executable> scene = order.subList(first, Math.min(order.size(), first + CALLS_FOR_A_SCENE));
            Matcher error = ERROR.matcher(Screen.logOf(() -> playScene(plan, scene)));
            if (error.find()) {
                throw new AssertionError("a call into Java is broken: " + error.group());
            }
        }
    }

    private void playScene(Random plan, List<Executable> calls) {
        beginScene();
        for (Executable call : calls) {
            random.setSeed(plan.nextLong()); // what the threads' timing changes stays within one step
            step(call);
            if (brokenBinding != null) {
                throw brokenBinding;
            }
        }
        endScene();
    }

    private void beginScene() {
        for (boolean renderThread : new boolean[] {true, true, false}) {
            QESurfaceConfiguration configuration = Screen.configuration(renderThread);
            configuration.mBackgroundThreadCount = 1;
            Screen screen = new Screen(48, 48, configuration);
            screens.add(screen);
            pool.addAll(List.of(screen.surface, screen.root, screen.surface.getDefaultCamera()));
        }
        showOnAll();
        addMeddler(screens.get(2));
    }

    /** What the calls do to these objects reaches every surface. */
    private void showOnAll() {
        QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(8, 8);
        QEMaterial material = new QEMaterial();
        QEFilterPass pass = new QEFilterPass(true);
        QEFilter filter = new QEFilter();
        filter.addFilterPass(pass);
        pool.addAll(List.of(texture, material, pass, filter));
        for (Screen screen : screens) {
            QELayerImage image = new QELayerImage();
            image.setSize(20, 20);
            image.setTexture(texture);
            image.addMaterial(material);
            image.addFilter(filter);
            screen.root.addL(image);
            pool.add(image);
        }
    }

    /** A layer whose call-backs make calls in the middle of every frame, until one of the calls spoils it. */
    private void addMeddler(Screen screen) {
        QELayerOGL layer = new QELayerOGL();
        QERenderInterface renderer = new QERenderInterface() {
            @Override
            public boolean needRedraw() {
                return answer(boolean.class, new Object[] {screen.surface, screen.root, layer}).equals(true);
            }
        };
        QEAnimationTimingFunction timing = new QEAnimationTimingFunction() {
            @Override
            public float getInterpolationTime(float time) {
                return (Float) answer(float.class, new Object[] {screen.surface, screen.root, layer});
            }
        };
        QEFloatAnimation fade = Storm.fade(1_000_000, 0);
        fade.setTimingFunction(timing);
        layer.setRenderer(renderer);
        layer.setSize(20, 20);
        layer.addAnimation(fade);
        screen.root.addL(layer);
        pool.addAll(List.of(layer, renderer, timing, fade));
    }

    private void endScene() {
        watchdog.note("the scene ends");
        Collections.shuffle(pool, random);
        for (int i = 0; i < pool.size(); i++) { // call-backs may add to it
            if (pool.get(i) instanceof QEProxy proxy) {
                Run.survive(proxy::delete);
            } else if (pool.get(i) instanceof Surface window) {
                window.release();
            }
        }
        screens.forEach(Screen::close);
        screens.clear();
        pool.clear();
        receiver = null;
        QEAnimationTransaction closer = new QEAnimationTransaction();
        while (closer.end()) {} // one that was begun twice is open twice, and would animate the first screen
        closer.delete();
        QEAnimationTransaction.setDefaultEnabled(false);
        QEConfiguration.setDebugInfoEnabled(false);
        new QEContext(new Application()).delete();
        turnLoop(0);
    }

    /** The call, then more of the same object's, which is then handed to others: so that it comes to be drawn. */
    private void step(Executable call) {
        values.oddness = values.oneOf(List.of(0.0, 0.1, 0.3, 0.7));
        Object subject = Api.needsReceiver(call) ? pick(call.getDeclaringClass()) : null;
        Object result = invoke(call, subject, null);
        subject = subject == null ? result : subject;
        if (subject instanceof QEProxy) {
            Class<?> type = subject.getClass();
            for (int left = random.nextInt(3); left > 0; left--) {
                invoke(values.oneOf(methodsOf(type)), subject, null);
            }
            List<Executable> users = usersOf.computeIfAbsent(type, key -> api.calls.stream().filter(user -> takes(user, type)).toList());
            if (!users.isEmpty()) {
                Executable user = values.oneOf(users);
                invoke(user, Api.needsReceiver(user) ? pick(user.getDeclaringClass()) : null, subject);
            }
        }
        turnLoop(random.nextInt(8) == 0 ? 2 : 0);
    }

    private List<Executable> methodsOf(Class<?> type) {
        return methodsOf.computeIfAbsent(type, key -> api.calls.stream()
                .filter(call -> Api.needsReceiver(call) && call.getDeclaringClass().isAssignableFrom(type))
                .toList());
    }

    private static boolean takes(Executable call, Class<?> type) {
        return Stream.of(call.getParameterTypes())
                .anyMatch(wanted -> wanted != Object.class && wanted != QEProxy.class && wanted.isAssignableFrom(type));
    }

    private void turnLoop(int milliseconds) {
        watchdog.note("the loop turns");
        for (int i = 0; i < 4; i++) {
            Run.survive(() -> Looper.myLooper().runNext(milliseconds / 2));
        }
    }

    /** Null when it threw. The given object, if any, is the first argument that it can be. */
    private Object invoke(Executable call, Object target, Object given) {
        if (Api.needsReceiver(call) && target == null) {
            return null;
        }
        Class<?>[] types = call.getParameterTypes();
        Object[] arguments = new Object[types.length];
        for (int i = 0; i < types.length; i++) {
            receiver = target;
            boolean fits = types[i].isInstance(given);
            arguments[i] = fits ? given : values.draw(types[i]);
            given = fits ? null : given;
        }
        if (!isDeleted(target)) {
            unreached.remove(call);
        }
        watchdog.note(describe(target) + " " + call.getName() + describe(arguments));
        try {
            Object result = call instanceof Method method ? method.invoke(target, arguments) : ((Constructor<?>) call).newInstance(arguments);
            returned++;
            if (result instanceof QEProxy) {
                watchdog.note("    " + describe(result));
            }
            if (result != null && result.getClass().getName().endsWith("PropertyListenerBase")) {
                return null; // it would be handed addresses to own; its subclass that takes objects serves
            }
            admit(result);
            return result;
        } catch (InvocationTargetException failure) {
            if (failure.getCause() instanceof Error error && brokenBinding == null && ERROR.matcher(error.toString()).find()) {
                brokenBinding = error; // not thrown here: on its way out of a call-back it would become an exception
            }
            thrown++;
            watchdog.note("    " + failure.getCause());
            return null;
        } catch (ReflectiveOperationException failure) {
            throw new AssertionError(failure);
        }
    }

    private void admit(Object object) {
        if (!(object instanceof QEProxy) || pool.stream().anyMatch(known -> known == object)) {
            return;
        }
        pool.add(object);
        if (screens.isEmpty() || random.nextInt(4) == 0) {
            return;
        }
        Screen screen = values.oneOf(screens);
        if (object instanceof QELayer layer) {
            watchdog.note(describe(layer) + " is shown on " + describe(screen.surface));
            Run.survive(() -> {
                layer.setSize(20, 20);
                screen.root.addL(layer);
            });
        } else if (object instanceof QEWidget widget) {
            watchdog.note(describe(widget) + " is shown on " + describe(screen.surface));
            Run.survive(() -> screen.surface.addW(widget));
        }
    }

    /** An object of the pool or a new one; null when there is none to be had. */
    private Object pick(Class<?> type) {
        if (type == Surface.class) {
            pool.add(random.nextInt(4) == 0 && !screens.isEmpty() ? values.oneOf(screens).window : new Surface(16, 16));
            return pool.get(pool.size() - 1);
        }
        boolean odd = values.isOdd();
        if (odd && random.nextBoolean()) {
            Object relative = receiver instanceof QELayer layer && !isDeleted(layer) && random.nextBoolean() ? layer.getParent() : receiver;
            if (type.isInstance(relative)) {
                return relative;
            }
        }
        List<Object> fitting = pool.stream().filter(object -> type.isInstance(object) && (odd || !isDeleted(object))).toList();
        Object made = random.nextInt(4 * fitting.size() + 1) == 0 ? make(type) : null;
        Object picked = made != null || fitting.isEmpty() ? made : values.oneOf(fitting);
        if (odd && random.nextInt(16) == 0 && picked instanceof QEProxy proxy) {
            watchdog.note(describe(proxy) + " delete");
            Run.survive(proxy::delete);
        }
        return picked;
    }

    private Object make(Class<?> type) {
        List<Executable> fitting = makersOf.computeIfAbsent(type, key -> makers.stream()
                .filter(maker -> type.isAssignableFrom(Api.resultOf(maker)) && !(Api.needsReceiver(maker) && type == maker.getDeclaringClass()))
                .toList());
        if (depth >= DEEPEST_MAKING || fitting.isEmpty()) {
            return null;
        }
        double oddness = values.oddness;
        values.oddness = 0;
        depth++;
        Object made = null;
        for (int attempt = 0; attempt < 6 && made == null; attempt++) {
            Executable maker = values.oneOf(fitting);
            made = invoke(maker, Api.needsReceiver(maker) ? pick(maker.getDeclaringClass()) : null, null);
        }
        depth--;
        values.oddness = oddness;
        return made;
    }

    /** A call-back throws or answers anything. On the UI thread it also keeps what it is given, and makes a call of its own. */
    private Object answer(Class<?> result, Object[] given) {
        Random dice = new Random(Run.SEED + returned + thrown + answers++);
        dice.nextInt();
        if (dice.nextInt(8) == 0) {
            throw new IllegalStateException("from a call-back");
        }
        if (Thread.currentThread() == uiThread && depth == 0 && !screens.isEmpty()) {
            depth++;
            Stream.of(given).forEach(this::admit);
            Object subject = dice.nextBoolean() || pool.isEmpty() ? given[dice.nextInt(given.length)] : pool.get(dice.nextInt(pool.size()));
            if (subject instanceof QEProxy) {
                invoke(values.oneOf(methodsOf(subject.getClass())), subject, null);
            }
            depth--;
        }
        Values results = new Values(dice, type -> null);
        results.oddness = 0.3;
        return results.draw(result);
    }

    private static boolean isDeleted(Object object) {
        return object instanceof QEProxy proxy && QEProxy.getCPtr(proxy) == 0;
    }

    private static String describe(Object object) {
        if (object instanceof QEProxy) {
            return object.getClass().getSimpleName() + "@" + Integer.toHexString(System.identityHashCode(object)) + (isDeleted(object) ? "(deleted)" : "");
        } else if (object != null && object.getClass().isArray()) {
            return IntStream.range(0, Array.getLength(object)).mapToObj(i -> describe(Array.get(object, i))).toList().toString();
        }
        String text = String.valueOf(object);
        return text.substring(0, Math.min(text.length(), 100));
    }
}
