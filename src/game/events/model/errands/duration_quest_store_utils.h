#pragma once

#include "game/events/model/errands/duration_quest_store.h"

namespace Pellory {

/// Queries about errands. `questType` selects which ones: `CITY_DURATION_QUEST` stands for the player's own errands,
/// and `CLAN_DURATION_QUEST` for those of the crew. For any other type, there are no errands.
class DurationQuestStoreUtils {
public:
    static const DurationQuestMap& GetQuests(QuestType questType);
    /// Returns the errand with this id, or null if there is none. `questType` says whether it is one of the player's
    /// own errands or of the crew's. While the player is in no crew, the crew's errands are never found.
    static Ref<UserDurationQuest> GetUserDurationQuest(QuestType questType, int64_t id);

    /// Returns the first ongoing errand of the player or of the crew, depending on `questType`. Null if there is none.
    /// After the player has left a crew, this can still be one of that crew's errands.
    static Ref<UserDurationQuest> GetOngoingQuest(QuestType questType);
    static Ref<UserDurationQuest> GetOngoingCityQuest() { return GetOngoingQuest(city); }
    static Ref<UserDurationQuest> GetOngoingClanQuest() { return GetOngoingQuest(clan); }

    static bool IsDataUnfetched(QuestType questType);
    static bool IsCityQuestDataUnfetched() { return IsDataUnfetched(city); }
    static bool IsClanQuestDataUnfetched() { return IsDataUnfetched(clan); }

    static int GetRemainingSlots(QuestType questType);
    static int GetRemainingCityQuestSlots() { return GetRemainingSlots(city); }
    static int GetRemainingClanQuestSlots() { return GetRemainingSlots(clan); }

    /// Returns how many errands of the player or of the crew haven't been started. Returns 0 if at least half of the
    /// slots for running errands are in use.
    static int GetNumAvailableQuests(QuestType questType);
    static int GetNumAvailableCityQuests() { return GetNumAvailableQuests(city); }
    static int GetNumAvailableClanQuests() { return GetNumAvailableQuests(clan); }

    /// Returns the timestamp at which the client should request new errands for the player or for the crew. Returns 0
    /// if the client has received no errands yet and should request them now. Returns null if it has received errands,
    /// but no such timestamp.
    static std::optional<int64_t> GetNextRefresh(QuestType questType);
    static std::optional<int64_t> GetNextCityQuestRefresh() { return GetNextRefresh(city); }
    static std::optional<int64_t> GetNextClanQuestRefresh() { return GetNextRefresh(clan); }

    static bool CanRefreshWithRewardedVideo(QuestType questType);
    static bool IsRefreshWithRewardedVideoSupported(QuestType questType);

private:
    static constexpr QuestType city = QuestType::CITY_DURATION_QUEST;
    static constexpr QuestType clan = QuestType::CLAN_DURATION_QUEST;
};

} // namespace Pellory
