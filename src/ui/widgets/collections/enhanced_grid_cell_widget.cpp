/*
 * Shows or hides one grid cell and reports clicks on it. The row first binds the cell's model to
 * an entry and then calls `SetDataIndex`, which stores the index that `OnSelected` later passes to
 * the callback.
 */
#include "ui/widgets/collections/enhanced_grid_cell_widget.h"

#include "engine/canvas/canvas_group.h"
#include "engine/controls/button.h"
#include "foundation/pools/base_poolable_object.h"
#include "runtime/fields.h"

namespace Nuvo {

void EnhancedGridCellWidget::SetDataIndex(int index, bool hasData) {
    dataIndex = index;
    // For example, a row of three cells that starts at entry 6 of 8 has data for 6 and 7. The
    // third cell gets index 8 and alpha 0.
    containerCanvasGroup->SetAlpha(hasData ? 1 : 0);
    containerCanvasGroup->SetInteractable(hasData);
}

void EnhancedGridCellWidget::OnSelected() {
    if (!methodKey.empty())
        CallMethod(methodKey, contentsDataKey.DictionaryKey(), {dataIndex});
}

void EnhancedGridCellWidget::Describe(Fields<EnhancedGridCellWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("call", &EnhancedGridCellWidget::methodKey)
        .Add("args", &EnhancedGridCellWidget::contentsDataKey)
        .Add("poolable", &EnhancedGridCellWidget::subCellPoolableObject)
        .Add("container", &EnhancedGridCellWidget::containerCanvasGroup);
}

void EnhancedGridCellWidget::Wire(EnhancedGridCellWidget& cell) {
    // A cell in a row is also called a sub-cell. So `subCellPoolableObject` belongs to this cell itself.
    if (!cell.subCellPoolableObject)
        cell.subCellPoolableObject = cell.GetComponent<BasePoolableObject>();
    // `SetDataIndex` uses the canvas group without a null check, so one is added if necessary.
    if (!cell.containerCanvasGroup)
        cell.containerCanvasGroup = cell.Node().GetOrAddComponent<CanvasGroup>();
    if (const Handle<Button> button = cell.GetComponent<Button>())
        button->onClick.Add({&cell, &EnhancedGridCellWidget::OnSelected});
}

void EnhancedGridCellWidget::OnAttached() {
    Node().GetOrAddComponent<WidgetModel>();
}

} // namespace Nuvo
