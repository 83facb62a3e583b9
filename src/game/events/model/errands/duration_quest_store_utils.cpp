#include "game/events/model/errands/duration_quest_store_utils.h"

#include "game/events/model/errands/user_duration_quest_extension.h"
#include "game/groups/model/group_service.h"

namespace Pellory {
namespace {

struct PoolState {
    int totalSlots = 0;
    int totalAdRefreshes = 0;
    int ongoingCount = 0;
    Ref<UserDurationQuestUpdate> update;
};

PoolState StateOf(QuestType pool) {
    const DurationQuestStore& store = DurationQuestStore::Instance();
    const DurationQuestPacket& packet = *store.durationQuestPacket.Val();
    if (pool == QuestType::CITY_DURATION_QUEST) {
        return {packet.cityQuestTotalSlots.value_or(0), packet.cityQuestTotalAdRefreshes.value_or(0),
                store.OngoingCityQuestCount(), packet.cityQuestUpdate};
    }
    if (pool == QuestType::CLAN_DURATION_QUEST) {
        return {packet.clanQuestTotalSlots.value_or(0), packet.clanQuestTotalAdRefreshes.value_or(0),
                store.OngoingClanQuestCount(), packet.clanQuestUpdate};
    }
    return {};
}

} // namespace

const DurationQuestMap& DurationQuestStoreUtils::GetQuests(QuestType pool) {
    static const DurationQuestMap none;
    const DurationQuestStore& store = DurationQuestStore::Instance();
    return pool == city ? store.cityQuestMap : pool == clan ? store.clanQuestMap : none;
}

Ref<UserDurationQuest> DurationQuestStoreUtils::GetUserDurationQuest(QuestType pool, int64_t id) {
    return pool == clan && !GroupService::IsInGroup() ? nullptr : GetQuests(pool).Get(id);
}

Ref<UserDurationQuest> DurationQuestStoreUtils::GetOngoingQuest(QuestType pool) {
    for (const auto& [id, quest] : GetQuests(pool)) {
        if (UserDurationQuestExtension::IsOngoing(*quest))
            return quest;
    }
    return nullptr;
}

bool DurationQuestStoreUtils::IsDataUnfetched(QuestType pool) {
    const Ref<UserDurationQuestUpdate> update = StateOf(pool).update;
    return !update || !update->nextRefresh || !update->unlocked;
}

int DurationQuestStoreUtils::GetRemainingSlots(QuestType pool) {
    const PoolState state = StateOf(pool);
    return std::max(state.totalSlots, state.ongoingCount) - state.ongoingCount;
}

int DurationQuestStoreUtils::GetNumAvailableQuests(QuestType pool) {
    const int ongoing = StateOf(pool).ongoingCount;
    return ongoing < GetRemainingSlots(pool) ? GetQuests(pool).Count() - ongoing : 0;
}

std::optional<int64_t> DurationQuestStoreUtils::GetNextRefresh(QuestType pool) {
    if (!DurationQuestStore::Instance().durationQuestPacket.Val()->lastUpdated)
        return 0;
    const Ref<UserDurationQuestUpdate> update = StateOf(pool).update;
    return update && update->nextRefresh > 0 ? update->nextRefresh : std::nullopt;
}

bool DurationQuestStoreUtils::CanRefreshWithRewardedVideo(QuestType pool) {
    const PoolState state = StateOf(pool);
    return (state.update ? state.update->adRefreshCount : 0) < state.totalAdRefreshes;
}

bool DurationQuestStoreUtils::IsRefreshWithRewardedVideoSupported(QuestType pool) {
    return StateOf(pool).totalAdRefreshes > 0;
}

} // namespace Pellory
