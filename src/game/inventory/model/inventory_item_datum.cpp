/*
 * Turns item records into flat list entries, and finds the item again from an entry.
 * FromCounterUnit copies the values, so an entry doesn't follow later changes of the owned count.
 * In the other direction, the reward type and id lead back to the record, which Consume and
 * PurchaseWithPoints use instead of the copied values. Both give the entry back to the caller's
 * callback on success.
 */
#include "game/inventory/model/inventory_item_datum.h"

#include "game/common/player_facing_errors.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/records/inventory_category.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

// The reward type must be checked first, because ids are only meaningful within one type: an entry
// for resource 3 must not lead to item 3.
Ref<CounterUnit> ItemOf(const InventoryItemDatum& entry) {
    return entry.rewardType == RewardType::ITEM ? InventoryService::GetItem(entry.rewardId) : nullptr;
}

bool IsActiveItem(const InventoryItemDatum& entry, CounterUnit::Type type) {
    const Ref<CounterUnit> item = ItemOf(entry);
    // `ItemOf` can return null, so the row check must come before the type is read.
    return IsActiveRow(item) && item->type == type;
}

} // namespace

InventoryItemDatum InventoryItemDatumExtension::FromCounterUnit(const CounterUnit& unit) {
    using ValueType = InventoryItemDatum::ItemValueType;
    // The initializers must stay in the order in which the fields are declared. A price below 1
    // becomes null: 0 means not for sale, 1 is the lowest price.
    return {
        .name = unit.name,
        .iconAddress = unit.assetName,
        .rewardType = RewardType::ITEM,
        .rewardId = unit.id,
        .amount = InventoryService::GetOwnedCount(unit.id),
        .cap = unit.maxCount,
        .canUse = CounterUnitExtension::CanUse(unit),
        .canUseMulti = CounterUnitExtension::CanUseMulti(unit),
        .canGift = unit.isGiftable,
        .pointsCost = unit.pointsCost >= 1 ? std::optional(unit.pointsCost) : std::nullopt,
        .value = unit.value,
        .valueType = unit.type == CounterUnit::Type::SpeedupToken ? ValueType::TIME_IN_SECONDS : ValueType::AMOUNT,
        .sortOrder = unit.sortType,
    };
}

bool InventoryItemDatumExtension::IsSpeedupToken(const InventoryItemDatum& entry) {
    const Ref<CounterUnit> item = ItemOf(entry);
    return item && item->type == CounterUnit::Type::SpeedupToken;
}

bool InventoryItemDatumExtension::IsResourceToken(const InventoryItemDatum& entry) {
    return IsActiveItem(entry, CounterUnit::Type::ResourceToken);
}

bool InventoryItemDatumExtension::IsEnergyToken(const InventoryItemDatum& entry) {
    return IsActiveItem(entry, CounterUnit::Type::Energy);
}

void InventoryItemDatumExtension::Consume(const InventoryItemDatum& entry, int64_t amount, const Ref<Object>& context,
                                          UseCallback onCompleted) {
    // Captures copies of the entry, the amount and the callback, because the answer can come after
    // this function has returned.
    const auto success = [=](const Value& answer) { onCompleted(entry, amount, answer); };
    if (const Ref<CounterUnit> item = ItemOf(entry))
        CounterUnitExtension::Consume(*item, amount, context, success, GetPlayerFacingFailureCallback());
}

void InventoryItemDatumExtension::PurchaseWithPoints(const InventoryItemDatum& entry, int amount,
                                                     PurchaseCallback onCompleted) {
    const auto success = [=](const Value&) { onCompleted(entry, amount); };
    if (const Ref<CounterUnit> item = ItemOf(entry))
        CounterUnitExtension::Buy(*item, amount, success, GetPlayerFacingFailureCallback());
}

std::vector<InventoryItemDatum>
InventoryCategoryExtension::GetItemData(const InventoryCategory& category,
                                        const std::function<bool(const CounterUnit&)>& filter) {
    std::vector<InventoryItemDatum> entries;
    for (const Ref<CounterUnit>& item : TechTreeStore::Tables().items.ActiveRows()) {
        // The test for an empty filter must come first, because calling an empty `std::function`
        // throws. Without a filter, all active items of the category are included.
        if (item->inventoryCategoryId == category.id && (!filter || filter(*item)))
            entries.push_back(InventoryItemDatumExtension::FromCounterUnit(*item));
    }
    Sort(entries);
    return entries;
}

} // namespace Pellory
