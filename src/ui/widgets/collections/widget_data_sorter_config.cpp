/*
 * Turns `sorterKeys` into what `WidgetDataSorter` needs: a lookup of value types, and the order in
 * which keys break ties. The types are stored at first use, while the order is read anew at each
 * call.
 */
#include "ui/widgets/collections/widget_data_sorter_config.h"

#include "runtime/fields.h"

namespace Nuvo {

void WidgetDataSorterConfig::WidgetDataSorterKeys::Describe(Fields<WidgetDataSorterKeys>& fields) {
    fields.Add("key", &WidgetDataSorterKeys::key).Add("valueType", &WidgetDataSorterKeys::valueType);
}

const Dictionary<std::string, WidgetDataSorterType>& WidgetDataSorterConfig::SortTypeByKey() const {
    if (!valueTypeByKey) {
        valueTypeByKey = Dictionary<std::string, WidgetDataSorterType>();
        for (const auto& [key, valueType] : sorterKeys)
            valueTypeByKey->TryAdd(key, valueType);
    }
    return *valueTypeByKey;
}

std::vector<std::string> WidgetDataSorterConfig::GetOrderingPriority() const {
    std::vector<std::string> keys;
    // A key that is listed twice stays twice. This doesn't affect sorting, because its second
    // comparison is only reached after the first found no difference.
    for (const WidgetDataSorterKeys& record : sorterKeys)
        keys.push_back(record.key);
    return keys;
}

void WidgetDataSorterConfig::Describe(Fields<WidgetDataSorterConfig>& fields) {
    fields.Add("sorterKeys", &WidgetDataSorterConfig::sorterKeys);
}

} // namespace Nuvo
