#pragma once

#include "game/events/ui/gauntlet/i_widget_data_convertable_model.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "observation/simple_observable.h"

namespace Pellory {

/// The player's progress in one stage of a gauntlet's quest. The stage is either a task of one day or a milestone.
class StoryQuestStageModel final : public SimpleObservable<>, public IWidgetDataConvertableModel {
public:
    /// `questStage` must contain at least one task.
    explicit StoryQuestStageModel(const Ref<StoryQuestTaskStage>& questStage);

    /// Updates the player's progress from `stageInstance`, and notifies the observers if it has changed.
    void Update(const StoryQuestStageInstance& stageInstance);

    const std::vector<Ref<StoryQuestStageReward>>& Rewards() const { return questStage->rewards; }
    /// How much the stage requires, such as a number of points.
    int RequiredTasks() const { return requiredAmount; }
    int CompletedTasks() const { return progress.completedAmount; }
    /// Whether enough tasks are done, so that the client can now complete the stage. In contrast to `CanCollect`, this
    /// can also be true for a stage without rewards.
    bool CanComplete() const { return progress.canComplete; }
    bool CanCollect() const { return progress.canCollect; }
    bool IsStarted() const { return progress.result != QuestResult::RESULT_UNSTARTED; }
    bool IsCompleted() const { return progress.result == QuestResult::RESULT_COMPLETED; }
    int64_t InstanceId() const { return progress.instanceId; }
    int64_t QuestInstanceId() const { return progress.questInstanceId; }

    DictionaryRef ToWidgetData(const DictionaryRef& dataTarget) override;

private:
    struct Progress {
        int64_t instanceId = 0;
        int64_t questInstanceId = 0;
        QuestResult result = QuestResult::RESULT_UNSTARTED;
        bool canComplete = false;
        bool canCollect = false;
        int completedAmount = 0;

        bool operator==(const Progress&) const = default;
    };

    int ComputeRequiredAmount() const;
    int ComputeCompletedAmount(const StoryQuestStageInstance& stageInstance, bool canComplete) const;
    void FillNavigation(const DictionaryRef& dataTarget) const;

    Ref<StoryQuestTaskStage> questStage;
    std::vector<StoryQuestStageTaskGroup> taskGroups;
    /// The first required task of the first task group, or null if this group has none. If the task has an amount, the
    /// stage shows how much of it is done.
    Ref<StoryQuestStageTask> firstTask;
    bool countsTasks = false;
    int requiredAmount = 0;
    ListRef rewardsDataList;
    Progress progress;
};

} // namespace Pellory
