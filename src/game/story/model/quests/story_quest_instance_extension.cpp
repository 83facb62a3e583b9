#include "game/story/model/quests/story_quest_instance_extension.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/records/story_quest.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

Ref<StoryQuestStage> CurrentStage(const StoryQuestInstance& instance) {
    const Ref<StoryQuestStageInstance> run = StoryQuestInstanceExtension::GetStageInstance(instance);
    return run ? StoryQuestStageInstanceExtension::GetStoryQuestStage(*run) : nullptr;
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
    auto runs = StoryQuestStore::Instance().storyQuestStageInstances.Values();
    std::erase_if(runs, [&](const auto& run) { return run->questInstanceId != instance.instanceId; });
    SortBy(runs, [](const auto& run) { return run->endDate.value_or(INT64_MAX); });
    return runs;
}

std::string StoryQuestInstanceExtension::GetCurrentStageUIView(const StoryQuestInstance& instance) {
    if (const Ref<StoryQuestStage> stage = CurrentStage(instance))
        return stage->uiView;
    const Ref<StoryQuest> quest = GetStoryQuest(instance);
    return quest ? quest->uiView : "";
}

std::optional<int> StoryQuestInstanceExtension::GetCurrentStageUIViewId(const StoryQuestInstance& instance) {
    if (const Ref<StoryQuestStage> stage = CurrentStage(instance); stage && stage->uiViewId)
        return stage->uiViewId;
    const Ref<StoryQuest> quest = GetStoryQuest(instance);
    return quest ? quest->uiViewId : std::nullopt;
}

bool StoryQuestInstanceExtension::IsCompleted(const StoryQuestInstance& instance) {
    return IsEnded(instance) && instance.result == QuestResult::RESULT_COMPLETED;
}

bool StoryQuestInstanceExtension::IsUnviewed(const StoryQuestInstance& instance) {
    return !StoryQuestStore::Instance().viewedStoryQuestInstanceIds.Contains(instance.instanceId);
}

Ref<AbstractTimerTracker> StoryQuestInstanceExtension::GetTimerTracker(const StoryQuestInstance& instance) {
    return TimerTrackingController::Instance().GetTracker(TimerType::STORY_QUEST_INSTANCE, instance.instanceId);
}

Ref<StoryQuestStage> StoryQuestStageInstanceExtension::GetStoryQuestStage(const StoryQuestStageInstance& run) {
    return TechTreeStore::Tables().storyQuestStages[run.stageId];
}

Ref<StoryQuestInstance> StoryQuestStageInstanceExtension::GetQuestInstance(const StoryQuestStageInstance& run) {
    return StoryQuestStore::Instance().storyQuestInstances.Get(run.questInstanceId);
}

TaskProgressions StoryQuestStageInstanceExtension::GetProgressions(const StoryQuestStageInstance& run) {
    return StoryQuestStore::Instance().storyQuestStageInstanceProgressions.Get(run.instanceId);
}

bool StoryQuestStageInstanceExtension::IsEnded(const StoryQuestStageInstance& run) {
    return QuestResult::RESULT_COMPLETED <= run.result && run.result <= QuestResult::RESULT_FAILED_ADMIN_ACTION;
}

bool StoryQuestStageInstanceExtension::IsReadyForCompletion(const StoryQuestStageInstance& run) {
    if (IsEnded(run))
        return false;
    const Ref<StoryQuestTaskStage> stage = GetStoryQuestStage(run).As<StoryQuestTaskStage>();
    if (run.result == QuestResult::RESULT_READY_FOR_COMPLETION || !stage)
        return true;
    const TaskProgressions progressions = GetProgressions(run);
    return std::ranges::any_of(StoryQuestTaskStageExtension::GetTaskGroups(*stage), [&](const auto& group) {
        return StoryQuestTaskStageExtension::IsCompleted(group, progressions);
    });
}

bool StoryQuestStageInstanceExtension::IsOngoing(const StoryQuestStageInstance& run) {
    return run.result == QuestResult::RESULT_STARTED && !IsReadyForCompletion(run);
}

bool StoryQuestStageInstanceExtension::IsChoiceStageChosenButIncomplete(const StoryQuestStageInstance& run) {
    return GetStoryQuestStage(run).As<StoryQuestChoiceStage>() && run.choiceIdChosen && !IsCompleted(run);
}

Ref<AbstractTimerTracker> StoryQuestStageInstanceExtension::GetTimerTracker(const StoryQuestStageInstance& run) {
    return TimerTrackingController::Instance().GetTracker(TimerType::STORY_QUEST_STAGE_INSTANCE, run.instanceId);
}

} // namespace Pellory
