#pragma once

#include "game/story/records/story_quest_state.h"

namespace Pellory {

class AbstractTimerTracker;
struct StoryQuest;
struct StoryQuestStage;

/// Finds out facts about a quest instance, which is one run of a quest. Functions that return a record return null if
/// the tables or the store lack it.
class StoryQuestInstanceExtension {
public:
    static Ref<StoryQuest> GetStoryQuest(const StoryQuestInstance& instance);
    /// Returns the instance of the quest's current stage.
    static Ref<StoryQuestStageInstance> GetStageInstance(const StoryQuestInstance& instance);
    /// Returns the instances of all stages that this run of the quest has reached, sorted by their end dates. Stages
    /// that haven't ended come last.
    static std::vector<Ref<StoryQuestStageInstance>> GetAllStageInstances(const StoryQuestInstance& instance);
    /// Returns the `uiView` of the current stage, even if it is empty. If the current stage is unknown, returns the
    /// `uiView` of the quest.
    static std::string GetCurrentStageUIView(const StoryQuestInstance& instance);
    static std::optional<int> GetCurrentStageUIViewId(const StoryQuestInstance& instance);

    static bool IsEndless(const StoryQuestInstance& instance) { return !instance.maximumEndDate; }
    static bool IsEnded(const StoryQuestInstance& instance) { return instance.endDate.has_value(); }
    static bool IsCompleted(const StoryQuestInstance& instance);
    static bool IsFailed(const StoryQuestInstance& instance) { return IsEnded(instance) && !IsCompleted(instance); }
    static bool IsUnviewed(const StoryQuestInstance& instance);

    static Ref<AbstractTimerTracker> GetTimerTracker(const StoryQuestInstance& instance);
};

/// Finds out facts about a stage instance, which is one run of a stage.
class StoryQuestStageInstanceExtension {
public:
    static Ref<StoryQuestStage> GetStoryQuestStage(const StoryQuestStageInstance& stageInstance);
    static Ref<StoryQuestInstance> GetQuestInstance(const StoryQuestStageInstance& stageInstance);
    /// Returns the progress of the stage's tasks. Empty as long as no task has any progress.
    static TaskProgressions GetProgressions(const StoryQuestStageInstance& stageInstance);

    static bool IsEndless(const StoryQuestStageInstance& stageInstance) { return !stageInstance.maximumEndDate; }
    /// Whether the stage was completed or has failed, according to its `result`.
    static bool IsEnded(const StoryQuestStageInstance& stageInstance);
    static bool IsCompleted(const StoryQuestStageInstance& stageInstance) {
        return stageInstance.result == QuestResult::RESULT_COMPLETED;
    }
    static bool IsFailed(const StoryQuestStageInstance& stageInstance) {
        return IsEnded(stageInstance) && !IsCompleted(stageInstance);
    }
    /// Whether the player can complete the stage now. If the stage has tasks, one of its task groups must be complete,
    /// or the server must have marked the stage as ready.
    static bool IsReadyForCompletion(const StoryQuestStageInstance& stageInstance);
    static bool IsOngoing(const StoryQuestStageInstance& stageInstance);
    static bool IsChoiceStageChosenButIncomplete(const StoryQuestStageInstance& stageInstance);

    static Ref<AbstractTimerTracker> GetTimerTracker(const StoryQuestStageInstance& stageInstance);
};

} // namespace Pellory
