#pragma once

#include "observation/observable.h"

namespace Pellory {

struct StoryQuestGameStatePacket;
struct StoryQuestInstance;

/// Starts quests.
class StoryQuestService {
public:
    using QuestStartedObserver = ObserverCallback<Ref<StoryQuestInstance>>;

    /// Calls `observer` whenever `AutoStartUserStoryQuests` has started a quest that has this `uiView`.
    static void ObserveQuestStarted(const std::string& uiView, const QuestStartedObserver& observer);
    static void RemoveObservationQuestStarted(const std::string& uiView, const QuestStartedObserver& observer);

    /// Starts a quest, and then calls `UIStoryQuestService::PresentQuestExcludingGrowthUiView`, which can show it. If
    /// the call to the server fails, the player sees a message. `ownerId` is the id of the player, or of the crew if it
    /// is a quest for crews.
    static void StartStoryQuest(int questId, int ownerId);
    /// Returns the first running instance of the quest in the server's answer, or null.
    static Ref<StoryQuestInstance> FindInstance(const Ref<StoryQuestGameStatePacket>& answer, int questId);
    /// Returns the ids of the quests that should now start without a tap of the player.
    static std::vector<int> DueQuestIds();
    /// Asks the server to start all due quests. `onFailure` runs if it starts none of them. If no request is sent, for
    /// example because no quest is due, returns false and runs neither callback.
    static bool AutoStartUserStoryQuests(Completion<> onSuccess = {}, Completion<> onFailure = {});
};

} // namespace Pellory
