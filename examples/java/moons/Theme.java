package moons;

/** The measures and colours that the whole application shares. */
final class Theme {
    static final int WIDTH = 800;
    static final int HEIGHT = 450;

    static final int PAPER = 0xFFF2EEE6;
    static final int WHITE = 0xFFFFFFFF;
    static final int INK = 0xFF171B3A;
    static final int FADED_INK = 0xA8171B3A;
    static final int MIST = 0xFFC3CDF0;
    static final int GOLD = 0xFFFFC857;

    private Theme() {}
}
