#pragma once

#include "engine/layout/layout_group.h"

namespace Engine {

NAMED_ENUM(GridConstraint, Flexible, FixedColumnCount, FixedRowCount);

/// Cells of one size, filled row by row from the top left; with a fixed row count, column by column.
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
    /// Columns and rows.
    std::array<int, 2> ShapeFor(int cellCount) const;
    float Span(int axis, int cellCount) const;

    Vector2 cellSize{100, 100};
    Vector2 spacing;
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;
};

} // namespace Engine
