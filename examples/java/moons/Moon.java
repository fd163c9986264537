package moons;

import java.util.List;

/** What the application tells about a moon, and the colours of its ground and of its sky near the horizon. */
record Moon(String name, String planet, int kilometres, int light, int dark, int glow, String story) {
    static final List<Moon> ALL = List.of(
            new Moon("Io", "Jupiter", 3643, 0xFFFFDD70, 0xFFC8502A, 0xFFB8485C,
                    "Kneaded by the tides of Jupiter, Io has some four hundred active volcanoes, which paint it in "
                            + "all the colours of sulphur."),
            new Moon("Europa", "Jupiter", 3122, 0xFFFBEFDD, 0xFFA8665A, 0xFF7560B4,
                    "Under a cracked shell of ice lies a salty ocean with twice the water of all the seas of the Earth."),
            new Moon("Enceladus", "Saturn", 504, 0xFFF4FBFF, 0xFF3F8FC8, 0xFF2F7FB5,
                    "The brightest world that circles the Sun hides an ocean under its ice. Geysers at its south pole "
                            + "throw that water far into space, where it freezes and feeds one of the rings of Saturn. "
                            + "The rest falls back as snow, and keeps the old craters white and soft."),
            new Moon("Titan", "Saturn", 5150, 0xFFFFBE5C, 0xFF8F5230, 0xFFD9804A,
                    "Behind an orange haze, methane rains on dunes and runs in rivers to the only lakes known beyond "
                            + "the Earth."));

    boolean seesRings() {
        return planet.equals("Saturn");
    }
}
