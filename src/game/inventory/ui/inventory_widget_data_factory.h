#pragma once

#include "runtime/value.h"

namespace Pellory {

struct InventoryItemDatum;

/// The cells of item lists, and the card that marks an item's picture with what it is worth.
class InventoryWidgetDataFactory {
public:
    static ValueDictionary PopulateInventoryItemWidgetData(const InventoryItemDatum& entry, bool canBuy, bool canUse);
    /// One of the inventory's upper tabs, with its lower ones.
    static ValueDictionary PopulateTopLevelTab(const ValueList& categoryTabs);
    /// One of the inventory's lower tabs, with what its page shows.
    static ValueDictionary PopulateCategoryTab(const std::string& title, const char* pageAddress,
                                               const ValueDictionary& content);

    /// An item that the tables lack gets the empty card.
    static void PopulateCounterUnitCard(const ValueDictionary& data, int itemId,
                                        std::string_view valueTextKey = "value_text",
                                        std::string_view hasValueKey = "has_value");
    static void PopulateEmptyCounterUnitCard(const ValueDictionary& data, std::string_view valueTextKey = "value_text",
                                             std::string_view hasValueKey = "has_value");

    /// The largest unit alone, never rounded up: "59m", "1h".
    static std::string FormatTimeValue(int64_t seconds);
};

} // namespace Pellory
