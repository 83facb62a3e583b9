/*
 * Connects the widgets of the gauntlet view with the manager's current model. Starting the view
 * subscribes the manager, keeps a reference to its model, and writes the widget data at once and
 * again whenever that model changes. The handlers defined here don't write widget data themselves:
 * they change the selection in the model, open another view, show a message or rewards, or ask the
 * server to complete a stage. The view stays with the model it started with until its next start.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/ui/gauntlet/gauntlet_quest_reactive_model_manager.h"
#include "game/heroes/ui/razeze_detail_populator.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "game/story/ui/quests/story_quest_stage_rewards.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/grid_widget_event_type.h"

namespace Pellory {
namespace {

/// The view of the current gauntlet. It shows the milestones, the days, and the tasks of the selected quest.
class GauntletQuestPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GauntletQuestPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    void UpdateView();

    void OnDayClicked(int number, bool isStarted);
    void OnTrialsGroupClicked(int index);
    void OnOpenStats();
    void OnCollectTask(const Ref<StoryQuestStageModel>& stage);
    void OnViewReward(const Ref<StoryQuestStageModel>& stage);

    /// The gauntlet that was current when the view last started.
    Ref<IGauntletQuestModel> model;
    ViewLayerPair heroDetailsPair;
    ViewLayerPair stageRewardsViewLayerPair;
    LocalizedString lockedDayErrorMessage{"Unlock these quests on day {0}!"};
};

using Gauntlets = GauntletQuestReactiveModelManager;

// Copies the references one by one, because a vector of `Ref<StoryQuestStageReward>` doesn't
// convert to a vector of `Ref<Reward>`. A stage without rewards gives an empty vector.
std::vector<Ref<Reward>> RewardsOf(const StoryQuestStageModel& stage) {
    return {stage.Rewards().begin(), stage.Rewards().end()};
}

} // namespace

void GauntletQuestPopulator::Describe(Fields<GauntletQuestPopulator>& fields) {
    using Self = GauntletQuestPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("heroDetailsView", &Self::heroDetailsPair)
        .Add("stageRewardsView", &Self::stageRewardsViewLayerPair)
        .Add("lockedDayErrorMessage", &Self::lockedDayErrorMessage);
}

void GauntletQuestPopulator::RuntimeInitialize() {
    using Self = GauntletQuestPopulator;
    // The parameters of a handler must match the argument list in the widget data. For example,
    // `StoryQuestModel` writes its index 2 as the list {2} in "tab_index", and
    // `OnTrialsGroupClicked` receives 2.
    AddCallback("on_day_clicked", &Self::OnDayClicked);
    AddCallback("on_trials_group_clicked", &Self::OnTrialsGroupClicked);
    AddCallback("on_open_stats", &Self::OnOpenStats);
    AddCallback("on_collect", &Self::OnCollectTask);
    AddCallback("on_view_reward", &Self::OnViewReward);
    AddCallback("on_quest_detail", &StoryQuestListPopulatorUtils::OnQuestDetail);
    AddCallback("on_deep_link", &StoryQuestWidgetDataPopulator::OnDeepLink);
}

void GauntletQuestPopulator::StartRuntimePopulating() {
    Gauntlets& gauntlets = Gauntlets::Instance();
    // Makes the manager observe the quests and ask the server for changes.
    gauntlets.Subscribe();
    model = gauntlets.Model();
    // Closes the view if there is no current gauntlet.
    if (!model)
        return DismissView();
    // The manager also announces the end when another gauntlet replaces this one, so the view
    // closes instead of switching models. The announcement comes before the manager drops its
    // model, and the view holds a reference of its own.
    observations.Observe(gauntlets.QuestEnded(), {this, &GauntletQuestPopulator::DismissView});
    CallNowAndOnChange(&GauntletQuestPopulator::UpdateView, *model);
}

void GauntletQuestPopulator::UpdateView() {
    model->ToWidgetData(widgetData);
}

void GauntletQuestPopulator::OnDayClicked(int number, bool isStarted) {
    // A click on locked day 3 shows the default text as "Unlock these quests on day 3!" and leaves
    // the selection alone.
    if (!isStarted)
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic,
                                                                 Format(lockedDayErrorMessage, number));
    model->SetDay(number);
    // The list may now belong to another day, so the scroll position from the previous one no
    // longer fits.
    EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_TOP);
}

void GauntletQuestPopulator::OnTrialsGroupClicked(int index) {
    model->SetTrialsGroup(index);
    EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_TOP);
}

void GauntletQuestPopulator::OnOpenStats() {
    ViewManager::Instance().PresentView(heroDetailsPair, RazezeDetailPopulator::BuildArgs(model->HeroId()));
}

void GauntletQuestPopulator::OnCollectTask(const Ref<StoryQuestStageModel>& stage) {
    // If the stage can't be completed now, the player only sees the rewards, and doesn't receive them.
    if (!stage->CanComplete()) {
        RewardService::RevealRewards(RewardsOf(*stage), RewardRevealType::REWARD_SUMMARY);
        return;
    }
    // Captures nothing, so it doesn't depend on the view, which may be gone when the answer
    // arrives.
    const auto onCollected = [](const Ref<RewardCollectingPacket>& answer) {
        StoryQuestStageRewards::Reveal(answer, RewardRevealType::REWARD_SUMMARY, /*burstOrigin=*/nullptr, /*next=*/{});
        // Subscribing again asks the server for the changes to the quests.
        Gauntlets::Instance().Subscribe();
    };
    // `QuestInstanceId` is 0 until the stage's first `Update`. `CanComplete` is false until then
    // too, so the check above keeps that 0 out of the request.
    StoryQuestAPI::CompleteStoryQuestStage(stage->QuestInstanceId(), onCollected, GetPlayerFacingFailureCallback(),
                                           /*retry=*/true);
}

void GauntletQuestPopulator::OnViewReward(const Ref<StoryQuestStageModel>& stage) {
    ViewManager::Instance().PresentView(stageRewardsViewLayerPair, RewardGridPopulator::BuildArgs(RewardsOf(*stage)));
}

const Registration gauntletQuestPopulator([](TypeRegistry& types) { types.Add<GauntletQuestPopulator>(); });

} // namespace Pellory
