import java.awt.image.BufferedImage;
import java.nio.file.*;
import java.util.*;
import java.util.function.IntPredicate;
import javax.imageio.ImageIO;

/** Runs what a newcomer runs, in an empty folder, and looks at the pictures. Arguments: the check, sources, build. */
final class Examples {
    private static final int GOLD = 0xFFFFC857;

    private static Path sources;
    private static Path build;
    private static Path folder;

    public static void main(String[] arguments) throws Exception {
        sources = Path.of(arguments[1]);
        build = Path.of(arguments[2]);
        folder = build.resolve("examples/output/" + arguments[0]);
        run(build, "rm", "-rf", folder.toString());
        Files.createDirectories(folder);
        switch (arguments[0]) {
            case "first_screen" -> checkFirstScreen();
            case "java_demo" -> checkJavaDemo();
            case "cpp_demo" -> checkCppDemo();
            default -> check(false, "a check called " + arguments[0]);
        }
    }

    private static void checkFirstScreen() throws Exception {
        String firstScreen = readSection("A first screen");
        Files.writeString(folder.resolve("Hello.java"), firstScreen.split("```(java)?")[1]);
        run(folder, "sh", "-ec", commandsOf(readSection("In your own application")) + """
                export ZEL=$PWD/zel LD_DEBUG=files LD_DEBUG_OUTPUT=loaded
                """ + commandsOf(firstScreen) + "cat loaded.* > libraries");
        String libraries = Files.readString(folder.resolve("libraries"));
        check(libraries.contains("/zel/src/libZel.so") && !libraries.contains(build + "/system"), "the copy alone");
        BufferedImage picture = read("hello.png");
        int ink = count(picture.getSubimage(20, 20, 150, 60), color -> color != 0xFFFFFFFF);
        check(ink > 500 && ink < 4000, "the text: " + ink);
        check(count(picture, color -> color != 0xFFFFFFFF) == ink, "white around the text");
    }

    private static String readSection(String title) throws Exception {
        return Files.readString(sources.resolve("README.md")).split("## " + title)[1].split("\n## ")[0];
    }

    private static String commandsOf(String section) {
        return section.lines().filter(line -> line.matches(" {4}(javac?|mkdir) .*")).reduce("", (all, line) -> all + line + "\n");
    }

    private static void checkCppDemo() throws Exception {
        run(folder, build + "/examples/cpp_demo", ".");
        check(Files.mismatch(folder.resolve("frame-1.png"), folder.resolve("frame-2.png")) >= 0, "something moves");
        BufferedImage area = read("redrawn-area.png");
        int redrawn = count(area, color -> (color >> 16 & 255) != (color & 255)); // the rest is grey
        check(redrawn > 0 && redrawn < area.getWidth() * area.getHeight() / 2, "a part is drawn again: " + redrawn);
    }

    private static void checkJavaDemo() throws Exception {
        run(folder, sources + "/examples/java/run", build.toString(), ".");
        check(markedRows(read("1-list.png")).equals(List.of(0)), "the focus begins in the first row");
        check(markedRows(read("2-focus.png")).equals(List.of(2)), "the focus has moved");
        BufferedImage page = read("3-page.png");
        check(count(page.getSubimage(0, 0, 380, 40), color -> (color >> 8 & 255) < 60) > 14000, "the second page's sky");
        check(count(read("4-dialog.png"), color -> color == GOLD) > 30000, "the dialog");
        check(read("moons.gif").getWidth() == page.getWidth(), "the film");
    }

    private static List<Integer> markedRows(BufferedImage list) {
        return List.of(0, 1, 2, 3).stream().filter(row -> list.getRGB(325, 150 + 78 * row) == GOLD).toList();
    }

    private static int count(BufferedImage image, IntPredicate wanted) {
        int width = image.getWidth();
        return (int) Arrays.stream(image.getRGB(0, 0, width, image.getHeight(), null, 0, width)).filter(wanted).count();
    }

    private static BufferedImage read(String name) throws Exception {
        return ImageIO.read(folder.resolve(name).toFile());
    }

    private static void run(Path where, String... command) throws Exception {
        ProcessBuilder process = new ProcessBuilder(command).directory(where.toFile()).inheritIO();
        process.environment().put("ZEL", build.toString());
        check(process.start().waitFor() == 0, String.join(" ", command));
    }

    private static void check(boolean holds, String what) {
        if (!holds)
            throw new AssertionError(what);
    }
}
