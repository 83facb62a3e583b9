/*
 * Turns changes in the quest store into success toasts. At the start it records the quests and
 * stages that are already done, and only then registers its observers, because an instance missing
 * from that record would count as newly done. One observer compares quest instances with their
 * previous state. The other takes no arguments and scans the stage instances again whenever
 * progress or the requirements of a task may have changed. Both write the ids they announce to
 * hash sets that are never cleared here, so repeated notifications don't repeat a toast.
 */
#include "game/story/ui/quests/story_quest_toast_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {
namespace {

/// Returns the stage to which the stage instance belongs, or null if it isn't a task stage or there is no instance.
Ref<StoryQuestTaskStage> TaskStageOf(const Ref<StoryQuestStageInstance>& stageInstance) {
    return stageInstance
               ? StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance).As<StoryQuestTaskStage>()
               : nullptr;
}

// The "toast_icon" key is left out, not set to an empty text, when there is no icon address.
// `isOutdated` goes into the queue with the toast; completed quests pass none, whereas stages pass
// a check against the store.
void ShowSuccess(ToastType type, const std::string& icon, const std::string& message,
                 const Callback<bool()>& isOutdated = {}) {
    const DictionaryRef args{{"title", LocalizedString("Success!")}, {"message", message}};
    if (!icon.empty())
        args.Add("toast_icon", icon);
    PelloryToastManager::Instance().Enqueue(type, args, isOutdated);
}

/// Whether the stage instance has already ended or was deleted, for example because the player has collected its
/// rewards before the toast was shown.
bool IsCollected(int64_t stageInstanceId) {
    const Ref<StoryQuestStageInstance> stageInstance =
        StoryQuestStore::Instance().storyQuestStageInstances.Get(stageInstanceId);
    return !stageInstance || StoryQuestStageInstanceExtension::IsEnded(*stageInstance);
}

} // namespace

void StoryQuestToastProducer::StartProducing() {
    InitializeProducedIds();
    StoryQuestStore& store = StoryQuestStore::Instance();
    observations.ObserveDiff(store.storyQuestInstances,
                             {this, &StoryQuestToastProducer::ProduceToastForStoryQuestInstance});

    // The same callback serves both sources and is also what `RemoveObservation` receives below,
    // so the removal names exactly what `ObserveTaskRequirements` was given.
    const ObserverCallback<> checkStages{this, &StoryQuestToastProducer::ProduceToastForStoryQuestStageInstance};
    observations.Observe(store.storyQuestStageInstanceProgressions, checkStages);
    // Goes through the stages in the tables, not the stage instances, so that a stage which begins
    // later needs no further registration.
    for (const auto& [id, stage] : TechTreeStore::Tables().storyQuestStages) {
        if (const Ref<StoryQuestTaskStage> taskStage = stage.As<StoryQuestTaskStage>())
            StoryQuestTaskStageExtension::ObserveTaskRequirements(*taskStage, checkStages);
    }
    // Clearing `observations` runs this function.
    const auto stopObservingRequirements = [checkStages] { PrerequisiteService::RemoveObservation(checkStages); };
    observations.Add(stopObservingRequirements);
}

void StoryQuestToastProducer::InitializeProducedIds() {
    // Quests and stages that are already done now get no toast, so they count as if their toasts had been shown.
    for (const auto& [id, instance] : StoryQuestStore::Instance().storyQuestInstances) {
        if (StoryQuestInstanceExtension::IsCompleted(*instance))
            producedStoryQuestInstanceIds.Add(id);
    }
    // Stages of other types are recorded too. That has no effect, since the scan skips everything
    // that isn't a task stage.
    for (const auto& [id, stageInstance] : StoryQuestStore::Instance().storyQuestStageInstances) {
        if (StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance))
            producedStoryQuestStageInstanceIds.Add(id);
    }
}

void StoryQuestToastProducer::ProduceToastForStoryQuestInstance(
    const Dictionary<int64_t, Ref<StoryQuestInstance>>& previousInstances) {
    using Instances = StoryQuestInstanceExtension;
    for (const auto& [id, previous] : previousInstances) {
        const Ref<StoryQuestInstance> current = StoryQuestStore::Instance().storyQuestInstances.Get(id);
        // Both states must exist. An instance that is new in the store or has been removed from it
        // is not a transition from incomplete to completed, so it gets no toast.
        const bool hasJustCompleted =
            previous && current && !Instances::IsCompleted(*previous) && Instances::IsCompleted(*current);
        if (!hasJustCompleted)
            continue;
        const Ref<StoryQuest> quest = Instances::GetStoryQuest(*current);
        const Ref<StoryQuestTaskStage> stage = TaskStageOf(Instances::GetStageInstance(*current));
        // `Add` must stay last in this condition: it records the id and tells whether it was new.
        // If it came first, an instance whose quest or task stage can't be found would be marked
        // as shown without a toast.
        if (quest && stage && producedStoryQuestInstanceIds.Add(id))
            ShowSuccess(ToastType::StoryQuestComplete, StoryQuestUtils::GetQuestGiverImageAddress(*quest, stage),
                        Format(LocalizedString("{0} complete"), quest->title));
    }
}

void StoryQuestToastProducer::ProduceToastForStoryQuestStageInstance() {
    for (const auto& [id, stageInstance] : StoryQuestStore::Instance().storyQuestStageInstances) {
        const Ref<StoryQuestTaskStage> stage = TaskStageOf(stageInstance);
        if (!stage || producedStoryQuestStageInstanceIds.Contains(id) ||
            !StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance))
            continue;
        producedStoryQuestStageInstanceIds.Add(id);
        // Captures only the id, so that the check looks up the state in the store when it is
        // called, not the state at the time of queueing.
        const auto isOutdated = [id] { return IsCollected(id); };
        ShowSuccess(ToastType::StoryQuestStageReadyToComplete,
                    stage->style.Get("quest_giver_image_address").AsOrDefault<std::string>(),
                    Format(LocalizedString("{0} is ready to collect!"), stage->title), isOutdated);
    }
}

} // namespace Pellory
