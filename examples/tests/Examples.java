import java.awt.image.BufferedImage;
import java.nio.file.*;
import java.util.*;
import java.util.function.IntPredicate;
import javax.imageio.ImageIO;
import javax.imageio.ImageReader;

/** Runs what a newcomer runs, in an empty folder, and looks at the pictures. Arguments: the check, sources, build. */
final class Examples {
    private static final int GOLD = 0xFFFFC857;
    private static final int PAPER = 0xFFF2EEE6;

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
            case "java_demo_without_driver" -> checkJavaDemoWithoutDriver();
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

    /** The stills are taken at rest, but for the globe and the flag: what is asked of those holds in every pose. */
    private static void checkJavaDemo() throws Exception {
        String output = run(folder, sources + "/examples/java/run", build.toString(), ".");
        check(output.contains("\rThe stills and moons.gif are in ") && !hasLogOrTrace(output), "one line: " + output);
        BufferedImage first = read("1-list.png");
        BufferedImage list = read("2-focus.png");
        check(markedRows(first).equals(List.of(0)), "the focus begins in the first row");
        check(markedRows(list).equals(List.of(2)), "the focus has moved");
        check(markedRows(read("5-back.png")).equals(List.of(2)), "the list is back");
        check(list.getRGB(350, 34) == PAPER && !isBright(list.getRGB(358, 42)), "the picture's corner is round");
        check(count(list.getSubimage(0, 0, 20, 450), color -> color != PAPER) == 0, "the other pictures are cut off");
        check(count(first.getSubimage(500, 345, 200, 50), Examples::isBright) == 0
                && count(list.getSubimage(500, 345, 200, 50), Examples::isBright) > 1500, "the title has grown");

        BufferedImage page = read("3-page.png");
        check(count(page.getSubimage(400, 0, 400, 30), Examples::isBright) < 100, "the second page's sky");
        check(count(page.getSubimage(100, 170, 80, 80), color -> (color >> 8 & 255) > 100) > 4000, "the globe's day");
        check(count(page.getSubimage(270, 330, 30, 30), color -> (color >> 8 & 255) > 100) < 400, "the globe's night");
        check(count(page.getSubimage(160, 0, 150, 120), Examples::isWarm) > 1500, "the flag");
        int ink = count(page.getSubimage(418, 128, 350, 100), Examples::isBright);
        check(ink > 3000 && ink < 7000, "letters, with the sky between their strokes: " + ink);
        check(count(page.getSubimage(500, 388, 160, 26), Examples::isWarm) > 500, "the emoji are in colour");

        BufferedImage dialog = read("4-dialog.png");
        check(count(dialog, color -> color == 0xFFFFFFFF) > 50000, "the dialog");
        BufferedImage sharp = page.getSubimage(410, 60, 290, 50);
        BufferedImage blurred = dialog.getSubimage(410, 60, 290, 50);
        check(steepestEdge(sharp) > 150 && steepestEdge(blurred) < 25, "the ground is blurred");
        check(count(blurred, color -> (color >> 8 & 255) > 80) > 2000, "the heading still shows through the blur");
        checkFilm(read("5-back.png"));
    }

    /** Its frames, laid over each other, end in the last still. */
    private static void checkFilm(BufferedImage last) throws Exception {
        ImageReader film = ImageIO.getImageReadersByFormatName("gif").next();
        film.setInput(ImageIO.createImageInputStream(folder.resolve("moons.gif").toFile()));
        BufferedImage shown = new BufferedImage(last.getWidth(), last.getHeight(), BufferedImage.TYPE_INT_RGB);
        for (int frame = 0; frame < film.getNumImages(true); frame++)
            shown.getGraphics().drawImage(film.read(frame), 0, 0, null);
        for (int y = 0; y < last.getHeight(); y++)
            for (int x = 0; x < last.getWidth(); x++)
                check(difference(shown.getRGB(x, y), last.getRGB(x, y)) < 80, "the film's end");
    }

    private static void checkJavaDemoWithoutDriver() throws Exception {
        String output = run(folder, "sh", "-c", "! __EGL_VENDOR_LIBRARY_FILENAMES=none \"$0\" \"$ZEL\" .",
                sources + "/examples/java/run");
        check(output.contains("There is no OpenGL ES driver: ") && !hasLogOrTrace(output), "one sentence: " + output);
    }

    /** What a machine's own libraries may print, about their caches for example, does not count. */
    private static boolean hasLogOrTrace(String output) {
        return output.matches("(?s).*([VDIWEF]/\\S+\\(\\d+\\): |Exception).*");
    }

    private static List<Integer> markedRows(BufferedImage list) {
        return List.of(0, 1, 2, 3).stream().filter(row -> list.getRGB(305, 170 + 72 * row) == GOLD).toList();
    }

    private static boolean isBright(int color) {
        return (color >> 8 & 255) > 160;
    }

    private static boolean isWarm(int color) {
        return (color >> 16 & 255) > (color & 255) + 40;
    }

    /** The greatest difference between two neighbours, across or down. */
    private static int steepestEdge(BufferedImage image) {
        int steepest = 0;
        for (int y = 1; y < image.getHeight(); y++)
            for (int x = 1; x < image.getWidth(); x++)
                for (int neighbour : new int[] {image.getRGB(x - 1, y), image.getRGB(x, y - 1)})
                    steepest = Math.max(steepest, difference(image.getRGB(x, y), neighbour));
        return steepest;
    }

    private static int difference(int color, int other) {
        return Math.abs((color >> 8 & 255) - (other >> 8 & 255));
    }

    private static int count(BufferedImage image, IntPredicate wanted) {
        int width = image.getWidth();
        return (int) Arrays.stream(image.getRGB(0, 0, width, image.getHeight(), null, 0, width)).filter(wanted).count();
    }

    private static BufferedImage read(String name) throws Exception {
        return ImageIO.read(folder.resolve(name).toFile());
    }

    /** Gives all that the command has printed. */
    private static String run(Path where, String... command) throws Exception {
        ProcessBuilder builder = new ProcessBuilder(command).directory(where.toFile()).redirectErrorStream(true);
        builder.environment().put("ZEL", build.toString());
        builder.environment().keySet().removeAll(List.of("ANDROID_LOG_TAGS", "EGL_LOG_LEVEL", "JAVA_TOOL_OPTIONS"));
        Process process = builder.start();
        String output = new String(process.getInputStream().readAllBytes());
        check(process.waitFor() == 0, String.join(" ", command) + "\n" + output);
        return output;
    }

    private static void check(boolean holds, String what) {
        if (!holds)
            throw new AssertionError(what);
    }
}
