package moons;

import java.util.List;

/** What the application tells about a moon. */
record Moon(String name, String planet, int kilometres, int light, int dark, String story) {
    static final List<Moon> ALL = List.of(
            new Moon("Io", "Jupiter", 3643, 0xFFFBE27A, 0xFFC2571F, "Kneaded by the tides of Jupiter, Io has some four "
                    + "hundred active volcanoes, which paint it in all the colours of sulphur."),
            new Moon("Europa", "Jupiter", 3122, 0xFFF6EEDD, 0xFFA9714B, "Under a cracked shell of ice lies a salty ocean "
                    + "with twice the water of all the seas of the Earth."),
            new Moon("Enceladus", "Saturn", 504, 0xFFFFFFFF, 0xFF4F9CCB, "The brightest world that circles the Sun hides "
                    + "an ocean under its ice. Geysers at its south pole throw that water far into space, where it "
                    + "freezes and feeds one of the rings of Saturn. The rest falls back as snow, and keeps the old "
                    + "craters white and soft."),
            new Moon("Titan", "Saturn", 5150, 0xFFF7BE5C, 0xFF9A6A2A, "Behind an orange haze, methane rains on dunes "
                    + "and runs in rivers to the only lakes known beyond the Earth."));
}
