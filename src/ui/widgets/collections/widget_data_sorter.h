#pragma once

#include "engine/scene/component.h"
#include "runtime/value.h"

namespace Nuvo {

class CollectionWidget;
class WidgetDataSorterConfig;

/// Sorts and filters the list of a collection widget. It works in place, so that a cell's index is
/// still an index into the populator's list; what the filter drops is gone until the list is refilled.
class WidgetDataSorter : public Component {
public:
    /// Gives a collection widget a sorter at run time.
    struct SetupData {
        Handle<WidgetDataSorter> Setup() const;

        static void Describe(Fields<SetupData>& fields);

        Handle<CollectionWidget> collectionWidget;
        Ref<WidgetDataSorterConfig> config;
    };

    const Ref<WidgetDataSorterConfig>& GetConfig() const { return config; }
    /// True for ascending.
    bool GetOrdering() const { return ascending; }
    void SetOrdering(bool isAscending) { ascending = isAscending; }
    void ToggleOrdering() { ascending = !ascending; }
    void SetSortKey(std::string key) { dataSortKey = std::move(key); }
    void SetFilterKey(std::string key) { dataFilterKey = std::move(key); }
    void SetFilterValue(std::string value) { dataFilterValue = std::move(value); }

    /// With the sorter's own settings.
    void SortCollection(const ValueList& list) const;
    /// Throws, leaving the list as it was, when an entry is no dictionary. Without a sort key,
    /// descending merely reverses.
    void ExecuteSortAndFilter(const ValueList& list, const std::string& sortKey, bool isAscending,
                              std::string_view filterKey, std::string_view filterValue) const;

    /// Has the widget read and sort its list again.
    void UpdateCollection();

    /// What a filter would keep. Whatever is not given is the widget's or the sorter's own.
    std::vector<ValueDictionary> DryRunUpdateCollection(const std::optional<ValueList>& list = {},
                                                        const std::optional<std::string>& filterKey = {},
                                                        const std::optional<std::string>& filterValue = {}) const;

    static void Describe(Fields<WidgetDataSorter>& fields);

protected:
    void OnEnable() override;

private:
    void SortEntries(std::vector<ValueDictionary>& entries, const std::string& sortKey, bool isAscending) const;

    Handle<CollectionWidget> collectionWidget;
    Ref<WidgetDataSorterConfig> config;
    std::string dataSortKey;
    std::string dataFilterKey;
    std::string dataFilterValue;
    bool ascending = false;
};

} // namespace Nuvo
