#pragma once

#include "net/base_api.h"

namespace Pellory {

struct RewardCollectingPacket;
struct StoryQuestGameStatePacket;

/// The calls about quests. In the functions that start quests, `entityType` and `entityId` identify the player or the
/// crew for whom the quests start.
class StoryQuestAPI : public BaseAPI {
public:
    using Started = RemoteSuccessCallback<Ref<StoryQuestGameStatePacket>>;
    using Collected = RemoteSuccessCallback<Ref<RewardCollectingPacket>>;

    /// Asks the server for changes to the player's quests. Does nothing while an earlier poll waits for its answer.
    static void PollStoryQuests();

    static void StartStoryQuest(const std::string& entityType, int entityId, int questId, Started success,
                                RemoteFailureCallback<> failure, bool retry);
    static void StartStoryQuests(const std::string& entityType, int entityId, const std::vector<int>& questIds,
                                 Started success, RemoteFailureCallback<> failure, bool retry);
    static void ChooseChoice(int64_t questInstanceId, int choiceId, bool completeStage, Collected success,
                             RemoteFailureCallback<> failure, bool retry);
    static void CompleteStoryQuestStage(int64_t questInstanceId, Collected success, RemoteFailureCallback<> failure,
                                        bool retry);
};

} // namespace Pellory
