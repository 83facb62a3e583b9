#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct StoryQuest;
struct StoryQuestInstance;
struct StoryQuestStage;
struct StoryQuestStageInstance;

/// How quests are presented.
class StoryQuestUtils {
public:
    struct CurrentStage {
        Ref<StoryQuestStage> stage;
        Ref<StoryQuestStageInstance> stageInstance;
    };

    /// Of a run, the stage that it is at; both are null when either is unknown. Without a run, the quest's first stage.
    static CurrentStage GetCurrentStage(const Ref<StoryQuest>& quest, const Ref<StoryQuestInstance>& questInstance);

    /// The quest's, or else the stage's, or else empty.
    static std::string GetQuestGiverImageAddress(const StoryQuest& quest, const Ref<StoryQuestStage>& stage);
    static bool IsCumulativeDaily(const StoryQuest& quest);
    static bool IsCumulativeDaily(int questId);
    /// The first in the table that is there for the player now, or null.
    static Ref<StoryQuest> GetCumulativeDailyStoryQuest();

    /// Orders a list of offered `StoryQuest`s and running `StoryQuestInstance`s: what can be collected, then what
    /// can be started, then what is new, then what runs out first. Anything else goes last.
    static void SortQuestsAndQuestInstances(std::vector<Ref<Object>>& entries, bool putCumulativeDailyOnTop);
};

} // namespace Pellory
