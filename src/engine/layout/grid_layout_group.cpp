#include "engine/layout/grid_layout_group.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

LayoutSizes GridLayoutGroup::Measure(int axis) {
    const int count = static_cast<int>(PlacedChildren().size());
    const auto sizeOf = [&](int cellCount) { return Span(axis, cellCount) + Padding().Along(axis); };
    if (axis == 0 && constraint == GridConstraint::Flexible)
        return {sizeOf(1), sizeOf(CeilToInt(std::sqrt(count)))};
    const float size = sizeOf(ShapeFor(count)[axis]);
    return {size, size};
}

void GridLayoutGroup::Arrange(int axis) {
    const std::vector<Ref<RectTransform>> children = PlacedChildren();
    const int count = static_cast<int>(children.size());
    const std::array<int, 2> shape = ShapeFor(count);
    const int fillAxis = constraint == GridConstraint::FixedRowCount ? 1 : 0;
    const float start = StartOffset(axis, Span(axis, std::min(shape[axis], count)));
    for (int i = 0; i < count; ++i) {
        const int cell = axis == fillAxis ? i % shape[fillAxis] : i / shape[fillAxis];
        Place(*children[i], axis, start + static_cast<float>(cell) * (cellSize + spacing)[axis], cellSize[axis]);
    }
}

std::array<int, 2> GridLayoutGroup::ShapeFor(int cellCount) const {
    constexpr float slack = 0.001f;
    const int perLine =
        constraint != GridConstraint::Flexible
            ? ConstraintCount()
            : std::max(FloorToInt((InnerSize(0) + spacing.x + slack) / std::max(cellSize.x + spacing.x, 1.0f)), 1);
    const int lines = cellCount == 0 ? 0 : (cellCount - 1) / perLine + 1;
    return constraint == GridConstraint::FixedRowCount ? std::array{lines, perLine} : std::array{perLine, lines};
}

float GridLayoutGroup::Span(int axis, int cellCount) const {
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
