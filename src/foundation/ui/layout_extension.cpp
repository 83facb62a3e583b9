/*
 * Predicts the height of a grid, finds the root of nested layouts and copies layout settings. The
 * height comes from a row count that follows the grid's constraint. The root functions share one
 * recursive climb through the parents and differ only in the component they look for.
 */
#include "foundation/ui/layout_extension.h"

#include "engine/layout/grid_layout_group.h"
#include "engine/layout/layout_element.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

int RowsFor(const GridLayoutGroup& grid, int count, float maxWidth) {
    // With a fixed row count, neither `count` nor `maxWidth` affects the result.
    if (grid.Constraint() == GridConstraint::FixedRowCount)
        return grid.ConstraintCount();
    // The lower limit of 1 prevents a division by zero if cell size and spacing add up to nothing.
    const float columnWidth = std::max(grid.CellSize().x + grid.Spacing().x, 1.0f);
    // The last column has no spacing after it, so one spacing is added to the width. With cells of
    // 100, spacing 10 and width 320, 330 / 110 gives 3 columns.
    const int columns = grid.Constraint() == GridConstraint::FixedColumnCount
                            ? grid.ConstraintCount()
                            : FloorToInt((maxWidth + grid.Spacing().x) / columnWidth);
    // A width too small for one cell still counts as one column. Dividing as `double` keeps the
    // fraction for rounding up: 7 cells in 3 columns need 3 rows.
    return CeilToInt(static_cast<double>(count) / std::max(columns, 1));
}

/// Goes up from `rect`, and returns the first rectangle whose parent has no `Group`.
template <class Group>
RectTransform& OutermostWithin(RectTransform& rect) {
    // Looks only at the direct parent, so a rectangle without a `Group` in between ends the climb.
    RectTransform* parent = rect.ParentRect();
    return parent && parent->GetComponent<Group>() ? OutermostWithin<Group>(*parent) : rect;
}

} // namespace

float GridLayoutGroupExtension::GetHeight(const GridLayoutGroup& grid, int count, float maxWidth) {
    const auto rows = static_cast<float>(RowsFor(grid, count, maxWidth));
    // Spacing lies only between rows: 3 rows of height 50 with spacing 10 give 3 * 60 - 10 = 170.
    return rows * (grid.CellSize().y + grid.Spacing().y) - grid.Spacing().y;
}

RectTransform& LayoutGroupExtension::GetILayoutGroupRoot(RectTransform& rect) {
    return OutermostWithin<ILayoutGroup>(rect);
}

RectTransform& LayoutGroupExtension::GetLayoutGroupRoot(const LayoutGroup& group) {
    return GetILayoutGroupRoot(group.GetRectTransform());
}

RectTransform& LayoutGroupExtension::GetILayoutElementRoot(RectTransform& rect) {
    return OutermostWithin<LayoutGroup>(rect);
}

RectTransform& LayoutGroupExtension::GetLayoutElementRoot(const LayoutElement& element) {
    return GetILayoutElementRoot(element.GetRectTransform());
}

void LayoutGroupExtension::CopyFrom(LayoutElement& destination, const LayoutElement& source) {
    destination.SetMinWidth(source.MinWidth());
    destination.SetMinHeight(source.MinHeight());
    destination.SetPreferredWidth(source.PreferredWidth());
    destination.SetPreferredHeight(source.PreferredHeight());
    destination.SetFlexibleWidth(source.FlexibleWidth());
    destination.SetFlexibleHeight(source.FlexibleHeight());
}

} // namespace Nuvo
