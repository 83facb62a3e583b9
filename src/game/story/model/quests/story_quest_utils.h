#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct StoryQuest;
struct StoryQuestInstance;
struct StoryQuestStage;
struct StoryQuestStageInstance;

/// Helps to show quests: finds the current stage and the picture of the quest giver, and sorts lists of quests.
class StoryQuestUtils {
public:
    struct CurrentStage {
        Ref<StoryQuestStage> stage;
        Ref<StoryQuestStageInstance> stageInstance;
    };

    /// Returns the current stage of the quest instance and the instance of that stage, or null for both if one is
    /// unknown. If `questInstance` is null, returns the quest's first stage without an instance.
    static CurrentStage GetCurrentStage(const Ref<StoryQuest>& quest, const Ref<StoryQuestInstance>& questInstance);
    static CurrentStage GetCurrentStage(const Ref<StoryQuestInstance>& questInstance) {
        return GetCurrentStage(/*quest=*/nullptr, questInstance);
    }

    /// Returns the picture's address from the style of the quest, or else from the style of the stage. Empty if neither
    /// has one.
    static std::string GetQuestGiverImageAddress(const StoryQuest& quest, const Ref<StoryQuestStage>& stage);
    static bool IsCumulativeDaily(const StoryQuest& quest);
    static bool IsCumulativeDaily(int questId);
    /// Returns the cumulative daily quest that the player can see now, or null. The stages of such a quest are tiers
    /// that the player reaches one after the other.
    static Ref<StoryQuest> GetCumulativeDailyStoryQuest();

    /// Sorts a list of available quests (`StoryQuest`) and running quests (`StoryQuestInstance`). Quests whose current
    /// stage can be completed come first, then the available quests, and then the others. If `putCumulativeDailyOnTop`
    /// is true, the cumulative daily quest comes before all of them.
    static void SortQuestsAndQuestInstances(std::vector<Ref<Object>>& entries, bool putCumulativeDailyOnTop);
};

} // namespace Pellory
