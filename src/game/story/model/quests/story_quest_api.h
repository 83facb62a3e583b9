#pragma once

#include "net/base_api.h"

namespace Pellory {

struct RewardCollectingPacket;
struct StoryQuestGameStatePacket;

/// The quest calls. `entityType` and `entityId` name who is to own the run.
class StoryQuestAPI : public BaseAPI {
public:
    using Started = RemoteSuccessCallback<Ref<StoryQuestGameStatePacket>>;
    using Collected = RemoteSuccessCallback<Ref<RewardCollectingPacket>>;

    /// Asks for what has changed, unless the last poll is still under way: several screens may start at once.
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
