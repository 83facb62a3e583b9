#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

class WidgetDataSorter;

/// The base of the widgets that show a list of the data, with a model of its own for each entry.
class CollectionWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    /// Nothing when the value is no list; throws when the key is missing.
    std::optional<ValueList> GetCollection() const;

    /// Reads the list again, and sorts and filters it in place. Overrides call it, then update their items.
    virtual void UpdateFromCollection();

    /// Makes an item's model show that entry.
    void BindToEntry(WidgetModel& itemModel, int index) const;
    /// The same for a row, whose controls take on the entry's state without calling back.
    void BindRowToEntry(WidgetModel& rowModel, int index) const;

    /// The entries last read.
    const ValueList& DataList() const { return dataList; }

    static void Describe(Fields<CollectionWidget>& fields);
    static void Wire(CollectionWidget& widget);

    WidgetDataKey collectionDataKey;
    Handle<WidgetDataSorter> widgetDataSorter;

protected:
    void DropReferences() override { dataList = ValueList(); }

    WidgetDataPath widgetDataPathForChildren;
    ValueList dataList;
};

} // namespace Nuvo
