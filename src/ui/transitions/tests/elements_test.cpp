/*
 * Checks the building blocks of the effects without drawing: elements and animation models are
 * moved, and the transforms, materials or vertices that they wrote are read back. An element's
 * node has one child per face, through which the fixture reaches material and mesh. Some tests
 * keep a reference into a mesh and read it again after later calls. That works because vertices
 * are rewritten in place; a resize in between would break it.
 */
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "ui/transitions/elements/curve_transition_element.h"
#include "ui/transitions/elements/grid_transition_element.h"
#include "ui/transitions/elements/quad_transition_element.h"

#include <gtest/gtest.h>

#include <numbers>

namespace Mirath::UIEngine {

namespace {

using Program = TransitionProgramPropertyStorage;

class Elements : public testing::Test {
protected:
    static EngineModel::Drawable& getFace(const TransitionElement& element, std::size_t face) {
        return static_cast<EngineModel::Drawable&>(*element.getNode()->getChild(face));
    }
    static TransitionGeometry& getMesh(const TransitionElement& element, std::size_t face = 0) {
        return static_cast<TransitionGeometry&>(*getFace(element, face).getGeometry());
    }

    // For each face the side that it shows after all of 0 to 2 have been offered, or '-'.
    static std::string getShownSides(TransitionElement& element) {
        // Each offered texture holds its own side as a character code, so the one found in a
        // face's material names the side that the face accepted.
        for (const char side : {'0', '1', '2'})
            element.setTexture(unsigned(side - '0'),
                               SmartPtr<Property>(new EngineModel::TypedPropertyHolder<int>(side)));
        std::string sides;
        for (std::size_t face = 0; face < element.getNode()->getChildCount(); ++face) {
            const auto& texture = getFace(element, face).getMaterial()->getProperty("QETexture");
            sides +=
                texture ? char(static_cast<EngineModel::TypedPropertyHolder<int>&>(*texture).get()) : '-';
        }
        return sides;
    }

    Program programs;
};

void expectNear(const Vector3f& actual, const Vector3f& expected) {
    EXPECT_LT(length(actual - expected), 1e-4) << actual.x << ", " << actual.y << ", " << actual.z;
}

TEST_F(Elements, StretchToThePageAndWaitForTheCommitWhileAnimated) {
    QuadTransitionElement page(&programs, Program::Picture, false);
    const auto map = [&page](const Vector3f& point) {
        return page.getNode()->getLocalTransformation().transformPoint(point);
    };
    page.setPosition({0.5F, 0.5F, 0.1F});
    page.setRotation({0, 0, 2, 2}); // a quarter turn
    page.setAspectRatio(2);
    // The stretch comes before the turn: (1, 0, 0) becomes (2, 0, 0), then (0, 2, 0). The position
    // has been stretched to (1, 0.5, 0.2).
    expectNear(map({1, 0, 0}), {1, 2.5F, 0.2F});
    page.setAspectRatio(0.5F);
    // Below 1 it is the height that grows: (0, 1, 0) becomes (0, 2, 0), then (-2, 0, 0), and the
    // position is (0.5, 1, 0.2).
    expectNear(map({0, 1, 0}), {-1.5F, 1, 0.2F});

    page.animatePositionTo(Duration(), Duration::fromSeconds(9), {9, 9, 9});
    // Replaces the animation before it. Half way from 0.5 to 1.5 x is 1, but the node keeps its
    // old transform until `commit`.
    page.animatePositionTo(Duration(), Duration::fromSeconds(1), {1.5F, 0.5F, 0.1F});
    EXPECT_TRUE(page.animate(Duration::fromMilliseconds(500)));
    expectNear(map({}), {0.5F, 1, 0.2F});
    page.commit();
    expectNear(map({}), {1, 1, 0.2F});
}

TEST_F(Elements, RouteThePagesToTheirFaces) {
    const struct {
        bool twoSided, swapped, onBoth;
        const char* sides;
    } cases[] = {{false, false, false, "0"},
                 {false, true, false, "1"},
                 {true, false, false, "01"},
                 {true, true, false, "10"},
                 {true, false, true, "22"}};
    for (const auto& c : cases) {
        QuadTransitionElement page(&programs, Program::Picture, c.twoSided);
        if (c.swapped)
            page.setSidesSwapped();
        if (c.onBoth)
            page.setTextureOnBothFaces();
        EXPECT_EQ(getShownSides(page), c.sides);
    }
}

TEST_F(Elements, ABackFlipReachesTheFrontWithTheNextPivot) {
    for (const bool twoSided : {false, true}) {
        QuadTransitionElement page(&programs, Program::Picture, twoSided);
        const Vector2f& first = getMesh(page).getTextureCoords()->getElements()[0];
        // A back flip alone writes nothing here. It arrives when `setPivot` builds the vertices
        // again, and only if there is a back face. `setTextureFlip` shows at once.
        page.setBackTextureFlip(true, false);
        EXPECT_EQ(first, Vector2f(0, 0));
        page.setPivot({1, 0, 0});
        EXPECT_EQ(first, Vector2f(0, twoSided ? 1 : 0));
        page.setTextureFlip(false, true);
        EXPECT_EQ(first, Vector2f(1, 0));
    }
}

TEST_F(Elements, AQuadWritesItsOwnCellWhenItMovesOrChangesColor) {
    GridTransitionElement grid(&programs, {2, 4}, Program::ColoredGrid);
    const TransitionGeometry& mesh = getMesh(grid);
    const auto positions = mesh.getPositions()->getElements();
    // Element 5 of 2 rows and 4 columns stands in row 1, column 1, so its texture begins at (1/4,
    // 1/2). It owns vertices 20 to 23 and indices 30 to 35.
    EXPECT_EQ(mesh.getTextureCoords()->getElements()[20], Vector2f(0.25F, 0.5F));
    EXPECT_EQ(mesh.getIndices()->getElements()[35], 23);

    QuadElement& quad = *grid.getElement(5);
    quad.setRotation({0, 0, 1, 0});
    // The turn is not written yet. With the move, the corner (-0.125, -0.25) is turned to (0.125,
    // 0.25) and lands at (1.125, 1.25). Vertex 24 belongs to the next cell and stays.
    expectNear(positions[20], {-0.125F, -0.25F, 0});
    quad.setPosition({1, 1, 0});
    quad.setFirstColor({0, 1, 0, 1});
    expectNear(positions[20], {1.125F, 1.25F, 0});
    expectNear(positions[24], {-0.125F, -0.25F, 0});
    EXPECT_EQ(mesh.getColors()->getElements()[23], Vector4f(0, 1, 0, 1));
    EXPECT_EQ(mesh.getColors()->getElements()[24], Vector4f(1, 1, 1, 1));

    quad.setScale({2, 2, 1});
    grid.setElementPosition(0, {});
    // Scaled by 2 the corner is (0.25, 0.5) away from the position (1, 1). The eight elements end
    // at number 7, so 8 is refused.
    expectNear(positions[20], {1.25F, 1.5F, 0});
    EXPECT_THROW(grid.setElementPosition(8, {}), std::out_of_range);
}

TEST_F(Elements, TheLeafLiesFlatAtBothEndsOfItsTurn) {
    CurveTransitionElement leaf(&programs, Program::CurvedPicture);
    constexpr std::size_t vertex = 4 * (2 * 14 + 3); // row 2, column 3
    // Columns are spaced by a cosine, closer together towards both edges: column 3 of 14 lies at
    // about 0.109, where even spacing would give 0.214. Rows are spaced evenly.
    const auto x = float(1 - std::cos(std::numbers::pi * 3 / 14)) / 2;
    const float y = 2 / 14.0F;
    const Vector3f& position = getMesh(leaf).getPositions()->getElements()[vertex];
    expectNear(position, {x, y, 0});
    expectNear(getMesh(leaf, 0).getNormals()->getElements()[vertex], {0, 0, -1});
    expectNear(getMesh(leaf, 1).getNormals()->getElements()[vertex], {0, 0, 1});
    expectNear({getMesh(leaf, 1).getTextureCoords()->getElements()[vertex], 0}, {1 - x, y, 0});

    // Led by a corner, the rows at the other end grow longer than 1.
    for (float turn = 0; turn < 1; turn += 0.02F) {
        leaf.setTargetPosition({turn, 0, 0});
        for (const Vector3f& point : getMesh(leaf).getPositions()->getElements())
            ASSERT_LT(length(point), 2) << turn;
    }
    leaf.setTargetPosition({1, 0.5F, 0});
    // At the other end the leaf has turned over its edge at x = 0, so x has changed its sign.
    EXPECT_NEAR(position.x, -x, 1e-3);
    leaf.setRotated();
    leaf.setMirrored();
    leaf.setTargetPosition({});
    expectNear(position, {1 - y, -x, 0});
}

TEST(AnimationModels, WriteNothingIntoAMeshThatIsTooSmall) {
    AnimationModelCurve curve(3);
    QuadAnimationModel grid(2, 2);
    for (AnimationModel* const model : std::initializer_list<AnimationModel*>{&curve, &grid}) {
        model->calculate();
        model->update();
        for (const std::size_t cells : {3, 4}) {
            const auto mesh = TransitionGeometry::createCells(cells);
            // Both models need 4 cells. There are colours for 16 vertices in either case, so with
            // 3 cells it is the other buffers that are too short, and index 1 keeps the zero from
            // `createCells`.
            mesh->resizeBuffer(16, "QEColors");
            model->getBuildParam()->setGeometry(mesh);
            model->update();
            EXPECT_EQ(mesh->getIndices()->getElements()[1], cells == 4 ? 1 : 0);
        }
    }
}

TEST(TransitionGeometry, CopiesAllButColors) {
    const auto source = TransitionGeometry::createCells(2);
    source->resizeBuffer(8, "QEColors");
    source->getNormals()->getElements()[7] = {1, 2, 3};
    EXPECT_EQ(source->getBuffer("QEColors"), source->getBuffer(3));

    TransitionGeometry copy;
    EXPECT_EQ(copy.getPrimitiveType(), 0U);
    // Colours might slip in here or through `copyFrom`; the last check covers both.
    copy.setBufferData(8, source->getColors()->getBuffer(), "QEColors");
    copy.copyFrom(source);
    ASSERT_TRUE(copy.holdsCells(2));
    EXPECT_EQ(copy.getNormals()->getElements()[7], Vector3f(1, 2, 3));
    EXPECT_EQ(copy.getPrimitiveType(), EngineModel::PrimitiveType::Triangles);
    EXPECT_FALSE(copy.getBuffer("QEColors"));
}

} // namespace

} // namespace Mirath::UIEngine
