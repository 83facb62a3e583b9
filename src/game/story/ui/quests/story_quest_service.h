#pragma once

#include "observation/observable.h"

namespace Pellory {

struct StoryQuestGameStatePacket;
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
    /// The answer's first run of that quest, or null.
    static Ref<StoryQuestInstance> FindInstance(const Ref<StoryQuestGameStatePacket>& answer, int questId);
    /// The player's quests that start by themselves, and should now.
    static std::vector<int> DueQuestIds();
    /// Starts them in one call, which has failed when it has started none. When there are none it returns false, and
    /// neither completion runs.
    static bool AutoStartUserStoryQuests(Completion<> onSuccess = {}, Completion<> onFailure = {});
};

} // namespace Pellory
