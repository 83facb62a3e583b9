#pragma once

#include "engine/controls/scroller_cell.h"

namespace Nuvo {

class EnhancedGridCellWidget;
class EnhancedGridWidget;
class WidgetModel;

/// A `SIMPLE` row shows one entry itself; a `GRID` row has a cell for each of several.
NAMED_ENUM(GridRowMode, SIMPLE, GRID);

/// A row of an `EnhancedGridWidget`, and the template of one.
class EnhancedGridRow : public ScrollerCell {
public:
    /// How many entries fit.
    int Capacity() const { return usesObjectPool ? rowCellViewCount : ExpectedDataCount(); }
    int ExpectedDataCount() const;

    /// Shows the entries from `startingIndex` up to, but without, `endingIndex`.
    void SetData(EnhancedGridWidget& grid, int startingIndex, int endingIndex);
    void PrepareForRecycle();

    /// Calls `rowMethodKey` with the index of the row's first entry. The button on its node does this.
    void CallMethodForGridRow();

    static void Describe(Fields<EnhancedGridRow>& fields);
    /// Gives a simple row its model, and a grid row the cells beneath it.
    static void Wire(EnhancedGridRow& row);

    GridRowMode operatingMode = GridRowMode::GRID;
    /// Further identifiers whose entries it shows.
    std::vector<std::string> alsoFor;
    std::string rowMethodKey;
    Handle<WidgetModel> simpleChildWidgetModel;
    std::vector<Handle<EnhancedGridCellWidget>> rowCellViews;
    /// Takes `rowCellViewCount` cells from the grid's pool, and puts them under `cellParentTransform`.
    bool usesObjectPool = false;
    int rowCellViewCount = 0;
    Handle<SceneNode> cellParentTransform;
    /// How many units wide each pooled cell is; it then covers the gaps between them too.
    std::vector<int> cellSizes;
    /// Wiring copies the last cell until there are this many.
    int columns = 0;
    /// What gives a row without a `LayoutElement` its size, in place of its own rectangle.
    Handle<RectTransform> sizedLike;

private:
    void FindCells();
    void SetCells(EnhancedGridWidget& grid, int endingIndex);
    void Resize(EnhancedGridCellWidget& cell, int slot) const;
    void SpawnCellIfNeeded(EnhancedGridWidget& grid, int slot, bool hasData);

    Handle<WidgetModel> gridRootWidgetModel;
    int startingCellIndex = -1;
};

} // namespace Nuvo
