/*
 * Sends the requests about errands, with separate endpoints for the city and the clan variant of
 * each action. `DurationQuestService` sits on top: it picks the variant from the quest type and
 * asks for retries, whereas direct callers of `DurationQuestAPI` choose `retry` themselves.
 * Nothing is stored here. Most success callbacks carry no data, because the errands in an answer
 * reach the rest of the game through `DurationQuestStore`.
 */
#include "game/events/model/errands/duration_quest_api.h"

#include "game/common/records/reward_collecting_packet.h"

namespace Pellory {

void DurationQuestAPI::GetQuests(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/duration_quests/get_quests/", {}, success, failure, OverSocket(retry));
}

void DurationQuestAPI::GetCityQuests(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/duration_quests/get_city_quests/", {}, success, failure, OverSocket(retry));
}

void DurationQuestAPI::GetClanQuests(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/duration_quests/get_clan_quests/", {}, success, failure, OverSocket(retry));
}

void DurationQuestAPI::RefreshCityQuestsWithRewardedVideo(RemoteSuccessCallback<> success,
                                                          RemoteFailureCallback<> failure, bool retry) {
    // Passes its own options instead of `OverSocket`, because the call must not take effect twice.
    // With retries, a request may be sent again although the server has already handled it and
    // only the answer was lost. One video would then refresh the errands twice.
    Call("game/duration_quests/refresh_city_quests_with_rewarded_video/", {}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void DurationQuestAPI::RefreshClanQuestsWithRewardedVideo(RemoteSuccessCallback<> success,
                                                          RemoteFailureCallback<> failure, bool retry) {
    // Needs the same options as the refresh of the city quests, for the same reason.
    Call("game/duration_quests/refresh_clan_quests_with_rewarded_video/", {}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void DurationQuestAPI::StartCityQuest(int64_t userDurationQuestId, RemoteSuccessCallback<> success,
                                      RemoteFailureCallback<> failure, bool retry) {
    // The server expects the id of the player's `UserDurationQuest` under the key
    // `quest_instance_id`.
    Call("game/duration_quests/start_city_quest/", {{"quest_instance_id", userDurationQuestId}}, success, failure,
         OverSocket(retry));
}

void DurationQuestAPI::StartClanQuest(int64_t userDurationQuestId, RemoteSuccessCallback<> success,
                                      RemoteFailureCallback<> failure, bool retry) {
    Call("game/duration_quests/start_clan_quest/", {{"quest_instance_id", userDurationQuestId}}, success, failure,
         OverSocket(retry));
}

// Unlike the calls that start an errand, this one hands its callback a `RewardCollectingPacket`,
// so the caller gets the rewards directly.
void DurationQuestAPI::CollectCityQuest(int64_t userDurationQuestId, CollectedCallback success,
                                        RemoteFailureCallback<> failure, bool retry) {
    Call("game/duration_quests/collect_city_quest/", {{"quest_instance_id", userDurationQuestId}}, success, failure,
         OverSocket(retry));
}

void DurationQuestAPI::CollectClanQuest(int64_t userDurationQuestId, CollectedCallback success,
                                        RemoteFailureCallback<> failure, bool retry) {
    Call("game/duration_quests/collect_clan_quest/", {{"quest_instance_id", userDurationQuestId}}, success, failure,
         OverSocket(retry));
}

void DurationQuestService::StartDurationQuest(const Ref<UserDurationQuest>& quest, RemoteSuccessCallback<> success,
                                              RemoteFailureCallback<> failure) {
    // The null check comes first in both conditions, so a null errand falls through without
    // `questType` being read. A caller that waits for a callback has to rule out this case
    // beforehand.
    if (quest && quest->questType == QuestType::CITY_DURATION_QUEST)
        DurationQuestAPI::StartCityQuest(quest->id, success, failure, /*retry=*/true);
    else if (quest && quest->questType == QuestType::CLAN_DURATION_QUEST)
        DurationQuestAPI::StartClanQuest(quest->id, success, failure, /*retry=*/true);
}

void DurationQuestService::CollectDurationQuest(const Ref<UserDurationQuest>& quest,
                                                DurationQuestAPI::CollectedCallback success,
                                                RemoteFailureCallback<> failure) {
    // Chooses the endpoint in the same way as `StartDurationQuest`. A new type of errand needs a
    // branch in both functions, and in `RefreshWithRewardedVideo` too.
    if (quest && quest->questType == QuestType::CITY_DURATION_QUEST)
        DurationQuestAPI::CollectCityQuest(quest->id, success, failure, /*retry=*/true);
    else if (quest && quest->questType == QuestType::CLAN_DURATION_QUEST)
        DurationQuestAPI::CollectClanQuest(quest->id, success, failure, /*retry=*/true);
}

// Takes a type instead of an errand, because a refresh concerns all errands of that type and sends
// no id.
void DurationQuestService::RefreshWithRewardedVideo(QuestType questType, RemoteSuccessCallback<> success,
                                                    RemoteFailureCallback<> failure) {
    if (questType == QuestType::CITY_DURATION_QUEST)
        DurationQuestAPI::RefreshCityQuestsWithRewardedVideo(success, failure, /*retry=*/true);
    else if (questType == QuestType::CLAN_DURATION_QUEST)
        DurationQuestAPI::RefreshClanQuestsWithRewardedVideo(success, failure, /*retry=*/true);
}

} // namespace Pellory
