// What a layer pays in each frame for a surface that bends into another.

#include "group.h"
#include "table.h"
#include "ui/geometry/morph/nurbs_morphing_geometry_generator.h"

#include <cmath>

namespace benchmark {
namespace {

using Mirath::System::SmartPtr;
using Mirath::UIEngine::NurbsMorphingGeometryGenerator;
using Surface = NurbsMorphingGeometryGenerator::Surface;

// Makes an 8 x 8 net over the unit square, with points 1/7 apart. The third coordinate is height *
// sin(i + j), so a height of 0 gives a flat surface. The same order holds in both directions and
// is the degree plus one: 3 is quadratic, 4 is cubic.
SmartPtr<Surface> makeWave(std::size_t order, float height) {
    constexpr int side = 8;
    Surface::Net net(side);
    for (int i = 0; i < side; ++i)
        for (int j = 0; j < side; ++j)
            net[i].emplace_back(float(i) / (side - 1), float(j) / (side - 1),
                                height * std::sin(float(i + j)));
    return SmartPtr<Surface>(new Surface(net, {}, order, order));
}

// Both generators bend a flat net into the same cubic wave and differ only in the order they start
// from, so the second row's ratio shows what unequal orders cost in generate. The third row builds
// and destroys a generator in each step.
void run() {
    const SmartPtr<Mirath::EngineModel::Geometry> none;
    const SmartPtr<Surface> quadratic = makeWave(3, 0);
    const SmartPtr<Surface> cubic = makeWave(4, 1);
    NurbsMorphingGeometryGenerator alike(makeWave(4, 0), cubic);
    NurbsMorphingGeometryGenerator unlike(quadratic, cubic);
    measure("A morph of 8 x 8 control points",
            {{"generate, order 4 into 4", [&] { (void)alike.generate(0.3F, none, 1, 1); }},
             {"generate, order 3 into 4", [&] { (void)unlike.generate(0.3F, none, 1, 1); }},
             {"construct, order 3 into 4", [&] { NurbsMorphingGeometryGenerator(quadratic, cubic); }}});
}

const Group group("surface_morph", "a NURBS surface that bends into another", run);

} // namespace
} // namespace benchmark
