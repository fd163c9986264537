#pragma once

// The scene: a user interface about moons, made of cards.

#include "examples/cpp/moon.h"

#include <vector>

namespace demo {

class Dashboard {
public:
    explicit Dashboard(const Mirath::GraphicsEngine::GLConnectionInfo& info);

    [[nodiscard]] Group& getRoot() { return root; }

    void scrollList(float distance);
    // These show the moons as they stand after so many days: everywhere, and only on the map of their orbits.
    void showDay(float days);
    void moveOrbits(float days);

    static constexpr int width = 1280;
    static constexpr int height = 800;

private:
    struct Orbiter {
        SmartPtr<Drawable> moon;
        float distance; // from Jupiter
        float period;   // in days
        float radius;
    };

    void addBackground();
    void addList();
    void addListRow(const std::string& name, const std::string& detail, const Texture& surface, float y);
    void addPlanetarium();
    [[nodiscard]] Texture drawSky(const Area& area);
    void addFact(const std::string& value, const std::string& name, float x);
    void addOrbits();
    void addDistances();

    Sprites sprites;
    Lettering regular{"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"};
    Lettering bold{"/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};

    Group root;
    SmartPtr<Group> list{new Group};
    SmartPtr<Drawable> ganymede;
    std::vector<Orbiter> orbiters;
    SmartPtr<Drawable> marker; // of the day, on the curve of distances
};

} // namespace demo
