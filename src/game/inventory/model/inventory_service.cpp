/*
 * Answers what items exist and how many the player owns, by joining the records in `TechTreeStore`
 * with the counts in `ItemStore`. The grouping by type is cached with the version of the tables,
 * and `ItemStore` has it cleared when new tables arrive. The automatic selection filters the items
 * that grant a reward, sorts them by value, and fills the selection in one or two passes. It only
 * proposes counts and uses up nothing.
 */
#include "game/inventory/model/inventory_service.h"

#include "foundation/collections/versioned_lazy.h"
#include "foundation/logging/logging.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "game/inventory/model/item_store.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

InventoryService::ItemsByType GroupItemsByType() {
    InventoryService::ItemsByType byType;
    // Gives each type of the enum a list, even if it stays empty. The check below depends on this,
    // because it takes a missing key to mean an unknown type.
    for (const CounterUnit::Type type : EnumValues<CounterUnit::Type>())
        byType.Set(type, {});
    for (const auto& [id, item] : TechTreeStore::Tables().items) {
        // The data can contain types that the enum lacks.
        if (byType.Contains(item->type))
            byType[item->type].push_back(item);
    }
    // `GetItemsOfType` filters these lists without sorting them again, so its results get their
    // order here.
    for (auto& [type, items] : byType)
        Sort(items, CounterUnitSortComparer());
    return byType;
}

VersionedLazy<InventoryService::ItemsByType>
    counterUnitsByType([] { return static_cast<uint32_t>(TechTreeStore::Tables().Version()); }, &GroupItemsByType);
const ResetOnRestart resetItemsByType(&InventoryService::OnTechTreeUpdate);

/// Adds the player's items to the selection, in the order of `items`, to get `amount` of the resource or energy. If the
/// number of items needed for this isn't whole, `roundCount` rounds it up or down.
void FillSelectionUpTo(ItemSelection& selection, const InventoryService::Items& items, int64_t amount,
                       int32_t (*roundCount)(double)) {
    for (const Ref<CounterUnit>& item : items) {
        if (selection.filledRewardAmount >= amount)
            return;
        // Divides by the value, so the caller must have removed items whose value is missing, zero
        // or negative. If 1000 are requested, 900 are filled and the item is worth 30, the
        // quotient is 3.33, which becomes 3 or 4 depending on `roundCount`.
        const int64_t neededCount =
            roundCount(static_cast<double>(amount - selection.filledRewardAmount) / *item->value);
        // A second pass goes through the same items again, so those already selected are no longer
        // available. If the player owns 5 and the first pass took 3, 2 are left.
        const int64_t availableCount = InventoryService::GetOwnedCount(item->id) - selection.counts.Get(item->id);
        const int64_t selectedCount = std::min(neededCount, availableCount);
        // The count is 0 if the player has none left, or if rounding down finds that a single item
        // exceeds the rest. A later item may still fit, so the loop goes on.
        if (selectedCount < 1)
            continue;
        selection.counts[item->id] += selectedCount;
        selection.filledRewardAmount += selectedCount * SaturatingCast<int64_t>(*item->value);
    }
}

} // namespace

Ref<CounterUnit> InventoryService::GetItem(int itemId) {
    // The player's items can arrive before the tables, and `ItemStore` then relies on getting null
    // here.
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->items[itemId] : nullptr;
}

const InventoryService::ItemsByType& InventoryService::CounterUnitsByType() {
    return counterUnitsByType.GetValue();
}

void InventoryService::OnTechTreeUpdate() {
    counterUnitsByType.Clear();
}

bool InventoryService::IsListed(const CounterUnit& item) {
    return item.active || GetOwnedCount(item.id) > 0;
}

int64_t InventoryService::GetOwnedCount(int itemId) {
    const Ref<UserCounterUnit> ownedItem = ItemStore::Instance().userItems.Get(itemId);
    return ownedItem ? ownedItem->count : 0;
}

std::optional<float> InventoryService::GetOwnedValue(int itemId) {
    const Ref<CounterUnit> item = GetItem(itemId);
    if (!item)
        return 0;
    // An item that has a value but isn't owned gives 0, not null. Three items worth 50 each give
    // 150.
    return item->value ? std::optional(*item->value * static_cast<float>(GetOwnedCount(itemId))) : std::nullopt;
}

int64_t InventoryService::GetOwnedHeroExperience() {
    int64_t experience = 0;
    // `userItemsByType` lacks items that are missing from the tables or have a count of 0, so
    // neither needs a check here. Items without a value add nothing.
    for (const auto& [itemId, ownedItem] :
         ItemStore::Instance().userItemsByType.GetChildDictionary(CounterUnit::Type::HeroExperienceItem))
        experience += SaturatingCast<int64_t>(GetOwnedValue(itemId).value_or(0));
    return experience;
}

std::vector<Ref<AvatarCounterUnit>> InventoryService::GetAvailableAvatars() {
    // An `avatarId` of 0 means that the player has no avatar yet. Only then are starter avatars
    // offered to players who don't own them. `GetItemsOfType` also applies `IsListed`, so an
    // inactive avatar is left out unless it is owned, even if it is free.
    const bool hasAvatar = UserStore::Instance().GetGameUser()->avatarId != 0;
    return GetItemsOfType<AvatarCounterUnit>(CounterUnit::Type::Avatar, [&](const AvatarCounterUnit& avatar) {
        return avatar.free || (avatar.starterAvatar && !hasAvatar) || GetOwnedCount(avatar.id) > 0;
    });
}

InventoryService::Items InventoryService::GetItemsGrantingReward(RewardType rewardType, int rewardId) {
    if (rewardType != RewardType::RESOURCE && rewardType != RewardType::ENERGY)
        throw NotImplementedError("No item grants rewards of type " + EnumName(rewardType));
    // This is a copy, so erasing from it leaves the tables alone. It isn't sorted by value, which
    // is why `GetAutoItemsGrantingReward` does that itself.
    Items items = TechTreeStore::Tables().items.Values();
    std::erase_if(items, [&](const Ref<CounterUnit>& item) {
        return !CounterUnitExtension::IsTokenGrantingReward(*item, rewardType, rewardId);
    });
    return items;
}

// Suppose that 1100 are requested, and the player owns three items worth 500 and five worth 150.
// The first pass takes two of 500 and none of 150, which makes 1000. With `shouldOverfill`, the
// second pass starts at 150, rounds 100 / 150 up to 1, and ends at 1150 instead of 1500.
ItemSelection InventoryService::GetAutoItemsGrantingReward(RewardType rewardType, int rewardId, int64_t rewardAmount,
                                                           bool shouldOverfill) {
    Items items = GetItemsGrantingReward(rewardType, rewardId);
    // Must come before the sorting and filling, which read the value without checking that it is
    // set.
    std::erase_if(items, [](const Ref<CounterUnit>& item) { return CounterUnitExtension::GetSafeValue(*item) <= 0; });
    SortBy(items, [](const Ref<CounterUnit>& item) { return -*item->value; });

    // Begins with the most valuable items, and rounds their counts down, so as not to exceed the requested amount.
    ItemSelection selection;
    FillSelectionUpTo(selection, items, rewardAmount, &FloorToInt<double>);
    // If the first pass already reached the amount, the second one returns at once and adds
    // nothing.
    if (shouldOverfill) {
        // Selects items for the rest, and rounds their counts up. Begins with the least valuable ones, so that little
        // is wasted.
        std::ranges::reverse(items);
        FillSelectionUpTo(selection, items, rewardAmount, &CeilToInt<double>);
    }
    return selection;
}

void InventoryService::LogUserItems() {
    std::string text = "USER ITEMS: ";
    for (const auto& [itemId, ownedItem] : ItemStore::Instance().userItems) {
        const Ref<CounterUnit> item = GetItem(itemId);
        text += Format("{0}: {1}\n", item ? item->name : Format("Unknown item {0}", itemId), ownedItem->count);
    }
    Logging::LogWarning(text);
}

} // namespace Pellory
