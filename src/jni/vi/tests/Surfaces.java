import java.util.Arrays;
import testing.Screen;

final class Surfaces {
    static void showTheirClearColor() {
        for (boolean renderThread : new boolean[] {true, false}) {
            try (Screen screen = new Screen(8, 6, Screen.configuration(renderThread))) {
                screen.surface.getDefaultCamera().setClearColor(0xFF204060);
                int[] expected = new int[8 * 6];
                Arrays.fill(expected, 0xFF204060);
                screen.expect(expected, screen.draw(), 0);
            }
        }
    }
}
