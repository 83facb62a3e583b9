/*
 * Supplies lookups, sorting and a cached list for the player's crew chests. Unopened loyalty gifts
 * are collected through the store's group index, sorted with the comparer and kept until the
 * chests change or the game restarts. The extension methods lead from a player's chest to its
 * definition and from there to its group, both through the current tables.
 */
#include "game/events/model/clanchests/clan_reward_utility.h"

#include "foundation/collections/versioned_lazy.h"
#include "game/common/rewards/reward_service.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/clanchests/clan_chest_reward_detail_factories.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using Chests = std::vector<Ref<UserClanChest>>;

/// Returns true from one second after the chest's expiry date.
bool HasExpired(const UserClanChest& chest) {
    // A chest without an expiry date never counts as expired.
    return chest.expiredDate && TimeSyncStore::Instance().TimeRemained(*chest.expiredDate).TotalSeconds() <= -1;
}

Chests FindUnopenedLoyaltyGifts() {
    const ClanRewardStore& store = ClanRewardStore::Instance();
    Chests gifts;
    for (const int64_t id : store.chestsByGroup.Get(ClanChestGroup::LOYALTY_GIFT_GROUP_ID)) {
        // The group index also holds opened chests, hence the filter. Each id in it must be a key
        // of `chests`, because the result is dereferenced unchecked.
        if (const Ref<UserClanChest>& gift = store.chests.At(id); !gift->collected)
            gifts.push_back(gift);
    }
    Sort(gifts, UserClanChestComparer());
    return gifts;
}

// The version comes from `chests` alone, although the list is also built from `chestsByGroup`. The
// index must therefore be up to date before the list is first read after a change.
VersionedLazy<Chests> unopenedLoyaltyGifts([] { return ClanRewardStore::Instance().chests.TransactionCount(); },
                                           FindUnopenedLoyaltyGifts);
const ResetOnRestart resetLoyaltyGifts([] { unopenedLoyaltyGifts.Clear(); });

} // namespace

Ref<ClanChest> UserClanChestExtension::GetClanChest(const UserClanChest& chest) {
    return TechTreeStore::Tables().clanChests[chest.clanChestId];
}

Ref<ClanChestGroup> ClanChestExtension::GetClanChestGroup(const ClanChest& chest) {
    return TechTreeStore::Tables().clanChestGroups[chest.clanChestGroupId];
}

std::strong_ordering UserClanChestComparer::operator()(const Ref<UserClanChest>& a, const Ref<UserClanChest>& b) const {
    const auto sortKeyOf = [](const UserClanChest& chest) {
        // False sorts before true, which puts expired chests last. The negated date puts newer
        // ones first: dates 200 and 100 become -200 and -100. The instance id separates chests
        // that agree in all else.
        return std::tuple(HasExpired(chest), -int64_t{chest.receiveDate}, chest.clanChestId, chest.instanceId);
    };
    return sortKeyOf(*a) <=> sortKeyOf(*b);
}

Reward::Detail ClanRewardUtility::GetLoyaltyGiftLevelPointDetail() {
    return *RewardService::GetRewardTypeDetailFactory(RewardType::CLAN_CHEST_EXPERIENCE)
                .GetDetail(ClanChestExperienceRewardDetailFactory::CLAN_CHEST_EXPERIENCE_REWARD_ID);
}

Reward::Detail ClanRewardUtility::GetLoyaltyGiftRewardPointDetail() {
    return *RewardService::GetRewardTypeDetailFactory(RewardType::CLAN_CHEST_KEYS)
                .GetDetail(ClanChestKeyRewardDetailFactory::CLAN_CHEST_KEY_REWARD_ID);
}

std::vector<int64_t> ClanRewardUtility::GetChestInstanceIds(const UserClanChestShallow& chestInMessage) {
    // The message doesn't contain the instance id.
    std::vector<int64_t> ids;
    // Compares every chest, opened or not, since there is no index by these three values.
    for (const auto& [id, chest] : ClanRewardStore::Instance().chests) {
        if (chest->clanChestId == chestInMessage.clanChestId && chest->receiveDate == chestInMessage.receiveDate &&
            chest->thanksUsername == chestInMessage.thanksUsername)
            ids.push_back(id);
    }
    return ids;
}

const std::vector<Ref<UserClanChest>>& ClanRewardStoreUtility::UnopenedLoyaltyGifts() {
    return unopenedLoyaltyGifts.GetValue();
}

} // namespace Pellory
