/*
 * Fills the view of one crisis quest instance and lets the player collect the rewards of its
 * current stage. The id from the view's argument is the link between all steps: the quest,
 * instance and stage are looked up again from the store each time, so no record is kept between
 * calls. Updates of quest data and timer state changes both lead to `PopulateView`, which rewrites
 * the widget data. Collecting sends the id to the API, reveals the rewards in the answer, and
 * hands over a callback that presents a following stage and dismisses this view.
 */
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_display_setting.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "game/story/ui/quests/story_quest_stage_rewards.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// A view of a crisis quest, with the quest's own background picture. The argument is the id of the quest instance.
class CrisisQuestPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CrisisQuestPopulator>& fields);

private:
    void RuntimeSetup(const ListRef& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { timerObservation.Clear(); }

    void PopulateView();
    void OnCollect();
    void OnStoryQuestCompleted(const Ref<RewardCollectingPacket>& answer);

    // Set through the field registered in `Describe`. It must not be null when a task stage is
    // shown, because `PopulateView` dereferences it.
    Ref<StoryQuestDisplaySetting> crisisQuestDisplaySettings;
    // Stays -1 if `RuntimeSetup` doesn't get exactly one argument.
    int64_t instanceId = -1;
    // Kept apart from `observations`, so that `PopulateView` can replace the timer's observer
    // without dropping the observers of the quest data.
    ObservationSet timerObservation;
};

} // namespace

void CrisisQuestPopulator::Describe(Fields<CrisisQuestPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("displaySetting", &CrisisQuestPopulator::crisisQuestDisplaySettings);
}

void CrisisQuestPopulator::RuntimeSetup(const ListRef& args) {
    if (args.Count() == 1)
        instanceId = args[0].AsOr(-1);
    else
        Logging::LogError("CrisisQuestPopulator.RuntimeSetup: invalid arguments!");
    // Also runs after an invalid argument list: with two arguments, for example, it looks up -1.
    // An error here is only logged, and `PopulateView` copes with a missing instance by returning
    // early.
    if (!StoryQuestStore::Instance().storyQuestInstances.Contains(instanceId))
        Logging::LogError("CrisisQuestPopulator: quest not found, instance id {0}", instanceId);
}

void CrisisQuestPopulator::RuntimeInitialize() {
    AddCallback("on_collect", [this] { OnCollect(); });
    AddCallback("on_deep_link", &StoryQuestWidgetDataPopulator::OnDeepLink);
    // Gives the widget a timer entry from the start, since `PopulateView` may return before it
    // writes one.
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
}

void CrisisQuestPopulator::StartRuntimePopulating() {
    StoryQuestListPopulatorUtils::StartRuntimePopulating(observations, {this, &CrisisQuestPopulator::PopulateView});
}

void CrisisQuestPopulator::PopulateView() {
    const Ref<StoryQuestInstance> instance = StoryQuestStore::Instance().storyQuestInstances.Get(instanceId);
    const Ref<StoryQuest> quest = instance ? StoryQuestInstanceExtension::GetStoryQuest(*instance) : nullptr;
    const auto [stage, stageInstance] = StoryQuestUtils::GetCurrentStage(quest, instance);
    // Leaves the earlier widget data and timer observer as they are. Past this point `instance`
    // isn't null either, because `quest` is only looked up when there is an instance.
    if (!quest || !stage || !stageInstance)
        return;
    widgetData["crisis_quest_title"] = quest->title;
    widgetData["crisis_quest_description"] = quest->description;
    widgetData["crisis_quest_background"] = quest->style.Get("background_sprite");
    widgetData["is_ready_for_completion"] = StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance);

    const Ref<AbstractTimerTracker> tracker = StoryQuestInstanceExtension::GetTimerTracker(*instance);
    // This method runs again at each timer state change, so without clearing, every run would add
    // another observer.
    timerObservation.Clear();
    if (tracker)
        TimerObservations::ObserveState(
            timerObservation, *tracker,
            IgnoringArguments<TimerState>(ObserverCallback<>{this, &CrisisQuestPopulator::PopulateView}));
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);

    // Stays empty for a stage that isn't a task stage, which also replaces the tasks of an earlier
    // stage in the widget data.
    const ListRef tasks;
    if (const auto taskStage = stage.As<StoryQuestTaskStage>())
        StoryQuestWidgetDataPopulator::PopulateTaskGroups(tasks, *taskStage, stageInstance, *crisisQuestDisplaySettings,
                                                          /*showDeepLinks=*/false);
    widgetData["tasks_list"] = tasks;
    widgetData["rewards_list"] = RewardDetailWidgetDataFactory::PopulateRewards(/*dataList=*/{}, stage->rewards,
                                                                                {.useSubCellIdentifiers = true});
    SetDirty();
}

void CrisisQuestPopulator::OnCollect() {
    // Success leads to `OnStoryQuestCompleted`. On failure the view stays open and only the
    // player-facing callback is called.
    StoryQuestAPI::CompleteStoryQuestStage(instanceId, {this, &CrisisQuestPopulator::OnStoryQuestCompleted},
                                           GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void CrisisQuestPopulator::OnStoryQuestCompleted(const Ref<RewardCollectingPacket>& answer) {
    // The quest may have another stage. Shows it, unless it has tasks. The player can open tasks from the HUD.
    const auto closeAndContinue = [this] {
        // Looked up when the callback runs, not captured beforehand, because completing a stage
        // can change the instance and its current stage.
        const Ref<StoryQuestInstance> instance = StoryQuestStore::Instance().storyQuestInstances.Get(instanceId);
        const Ref<StoryQuest> quest = instance ? StoryQuestInstanceExtension::GetStoryQuest(*instance) : nullptr;
        UIStoryQuestService::PresentNonTaskStoryQuestStage(quest, instance,
                                                           StoryQuestUtils::GetCurrentStage(quest, instance).stage);
        DismissView();
    };
    StoryQuestStageRewards::Reveal(answer, RewardRevealType::REWARD_SUMMARY, /*burstOrigin=*/nullptr,
                                   {this, closeAndContinue});
}

const Registration crisisQuestPopulator([](TypeRegistry& types) { types.Add<CrisisQuestPopulator>(); });

} // namespace Pellory
