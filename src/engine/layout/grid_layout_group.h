#pragma once

#include "engine/layout/layout_group.h"

namespace Engine {

NAMED_ENUM(GridConstraint, Flexible, FixedColumnCount, FixedRowCount);

/// Places its children in cells of equal size. The cells are filled row by row from the top left, or column by column
/// if the number of rows is fixed.
class GridLayoutGroup : public LayoutGroup {
public:
    Vector2 CellSize() const { return cellSize; }
    Vector2 Spacing() const { return spacing; }
    GridConstraint Constraint() const { return constraint; }
    int ConstraintCount() const { return std::max(constraintCount, 1); }

    LayoutSizes Measure(int axis) override;
    void Arrange(int axis) override;

    static void Describe(Fields<GridLayoutGroup>& fields);

private:
    /// Returns the number of columns and the number of rows of a grid with `cellCount` cells.
    std::array<int, 2> ColumnsAndRowsFor(int cellCount) const;
    float SizeOfCells(int axis, int cellCount) const;

    Vector2 cellSize{100, 100};
    Vector2 spacing;
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;
};

} // namespace Engine
