/*
 * Builds the dictionaries that inventory widgets read: item cells, two levels of tabs, and the
 * value text and speed-up symbol on an item's picture. A cell for a reward of type `ITEM` goes on
 * from `PopulateInventoryItemWidgetData` to `PopulateCounterUnitCard`, which first resets the
 * card's keys and then sets those that apply. The functions keep no state between calls. A
 * `DictionaryRef` refers to shared data, so what they write through a const reference reaches the
 * caller's dictionary.
 */
#include "game/inventory/ui/inventory_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward_model_utility.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "game/inventory/model/inventory_item_datum.h"
#include "game/inventory/model/inventory_service.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Maps types of timers to the widget data keys for the symbols on the speed-up tokens for these timers.
constexpr std::pair<TimerType, const char*> speedupSymbolKeys[] = {
    {TimerType::CONSTRUCTION, "is_construction_speedup"}, {TimerType::EXPLORATION, "is_construction_speedup"},
    {TimerType::HERO_HEALING, "is_healing_speedup"},      {TimerType::HERO_RANK, "is_hero_upgrade_speedup"},
    {TimerType::HERO_TIER, "is_hero_upgrade_speedup"},    {TimerType::RESEARCH, "is_research_speedup"},
};

/// Shows the symbol of the timers for which the item is, if they have one. An item for all timers has no symbol.
void ShowSpeedupSymbol(const DictionaryRef& data, const CounterUnit& item) {
    // This check must come before the loop. Otherwise, an item for all timers that also matched an
    // entry of the table would get that entry's symbol.
    if (CounterUnitExtension::CanSpeedupAllTimerTypes(item))
        return;
    // The first match in the table's order wins, so at most one key is set to true. The other keys
    // keep their value, which is why the caller resets them beforehand.
    for (const auto& [timerType, symbolKey] : speedupSymbolKeys) {
        if (CounterUnitExtension::CanSpeedupTimerType(item, timerType))
            return data.Set(symbolKey, true);
    }
}

} // namespace

DictionaryRef InventoryWidgetDataFactory::PopulateInventoryItemWidgetData(const InventoryItemDatum& entry, bool canBuy,
                                                                          bool canUse) {
    // The button callbacks take the whole entry as their argument, so both parameter lists can
    // share this one list with the boxed entry.
    const ListRef params{Value::Box(entry)};
    // The identifier joins type and id, because an id alone could occur under two reward types:
    // type 2 with id 15 gives "2:15". An entry without a price shows a cost of 0.
    const DictionaryRef cell{
        {"data_identifier", Format("{0}:{1}", static_cast<int>(entry.rewardType), entry.rewardId)},
        {"name", entry.name},
        {"icon_address", entry.iconAddress},
        {"count", LocalizationUtility::FormatDecimal(entry.amount)},
        {"use_params", params},
        {"buy_params", params},
        {"can_buy", canBuy},
        {"can_use", canUse},
        {"can_use_multi", canUse && entry.canUseMulti},
        {"has_several", entry.amount > 1},
        {"cost_amount_number", LocalizationUtility::FormatDecimal(entry.pointsCost.value_or(0))},
        {"navigation_link_params", DictionaryRef{{"item_id", std::to_string(entry.rewardId)}}},
        {"detail_view_params", RewardModelUtility::BuildRewardDetailArgs(
                                   entry.rewardType, entry.rewardId, entry.amount,
                                   /*showOwnedCount=*/true, &PelloryViewConstants::Instance().viewRewardDetailPopup)},
    };
    // `PopulateCounterUnitCard` looks the id up among the items, so the id of another reward type
    // must not get there. Cells of other types therefore lack the card's keys altogether.
    if (entry.rewardType == RewardType::ITEM)
        PopulateCounterUnitCard(cell, entry.rewardId);
    return cell;
}

DictionaryRef InventoryWidgetDataFactory::PopulateTopLevelTab(const ListRef& categoryTabs) {
    return {{"category_tabs", categoryTabs}, {"is_empty", categoryTabs.IsEmpty()}};
}

DictionaryRef InventoryWidgetDataFactory::PopulateCategoryTab(const std::string& title, const char* pageAddress,
                                                              const DictionaryRef& content) {
    return {{"category_tab_address", "UI/Layouts/Inventory/CategoryTab"},
            {"category_tab_page_address", pageAddress},
            {"tab_title", title},
            {"tab_page_content", content}};
}

void InventoryWidgetDataFactory::PopulateCounterUnitCard(const DictionaryRef& data, int itemId,
                                                         std::string_view valueTextKey, std::string_view hasValueKey) {
    // Resetting first keeps the text and symbol of an earlier item out of a dictionary that is
    // filled again. It also leaves an empty card if the id belongs to no item.
    PopulateEmptyCounterUnitCard(data, valueTextKey, hasValueKey);
    const Ref<CounterUnit> item = InventoryService::GetItem(itemId);
    if (!item)
        return;
    const float value = CounterUnitExtension::GetSafeValue(*item);
    const bool isDuration = item->type == CounterUnit::Type::Shield || item->type == CounterUnit::Type::SpeedupToken;
    data["item_type_number"] = CARD_TYPE_ITEM;
    // Values up to 1 aren't shown. For items without a value, such as the Name Tag, `value` is 0.
    data[hasValueKey] = value > 1;
    // Shields and speed-up tokens hold seconds, so a token with the value 300 reads "5m". The text
    // is written even if the flag above is false.
    data[valueTextKey] =
        isDuration ? FormatTimeValue(SaturatingCast<int64_t>(value))
                   : LocalizationUtility::FormatDouble(value, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
    ShowSpeedupSymbol(data, *item);
}

void InventoryWidgetDataFactory::PopulateEmptyCounterUnitCard(const DictionaryRef& data, std::string_view valueTextKey,
                                                              std::string_view hasValueKey) {
    for (const auto& [timerType, symbolKey] : speedupSymbolKeys)
        data[symbolKey] = false;
    data[hasValueKey] = false;
    data[valueTextKey] = nullptr;
}

std::string InventoryWidgetDataFactory::FormatTimeValue(int64_t seconds) {
    // Days are a total, while hours and minutes are what remains below the next larger unit: 90061
    // seconds are 1 day, 1 hour, 1 minute and 1 second, shown as "1d".
    const int64_t days = seconds / 86400;
    const int64_t hours = seconds / 3600 % 24;
    const int64_t minutes = seconds / 60 % 60;
    // The pattern picks its unit by the index of the placeholder, so the order of the arguments
    // below must stay days, hours, minutes, seconds. Zero seconds give "0s".
    const LocalizedString pattern = days >= 1 ? "{0}d" : hours >= 1 ? "{1}h" : minutes >= 1 ? "{2}m" : "{3}s";
    return Format(pattern, days, hours, minutes, seconds % 60);
}

} // namespace Pellory
