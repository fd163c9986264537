import com.corvane.android.sdk.zel.base.QEProxy;
import java.lang.invoke.MethodHandles;
import java.lang.reflect.*;
import java.nio.file.*;
import java.util.*;
import java.util.function.BiFunction;
import java.util.regex.Pattern;
import java.util.stream.*;
import javax.tools.ToolProvider;
import testing.Check;

/** Writes and compiles a subclass of every call-back class, so that a new one needs no line here. */
final class CallBacks {
    /** Answers for all their methods, on any thread. It gets the result's type, and the receiver and the arguments. */
    static volatile BiFunction<Class<?>, Object[], Object> answer;

    private static final Map<Class<?>, List<String>> GLUE_NAMES = new HashMap<>();

    private CallBacks() {}

    /** Whether the engine calls the overrides of this class. */
    static boolean isCallBack(Class<?> type) {
        return type != QEProxy.class && QEProxy.class.isAssignableFrom(type)
                && (hasInGlue(type, type.getSimpleName() + "_director_connect") || isCallBack(type.getSuperclass()));
    }

    static List<Constructor<?>> makeSubclasses(Api api) throws Exception {
        List<Class<?>> bases = api.classes.stream()
                .filter(type -> isCallBack(type) && !Modifier.isFinal(type.getModifiers()) && !constructorsOf(type).isEmpty())
                .toList();
        Path folder = Files.createTempDirectory("callbacks");
        Path source = Files.writeString(folder.resolve("All.java"), bases.stream().map(CallBacks::writeClass).collect(Collectors.joining()));
        Check.equal(0, ToolProvider.getSystemJavaCompiler().run(null, null, null, "-proc:none", "-nowarn", source.toString()));
        Files.delete(source);

        List<Constructor<?>> constructors = new ArrayList<>();
        for (Class<?> base : bases) {
            Path file = folder.resolve("My" + base.getSimpleName() + ".class");
            constructors.addAll(constructorsOf(MethodHandles.lookup().defineClass(Files.readAllBytes(file))));
            Files.delete(file);
        }
        Files.delete(folder);
        return constructors;
    }

    private static List<Constructor<?>> constructorsOf(Class<?> type) {
        return Stream.of(type.getDeclaredConstructors())
                .filter(made -> (made.getModifiers() & (Modifier.PUBLIC | Modifier.PROTECTED)) != 0 && !Api.takesAddress(made))
                .sorted(Comparator.comparing(Constructor::toString))
                .toList();
    }

    private static String writeClass(Class<?> base) {
        String name = "My" + base.getSimpleName();
        StringBuilder text = new StringBuilder("class " + name + " extends " + base.getCanonicalName() + " {\n");
        for (Constructor<?> made : constructorsOf(base)) {
            text.append("public %s(%s) { super(%s); }\n".formatted(name, parameters(made), arguments(made)));
        }
        for (Method method : base.getMethods()) {
            if (isCalledBack(method)) {
                String result = method.getReturnType().getCanonicalName();
                text.append("public %s %s(%s) { %s CallBacks.answer.apply(%s.class, new Object[] {this, %s}); }\n".formatted(result,
                        method.getName(), parameters(method), result.equals("void") ? "" : "return (" + result + ")", result, arguments(method)));
            }
        }
        return text + "}\n";
    }

    private static boolean isCalledBack(Method method) {
        if ((method.getModifiers() & (Modifier.STATIC | Modifier.FINAL)) != 0 || !isCallBack(method.getDeclaringClass())) {
            return false;
        }
        String name = method.getName();
        return name.matches("on[A-Z].*") || hasInGlue(method.getDeclaringClass(), "SwigDirector_\\w+_" + name + "(__SWIG_\\d+)?");
    }

    private static boolean hasInGlue(Class<?> type, String pattern) {
        try {
            Class<?> glue = Class.forName(type.getPackageName() + ".QEJNI", false, type.getClassLoader());
            return GLUE_NAMES.computeIfAbsent(glue, key -> Stream.of(glue.getDeclaredMethods()).map(Method::getName)
                    .filter(name -> name.contains("irector_")).toList()).stream().anyMatch(Pattern.compile(pattern).asMatchPredicate());
        } catch (ClassNotFoundException failure) {
            throw new AssertionError(failure);
        }
    }

    private static String parameters(Executable call) {
        Class<?>[] types = call.getParameterTypes();
        return IntStream.range(0, types.length).mapToObj(i -> types[i].getCanonicalName() + " a" + i).collect(Collectors.joining(", "));
    }

    private static String arguments(Executable call) {
        return IntStream.range(0, call.getParameterCount()).mapToObj(i -> "a" + i).collect(Collectors.joining(", "));
    }
}
