#pragma once

#include "game/story/records/story_quest_state.h"

namespace Pellory {

class AbstractTimerTracker;
struct StoryQuest;
struct StoryQuestStage;

/// What follows from a run of a quest. Whatever the tables or the store lack is null.
class StoryQuestInstanceExtension {
public:
    static Ref<StoryQuest> GetStoryQuest(const StoryQuestInstance& instance);
    /// The current one.
    static Ref<StoryQuestStageInstance> GetStageInstance(const StoryQuestInstance& instance);
    /// In the order in which they ended, the running ones last.
    static std::vector<Ref<StoryQuestStageInstance>> GetAllStageInstances(const StoryQuestInstance& instance);
    /// The stage's view, even an empty one; the quest's only when the stage is unknown.
    static std::string GetCurrentStageUIView(const StoryQuestInstance& instance);
    static std::optional<int> GetCurrentStageUIViewId(const StoryQuestInstance& instance);

    static bool IsEndless(const StoryQuestInstance& instance) { return !instance.maximumEndDate; }
    static bool IsEnded(const StoryQuestInstance& instance) { return instance.endDate.has_value(); }
    static bool IsCompleted(const StoryQuestInstance& instance);
    static bool IsFailed(const StoryQuestInstance& instance) { return IsEnded(instance) && !IsCompleted(instance); }
    static bool IsUnviewed(const StoryQuestInstance& instance);

    static Ref<AbstractTimerTracker> GetTimerTracker(const StoryQuestInstance& instance);
};

/// What follows from a run of a stage.
class StoryQuestStageInstanceExtension {
public:
    static Ref<StoryQuestStage> GetStoryQuestStage(const StoryQuestStageInstance& run);
    static Ref<StoryQuestInstance> GetQuestInstance(const StoryQuestStageInstance& run);
    /// Empty until a task has progress.
    static TaskProgressions GetProgressions(const StoryQuestStageInstance& run);

    static bool IsEndless(const StoryQuestStageInstance& run) { return !run.maximumEndDate; }
    /// By its result, whereas a quest's run ends by its date.
    static bool IsEnded(const StoryQuestStageInstance& run);
    static bool IsCompleted(const StoryQuestStageInstance& run) { return run.result == QuestResult::RESULT_COMPLETED; }
    static bool IsFailed(const StoryQuestStageInstance& run) { return IsEnded(run) && !IsCompleted(run); }
    /// A task stage is ready once any one of its groups is done; any other stage is ready at once.
    static bool IsReadyForCompletion(const StoryQuestStageInstance& run);
    static bool IsOngoing(const StoryQuestStageInstance& run);
    static bool IsChoiceStageChosenButIncomplete(const StoryQuestStageInstance& run);

    static Ref<AbstractTimerTracker> GetTimerTracker(const StoryQuestStageInstance& run);
};

} // namespace Pellory
