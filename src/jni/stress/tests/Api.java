import com.corvane.android.sdk.zel.base.QEProxy;
import java.lang.reflect.*;
import java.nio.file.*;
import java.util.*;
import java.util.stream.*;

/** The public classes and calls of the library's packages, found by reflection, in an order that never changes. */
final class Api {
    /**
     * The timers' classes are no package of the interface. A registrator deals in addresses, and merely making one takes
     * the library's own out of use. The four views are made from an address and in no other way.
     */
    private static final String LEFT_OUT = ".*\\.(runtime\\..*|QERegistrator|QE(Vector[234]|Matrix4)fProperty)";
    private static final Path CLASS_FOLDER = Path.of(QEProxy.class.getProtectionDomain().getCodeSource().getLocation().getPath());

    final List<Class<?>> classes = new ArrayList<>();
    final List<Executable> calls = new ArrayList<>();

    Api() throws Exception {
        try (Stream<Path> files = Files.walk(CLASS_FOLDER)) {
            for (Path file : files.filter(Files::isRegularFile).sorted().toList()) {
                String name = CLASS_FOLDER.relativize(file).toString().replace(".class", "").replace('/', '.');
                Class<?> type = Class.forName(name, false, Api.class.getClassLoader());
                if (Modifier.isPublic(type.getModifiers()) && !name.matches(LEFT_OUT)) {
                    classes.add(type);
                }
            }
        }
        for (Class<?> type : classes) {
            Stream<Executable> constructors = isAbstract(type) ? Stream.of() : Stream.of(type.getConstructors());
            Stream.concat(constructors, Stream.of(type.getDeclaredMethods()))
                    .filter(call -> Modifier.isPublic(call.getModifiers()) && !call.isSynthetic() && !takesAddress(call))
                    .sorted(Comparator.comparing(Executable::toString))
                    .forEach(calls::add);
        }
    }

    static boolean isAbstract(Class<?> type) {
        return Modifier.isAbstract(type.getModifiers());
    }

    static boolean needsReceiver(Executable call) {
        return call instanceof Method && !Modifier.isStatic(call.getModifiers());
    }

    static Class<?> resultOf(Executable call) {
        return call instanceof Method method ? method.getReturnType() : call.getDeclaringClass();
    }

    static boolean takesAddress(Executable call) {
        List<Class<?>> types = List.of(call.getParameterTypes());
        if (call instanceof Constructor) {
            return types.equals(List.of(long.class, boolean.class));
        }
        boolean takesLong = types.contains(long.class) || types.contains(long[].class);
        boolean isUpcall = call.getName().startsWith("on") && CallBacks.isCallBack(call.getDeclaringClass());
        return takesLong && (isUpcall || call.getName().equals("findRegistered"));
    }
}
