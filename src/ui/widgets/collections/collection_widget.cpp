#include "ui/widgets/collections/collection_widget.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/widgets/collections/widget_data_sorter.h"

namespace Nuvo {

void CollectionWidget::Setup(const ListRef&) {
    widgetDataPathForChildren = WidgetDataPath().AppendToPath(collectionDataKey);
    ObserveKey<&CollectionWidget::UpdateFromCollection>(collectionDataKey);
}

std::optional<ListRef> CollectionWidget::GetCollection() const {
    return widgetModel->Item(collectionDataKey.keyAsString).TryAs<ListRef>();
}

void CollectionWidget::UpdateFromCollection() {
    // If the key is missing, the list becomes empty, so that the items no longer show their old entries.
    const auto list = widgetModel->Data().Get(collectionDataKey.keyAsString).TryAs<ListRef>();
    if (!list)
        Logging::LogError(this,
                          "CollectionWidget {0}'s WidgetModel data at {1} is not a list of object! Make sure it starts "
                          "with square brackets! []",
                          Name(), collectionDataKey);
    dataList = list.value_or(ListRef());
    if (widgetDataSorter)
        widgetDataSorter->SortCollection(dataList);
}

void CollectionWidget::Describe(Fields<CollectionWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &CollectionWidget::collectionDataKey)
        .Add("sorter", &CollectionWidget::widgetDataSorter);
}

void CollectionWidget::Wire(CollectionWidget& widget) {
    if (!widget.widgetDataSorter)
        widget.widgetDataSorter = widget.GetComponent<WidgetDataSorter>();
}

void CollectionWidget::BindToEntry(WidgetModel& itemModel, int index) const {
    itemModel.ListenTo(widgetModel, widgetDataPathForChildren.Clone().AppendToPath(index));
}

void CollectionWidget::BindWithoutNotifyingPopulator(WidgetModel& rowModel, int index) const {
    // As long as `binding` exists, the row's controls don't report their changes to the populator.
    const RowBinding binding;
    BindToEntry(rowModel, index);
}

} // namespace Nuvo
