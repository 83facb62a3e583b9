#pragma once

#include "observation/observable.h"

namespace Pellory {

struct StoryQuestInstance;

/// Starts quests.
class StoryQuestService {
public:
    using StartObserver = ObserverCallback<Ref<StoryQuestInstance>>;

    /// Hears of each quest of that `UIView` that `AutoStartUserStoryQuests` has started.
    static void ObserveQuestStarted(const std::string& uiView, const StartObserver& observer);
    static void RemoveObservationQuestStarted(const std::string& uiView, const StartObserver& observer);

    /// At the player's wish, so a refusal is shown to them.
    static void StartStoryQuest(int questId, int entityId);
    /// Starts, in one call, the player's quests that start by themselves and are due. When there are none it
    /// returns false, and neither completion runs.
    static bool AutoStartUserStoryQuests(Completion<> onSuccess = {}, Completion<> onFailure = {});
};

} // namespace Pellory
