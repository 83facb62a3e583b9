#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/user_clan_chest.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's crew chests, and the crew's loyalty progress.
class ClanRewardStore : public BaseStore<ClanRewardStore> {
public:
    ClanRewardStore();

    void OnGameStateUpdate(const GameState& gameState);

    ObservableObject<Ref<ClanChestRewardStats>> rewardStats;
    /// The keys are instance ids.
    ObservableDictionary<int64_t, Ref<UserClanChest>> chests;
    /// Maps the id of a `ClanChest` to the instance ids of the player's unopened chests of this kind. `chestsByGroup`
    /// maps the id of a `ClanChestGroup` to the instance ids of all its chests, opened ones included.
    Dictionary<int, HashSet<int64_t>> unopenedChestsByChestId;
    Dictionary<int, HashSet<int64_t>> chestsByGroup;

private:
    using ChestUpdate = Dictionary<int64_t, Ref<UserClanChest>>;

    /// Merges `update` into the store. A null value removes the chest. If `update` contains a chest of a
    /// `ClanChestGroup`, it normally contains all chests of this group, so the store removes the group's other chests.
    /// It doesn't remove them after the call that opens a single chest, because the answer may contain only this chest.
    void OnUserClanChestsUpdate(const ChestUpdate& update, const std::optional<RequestView>& request);
    void RemoveOtherChestsOfGroupsIn(const ChestUpdate& update);
    void IndexChests();
};

} // namespace Pellory
