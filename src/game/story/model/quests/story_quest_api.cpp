#include "game/story/model/quests/story_quest_api.h"

#include "game/common/records/reward_collecting_packet.h"
#include "game/core/api/calls_in_flight.h"
#include "game/core/api/poll_api.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/records/story_quest_state.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

/// Prevents a second poll for quests while the first one waits for its answer.
CallsInFlight polls;
/// All these polls have the same id, because each of them asks for all quests.
constexpr int64_t pollId = 0;

/// Returns a failure callback that also polls the player's quests. After a failure, they may be outdated, because the
/// client may have missed an earlier answer.
RemoteFailureCallback<> AndPollQuests(const RemoteFailureCallback<>& failure) {
    return [failure](const Value& data, const std::string& message) {
        StoryQuestAPI::PollStoryQuests();
        failure(data, message);
    };
}

} // namespace

void StoryQuestAPI::PollStoryQuests() {
    const StoryQuestStore* store = StoryQuestStore::TryInstance();
    if (!store || polls.Contains(pollId))
        return;
    // Wraps a callback, so that the next poll can begin when the callback runs.
    const auto endPollThen = polls.Begin(pollId);
    // `StoryQuestStore` reads the answer by its hooks, so nothing is left to do on success.
    PollAPI::PollStoryQuests(store->lastInstanceUpdatedDate, endPollThen([](const Value&) {}),
                             endPollThen(&RemoteClientUtility::LogFailure), /*retry=*/true);
}

void StoryQuestAPI::StartStoryQuest(const std::string& entityType, int entityId, int questId, Started success,
                                    RemoteFailureCallback<> failure, bool retry) {
    Call("game/quests/start_story_quest/",
         {{"entity_type", entityType}, {"entity_id", entityId}, {"quest_id", questId}}, success, AndPollQuests(failure),
         OverSocket(retry));
}

void StoryQuestAPI::StartStoryQuests(const std::string& entityType, int entityId, const std::vector<int>& questIds,
                                     Started success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/quests/start_story_quests/",
         {{"entity_type", entityType}, {"entity_id", entityId}, {"quest_ids", questIds}}, success,
         AndPollQuests(failure), OverSocket(retry));
}

void StoryQuestAPI::ChooseChoice(int64_t questInstanceId, int choiceId, bool completeStage, Collected success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/quests/choose_choice/",
         {{"quest_instance_id", questInstanceId}, {"choice_id", choiceId}, {"complete_stage", completeStage}}, success,
         AndPollQuests(failure), {.retry = retry, .mustTakeEffectOnce = true});
}

void StoryQuestAPI::CompleteStoryQuestStage(int64_t questInstanceId, Collected success, RemoteFailureCallback<> failure,
                                            bool retry) {
    // This call doesn't name the stage. If it took effect twice, it could also complete the next stage.
    Call("game/quests/complete_story_quest_stage/", {{"quest_instance_id", questInstanceId}}, success,
         AndPollQuests(failure), {.retry = retry, .mustTakeEffectOnce = true});
}

} // namespace Pellory
