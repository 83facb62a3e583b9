/*
 * Answers questions about one run of a quest or of a stage by joining the player's state in
 * `StoryQuestStore` with the definitions in `TechTreeStore`. Records are looked up by id when they
 * are needed and aren't kept, so an answer reflects the stores at that moment. From a quest
 * instance, the path leads to its current stage instance in the store, and from there to the stage
 * in the tables. Either step can yield null.
 */
#include "game/story/model/quests/story_quest_instance_extension.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/records/story_quest.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

// Null if either lookup fails. The callers then fall back to the quest's own values.
Ref<StoryQuestStage> CurrentStage(const StoryQuestInstance& instance) {
    const Ref<StoryQuestStageInstance> stageInstance = StoryQuestInstanceExtension::GetStageInstance(instance);
    return stageInstance ? StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance) : nullptr;
}

} // namespace

Ref<StoryQuest> StoryQuestInstanceExtension::GetStoryQuest(const StoryQuestInstance& instance) {
    return TechTreeStore::Tables().storyQuests[instance.questId];
}

Ref<StoryQuestStageInstance> StoryQuestInstanceExtension::GetStageInstance(const StoryQuestInstance& instance) {
    return StoryQuestStore::Instance().storyQuestStageInstances.Get(instance.stageInstanceId);
}

std::vector<Ref<StoryQuestStageInstance>>
StoryQuestInstanceExtension::GetAllStageInstances(const StoryQuestInstance& instance) {
    // The quest instance only names its current stage, so the earlier ones are found by their
    // `questInstanceId`. The filter works on a local list and leaves the store unchanged.
    auto stageInstances = StoryQuestStore::Instance().storyQuestStageInstances.Values();
    std::erase_if(stageInstances,
                  [&](const auto& stageInstance) { return stageInstance->questInstanceId != instance.instanceId; });
    // A missing end date counts as the largest possible one. For example, the end dates 300, none
    // and 100 are sorted as 100, 300, none.
    SortBy(stageInstances, [](const auto& stageInstance) { return stageInstance->endDate.value_or(INT64_MAX); });
    return stageInstances;
}

std::string StoryQuestInstanceExtension::GetCurrentStageUIView(const StoryQuestInstance& instance) {
    if (const Ref<StoryQuestStage> stage = CurrentStage(instance))
        return stage->uiView;
    const Ref<StoryQuest> quest = GetStoryQuest(instance);
    return quest ? quest->uiView : "";
}

std::optional<int> StoryQuestInstanceExtension::GetCurrentStageUIViewId(const StoryQuestInstance& instance) {
    // Unlike in `GetCurrentStageUIView`, a known stage without a value also falls back to the
    // quest.
    if (const Ref<StoryQuestStage> stage = CurrentStage(instance); stage && stage->uiViewId)
        return stage->uiViewId;
    const Ref<StoryQuest> quest = GetStoryQuest(instance);
    return quest ? quest->uiViewId : std::nullopt;
}

bool StoryQuestInstanceExtension::IsCompleted(const StoryQuestInstance& instance) {
    // A result alone isn't enough: without an end date, the run counts as neither completed nor
    // failed.
    return IsEnded(instance) && instance.result == QuestResult::RESULT_COMPLETED;
}

bool StoryQuestInstanceExtension::IsUnviewed(const StoryQuestInstance& instance) {
    return !StoryQuestStore::Instance().viewedStoryQuestInstanceIds.Contains(instance.instanceId);
}

Ref<AbstractTimerTracker> StoryQuestInstanceExtension::GetTimerTracker(const StoryQuestInstance& instance) {
    return TimerTrackingController::Instance().GetTracker(TimerType::STORY_QUEST_INSTANCE, instance.instanceId);
}

Ref<StoryQuestStage>
StoryQuestStageInstanceExtension::GetStoryQuestStage(const StoryQuestStageInstance& stageInstance) {
    return TechTreeStore::Tables().storyQuestStages[stageInstance.stageId];
}

Ref<StoryQuestInstance>
StoryQuestStageInstanceExtension::GetQuestInstance(const StoryQuestStageInstance& stageInstance) {
    return StoryQuestStore::Instance().storyQuestInstances.Get(stageInstance.questInstanceId);
}

TaskProgressions StoryQuestStageInstanceExtension::GetProgressions(const StoryQuestStageInstance& stageInstance) {
    return StoryQuestStore::Instance().storyQuestStageInstanceProgressions.Get(stageInstance.instanceId);
}

// Relies on the order of `QuestResult`: the results of ended stages must lie between these two,
// and `RESULT_STARTED` and `RESULT_READY_FOR_COMPLETION` outside. The end date plays no part.
bool StoryQuestStageInstanceExtension::IsEnded(const StoryQuestStageInstance& stageInstance) {
    return QuestResult::RESULT_COMPLETED <= stageInstance.result &&
           stageInstance.result <= QuestResult::RESULT_FAILED_ADMIN_ACTION;
}

bool StoryQuestStageInstanceExtension::IsReadyForCompletion(const StoryQuestStageInstance& stageInstance) {
    // Must come first. Otherwise, an ended dialogue or choice would count as ready below, because
    // it has no tasks.
    if (IsEnded(stageInstance))
        return false;
    // Decided before the task groups are examined, so the server's mark counts even if the stored
    // progress is behind.
    if (stageInstance.result == QuestResult::RESULT_READY_FOR_COMPLETION)
        return true;
    const Ref<StoryQuestTaskStage> taskStage = GetStoryQuestStage(stageInstance).As<StoryQuestTaskStage>();
    // Dialogues and choices have no tasks that must be done first.
    if (!taskStage)
        return true;
    // One completed group of tasks is enough.
    const TaskProgressions progressions = GetProgressions(stageInstance);
    return std::ranges::any_of(StoryQuestTaskStageExtension::GetTaskGroups(*taskStage), [&](const auto& group) {
        return StoryQuestTaskStageExtension::IsCompleted(group, progressions);
    });
}

// A started dialogue or choice is ready at once and so never ongoing. A started task stage is
// ongoing until one of its groups is complete.
bool StoryQuestStageInstanceExtension::IsOngoing(const StoryQuestStageInstance& stageInstance) {
    return stageInstance.result == QuestResult::RESULT_STARTED && !IsReadyForCompletion(stageInstance);
}

// Choosing and completing can be separate steps, since `StoryQuestAPI::ChooseChoice` takes
// `completeStage` as a parameter. This detects the state in between.
bool StoryQuestStageInstanceExtension::IsChoiceStageChosenButIncomplete(const StoryQuestStageInstance& stageInstance) {
    return GetStoryQuestStage(stageInstance).As<StoryQuestChoiceStage>() && stageInstance.choiceIdChosen &&
           !IsCompleted(stageInstance);
}

Ref<AbstractTimerTracker>
StoryQuestStageInstanceExtension::GetTimerTracker(const StoryQuestStageInstance& stageInstance) {
    return TimerTrackingController::Instance().GetTracker(TimerType::STORY_QUEST_STAGE_INSTANCE,
                                                          stageInstance.instanceId);
}

} // namespace Pellory
