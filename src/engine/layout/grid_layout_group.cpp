/*
 * Measures and places children in a grid of equal cells. Measuring and arranging both take the
 * number of columns and rows from `ColumnsAndRowsFor`, so they agree as long as the width stays
 * the same. In a flexible grid that number depends on the current width, so the height is only
 * right once the width has been set.
 */
#include "engine/layout/grid_layout_group.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

LayoutSizes GridLayoutGroup::Measure(int axis) {
    const int count = static_cast<int>(ChildrenToPlace().size());
    const auto sizeOf = [&](int cellCount) { return SizeOfCells(axis, cellCount) + Padding().Along(axis); };
    // A flexible grid prefers to have about as many columns as rows.
    if (axis == 0 && constraint == GridConstraint::Flexible)
        return {.min = sizeOf(1), .preferred = sizeOf(CeilToInt(std::sqrt(count)))};
    const float size = sizeOf(ColumnsAndRowsFor(count)[axis]);
    return {.min = size, .preferred = size};
}

void GridLayoutGroup::Arrange(int axis) {
    const std::vector<Ref<RectTransform>> children = ChildrenToPlace();
    const int count = static_cast<int>(children.size());
    const std::array<int, 2> columnsAndRows = ColumnsAndRowsFor(count);
    // The cells are filled line by line. This is the direction of the lines.
    const int lineAxis = constraint == GridConstraint::FixedRowCount ? 1 : 0;
    const int cellsPerLine = columnsAndRows[lineAxis];
    // If there is only one line, it may not be full.
    const int usedCells = std::min(columnsAndRows[axis], count);
    const float start = StartOffset(axis, SizeOfCells(axis, usedCells));
    for (int i = 0; i < count; ++i) {
        // With 3 columns, child 5 goes to column 5 % 3 = 2 and row 5 / 3 = 1.
        const int columnOrRow = axis == lineAxis ? i % cellsPerLine : i / cellsPerLine;
        Place(*children[i], axis, start + static_cast<float>(columnOrRow) * (cellSize + spacing)[axis], cellSize[axis]);
    }
}

std::array<int, 2> GridLayoutGroup::ColumnsAndRowsFor(int cellCount) const {
    int cellsPerLine = ConstraintCount();
    if (constraint == GridConstraint::Flexible) {
        constexpr float roundingTolerance = 0.001f;
        // A line of n cells has n - 1 gaps, so one spacing is added to the room. For an inner
        // width of 320, cells of 100 and a spacing of 10, 330.001 / 110 gives 3 columns. The lower
        // bound of 1 prevents a division by zero.
        const float fittingCells =
            (InnerSize(0) + spacing.x + roundingTolerance) / std::max(cellSize.x + spacing.x, 1.0f);
        cellsPerLine = std::max(FloorToInt(fittingCells), 1);
    }
    // Rounds up, so 7 cells with 3 per line need 6 / 3 + 1 = 3 lines.
    const int lineCount = cellCount == 0 ? 0 : (cellCount - 1) / cellsPerLine + 1;
    const bool linesAreColumns = constraint == GridConstraint::FixedRowCount;
    return linesAreColumns ? std::array{lineCount, cellsPerLine} : std::array{cellsPerLine, lineCount};
}

float GridLayoutGroup::SizeOfCells(int axis, int cellCount) const {
    // Three cells of 100 with a spacing of 10 take 3 * 110 - 10 = 320. Without the case for 0, an
    // empty grid would measure -10.
    return cellCount == 0 ? 0 : static_cast<float>(cellCount) * (cellSize + spacing)[axis] - spacing[axis];
}

void GridLayoutGroup::Describe(Fields<GridLayoutGroup>& fields) {
    fields.Inherit<LayoutGroup>()
        .Add("cellSize", &GridLayoutGroup::cellSize)
        .Add("spacing", &GridLayoutGroup::spacing)
        .Add("constraint", &GridLayoutGroup::constraint)
        .Add("constraintCount", &GridLayoutGroup::constraintCount);
}

} // namespace Engine
