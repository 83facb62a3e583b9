#include "ui/widgets/collections/list_widget.h"

#include "engine/data/instantiate.h"
#include "runtime/fields.h"

namespace Nuvo {

void ListWidget::UpdateFromCollection() {
    CollectionWidget::UpdateFromCollection();
    PoolSurplusItems();
    for (int index = 0; index < dataList.Count(); ++index)
        SetData(index);
}

void ListWidget::Describe(Fields<ListWidget>& fields) {
    fields.Inherit<CollectionWidget>()
        .Add("item", &ListWidget::itemPrefab)
        .Add("content", &ListWidget::contentTransform);
}

void ListWidget::Wire(ListWidget& list) {
    if (!list.contentTransform)
        list.contentTransform = &list.Node();
    if (!list.itemPrefab)
        list.itemPrefab = &list.contentTransform->Child(0);
    // Adds a `WidgetModel` to the template, so that the widgets of each copy show their own entry. The list refers to
    // each copy by its `Widget`.
    list.itemPrefab->GetOrAddComponent<WidgetModel>();
    list.itemPrefab->GetOrAddComponent<Widget>();
    // A template that is a part of the view must not be visible itself.
    if (list.itemPrefab->Parent())
        list.itemPrefab->SetActive(false);
}

void ListWidget::SetData(int index) {
    const Handle<Widget> item = GetItemAtIndex(index);
    BindWithoutNotifyingPopulator(*item->GetComponent<WidgetModel>(), index);
    if (item->IsCreated())
        item->Setup();
}

// If the list doesn't have this item yet, adds one from the pool, or a new copy of the template if the pool is empty.
Handle<Widget> ListWidget::GetItemAtIndex(int index) {
    if (index < ssize(widgets))
        return widgets[index];
    if (pool.empty())
        pool.push_back(Instantiate(*itemPrefab, contentTransform)->GetComponent<Widget>());
    const Handle<Widget> item = widgets.emplace_back(pool.front());
    pool.pop_front();
    // An item from the pool can be anywhere among the child nodes. If it comes before the previous item, it gets that
    // item's index. The previous item's index then becomes lower by one, so the new item comes right after it.
    if (index > 0 && item->Node().SiblingIndex() < widgets[index - 1]->Node().SiblingIndex())
        item->Node().SetSiblingIndex(widgets[index - 1]->Node().SiblingIndex());
    item->Node().SetActive(true);
    return item;
}

void ListWidget::PoolSurplusItems() {
    for (int index = dataList.Count(); index < ssize(widgets); ++index) {
        pool.push_back(widgets[index]);
        widgets[index]->Node().SetActive(false);
        widgets[index]->GetComponent<WidgetModel>()->StopListening();
    }
    widgets.resize(std::min<size_t>(widgets.size(), dataList.Count()));
}

} // namespace Nuvo
