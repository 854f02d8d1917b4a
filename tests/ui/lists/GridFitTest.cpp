/*
 * Checks how the cell size of a grid is fitted to its area, first by small changes that use up
 * leftover space, then by the largest size for a number of items.
 */
#include "ui/lists/GridFit.h"

#include "support/EngineTest.h"

namespace {

class GridFitTest : public EngineTest {
 protected:
  GridFitTest() {
    SceneObject& area = SceneObject::NewRect("area");
    fit.area = area.Get<RectTransform>();
    fit.grid = &SceneObject::NewRect("grid", area.GetTransform()).Add<GridLayout>();
  }
  Vector2 Fit(int items = 0) {
    fit.Start();
    fit.Fit(items);
    return *fit.grid->cellSize;
  }

  GridFit fit;
};

TEST_F(GridFitTest, ChangesCellsALittleSoThatNothingIsLeftOver) {
  fit.area->SetSize({1000, 500});
  fit.fitToVertical = false;
  fit.grid->constraint = GridLayout::Constraint::FixedColumns;
  // Ten cells of 99 take 990 of the 1000; the other 10 divided by 11 is the expected spacing.
  EXPECT_EQ(Fit(), (Vector2{99, 99}));
  EXPECT_EQ(*fit.grid->constraintCount, 10);
  EXPECT_FLOAT_EQ(fit.grid->spacing->x, 10 / 11.0f);
  EXPECT_EQ(fit.grid->padding->left, 0);
  fit.area->SetSize({1000, 315});  // three rows of 105
  fit.fitToVertical = true;
  fit.grid->cellSize = {100, 100};
  EXPECT_EQ(Fit(), (Vector2{104, 104}));
}

TEST_F(GridFitTest, MakesCellsAsLargeAsTheirNumberAllows) {
  fit.area->SetSize({600, 220});
  fit.bestFit = true;
  fit.fitToHorizontal = fit.fitToVertical = false;
  fit.Start();
  // Cells of 110 give five columns and two rows, enough for ten items; twelve need six columns, so
  // 600 / 6 = 100.
  const struct {
    int items;
    float width;
  } cases[] = {{0, 110}, {5, 110}, {12, 100}, {40, 60}};
  for (const auto& [items, width] : cases) {
    fit.Fit(items);
    EXPECT_EQ(fit.grid->cellSize->x, width) << items;
  }
}

}  // namespace
