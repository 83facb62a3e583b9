#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/user_clan_chest.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The chests that have reached the player through the group, and the group's loyalty progress.
class ClanRewardStore : public BaseStore<ClanRewardStore> {
public:
    ClanRewardStore();

    void OnGameStateUpdate(const GameState& gameState);

    ObservableObject<Ref<ClanChestRewardStats>> rewardStats;
    /// By instance id.
    ObservableDictionary<int64_t, Ref<UserClanChest>> chests;
    /// These two hold only keys of `chests`. A chest that the tables lack is in no group.
    Dictionary<int, HashSet<int64_t>> unopenedChestsByChestId;
    Dictionary<int, HashSet<int64_t>> chestsByGroup;

private:
    using ChestUpdate = Dictionary<int64_t, Ref<UserClanChest>>;

    /// Null removes a chest. Except in the answer to opening one chest, the update is complete for each group that it
    /// names.
    void OnUserClanChestsUpdate(const ChestUpdate& update, const std::optional<RequestView>& request);
    void RemoveChestsOmittedFrom(const ChestUpdate& update);
    void IndexChests();
};

} // namespace Pellory
