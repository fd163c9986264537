package moons;

/** The platform's codes of the keys that the application knows. */
final class Keys {
    static final int BACK = 4;
    static final int UP = 19;
    static final int DOWN = 20;
    static final int ENTER = 66;

    private Keys() {}
}
