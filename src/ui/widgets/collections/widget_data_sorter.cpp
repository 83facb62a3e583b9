/*
 * Filters and sorts the entries of a list and writes the result back into that same list.
 * `SortCollection` passes the stored settings to `ExecuteSortAndFilter`, which filters into a
 * separate vector, sorts that, and only then replaces the items. `DryRunUpdateCollection` uses the
 * same filter but leaves out the sorting and the writing. The setters only store settings, so
 * `UpdateCollection` must be called before a change can be seen in the widget.
 */
#include "ui/widgets/collections/widget_data_sorter.h"

#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/widgets/collections/collection_widget.h"
#include "ui/widgets/collections/widget_data_sorter_config.h"
#include "ui/widgets/widget_utils.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// Returns the entries whose value under `key` contains the text `wantedText`, in upper or lower case. If `key` or
/// `wantedText` is blank, returns all entries.
std::vector<DictionaryRef> Filter(const ListRef& list, std::string_view key, std::string_view wantedText) {
    const bool keepsAll = IsBlank(key) || IsBlank(wantedText);
    const std::string wantedUpperCase = ToUpper(wantedText);
    std::vector<DictionaryRef> matches;
    for (const Value& item : list) {
        const DictionaryRef entry = item.AsDictionary();
        // Both texts are in upper case here, so "ap" keeps an entry with the value "Grape",
        // because "GRAPE" contains "AP".
        if (keepsAll || Contains(ToUpper(entry.Get(key).ToString()), wantedUpperCase))
            matches.push_back(entry);
    }
    return matches;
}

/// Compares two values in ascending order. Returns a negative number if `x` comes first, and a positive one if `y`
/// does. Null comes after all other values.
int CompareValues(const Value& x, const Value& y, WidgetDataSorterType type) {
    // True counts as greater than false, so a null `x` beside a non-null `y` gives a positive
    // number and comes last. Two nulls are equal. This is tested before the type, so it also holds
    // for `None`.
    if (x.IsNull() || y.IsNull())
        return Compare(x.IsNull(), y.IsNull());
    switch (type) {
    // "apple" and "APPLE" are equal here, which leaves the decision to the next key.
    case WidgetDataSorterType::Text: return Compare(ToUpper(x.ToString()), ToUpper(y.ToString()));
    case WidgetDataSorterType::Numeral: return Compare(WidgetUtils::ToDouble(x), WidgetUtils::ToDouble(y));
    case WidgetDataSorterType::Boolean: return Compare(WidgetUtils::ToBool(x), WidgetUtils::ToBool(y));
    default: return 0;
    }
}

} // namespace

Handle<WidgetDataSorter> WidgetDataSorter::SetupData::Setup() const {
    const Handle<WidgetDataSorter> sorter = collectionWidget->Node().AddComponent<WidgetDataSorter>();
    sorter->collectionWidget = collectionWidget;
    sorter->config = config;
    collectionWidget->widgetDataSorter = sorter;
    return sorter;
}

void WidgetDataSorter::SetupData::Describe(Fields<SetupData>& fields) {
    fields.Add("collectionWidget", &SetupData::collectionWidget).Add("config", &SetupData::config);
}

void WidgetDataSorter::SortCollection(const ListRef& list) const {
    ExecuteSortAndFilter(list, dataSortKey, ascending, dataFilterKey, dataFilterValue);
}

void WidgetDataSorter::ExecuteSortAndFilter(const ListRef& list, const std::string& sortKey, bool isAscending,
                                            std::string_view filterKey, std::string_view filterValue) const {
    // The entries are collected before the list is touched. If one of them is not a dictionary,
    // the exception leaves the list as it was.
    std::vector<DictionaryRef> entries = Filter(list, filterKey, filterValue);
    if (!IsBlank(sortKey))
        SortEntries(entries, sortKey, isAscending);
    else if (!isAscending)
        std::ranges::reverse(entries);
    list.Items().assign(entries.begin(), entries.end());
}

void WidgetDataSorter::UpdateCollection() {
    collectionWidget->UpdateFromCollection();
}

std::vector<DictionaryRef>
WidgetDataSorter::DryRunUpdateCollection(const std::optional<ListRef>& list,
                                         const std::optional<std::string>& filterKey,
                                         const std::optional<std::string>& filterValue) const {
    // The stored settings only replace arguments that are absent. An empty `filterValue` is
    // present, so it turns the filter off for this call. The result keeps the order of the list.
    return Filter(list ? *list : collectionWidget->GetCollection().value_or(ListRef()),
                  filterKey.value_or(dataFilterKey), filterValue.value_or(dataFilterValue));
}

void WidgetDataSorter::Describe(Fields<WidgetDataSorter>& fields) {
    fields.Add("collectionWidget", &WidgetDataSorter::collectionWidget)
        .Add("config", &WidgetDataSorter::config)
        .Add("sortKey", &WidgetDataSorter::dataSortKey)
        .Add("filterKey", &WidgetDataSorter::dataFilterKey)
        .Add("filterValue", &WidgetDataSorter::dataFilterValue)
        .Add("ascending", &WidgetDataSorter::ascending);
}

void WidgetDataSorter::OnEnable() {
    // Keeps a widget that was already assigned, and otherwise uses the one on the same node.
    if (!collectionWidget)
        collectionWidget = GetComponent<CollectionWidget>();
}

void WidgetDataSorter::SortEntries(std::vector<DictionaryRef>& entries, const std::string& sortKey,
                                   bool isAscending) const {
    // Compares the values of `sortKey` first. The other keys only decide between entries that are equal so far.
    std::vector<std::string> keys = config->GetOrderingPriority();
    // Moves the chosen key to the front without listing it twice. With the priorities "level",
    // "name", "power" and the sort key "name", the order becomes "name", "level", "power".
    std::erase(keys, sortKey);
    keys.insert(keys.begin(), sortKey);
    const auto& valueTypes = config->SortTypeByKey();
    Sort(entries, [&](const DictionaryRef& a, const DictionaryRef& b) {
        for (const std::string& key : keys) {
            // The first key that gives a difference decides. A descending order negates that
            // result for whichever key it was, so the deciding keys after the first are reversed
            // too, and null values come first.
            if (const int order = CompareValues(a.Get(key), b.Get(key), valueTypes.Get(key)))
                return isAscending ? order : -order;
        }
        return 0;
    });
}

} // namespace Nuvo
