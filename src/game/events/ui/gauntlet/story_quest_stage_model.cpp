#include "game/events/ui/gauntlet/story_quest_stage_model.h"

#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/story/model/quests/story_quest_instance_extension.h"

namespace Pellory {

using Tasks = StoryQuestStageTaskExtension;
using TaskGroups = StoryQuestTaskStageExtension;
using StageInstances = StoryQuestStageInstanceExtension;

StoryQuestStageModel::StoryQuestStageModel(const Ref<StoryQuestTaskStage>& questStage)
    : questStage(questStage), taskGroups(TaskGroups::GetTaskGroups(*questStage)),
      rewardsDataList(RewardDetailWidgetDataFactory::PopulateRewards(/*dataList=*/{}, questStage->rewards,
                                                                     {.useSubCellIdentifiers = true})) {
    // `StoryQuestModel` leaves out stages without tasks, so there is a group.
    if (const auto& required = taskGroups.front().requiredTasks; !required.empty()) {
        firstTask = required.front();
        // The stage shows the progress of this task. But an achievement task has no amount, so the stage then counts
        // tasks instead.
        countsTasks = Tasks::IsAchievementTask(*firstTask);
        requiredAmount = ComputeRequiredAmount();
    }
}

int StoryQuestStageModel::ComputeRequiredAmount() const {
    if (!countsTasks)
        return *firstTask->amount;
    // The groups are alternatives. One of them is enough, so they count as a single task.
    if (taskGroups.size() > 1)
        return 1;
    // Counts every optional task, although one of them is enough. So when the stage is completed, the progress can
    // jump, for example from 3/5 to 5/5.
    const StoryQuestStageTaskGroup& group = taskGroups.front();
    return static_cast<int>(group.requiredTasks.size() + group.optionalTasks.size());
}

int StoryQuestStageModel::ComputeCompletedAmount(const StoryQuestStageInstance& stageInstance, bool canComplete) const {
    if (StageInstances::IsCompleted(stageInstance))
        return requiredAmount;
    const TaskProgressions progressions = StageInstances::GetProgressions(stageInstance);
    if (!countsTasks) {
        const auto firstProgression = firstTask ? progressions.Get(firstTask->taskId) : nullptr;
        return firstProgression ? firstProgression->amount : 0;
    }
    // The groups are alternatives, and count as a single task.
    if (taskGroups.size() > 1)
        return canComplete ? 1 : 0;
    const StoryQuestStageTaskGroup& group = taskGroups.front();
    // One completed task is enough for `AreOptionalTasksCompleted`, and further ones don't count.
    const bool isAnyOptionalDone =
        !group.optionalTasks.empty() && TaskGroups::AreOptionalTasksCompleted(group, progressions);
    return TaskGroups::GetRequiredTasksCompletedCount(group, progressions) + (isAnyOptionalDone ? 1 : 0);
}

void StoryQuestStageModel::Update(const StoryQuestStageInstance& stageInstance) {
    const bool canComplete = StageInstances::IsReadyForCompletion(stageInstance);
    // One call collects the rewards and completes the stage, so `canCollect` requires `canComplete`.
    const Progress current{.instanceId = stageInstance.instanceId,
                           .questInstanceId = stageInstance.questInstanceId,
                           .result = stageInstance.result,
                           .canComplete = canComplete,
                           .canCollect = canComplete && !Rewards().empty() && !stageInstance.rewardsCollected,
                           .completedAmount = ComputeCompletedAmount(stageInstance, canComplete)};
    const Progress previous = std::exchange(progress, current);
    if (current != previous)
        NotifyObserversSafe();
}

DictionaryRef StoryQuestStageModel::ToWidgetData(const DictionaryRef& dataTarget) {
    using enum QuestResult;
    const QuestResult result = progress.result;
    dataTarget["has_stage_progress"] = true;
    dataTarget["task_progress_completed_number"] = progress.completedAmount;
    dataTarget["task_progress_required_number"] = requiredAmount;
    dataTarget["display_text"] = questStage->description;
    dataTarget["can_collect_rewards"] = CanCollect();
    // The player never has to start a task here, because the server starts the quests of a gauntlet.
    dataTarget["is_unstarted"] = false;
    dataTarget["can_complete_stage"] = progress.canComplete;
    dataTarget["is_completed"] = IsCompleted();
    dataTarget["is_started"] = IsStarted();
    dataTarget["quest_detail_params"] = ListRef{Ref<StoryQuestStageModel>(this)};
    dataTarget["is_success"] = result == RESULT_READY_FOR_COMPLETION || result == RESULT_COMPLETED;
    dataTarget["is_highlighted_task"] = result == RESULT_STARTED || result == RESULT_READY_FOR_COMPLETION;
    dataTarget["reward_list"] = rewardsDataList;
    dataTarget["has_location"] = false;
    dataTarget["has_deep_link"] = false;
    dataTarget["navigate_button_text"] = Value();
    if (!IsCompleted())
        FillNavigation(dataTarget);
    return dataTarget;
}

void StoryQuestStageModel::FillNavigation(const DictionaryRef& dataTarget) const {
    const Ref<StoryQuestStageTask>& task = questStage->tasks.front();
    dataTarget["deep_link_params"] = ListRef{task, InstanceId()};
    // The view needs "has_deep_link" for the button that leads to the task.
    const bool hasDestination = task->navigationHook.Contains("name");
    if (hasDestination) {
        dataTarget["has_location"] = true;
        dataTarget["has_deep_link"] = true;
        dataTarget["navigate_button_text"] = task->navigationHook.Get("button_text");
    } else if (Tasks::IsAchievementTask(*task)) {
        // Instead, the button leads to a view that helps with an unmet prerequisite, if there is such a view.
        const bool hasHelpfulView =
            UIPrerequisiteService::GetPrerequisiteNotMetActionParams(task->requirements).has_value();
        dataTarget["has_deep_link"] = hasHelpfulView;
    }
}

} // namespace Pellory
