#pragma once

#include "game/events/records/duration_quest.h"
#include "net/base_api.h"

namespace Pellory {

struct RewardCollectingPacket;

/// The server calls about errands. `DurationQuestStore` receives the current errands from the answers.
class DurationQuestAPI : public BaseAPI {
public:
    using CollectedCallback = RemoteSuccessCallback<Ref<RewardCollectingPacket>>;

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
    static void CollectCityQuest(int64_t userDurationQuestId, CollectedCallback success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void CollectClanQuest(int64_t userDurationQuestId, CollectedCallback success,
                                 RemoteFailureCallback<> failure, bool retry);
};

/// Makes the calls about errands, either for the player's own errands or for those of the crew. Does nothing, and runs
/// neither callback, if the errand is null or the quest type isn't an errand's.
class DurationQuestService {
public:
    static void StartDurationQuest(const Ref<UserDurationQuest>& quest, RemoteSuccessCallback<> success,
                                   RemoteFailureCallback<> failure);
    static void CollectDurationQuest(const Ref<UserDurationQuest>& quest, DurationQuestAPI::CollectedCallback success,
                                     RemoteFailureCallback<> failure);
    static void RefreshWithRewardedVideo(QuestType questType, RemoteSuccessCallback<> success,
                                         RemoteFailureCallback<> failure);
};

} // namespace Pellory
