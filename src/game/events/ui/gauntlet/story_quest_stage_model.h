#pragma once

#include "game/events/ui/gauntlet/i_widget_data_convertable_model.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "observation/simple_observable.h"

namespace Pellory {

/// How far the player has come with one task of a gauntlet, or with one milestone of its bar.
class StoryQuestStageModel final : public SimpleObservable<>, public IWidgetDataConvertableModel {
public:
    /// The stage must have a task.
    explicit StoryQuestStageModel(const Ref<StoryQuestTaskStage>& questStage);

    /// Tells its observers only of a change.
    void Update(const StoryQuestStageInstance& run);

    const std::vector<Ref<StoryQuestStageReward>>& Rewards() const { return questStage->rewards; }
    /// What there is to reach, in points or in tasks.
    int RequiredTasks() const { return requiredTasks; }
    int CompletedTasks() const { return progress.completedTasks; }
    /// Also true of a finished task without rewards, which has to be left for the next one to begin.
    bool CanComplete() const { return progress.canComplete; }
    bool CanCollect() const { return progress.canCollect; }
    bool IsStarted() const { return progress.result != QuestResult::RESULT_UNSTARTED; }
    bool IsCompleted() const { return progress.result == QuestResult::RESULT_COMPLETED; }
    int64_t InstanceId() const { return progress.instanceId; }
    int64_t QuestInstanceId() const { return progress.questInstanceId; }

    ValueDictionary ToWidgetData(const ValueDictionary& dataTarget) override;

private:
    struct Progress {
        int64_t instanceId = 0;
        int64_t questInstanceId = 0;
        QuestResult result = QuestResult::RESULT_UNSTARTED;
        bool canComplete = false;
        bool canCollect = false;
        int completedTasks = 0;

        bool operator==(const Progress&) const = default;
    };

    int CountRequiredTasks() const;
    int CountCompletedTasks(const StoryQuestStageInstance& run, bool canComplete) const;
    void FillNavigation(const ValueDictionary& dataTarget) const;

    Ref<StoryQuestTaskStage> questStage;
    std::vector<StoryQuestStageTaskGroup> taskGroups;
    /// The one whose count the stage shows, unless it is an achievement. Null when the first group requires none.
    Ref<StoryQuestStageTask> currentTask;
    bool isAchievementTask = false;
    int requiredTasks = 0;
    ValueList rewardsDataList;
    Progress progress;
};

} // namespace Pellory
