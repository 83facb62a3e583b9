#include "game/events/ui/crisis/crisis_quest_hud_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "game/story/ui/quests/story_quest_service.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Utils = StoryQuestListPopulatorUtils;

/// Returns the first running crisis quest whose current stage isn't completed yet, or null.
Ref<StoryQuestInstance> FindCrisis() {
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances({UIView::CRISIS})) {
        const Ref<StoryQuestStageInstance> stageInstance = StoryQuestInstanceExtension::GetStageInstance(*instance);
        if (stageInstance && !StoryQuestInstanceExtension::IsEnded(*instance) &&
            !StoryQuestStageInstanceExtension::IsCompleted(*stageInstance))
            return instance;
    }
    return nullptr;
}

void ShowQuestDetails(const Ref<StoryQuestInstance>& instance) {
    if (instance && !StoryQuestInstanceExtension::IsEnded(*instance))
        UIStoryQuestService::PresentStoryQuest(StoryQuestInstanceExtension::GetStoryQuest(*instance), instance);
}

} // namespace

void CrisisQuestHudPopulator::RuntimeInitialize() {
    AddCallback("on_show_crisis_quest", [this] { ShowQuestDetails(crisisQuestInstance); });
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
}

void CrisisQuestHudPopulator::StartRuntimePopulating() {
    using Self = CrisisQuestHudPopulator;
    // Quests may start at a new level of the Living Room. The code calls this room the town hall or the research
    // building.
    observations.Observe(AttributeService::ValueOf(PelloryAttributeGroups::TOWNHALL_LEVEL),
                         {this, &Self::OnResearchBuildingUpgrade});
    const StoryQuestService::QuestStartedObserver onStarted{this, &Self::OnCrisisQuestStarted};
    StoryQuestService::ObserveQuestStarted(UIView::CRISIS, onStarted);
    observations.Add([onStarted] { StoryQuestService::RemoveObservationQuestStarted(UIView::CRISIS, onStarted); });

    Utils::ObserveStoryQuestData(observations, {this, &Self::OnStoryQuestDataUpdate});
    observations.Observe(UnfoldingStore::Instance().userUnfoldings, {this, &Self::PopulateHUDVisibility});
    OnStoryQuestDataUpdate();
    // If the HUD was hidden before the quest's view could open, this tries again.
    if (isWaitingToShowQuest)
        ShowStoryQuest();
}

void CrisisQuestHudPopulator::StopRuntimePopulating() {
    timerObservation.Clear();
    blockObservation.Clear();
}

void CrisisQuestHudPopulator::OnStoryQuestDataUpdate() {
    // Replaces the observers of the prerequisites, because the quests may have changed, and each has its own
    // prerequisites.
    Utils::ObserveStoryQuestRequirements({this, &CrisisQuestHudPopulator::OnStoryQuestDataUpdate});
    timerObservation.Clear();
    crisisQuestInstance = FindCrisis();
    if (crisisQuestInstance)
        PopulateView();
    PopulateHUDVisibility();
    if (crisisQuestInstance)
        ShowQuestIfStageIsReady();
}

void CrisisQuestHudPopulator::PopulateView() {
    const Ref<AbstractTimerTracker> tracker = StoryQuestInstanceExtension::GetTimerTracker(*crisisQuestInstance);
    if (tracker)
        TimerObservations::ObserveState(
            timerObservation, *tracker,
            IgnoringArguments<TimerState>(ObserverCallback<>{this, &CrisisQuestHudPopulator::OnStoryQuestDataUpdate}));
    const Ref<StoryQuest> quest = StoryQuestInstanceExtension::GetStoryQuest(*crisisQuestInstance);
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
    widgetData["has_timer"] = tracker != nullptr;
    // `FindCrisis` only returns quests with a stage instance.
    const Ref<StoryQuestStageInstance> stageInstance =
        StoryQuestInstanceExtension::GetStageInstance(*crisisQuestInstance);
    widgetData["is_ready_for_completion"] = StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance);
    widgetData["quest_hud_icon"] = quest ? quest->style.Get("hud_icon") : Value();
    widgetData["navigation_link_params"] = DictionaryRef{{"quest_instance_id", crisisQuestInstance->instanceId}};
}

void CrisisQuestHudPopulator::PopulateHUDVisibility() {
    widgetData["show_crisis_hud"] = crisisQuestInstance && UnfoldingService::IsUnfolded(UnfoldingStep::STORY_QUEST);
    SetDirty();
}

void CrisisQuestHudPopulator::ShowQuestIfStageIsReady() {
    // `GetCurrentStage` only needs the quest itself if there is no instance.
    const auto [stage, stageInstance] = StoryQuestUtils::GetCurrentStage(/*quest=*/nullptr, crisisQuestInstance);
    const bool isReady = stage && stageInstance && stage->stageType == StoryQuestStage::StageType::TASK &&
                         StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance);
    if (!isReady)
        return;
    const bool isFirstTime = completedPopupShownForStageIds.Add(stage->stageId);
    if (isFirstTime)
        ShowStoryQuest();
}

void CrisisQuestHudPopulator::OnCrisisQuestStarted(const Ref<StoryQuestInstance>& instance) {
    if (!instance)
        return;
    const bool isFirstTime = startedPopupShownForQuestIds.Add(instance->questId);
    if (isFirstTime)
        ShowQuestDetailsWhenNoViewsAreBlocking(instance);
}

void CrisisQuestHudPopulator::OnResearchBuildingUpgrade() {
    // Some quests may start by themselves at the new level. Waits until all other observers know the new level, too.
    const auto startNextFrame = []() -> Routine {
        co_await NextFrame();
        StoryQuestService::AutoStartUserStoryQuests();
    };
    StartRoutine(startNextFrame());
}

void CrisisQuestHudPopulator::ShowStoryQuest() {
    // The player may already have seen that the stage can be completed, for example because the quest's view was open
    // when the last task was done. Then the call below gets null, and opens nothing.
    const bool hasBeenSeen =
        crisisQuestInstance &&
        StoryQuestStore::Instance().viewedStoryQuestStageInstanceIds.Contains(crisisQuestInstance->stageInstanceId);
    ShowQuestDetailsWhenNoViewsAreBlocking(hasBeenSeen ? nullptr : crisisQuestInstance);
}

void CrisisQuestHudPopulator::ShowQuestDetailsWhenNoViewsAreBlocking(const Ref<StoryQuestInstance>& instance) {
    auto& isRevealing = RewardService::rewardRevealOngoing;
    auto& hasBlockingViews = ViewManager::Instance().hasBlockingViewsObservable;
    blockObservation.Clear();
    isWaitingToShowQuest = isRevealing.Val() || hasBlockingViews.Val();
    // `ShowStoryQuest` tries again when the reveal has ended or no view is blocking any more.
    if (isWaitingToShowQuest)
        blockObservation.Observe(isRevealing.Val() ? isRevealing : hasBlockingViews,
                                 {this, &CrisisQuestHudPopulator::ShowStoryQuest});
    else
        ShowQuestDetails(instance);
}

const Registration crisisQuestHudPopulator([](TypeRegistry& types) { types.Add<CrisisQuestHudPopulator>(); });

} // namespace Pellory
