#pragma once

#include "engine/assets/asset.h"
#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {

NAMED_ENUM(WidgetDataSorterType, None, Text, Numeral, Boolean);

/// Lists the keys by which a list can be sorted, and how the values of each key are compared. If two entries have the
/// same value for the chosen key, the other keys are compared in the order of `sorterKeys`.
class WidgetDataSorterConfig : public Asset {
public:
    struct WidgetDataSorterKeys {
        static void Describe(Fields<WidgetDataSorterKeys>& fields);

        std::string key;
        WidgetDataSorterType valueType = WidgetDataSorterType::None;
    };

    /// Returns how the values of each key are compared. If a key is listed twice, its first type is used. The result is
    /// stored at the first call, so later changes to `sorterKeys` have no effect.
    const Dictionary<std::string, WidgetDataSorterType>& SortTypeByKey() const;
    std::vector<std::string> GetOrderingPriority() const;

    static void Describe(Fields<WidgetDataSorterConfig>& fields);

    std::vector<WidgetDataSorterKeys> sorterKeys;

private:
    mutable std::optional<Dictionary<std::string, WidgetDataSorterType>> valueTypeByKey;
};

} // namespace Nuvo
