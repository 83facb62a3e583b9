#include "game/events/model/clanchests/clan_reward_store.h"

#include "app/base_application.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/api/answered_path.h"
#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/clanchests/clan_chest_reward_detail_factories.h"
#include "game/events/model/clanchests/clan_reward_api.h"
#include "game/events/model/clanchests/clan_reward_utility.h"
#include "game/events/ui/clanchests/clan_chest_toast_producer.h"
#include "net/remote_client.h"

namespace Pellory {
namespace {

std::optional<int> ChestGroupIdOf(const Ref<UserClanChest>& chest) {
    const Ref<ClanChest> definition = chest ? UserClanChestExtension::GetClanChest(*chest) : nullptr;
    return definition ? std::optional(definition->clanChestGroupId) : std::nullopt;
}

} // namespace

ClanRewardStore::ClanRewardStore() {
    MirrorMember("user_clan_chest_reward_stats", rewardStats);
    // If answers change the chests, the store's transaction notifies the observers at most once a frame.
    storeTrx.Add(chests);
    // Groups the chests again when the tables change, because a chest can only be grouped while the tables contain its
    // definition.
    TechTreeStore::Instance().OnTechTreeUpdated.Add({this, [this](const auto&) { IndexChests(); }});
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest(
        "user_clan_chests", {this, &ClanRewardStore::OnUserClanChestsUpdate});
    PelloryToastManager::TryRegisterProducer(New<ClanChestToastProducer>());
    using enum RewardType;
    RewardService::RegisterRewardTypeDetailFactory(CLAN_CHEST_KEYS, New<ClanChestKeyRewardDetailFactory>());
    RewardService::RegisterRewardTypeDetailFactory(CLAN_CHEST_EXPERIENCE,
                                                   New<ClanChestExperienceRewardDetailFactory>());
    for (const RewardType type : {CLAN_CHEST, SENDER_AND_CLAN_SHARED_CLAN_CHEST, CLAN_ONLY_SHARED_CLAN_CHEST})
        RewardService::RegisterRewardTypeDetailFactory(type, New<ClanChestRewardDetailFactory>(type));
}

void ClanRewardStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    rewardStats.SetVal(gameState.userClanChestRewardStats);
    if (gameState.userClanChests)
        OnUserClanChestsUpdate(*gameState.userClanChests, std::nullopt);
}

void ClanRewardStore::OnUserClanChestsUpdate(const ChestUpdate& update, const std::optional<RequestView>& request) {
    for (const auto& [id, chest] : update) {
        if (chest)
            chests.Put(id, chest);
        else
            chests.Remove(id);
    }
    // The answer to the call that opens one chest may contain only this chest.
    if (!IsAnswerTo(ClanRewardAPI::collectUserClanChestPath, request))
        RemoveOtherChestsOfGroupsIn(update);
    IndexChests();
}

void ClanRewardStore::RemoveOtherChestsOfGroupsIn(const ChestUpdate& update) {
    // The update contains all chests of these groups.
    HashSet<int> completeGroups;
    for (const auto& [id, chest] : update) {
        if (const std::optional<int> groupId = ChestGroupIdOf(chest))
            completeGroups.Add(*groupId);
    }
    // `Keys` returns a copy, so chests can be removed meanwhile.
    for (const int64_t id : chests.Keys()) {
        const std::optional<int> groupId = ChestGroupIdOf(chests.At(id));
        if (groupId && completeGroups.Contains(*groupId) && !update.Contains(id))
            chests.Remove(id);
    }
}

void ClanRewardStore::IndexChests() {
    unopenedChestsByChestId.Clear();
    chestsByGroup.Clear();
    for (const auto& [id, chest] : chests) {
        // `clanChestId` is the id of the chest's definition.
        if (!chest->collected)
            unopenedChestsByChestId[chest->clanChestId].Add(id);
        if (const std::optional<int> groupId = ChestGroupIdOf(chest))
            chestsByGroup[*groupId].Add(id);
    }
}

} // namespace Pellory
