#pragma once

#include "runtime/value.h"

namespace Pellory {

struct InventoryItemDatum;

/// Creates the cells for lists of items, and the text on an item's picture, such as "5m" on a speed-up token.
class InventoryWidgetDataFactory {
public:
    /// The values of "item_type_number", which distinguish items from furniture.
    static constexpr int CARD_TYPE_ITEM = 0;
    static constexpr int CARD_TYPE_ROOM_FURNITURE = 1;
    static constexpr int CARD_TYPE_HERO_FURNITURE = 2;

    static DictionaryRef PopulateInventoryItemWidgetData(const InventoryItemDatum& entry, bool canBuy, bool canUse);
    /// Creates one of the inventory's upper tabs, which contains category tabs.
    static DictionaryRef PopulateTopLevelTab(const ListRef& categoryTabs);
    /// Creates one of the inventory's category tabs. `content` is the data of its page.
    static DictionaryRef PopulateCategoryTab(const std::string& title, const char* pageAddress,
                                             const DictionaryRef& content);

    /// Writes into `data` the short text on the item's picture, such as "5m" on a speed-up token, and whether to show
    /// this text.
    static void PopulateCounterUnitCard(const DictionaryRef& data, int itemId,
                                        std::string_view valueTextKey = "value_text",
                                        std::string_view hasValueKey = "has_value");
    static void PopulateEmptyCounterUnitCard(const DictionaryRef& data, std::string_view valueTextKey = "value_text",
                                             std::string_view hasValueKey = "has_value");

    /// Returns the time in its largest unit only, rounded down, such as "59m" or "1h".
    static std::string FormatTimeValue(int64_t seconds);
};

} // namespace Pellory
