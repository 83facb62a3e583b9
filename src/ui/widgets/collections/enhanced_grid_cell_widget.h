#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class CanvasGroup;
}

namespace Nuvo {

class BasePoolableObject;

/// One cell in a line of a grid. It shows one entry of the grid's list, and adds a `WidgetModel` for this entry to its
/// node.
class EnhancedGridCellWidget : public Widget {
public:
    /// Sets the index of the cell's entry. If there is no such entry, the cell keeps its place, but it is invisible and
    /// does not react to the player.
    void SetDataIndex(int index, bool hasData);

    /// Calls the populator's callback `methodKey`, as a click on this cell's button does. The first arguments are the
    /// items of the list that the cell's data has under `contentsDataKey`. The last argument is the index of the cell's
    /// entry.
    void OnSelected();

    static void Describe(Fields<EnhancedGridCellWidget>& fields);
    static void Wire(EnhancedGridCellWidget& cell);

    std::string methodKey;
    WidgetDataKey contentsDataKey;
    Handle<BasePoolableObject> subCellPoolableObject;
    Handle<CanvasGroup> containerCanvasGroup;

protected:
    void OnAttached() override;

private:
    int dataIndex = -1;
};

} // namespace Nuvo
