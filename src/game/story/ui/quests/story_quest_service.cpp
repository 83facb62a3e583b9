#include "game/story/ui/quests/story_quest_service.h"

#include "game/common/player_facing_errors.h"
#include "game/core/api/calls_in_flight.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

using StartObservable = SimpleObservable<Ref<StoryQuestInstance>>;

Dictionary<std::string, Ref<StartObservable>> questStartedObservables;

/// The ids of the players for whom `AutoStartUserStoryQuests` is starting quests. Meanwhile, it makes no second call
/// for them.
CallsInFlight autoStartCalls;

/// The ids of the quests that `StartStoryQuest` is starting.
CallsInFlight startCalls;

bool IsDueToAutoStart(const StoryQuest& quest) {
    return quest.autoStart && quest.entityType == StoryQuest::EntityType::USER && StoryQuestExtension::CanView(quest) &&
           StoryQuestExtension::CanStart(quest) &&
           StoryQuestExtension::IsAvailable(quest, /*treatAutoStartingQuestsAsAvailable=*/true);
}

/// Whether the quest instance exists and is running. The server's answer may also contain earlier instances of the same
/// quest.
bool IsUnderWay(const Ref<StoryQuestInstance>& instance) {
    return instance && !StoryQuestInstanceExtension::IsEnded(*instance);
}

/// Notifies the observers of each of these quests that is running now.
void NotifyStartObservers(const StoryQuestGameState& answer, const HashSet<int>& questIds) {
    for (const auto& [id, instance] : answer.instances) {
        if (!IsUnderWay(instance) || !questIds.Contains(instance->questId))
            continue;
        const Ref<StoryQuest> quest = StoryQuestInstanceExtension::GetStoryQuest(*instance);
        if (const Ref<StartObservable> observers = quest ? questStartedObservables.Get(quest->uiView) : nullptr)
            observers->NotifyObserversSafe(instance);
    }
}

} // namespace

void StoryQuestService::ObserveQuestStarted(const std::string& uiView, const QuestStartedObserver& observer) {
    Ref<StartObservable>& observers = questStartedObservables[uiView];
    if (!observers)
        observers = New<StartObservable>();
    observers->Observe(observer);
}

void StoryQuestService::RemoveObservationQuestStarted(const std::string& uiView, const QuestStartedObserver& observer) {
    if (const Ref<StartObservable> observers = questStartedObservables.Get(uiView))
        observers->RemoveObservation(observer);
}

void StoryQuestService::StartStoryQuest(int questId, int ownerId) {
    const Ref<StoryQuest> quest = TechTreeStore::Tables().storyQuests[questId];
    if (!quest || startCalls.Contains(questId))
        return;
    // Wraps each callback of the call, so that the call counts as ended before the callback runs.
    const auto endCallThen = startCalls.Begin(questId);
    const auto onStarted = [quest](const Ref<StoryQuestGameStatePacket>& answer) {
        // This only marks the quest as viewed. The next function then shows the first stage, unless the stage's style
        // prevents this. In spite of its name, it also shows tasks of growth quests if their style asks for it.
        StoryQuestStore::Instance().ViewStoryQuest(quest->questId);
        UIStoryQuestService::PresentQuestExcludingGrowthUiView(quest, FindInstance(answer, quest->questId));
    };
    const std::string& ownerType = quest->entityType;
    StoryQuestAPI::StartStoryQuest(ownerType, ownerId, questId, endCallThen(onStarted),
                                   endCallThen(GetPlayerFacingFailureCallback()), /*retry=*/true);
}

Ref<StoryQuestInstance> StoryQuestService::FindInstance(const Ref<StoryQuestGameStatePacket>& answer, int questId) {
    if (!answer || !answer->storyQuests)
        return nullptr;
    for (const auto& [id, instance] : answer->storyQuests->instances) {
        if (IsUnderWay(instance) && instance->questId == questId)
            return instance;
    }
    return nullptr;
}

std::vector<int> StoryQuestService::DueQuestIds() {
    std::vector<int> ids;
    for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
        if (IsDueToAutoStart(*quest))
            ids.push_back(quest->questId);
    }
    return ids;
}

bool StoryQuestService::AutoStartUserStoryQuests(Completion<> onSuccess, Completion<> onFailure) {
    const UserStore* users = UserStore::TryInstance();
    if (!users || !users->GetGameUser() || !TechTreeStore::TryTables() || autoStartCalls.Contains(users->UserId()))
        return false;
    const std::vector<int> questIds = DueQuestIds();
    if (questIds.empty())
        return false;
    const auto onStarted = [=](const Ref<StoryQuestGameStatePacket>& answer) {
        // If the list of due quests is the same as before the call, the server hasn't started any of them. This counts
        // as a failure, so that the client waits longer before it asks again.
        const bool hasStartedNone = questIds == DueQuestIds();
        if (hasStartedNone)
            onFailure();
        else
            onSuccess();
        if (answer && answer->storyQuests)
            NotifyStartObservers(*answer->storyQuests, HashSet<int>(questIds));
    };
    const auto onRefused = [onFailure](const Value& data, const std::string& message) {
        onFailure();
        RemoteClientUtility::LogFailure(data, message);
    };
    // Wraps the callbacks, as in `StartStoryQuest`.
    const auto endCallThen = autoStartCalls.Begin(users->UserId());
    StoryQuestAPI::StartStoryQuests(StoryQuest::EntityType::USER, users->UserId(), questIds, endCallThen(onStarted),
                                    endCallThen(onRefused), /*retry=*/true);
    return true;
}

} // namespace Pellory
