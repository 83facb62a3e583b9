#pragma once

#include "engine/controls/scroller_cell.h"

namespace Nuvo {

class EnhancedGridCellWidget;
class EnhancedGridWidget;
class WidgetModel;

/// A `SIMPLE` row has no cells and shows one entry. A `GRID` row has cells, each of which shows one entry.
NAMED_ENUM(GridRowMode, SIMPLE, GRID);

/// A row of an `EnhancedGridWidget`. The templates from which the grid creates its rows have this type, too.
class EnhancedGridRow : public ScrollerCell {
public:
    /// Returns how many entries fit into the row.
    int Capacity() const { return usesObjectPool ? rowCellViewCount : ExpectedDataCount(); }
    int ExpectedDataCount() const;

    /// Shows the entries from `startingIndex` up to, but without, `endingIndex`.
    void SetData(EnhancedGridWidget& grid, int startingIndex, int endingIndex);
    void PrepareForRecycle();

    /// Calls the callback `rowMethodKey` of the populator with the index of the row's first entry. A click on the
    /// button of this node also does this.
    void CallMethodForGridRow();

    static void Describe(Fields<EnhancedGridRow>& fields);
    /// Sets the fields that the XML leaves out, such as the `WidgetModel` of a `SIMPLE` row, or the cells of a `GRID`
    /// row.
    static void Wire(EnhancedGridRow& row);

    GridRowMode operatingMode = GridRowMode::GRID;
    /// More identifiers of this row template, in addition to `cellIdentifier`. Entries that name one of them use this
    /// template.
    std::vector<std::string> alsoFor;
    std::string rowMethodKey;
    Handle<WidgetModel> simpleChildWidgetModel;
    std::vector<Handle<EnhancedGridCellWidget>> rowCellViews;
    /// Whether the row takes its cells from the grid's pool. It then takes `rowCellViewCount` cells, and adds them to
    /// `cellParentTransform`.
    bool usesObjectPool = false;
    int rowCellViewCount = 0;
    Handle<SceneNode> cellParentTransform;
    /// The width of each pooled cell, as a number of columns. A cell that covers several columns also covers the gaps
    /// between them.
    std::vector<int> cellSizes;
    /// If a `GRID` row finds fewer cells than this in its template, it copies the last cell until there are enough.
    int columns = 0;
    /// The rectangle from which the row takes its size, unless the row has a `LayoutElement`. If this is null, the row
    /// keeps its own size.
    Handle<RectTransform> sizedLike;

private:
    void FindCells();
    void SetCells(EnhancedGridWidget& grid, int endingIndex);
    void Resize(EnhancedGridCellWidget& cell, int slot) const;
    void SpawnCellIfNeeded(EnhancedGridWidget& grid, int slot, bool hasData);

    Handle<WidgetModel> gridRootWidgetModel;
    int firstDataIndex = -1;
};

} // namespace Nuvo
