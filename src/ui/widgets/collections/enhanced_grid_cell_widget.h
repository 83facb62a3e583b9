#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class CanvasGroup;
}

namespace Nuvo {

class BasePoolableObject;

/// One slot of a grid's row. It brings the model that shows its entry.
class EnhancedGridCellWidget : public Widget {
public:
    /// A slot without an entry keeps its place, but cannot be seen or used.
    void SetSlot(int index, bool hasData);

    /// Calls back with the entry's list under `contentsDataKey`, then its index. The button on its node does this.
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
