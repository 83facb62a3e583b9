#pragma once

#include "game/common/records/reward_reveal_type.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"
#include "observation/observable.h"

namespace Pellory {

struct StoryQuest;

class StoryQuestStageExtension {
public:
    static Ref<StoryQuest> GetStoryQuest(const StoryQuestStage& stage);
    static bool IsLastStage(const StoryQuestStage& stage) { return !stage.successNextStageId; }
    /// Returns how the stage's rewards are revealed. The default is `REWARD_BURSTING`, also if `stage` is null.
    static RewardRevealType GetRewardRevealType(const Ref<StoryQuestStage>& stage);
};

/// A group of tasks. A task stage can have several groups, and the player only has to complete one of them. To complete
/// a group, they must do all required tasks, and at least one of the optional tasks if there are any.
struct StoryQuestStageTaskGroup {
    int taskGroupId = 0;
    std::vector<Ref<StoryQuestStageTask>> requiredTasks;
    std::vector<Ref<StoryQuestStageTask>> optionalTasks;
    /// The lowest rank among the group's tasks.
    int sortRank = INT32_MAX;

    /// Returns the number of tasks that the player must complete: all required ones, and any one of the optional ones.
    int GetRequiredTaskCount() const { return static_cast<int>(requiredTasks.size()) + !optionalTasks.empty(); }
};

class StoryQuestTaskStageExtension {
public:
    /// Returns the stage's task groups. The groups are sorted by rank, and so are the tasks in each group.
    static std::vector<StoryQuestStageTaskGroup> GetTaskGroups(const StoryQuestTaskStage& stage);
    static bool AreRequiredTasksCompleted(const StoryQuestStageTaskGroup& group, const TaskProgressions& progressions);
    static bool AreOptionalTasksCompleted(const StoryQuestStageTaskGroup& group, const TaskProgressions& progressions);
    static bool IsCompleted(const StoryQuestStageTaskGroup& group, const TaskProgressions& progressions);
    static int GetRequiredTasksCompletedCount(const StoryQuestStageTaskGroup& group,
                                              const TaskProgressions& progressions);
    /// Returns the incomplete task with the lowest rank, or null if all tasks are complete.
    static Ref<StoryQuestStageTask> GetNextIncompleteTask(const StoryQuestTaskStage& stage,
                                                          const TaskProgressions& progressions);
    /// Calls `callback` when the prerequisites of the stage's tasks may have become met or unmet. Stop this with
    /// `PrerequisiteService::RemoveObservation`.
    static void ObserveTaskRequirements(const StoryQuestTaskStage& stage, const ObserverCallback<>& callback);
};

class StoryQuestStageTaskExtension {
public:
    struct TaskCompletion {
        int completed = 0;
        int required = 0;
    };

    /// Whether the task is complete as soon as its prerequisites are met, which are in `requirements`. For all other
    /// tasks, the server counts the progress.
    static bool IsAchievementTask(const StoryQuestStageTask& task) { return task.amount.value_or(0) < 1; }
    static bool IsCompleted(const StoryQuestStageTask& task,
                            const Ref<StoryQuestStageInstanceProgression>& progression);
    /// Returns how much of the task is done, and how much is required. For an achievement task, this is the progress
    /// towards the first unmet prerequisite whose progress can be shown. Both numbers are 0 if there is none.
    static TaskCompletion GetTaskRequiredAndCompletedCounts(const StoryQuestStageTask& task,
                                                            const Ref<StoryQuestStageInstanceProgression>& progression);
};

class StoryQuestChoiceStageExtension {
public:
    static std::vector<Ref<StoryQuestStageChoice>> GetSortedChoices(const StoryQuestChoiceStage& stage);
    static Ref<StoryQuestStageChoice> GetChoice(const StoryQuestChoiceStage& stage, int choiceId);
};

} // namespace Pellory
