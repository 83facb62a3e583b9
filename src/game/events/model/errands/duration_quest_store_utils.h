#pragma once

#include "game/events/model/errands/duration_quest_store.h"

namespace Pellory {

/// The rules of the two pools of errands. A quest type names a pool; any other type has nothing to offer.
class DurationQuestStoreUtils {
public:
    static const DurationQuestMap& GetQuests(QuestType pool);
    /// Null too for a group's errand while the player is in no group.
    static Ref<UserDurationQuest> GetUserDurationQuest(QuestType pool, int64_t id);

    /// The first in the pool's list, or null.
    static Ref<UserDurationQuest> GetOngoingQuest(QuestType pool);
    static Ref<UserDurationQuest> GetOngoingCityQuest() { return GetOngoingQuest(city); }
    static Ref<UserDurationQuest> GetOngoingClanQuest() { return GetOngoingQuest(clan); }

    static bool IsDataUnfetched(QuestType pool);
    static bool IsCityQuestDataUnfetched() { return IsDataUnfetched(city); }
    static bool IsClanQuestDataUnfetched() { return IsDataUnfetched(clan); }

    static int GetRemainingSlots(QuestType pool);
    static int GetRemainingCityQuestSlots() { return GetRemainingSlots(city); }
    static int GetRemainingClanQuestSlots() { return GetRemainingSlots(clan); }

    /// Those that are not ongoing, as long as a slot is free.
    static int GetNumAvailableQuests(QuestType pool);
    static int GetNumAvailableCityQuests() { return GetNumAvailableQuests(city); }
    static int GetNumAvailableClanQuests() { return GetNumAvailableQuests(clan); }

    /// When to fetch the pool again. Before the first packet it is 0, which means at once.
    static std::optional<int64_t> GetNextRefresh(QuestType pool);
    static std::optional<int64_t> GetNextCityQuestRefresh() { return GetNextRefresh(city); }
    static std::optional<int64_t> GetNextClanQuestRefresh() { return GetNextRefresh(clan); }

    static bool CanRefreshWithRewardedVideo(QuestType pool);
    static bool IsRefreshWithRewardedVideoSupported(QuestType pool);

private:
    static constexpr QuestType city = QuestType::CITY_DURATION_QUEST;
    static constexpr QuestType clan = QuestType::CLAN_DURATION_QUEST;
};

} // namespace Pellory
