#pragma once

#include "engine/scene/component.h"
#include "runtime/value.h"

namespace Nuvo {

class CollectionWidget;
class WidgetDataSorterConfig;

/// Sorts and filters the list of a collection widget. This changes the populator's own list, so entries that the filter
/// removes are missing until the populator fills the list again.
class WidgetDataSorter : public Component {
public:
    /// The data with which `Setup` adds a sorter to a collection widget while the game is running.
    struct SetupData {
        Handle<WidgetDataSorter> Setup() const;

        static void Describe(Fields<SetupData>& fields);

        Handle<CollectionWidget> collectionWidget;
        Ref<WidgetDataSorterConfig> config;
    };

    const Ref<WidgetDataSorterConfig>& GetConfig() const { return config; }
    /// Returns true if the order is ascending.
    bool GetOrdering() const { return ascending; }
    void SetOrdering(bool isAscending) { ascending = isAscending; }
    void ToggleOrdering() { ascending = !ascending; }
    void SetSortKey(std::string key) { dataSortKey = std::move(key); }
    void SetFilterKey(std::string key) { dataFilterKey = std::move(key); }
    void SetFilterValue(std::string value) { dataFilterValue = std::move(value); }

    /// Sorts and filters a list with the settings of this sorter.
    void SortCollection(const ListRef& list) const;
    /// Sorts and filters a list with the given settings. Without a sort key, a descending order only reverses the list.
    /// Throws if an entry is not a dictionary, and then leaves the list unchanged.
    void ExecuteSortAndFilter(const ListRef& list, const std::string& sortKey, bool isAscending,
                              std::string_view filterKey, std::string_view filterValue) const;

    /// Makes the collection widget read its list again. The widget then also sorts and filters the list.
    void UpdateCollection();

    /// Returns the entries that a filter would keep, and changes nothing. Without `list`, uses the list of the
    /// collection widget. Without `filterKey` or `filterValue`, uses the one of this sorter.
    std::vector<DictionaryRef> DryRunUpdateCollection(const std::optional<ListRef>& list = {},
                                                      const std::optional<std::string>& filterKey = {},
                                                      const std::optional<std::string>& filterValue = {}) const;

    static void Describe(Fields<WidgetDataSorter>& fields);

protected:
    void OnEnable() override;

private:
    void SortEntries(std::vector<DictionaryRef>& entries, const std::string& sortKey, bool isAscending) const;

    Handle<CollectionWidget> collectionWidget;
    Ref<WidgetDataSorterConfig> config;
    std::string dataSortKey;
    std::string dataFilterKey;
    std::string dataFilterValue;
    bool ascending = false;
};

} // namespace Nuvo
