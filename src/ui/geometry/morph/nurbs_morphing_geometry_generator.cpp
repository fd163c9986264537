/*
 * Turns a morph between two surfaces in space into a triangle mesh. For each parameter the blended
 * surface is sampled on a grid, the samples become positions and texture coordinates, and each
 * grid cell becomes two triangles. Samples and vertices are ordered differently, so `vertexAt`
 * must be used for vertices and indices alike. The morph never changes after construction; the
 * mutex guards only the size.
 */
#include "ui/geometry/morph/nurbs_morphing_geometry_generator.h"

#include "core/logging/log_always.h"
#include "ui/geometry/generated_geometry.h"

namespace Mirath::UIEngine {
namespace {

using Grid = Morphing::SampleGrid<float, 3>;

// More steps follow the bend more closely but cost more vertices and triangles.
constexpr std::size_t stepsPerInterval = 3;

// Vertices run fastest in u, which is across the grid's rows.
std::size_t vertexAt(const Grid& grid, std::size_t u, std::size_t v) {
    // With 4 rows and 3 columns, u = 1 and v = 2 is vertex 2 * 4 + 1 = 9, but sample 1 * 3 + 2 =
    // 5.
    return v * grid.rows + u;
}

GeneratedTriangles triangulate(const Grid& grid) {
    // Without points the subtraction could wrap around, as the counts are unsigned. The loops
    // below add to `v` and `u` instead for the same reason.
    const std::size_t cells = grid.points.empty() ? 0 : (grid.rows - 1) * (grid.columns - 1);
    GeneratedTriangles triangles(2 * cells, grid.points.size());
    for (std::size_t v = 0; v + 1 < grid.columns; ++v) {
        for (std::size_t u = 0; u + 1 < grid.rows; ++u) {
            const std::size_t near = vertexAt(grid, u, v);
            const std::size_t far = vertexAt(grid, u, v + 1);
            // Both triangles share the diagonal from `near + 1` to `far` and wind the same way, so
            // the cell faces one side.
            triangles.add(near, near + 1, far);
            triangles.add(near + 1, far + 1, far);
        }
    }
    return triangles;
}

} // namespace

NurbsMorphingGeometryGenerator::NurbsMorphingGeometryGenerator(const SmartPtr<Surface>& source,
                                                               const SmartPtr<Surface>& target)
    : morph(*source, *target, Morphing::MorphPath<float, 3>::linear(),
            SmartPtr<Morphing::Approximator<float, 3>>(new Morphing::OnePathApproximator<float, 3>)) {}

SmartPtr<EngineModel::Geometry> NurbsMorphingGeometryGenerator::generate(float parameter,
                                                                         const SmartPtr<Geometry>&,
                                                                         float height, float width) {
    // The height comes first among the parameters, but x of the size is the width.
    setSize({width, height});
    // Sampling writes into the surface, but this one is ours alone.
    const Grid grid = morph.morph(parameter).sample(stepsPerInterval, stepsPerInterval);

    GeneratedVertices<3> positions(grid.points.size());
    GeneratedVertices<2> textureCoords(grid.points.size());
    for (std::size_t u = 0; u < grid.rows; ++u) {
        for (std::size_t v = 0; v < grid.columns; ++v) {
            const Math::Vector3f& point = grid.points[u * grid.columns + v];
            positions[vertexAt(grid, u, v)] = point;
            textureCoords[vertexAt(grid, u, v)] = {point.x, point.y};
        }
    }
    return makeGeometry(triangulate(grid), positions.getBuffer(), textureCoords.getBuffer());
}

bool NurbsMorphingGeometryGenerator::isBelongsToGeometry(const Math::Vector2f& point) {
    // The size goes only into the log; the answer depends on the point alone.
    const Math::Vector2f last = getSize();
    Logging::logAlways(Logging::Priority::Information, "Nurbs Morphing Geometry generator ",
                       "x = %f   y = %f   sizeX = %f   sizeY = %f", double(point.x), double(point.y),
                       double(last.x), double(last.y));
    return isInUnitSquare(point);
}

void NurbsMorphingGeometryGenerator::setSize(const Math::Vector2f& layerSize) {
    const Runtime::LockGuard lock(mutex);
    size = layerSize;
}

Math::Vector2f NurbsMorphingGeometryGenerator::getSize() {
    // Reading under the lock keeps width and height from the same generation together.
    const Runtime::LockGuard lock(mutex);
    return size;
}

} // namespace Mirath::UIEngine
