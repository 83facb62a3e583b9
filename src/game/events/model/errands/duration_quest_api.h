#pragma once

#include "game/events/records/duration_quest.h"
#include "net/base_api.h"

namespace Pellory {

struct RewardCollectingPacket;

/// Every answer carries the errands to their store.
class DurationQuestAPI : public BaseAPI {
public:
    using Collected = RemoteSuccessCallback<Ref<RewardCollectingPacket>>;

    static void GetQuests(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void GetCityQuests(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void GetClanQuests(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void RefreshCityQuestsWithRewardedVideo(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                                   bool retry);
    static void RefreshClanQuestsWithRewardedVideo(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                                   bool retry);
    static void StartCityQuest(int64_t userDurationQuestId, RemoteSuccessCallback<> success,
                               RemoteFailureCallback<> failure, bool retry);
    static void StartClanQuest(int64_t userDurationQuestId, RemoteSuccessCallback<> success,
                               RemoteFailureCallback<> failure, bool retry);
    static void CollectCityQuest(int64_t userDurationQuestId, Collected success, RemoteFailureCallback<> failure,
                                 bool retry);
    static void CollectClanQuest(int64_t userDurationQuestId, Collected success, RemoteFailureCallback<> failure,
                                 bool retry);
};

/// Makes the call of the right pool, with retries. For no quest or any other type nothing happens.
class DurationQuestService {
public:
    static void StartDurationQuest(const Ref<UserDurationQuest>& quest, RemoteSuccessCallback<> success,
                                   RemoteFailureCallback<> failure);
    static void CollectDurationQuest(const Ref<UserDurationQuest>& quest, DurationQuestAPI::Collected success,
                                     RemoteFailureCallback<> failure);
    static void RefreshWithRewardedVideo(QuestType pool, RemoteSuccessCallback<> success,
                                         RemoteFailureCallback<> failure);
};

} // namespace Pellory
