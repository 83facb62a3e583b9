/*
 * Joins a quest's static stages with the progress of a run. The constructor creates a stage model
 * for each usable stage, `Update` copies a run's state into them, and the remaining methods derive
 * their answers from the stages.
 */
#include "game/events/model/gauntlet/story_quest_model.h"

#include "foundation/logging/logging.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"

#include <algorithm>

namespace Pellory {

using Self = StoryQuestModel;

Self::StoryQuestModel(const Ref<StoryQuest>& quest, int index) : quest(quest), index(index) {
    for (const Ref<StoryQuestStage>& stage : StoryQuestExtension::EnumerateStages(*quest)) {
        const auto taskStage = stage.As<StoryQuestTaskStage>();
        // A stage of another type leaves `taskStage` null and is logged and left out, just like
        // one without tasks.
        if (taskStage && !taskStage->tasks.empty())
            tasks.Set(stage->stageId, New<StoryQuestStageModel>(taskStage));
        else
            Logging::LogError("Stage {0} of the gauntlet's quest {1} has no tasks", stage->stageId, quest->questId);
    }
}

// The caller must pass a run of this very quest, because the id isn't checked here. The result
// tells whether completion, failure or a stage changed; a new timer tracker alone doesn't count.
bool Self::Update(const StoryQuestInstance& instance) {
    using Runs = StoryQuestInstanceExtension;
    timeTracker = Runs::GetTimerTracker(instance);
    const bool wasCompleted = std::exchange(isCompleted, Runs::IsCompleted(instance));
    const bool wasFailed = std::exchange(isFailed, Runs::IsFailed(instance));
    bool hasChanged = isCompleted != wasCompleted || isFailed != wasFailed;
    for (const Ref<StoryQuestStageInstance>& run : Runs::GetAllStageInstances(instance)) {
        // Runs of stages that the constructor left out have no model and are skipped.
        if (const Ref<StoryQuestStageModel> task = tasks.Get(run->stageId))
            hasChanged |= task->Update(*run);
    }
    return hasChanged;
}

bool Self::HasReadyToCollectTasks() const {
    return std::ranges::any_of(tasks, [](const auto& task) { return task.value->CanCollect(); });
}

bool Self::IsStarted() const {
    return std::ranges::any_of(tasks, [](const auto& task) { return task.value->IsStarted(); });
}

// Writes into the caller's dictionary and returns it, so pass a fresh one for each tab.
ValueDictionary Self::ToWidgetData(const ValueDictionary& data, bool isSelected) const {
    data["tab_name"] = quest->description;
    data["selected"] = isSelected;
    data["tab_index"] = ValueList{index};
    data["has_ready_to_collect"] = HasReadyToCollectTasks();
    return data;
}

} // namespace Pellory
