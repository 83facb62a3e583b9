#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

class WidgetDataSorter;

/// The base class of widgets that show a list from the widget data. Each visible entry has its own `WidgetModel`, from
/// which the widgets in the entry read their data.
class CollectionWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    /// Returns the list, or null if the value is not a list. Throws if the key is missing.
    std::optional<ListRef> GetCollection() const;

    /// Reads the list from the widget data again, and lets the `widgetDataSorter` sort and filter it, if there is one.
    /// Subclasses override this function to update their items.
    virtual void UpdateFromCollection();

    /// Makes `itemModel` provide the data of the entry at `index`.
    void BindToEntry(WidgetModel& itemModel, int index) const;
    /// Makes `rowModel` provide the data of the entry at `index`. The controls in the row change to the state of this
    /// entry. They don't report this to the populator, because the player hasn't changed anything.
    void BindWithoutNotifyingPopulator(WidgetModel& rowModel, int index) const;

    /// Returns the list that was last read from the widget data.
    const ListRef& DataList() const { return dataList; }

    static void Describe(Fields<CollectionWidget>& fields);
    static void Wire(CollectionWidget& widget);

    WidgetDataKey collectionDataKey;
    Handle<WidgetDataSorter> widgetDataSorter;

protected:
    void DropReferences() override { dataList = ListRef(); }

    WidgetDataPath widgetDataPathForChildren;
    ListRef dataList;
};

} // namespace Nuvo
