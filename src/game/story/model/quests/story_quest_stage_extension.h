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
    /// A burst, unless there is a stage and its style says otherwise.
    static RewardRevealType GetRewardRevealType(const Ref<StoryQuestStage>& stage);
};

/// One way of finishing a task stage: all of the required tasks, and one of the optional ones if there are any.
struct StoryQuestStageTaskGroup {
    int taskGroupId = 0;
    std::vector<Ref<StoryQuestStageTask>> requiredTasks;
    std::vector<Ref<StoryQuestStageTask>> optionalTasks;
    /// The least of its tasks'.
    int sortRank = INT32_MAX;

    /// The optional tasks together count as one.
    int GetRequiredTaskCount() const { return static_cast<int>(requiredTasks.size()) + !optionalTasks.empty(); }
};

class StoryQuestTaskStageExtension {
public:
    /// The groups, and the tasks in each, are sorted by rank.
    static std::vector<StoryQuestStageTaskGroup> GetTaskGroups(const StoryQuestTaskStage& stage);
    static bool AreRequiredTasksCompleted(const StoryQuestStageTaskGroup& group, const TaskProgressions& progressions);
    static bool AreOptionalTasksCompleted(const StoryQuestStageTaskGroup& group, const TaskProgressions& progressions);
    static bool IsCompleted(const StoryQuestStageTaskGroup& group, const TaskProgressions& progressions);
    static int GetRequiredTasksCompletedCount(const StoryQuestStageTaskGroup& group,
                                              const TaskProgressions& progressions);
    /// The one of least rank, or null.
    static Ref<StoryQuestStageTask> GetNextIncompleteTask(const StoryQuestTaskStage& stage,
                                                          const TaskProgressions& progressions);
    /// End it with `PrerequisiteService::RemoveObservation`.
    static void ObserveTaskRequirements(const StoryQuestTaskStage& stage, const ObserverCallback<>& callback);
};

class StoryQuestStageTaskExtension {
public:
    struct TaskCompletion {
        int completed = 0;
        int required = 0;
    };

    /// Its requirements decide it, rather than a count of the server's.
    static bool IsAchievementTask(const StoryQuestStageTask& task) { return task.amount.value_or(0) < 1; }
    static bool IsCompleted(const StoryQuestStageTask& task,
                            const Ref<StoryQuestStageInstanceProgression>& progression);
    /// For an achievement, the figures of its first unmet rule that shows progress, or else zeros.
    static TaskCompletion GetTaskRequiredAndCompletedCounts(const StoryQuestStageTask& task,
                                                            const Ref<StoryQuestStageInstanceProgression>& progression);
};

class StoryQuestChoiceStageExtension {
public:
    static std::vector<Ref<StoryQuestStageChoice>> GetSortedChoices(const StoryQuestChoiceStage& stage);
    static Ref<StoryQuestStageChoice> GetChoice(const StoryQuestChoiceStage& stage, int choiceId);
};

} // namespace Pellory
