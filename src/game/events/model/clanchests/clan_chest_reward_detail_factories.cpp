/*
 * Supplies what screens show about rewards from crew chests: texts, asset, sort key, rarity and
 * owned amount. Keys and experience are single kinds, so they ignore the reward id, use fixed
 * string keys and read their amounts from `rewardStats`. For a chest, the id selects a `ClanChest`
 * in the tables, and the amount comes from the store's index of unopened chests.
 */
#include "game/events/model/clanchests/clan_chest_reward_detail_factories.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/clanchests/clan_reward_utility.h"

namespace Pellory {
namespace {

Reward::Detail DetailFromStrings(const char* name, const char* description, const char* assetName) {
    const auto& strings = TechTreeStore::Tables().strings.generic;
    // The asset's name is looked up in the strings too, so `assetName` is a key and not the asset
    // itself.
    return {strings[name], strings[description], strings[assetName], {}};
}

// The callers check the result for null, which means that there is no definition for the id.
Ref<ClanChest> DefinitionOf(int chestId) {
    return TechTreeStore::Tables().clanChests[chestId];
}

} // namespace

std::optional<Reward::Detail> ClanChestKeyRewardDetailFactory::GetDetail(int) const {
    return DetailFromStrings("clan_chest_keys_name", "reward_description_clan_chest_keys", "asset_name_clan_chest_key");
}

int64_t ClanChestKeyRewardDetailFactory::GetOwnedAmount(int, int) const {
    const Ref<ClanChestRewardStats> stats = ClanRewardStore::Instance().rewardStats.Val();
    // Null stats count as 0 keys.
    return stats ? stats->keys : 0;
}

std::optional<Reward::Detail> ClanChestExperienceRewardDetailFactory::GetDetail(int) const {
    return DetailFromStrings("clan_chest_experience_name", "reward_description_clan_chest_experience",
                             "asset_name_clan_chest_experience");
}

int64_t ClanChestExperienceRewardDetailFactory::GetOwnedAmount(int, int) const {
    const Ref<ClanChestRewardStats> stats = ClanRewardStore::Instance().rewardStats.Val();
    return stats ? stats->experience : 0;
}

std::optional<Reward::Detail> ClanChestRewardDetailFactory::GetDetail(int chestId) const {
    const Ref<ClanChest> chest = DefinitionOf(chestId);
    if (!chest)
        return std::nullopt;
    return Reward::Detail{chest->name, chest->description, chest->displayedAsset, {}};
}

RewardSortKey ClanChestRewardDetailFactory::GetSortKey(int chestId) const {
    const Ref<ClanChest> chest = DefinitionOf(chestId);
    const Ref<ClanChestGroup> group = chest ? ClanChestExtension::GetClanChestGroup(*chest) : nullptr;
    // Chests are ordered by their `ClanChestGroup`: a `sortOrder` of 3 gives {8, 3}. If the chest
    // or its group is unknown, the key is {8, 0}.
    return {CLAN_CHEST_SORT_GROUP, group ? group->sortOrder : 0};
}

std::optional<int> ClanChestRewardDetailFactory::GetRarity(int chestId, const ICloneableRewardInfo*) const {
    const Ref<ClanChest> chest = DefinitionOf(chestId);
    return chest ? std::optional(chest->rarity) : std::nullopt;
}

int64_t ClanChestRewardDetailFactory::GetOwnedAmount(int chestId, int) const {
    // The index leaves out collected chests: with three chests of this kind, one of them
    // collected, the result is 2.
    return ClanRewardStore::Instance().unopenedChestsByChestId.Get(chestId).Count();
}

} // namespace Pellory
