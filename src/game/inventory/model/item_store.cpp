/*
 * Merges the item holdings of the player and their crew from game states and server answers into
 * observable dictionaries. The view by type needs both the holdings and the tables, which can
 * arrive in either order. It is therefore updated for the reported items when holdings arrive, and
 * for all stored items when tables do. The constructor connects these sources and registers how
 * items are described and revealed as rewards.
 */
#include "game/inventory/model/item_store.h"

#include "game/common/rewards/reward_service.h"
#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/inventory_reward_detail_factories.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/ui/inventory_prerequisites.h"
#include "game/inventory/ui/rewards/reward_reveal_factories.h"

namespace Pellory {
namespace {

// A record with the same `lastModified` as the stored one replaces it: if 20 is stored, 20 is
// accepted and 19 ignored. A removal carries no time, so it applies regardless. After it there is
// nothing to compare with, and the next record is accepted whatever its time.
template <class Holding>
void StoreUnlessOutdated(ObservableDictionary<int, Ref<Holding>>& holdings, int itemId, const Ref<Holding>& reported) {
    const Ref<Holding> stored = holdings.Get(itemId);
    if (!reported)
        holdings.Remove(itemId);
    else if (!stored || reported->lastModified >= stored->lastModified)
        holdings.Put(itemId, reported);
}

} // namespace

ItemStore::ItemStore() {
    // The changes that an answer makes to these dictionaries are committed together.
    storeTrx.AddAll(userItems, groupItems, userItemsByType);
    AddResponseHook("user_items", {this, &ItemStore::OnUserItemsUpdate});
    AddResponseHook("group_items", {this, &ItemStore::OnGroupItemsUpdate});
    TechTreeStore::Instance().OnTechTreeUpdated.Add({this, &ItemStore::OnTechTreeUpdated});

    AddPrerequisiteGroup<ItemsOwnedPrerequisiteGroupFactory>(userItems);
    RewardService::RegisterRewardTypeDetailFactory(ItemRewardDetailFactory::ITEM_REWARD_TYPE,
                                                   New<ItemRewardDetailFactory>());
    RewardService::RegisterRewardRevealFactory(RewardRevealType::CHEST_OPENING, New<SequentialRewardRevealFactory>());
    RewardService::RegisterRewardRevealFactory(RewardRevealType::REWARD_SUMMARY, New<SummaryRewardRevealFactory>());
    RewardService::RegisterRewardRevealFactory(RewardRevealType::REWARD_BURSTING, New<BurstRewardRevealFactory>());
}

void ItemStore::OnGameStateUpdate(const GameState& gameState) {
    OnUserItemsUpdate(gameState.userItems);
    OnGroupItemsUpdate(gameState.groupItems);
}

void ItemStore::OnUserItemsUpdate(const Update<UserCounterUnit>& update) {
    // Unlike the crew's items, the player's items stay as they are if the update isn't set.
    if (!update)
        return;
    const TransactionScope transaction(storeTrx);
    for (const auto& [itemId, holding] : *update) {
        StoreUnlessOutdated(userItems, itemId, holding);
        // Must follow the merge, because it reads the holding back from `userItems` instead of
        // taking the reported one.
        UpdateUserItemsByType(itemId);
    }
}

void ItemStore::OnGroupItemsUpdate(const Update<GroupCounterUnit>& update) {
    // `OnGameStateUpdate` passes null if the game state lacks "group_items". There are then no items of a crew.
    if (!update) {
        groupItems.Clear();
        return;
    }
    const TransactionScope transaction(groupItems);
    for (const auto& [itemId, holding] : *update)
        StoreUnlessOutdated(groupItems, itemId, holding);
}

// Updates `userItemsByType`, because the player's items may have arrived before the tables that contain their types.
void ItemStore::OnTechTreeUpdated(const Ref<AccessibleTechTree>&) {
    // Comes first, so that observers of the changes below who ask for the items by type don't get
    // a list built from the old tables.
    InventoryService::OnTechTreeUpdate();
    const TransactionScope transaction(userItemsByType);
    for (const int itemId : userItems.Keys())
        UpdateUserItemsByType(itemId);
}

void ItemStore::UpdateUserItemsByType(int itemId) {
    const Ref<CounterUnit> item = InventoryService::GetItem(itemId);
    // Without the item's record its type is unknown. The item stays out of the view until
    // `OnTechTreeUpdated` tries again.
    if (!item)
        return;
    auto& itemsOfType = userItemsByType.GetChildDictionary(item->type);
    const Ref<UserCounterUnit> ownedItem = userItems.Get(itemId);
    const Ref<UserCounterUnit> listedItem = itemsOfType.Get(itemId);
    // A record that differs only in `lastModified` isn't put into the view, which spares the
    // observers a call. The view can thus hold an older record than `userItems`, but with the same
    // count.
    if (!ownedItem || ownedItem->count < 1)
        itemsOfType.Remove(itemId);
    else if (!listedItem || listedItem->count != ownedItem->count)
        itemsOfType.Put(itemId, ownedItem);
}

} // namespace Pellory
