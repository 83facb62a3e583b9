/*
 * Answers questions about one list of errands, the player's or the crew's, from the current
 * contents of `DurationQuestStore`. `StateOf` picks the packet's fields for the requested type,
 * and the functions for slots and refreshes calculate with its result. Nothing is cached here, so
 * an answer can be outdated after the next packet.
 */
#include "game/events/model/errands/duration_quest_store_utils.h"

#include "game/events/model/errands/user_duration_quest_extension.h"
#include "game/groups/model/group_service.h"

namespace Pellory {
namespace {

struct ErrandListState {
    int totalSlots = 0;
    int totalAdRefreshes = 0;
    int ongoingCount = 0;
    Ref<UserDurationQuestUpdate> refreshInfo;
};

// Numbers that the packet lacks become 0, and `refreshInfo` may be null. Any other quest type gets
// the defaults, so it has no slots, ad refreshes or ongoing errands.
ErrandListState StateOf(QuestType questType) {
    const DurationQuestStore& store = DurationQuestStore::Instance();
    const DurationQuestPacket& packet = *store.durationQuestPacket.Val();
    if (questType == QuestType::CITY_DURATION_QUEST) {
        return {.totalSlots = packet.cityQuestTotalSlots.value_or(0),
                .totalAdRefreshes = packet.cityQuestTotalAdRefreshes.value_or(0),
                .ongoingCount = store.OngoingCityQuestCount(),
                .refreshInfo = packet.cityQuestUpdate};
    }
    if (questType == QuestType::CLAN_DURATION_QUEST) {
        return {.totalSlots = packet.clanQuestTotalSlots.value_or(0),
                .totalAdRefreshes = packet.clanQuestTotalAdRefreshes.value_or(0),
                .ongoingCount = store.OngoingClanQuestCount(),
                .refreshInfo = packet.clanQuestUpdate};
    }
    return {};
}

} // namespace

const DurationQuestMap& DurationQuestStoreUtils::GetQuests(QuestType questType) {
    static const DurationQuestMap none;
    const DurationQuestStore& store = DurationQuestStore::Instance();
    if (questType == city)
        return store.cityQuestMap;
    return questType == clan ? store.clanQuestMap : none;
}

Ref<UserDurationQuest> DurationQuestStoreUtils::GetUserDurationQuest(QuestType questType, int64_t id) {
    // The store may still contain the errands of a crew that the player has left.
    if (questType == clan && !GroupService::IsInGroup())
        return nullptr;
    return GetQuests(questType).Get(id);
}

Ref<UserDurationQuest> DurationQuestStoreUtils::GetOngoingQuest(QuestType questType) {
    for (const auto& [id, quest] : GetQuests(questType)) {
        if (UserDurationQuestExtension::IsOngoing(*quest))
            return quest;
    }
    return nullptr;
}

bool DurationQuestStoreUtils::IsDataUnfetched(QuestType questType) {
    const Ref<UserDurationQuestUpdate> refreshInfo = StateOf(questType).refreshInfo;
    // `nextRefresh` is only tested for presence, so a timestamp of 0 passes this check.
    return !refreshInfo || !refreshInfo->nextRefresh || !refreshInfo->unlocked;
}

int DurationQuestStoreUtils::GetRemainingSlots(QuestType questType) {
    const ErrandListState state = StateOf(questType);
    // The maximum keeps the result from falling below 0: 3 slots with 1 ongoing errand leave 2,
    // and 2 slots with 3 ongoing errands leave 0.
    return std::max(state.totalSlots, state.ongoingCount) - state.ongoingCount;
}

int DurationQuestStoreUtils::GetNumAvailableQuests(QuestType questType) {
    const int ongoing = StateOf(questType).ongoingCount;
    // With 4 slots, 5 errands and 1 of them ongoing, 3 slots remain, 1 < 3 holds and the result is
    // 4. With 2 ongoing, 2 < 2 fails and the result is 0.
    const bool isLessThanHalfInUse = ongoing < GetRemainingSlots(questType);
    return isLessThanHalfInUse ? GetQuests(questType).Count() - ongoing : 0;
}

std::optional<int64_t> DurationQuestStoreUtils::GetNextRefresh(QuestType questType) {
    const bool hasReceivedErrands = DurationQuestStore::Instance().durationQuestPacket.Val()->lastUpdated.has_value();
    if (!hasReceivedErrands)
        return 0;
    const Ref<UserDurationQuestUpdate> refreshInfo = StateOf(questType).refreshInfo;
    // An empty optional compares as less than any number, so a missing timestamp and one of 0 both
    // give null. A returned 0 therefore only means that no errands have been received.
    return refreshInfo && refreshInfo->nextRefresh > 0 ? refreshInfo->nextRefresh : std::nullopt;
}

bool DurationQuestStoreUtils::CanRefreshWithRewardedVideo(QuestType questType) {
    const ErrandListState state = StateOf(questType);
    const int usedAdRefreshes = state.refreshInfo ? state.refreshInfo->adRefreshCount : 0;
    return usedAdRefreshes < state.totalAdRefreshes;
}

bool DurationQuestStoreUtils::IsRefreshWithRewardedVideoSupported(QuestType questType) {
    return StateOf(questType).totalAdRefreshes > 0;
}

} // namespace Pellory
