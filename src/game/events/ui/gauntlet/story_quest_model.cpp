/*
 * Holds the state of one quest as a set of stage models, built once from the quest's definition
 * and then refreshed from the player's instance. `Update` passes each stage instance to the model
 * with the same stage id, and a change in any stage reaches the quest's own observers.
 */
#include "game/events/ui/gauntlet/story_quest_model.h"

#include "foundation/logging/logging.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"

#include <algorithm>

namespace Pellory {

StoryQuestModel::StoryQuestModel(const Ref<StoryQuest>& quest, int index) : quest(quest), index(index) {
    for (const Ref<StoryQuestStage>& stage : StoryQuestExtension::EnumerateStages(*quest)) {
        const auto taskStage = stage.As<StoryQuestTaskStage>();
        if (!taskStage || taskStage->tasks.empty()) {
            Logging::LogError("Stage {0} of the gauntlet's quest {1} has no tasks", stage->stageId, quest->questId);
            continue;
        }
        const auto stageModel = New<StoryQuestStageModel>(taskStage);
        // Passes each stage's changes on, so observers of the quest needn't observe its stages.
        stageModel->Observe({this, &StoryQuestModel::NotifyObserversSafe});
        stageModels.Set(stage->stageId, stageModel);
    }
}

void StoryQuestModel::Update(const StoryQuestInstance& instance) {
    using QuestInstances = StoryQuestInstanceExtension;
    const TransactionScope transaction(*this);
    timeTracker = QuestInstances::GetTimerTracker(instance);
    // `std::exchange` stores the new state and returns the old one. When the quest completes,
    // `wasCompleted` is false and `isCompleted` is true, which triggers the notification below.
    const bool wasCompleted = std::exchange(isCompleted, QuestInstances::IsCompleted(instance));
    const bool wasFailed = std::exchange(isFailed, QuestInstances::IsFailed(instance));
    // Observers must be notified here, because the quest may end without any change to its stages.
    if (isCompleted != wasCompleted || isFailed != wasFailed)
        NotifyObserversSafe();
    for (const Ref<StoryQuestStageInstance>& stageInstance : QuestInstances::GetAllStageInstances(instance)) {
        // Stages that the constructor left out have no model, so their instances are skipped.
        if (const Ref<StoryQuestStageModel> stageModel = stageModels.Get(stageInstance->stageId))
            stageModel->Update(*stageInstance);
    }
}

bool StoryQuestModel::HasReadyToCollectTasks() const {
    return std::ranges::any_of(stageModels, [](const auto& stage) { return stage.value->CanCollect(); });
}

bool StoryQuestModel::IsStarted() const {
    // Stays true after a stage is completed, because any result except `RESULT_UNSTARTED` counts.
    // False before the first `Update`.
    return std::ranges::any_of(stageModels, [](const auto& stage) { return stage.value->IsStarted(); });
}

DictionaryRef StoryQuestModel::ToWidgetData(const DictionaryRef& dataTarget) {
    dataTarget["tab_name"] = quest->description;
    dataTarget["selected"] = selected;
    dataTarget["tab_index"] = ListRef{index}; // The arguments of "on_trials_group_clicked".
    dataTarget["has_ready_to_collect"] = HasReadyToCollectTasks();
    return dataTarget;
}

} // namespace Pellory
