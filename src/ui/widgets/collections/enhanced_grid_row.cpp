#include "ui/widgets/collections/enhanced_grid_row.h"

#include "engine/controls/button.h"
#include "engine/data/instantiate.h"
#include "engine/layout/layout_element.h"
#include "engine/layout/linear_layout_group.h"
#include "foundation/logging/logging.h"
#include "foundation/pools/object_pool.h"
#include "runtime/fields.h"
#include "ui/widgets/collections/enhanced_grid_cell_widget.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

namespace Nuvo {
namespace {

/// Adds the cells on this node and below to `cells`. Does not search inside a cell, because it may contain another
/// grid.
void CollectCells(const SceneNode& node, std::vector<Handle<EnhancedGridCellWidget>>& cells) {
    if (const auto cell = node.GetComponent<EnhancedGridCellWidget>())
        return cells.push_back(cell);
    for (const Ref<SceneNode>& child : node.Children())
        CollectCells(*child, cells);
}

} // namespace

int EnhancedGridRow::ExpectedDataCount() const {
    return operatingMode == GridRowMode::GRID ? static_cast<int>(rowCellViews.size()) : 1;
}

void EnhancedGridRow::SetData(EnhancedGridWidget& grid, int startingIndex, int endingIndex) {
    gridRootWidgetModel = grid.GetModel();
    firstDataIndex = startingIndex;
    if (operatingMode == GridRowMode::SIMPLE) {
        if (const int count = endingIndex - startingIndex; count > 1)
            Logging::LogError("{0} EnhancedGridRow: Simple Mode can only handle 1 data element, got {1}.", Name(),
                              count);
        else // The populator must not take a change of the row's controls for a player's action.
            grid.BindWithoutNotifyingPopulator(*simpleChildWidgetModel, startingIndex);
    } else if (operatingMode == GridRowMode::GRID) {
        SetCells(grid, endingIndex);
    } else {
        Logging::LogError("{0} EnhancedGridRow: Unknown Mode: {1} list population ending.", Name(), operatingMode);
    }
}

void EnhancedGridRow::PrepareForRecycle() {
    // Disconnects the row from the grid's data. A `SIMPLE` row has a single model, and a `GRID` row one for each cell.
    if (operatingMode == GridRowMode::SIMPLE) {
        simpleChildWidgetModel->SetParent(nullptr);
    } else if (operatingMode == GridRowMode::GRID) {
        for (const Handle<EnhancedGridCellWidget>& cell : rowCellViews)
            cell->GetModel()->SetParent(nullptr);
    } else {
        Logging::LogError("EnhancedGridRow: Unknown Mode: {0} list item recycling failed.", operatingMode);
    }
}

void EnhancedGridRow::CallMethodForGridRow() {
    if (gridRootWidgetModel)
        Widget::CallMethod(gridRootWidgetModel, Node(), rowMethodKey, /*argsKey=*/{}, {firstDataIndex});
    else
        Logging::LogError("Root grid widget model is null - [EnhancedGridRow] {0}", Node().Path());
}

void EnhancedGridRow::Describe(Fields<EnhancedGridRow>& fields) {
    fields.Inherit<ScrollerCell>()
        .Add("mode", &EnhancedGridRow::operatingMode)
        .Add("alsoFor", &EnhancedGridRow::alsoFor)
        .Add("call", &EnhancedGridRow::rowMethodKey)
        .Add("model", &EnhancedGridRow::simpleChildWidgetModel)
        .Add("cells", &EnhancedGridRow::rowCellViews)
        .Add("usesObjectPool", &EnhancedGridRow::usesObjectPool)
        .Add("cellCount", &EnhancedGridRow::rowCellViewCount)
        .Add("cellParent", &EnhancedGridRow::cellParentTransform)
        .Add("cellSizes", &EnhancedGridRow::cellSizes)
        .Add("columns", &EnhancedGridRow::columns)
        .Add("sizedLike", &EnhancedGridRow::sizedLike);
}

void EnhancedGridRow::Wire(EnhancedGridRow& row) {
    if (row.operatingMode == GridRowMode::SIMPLE && !row.simpleChildWidgetModel)
        row.simpleChildWidgetModel = row.Node().GetOrAddComponent<WidgetModel>();
    // Finds the fixed cells in the template. With `usesObjectPool`, the row takes its cells from the grid's pool
    // instead.
    if (row.operatingMode == GridRowMode::GRID && row.rowCellViews.empty())
        row.FindCells();
    // If `cellSizes` is set, it has one entry for each cell that the row takes from the pool.
    if (!row.cellSizes.empty())
        row.rowCellViewCount = static_cast<int>(row.cellSizes.size());
    if (!row.cellParentTransform)
        row.cellParentTransform = &row.Node();
    if (const Handle<Button> button = row.GetComponent<Button>(); button && !row.rowMethodKey.empty())
        button->onClick.Add({&row, &EnhancedGridRow::CallMethodForGridRow});
}

void EnhancedGridRow::FindCells() {
    CollectCells(Node(), rowCellViews);
    // Copies the last cell until the row has a cell for each column.
    while (!rowCellViews.empty() && ssize(rowCellViews) < columns)
        rowCellViews.push_back(Instantiate(*rowCellViews.back(), rowCellViews.back()->Node().Parent()));
}

void EnhancedGridRow::SetCells(EnhancedGridWidget& grid, int endingIndex) {
    for (int slot = 0; slot < Capacity(); ++slot) {
        const int dataIndex = firstDataIndex + slot;
        const bool hasData = dataIndex < endingIndex;
        if (usesObjectPool)
            SpawnCellIfNeeded(grid, slot, hasData);
        EnhancedGridCellWidget& cell = *rowCellViews.at(slot);
        // Showing another entry can change the cell's controls. The populator must not take this for a player's action.
        if (hasData)
            grid.BindWithoutNotifyingPopulator(*cell.GetModel(), dataIndex);
        else
            cell.GetModel()->SetParent(nullptr); // The cell only fills its place, and shows none of the grid's data.
        cell.SetDataIndex(dataIndex, hasData);
    }
}

void EnhancedGridRow::Resize(EnhancedGridCellWidget& cell, int slot) const {
    if (cellSizes.empty())
        return;
    const int columnSpan = cellSizes.at(slot);
    const Handle<LinearLayoutGroup> layout = cellParentTransform->GetComponent<LinearLayoutGroup>();
    const float coveredGaps = layout ? layout->Spacing() * static_cast<float>(columnSpan - 1) : 0;
    const Handle<LayoutElement> element = cell.Node().GetOrAddComponent<LayoutElement>();
    // The cell gets the gaps that it covers, and a share of the remaining width for each of its columns.
    element->SetMinWidth(coveredGaps);
    element->SetPreferredWidth(coveredGaps);
    element->SetFlexibleWidth(static_cast<float>(columnSpan));
}

void EnhancedGridRow::SpawnCellIfNeeded(EnhancedGridWidget& grid, int slot, bool hasData) {
    // For the scroller, a row is a cell. So a cell in a row is called a sub-cell, and its identifier is its type.
    ObjectPool& pool = *grid.SubCellObjectPool();
    const auto requestedType = hasData ? grid.GetSubCellIdentifier(firstDataIndex + slot) : std::nullopt;
    // A pool that isn't `typed` has the same kind of cell for all entries, and `Spawn` then ignores the type.
    const bool isMissing = requestedType && pool.typed && !pool.HasType(*requestedType);
    if (isMissing)
        Logging::LogError("{0} has no cell {1}", pool.Node().Path(), *requestedType);
    const std::string type = requestedType && !isMissing ? *requestedType : pool.AnyObjectType();
    const bool hasCell = slot < ssize(rowCellViews);
    if (hasCell && (!pool.typed || rowCellViews[slot]->subCellPoolableObject->objectType == type))
        return;

    const Handle<EnhancedGridCellWidget> cell = pool.Spawn<EnhancedGridCellWidget>(type);
    cell->Node().SetParent(cellParentTransform, Keep::Local);
    cell->Node().SetLocalScale(Vector3::One());
    Resize(*cell, slot);
    if (hasCell) {
        const Handle<EnhancedGridCellWidget> previousCell = std::exchange(rowCellViews[slot], cell);
        previousCell->GetModel()->SetParent(nullptr);
        previousCell->subCellPoolableObject->Despawn();
        cell->Node().SetSiblingIndex(slot);
    } else {
        rowCellViews.push_back(cell);
    }
}

} // namespace Nuvo
