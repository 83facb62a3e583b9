#pragma once

#include "engine/assets/asset.h"
#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {

NAMED_ENUM(WidgetDataSorterType, None, Text, Numeral, Boolean);

/// The keys that a list can be sorted by, in the order in which they break ties, and how each compares.
class WidgetDataSorterConfig : public Asset {
public:
    struct WidgetDataSorterKeys {
        static void Describe(Fields<WidgetDataSorterKeys>& fields);

        std::string key;
        WidgetDataSorterType valueType = WidgetDataSorterType::None;
    };

    /// The first record of a key wins. Built once: later changes to `sorterKeys` are not seen.
    const Dictionary<std::string, WidgetDataSorterType>& SortTypeByKey() const;
    std::vector<std::string> GetOrderingPriority() const;

    static void Describe(Fields<WidgetDataSorterConfig>& fields);

    std::vector<WidgetDataSorterKeys> sorterKeys;

private:
    mutable std::optional<Dictionary<std::string, WidgetDataSorterType>> sortTypeByKey;
};

} // namespace Nuvo
