#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/ui/quests/abstract_story_quest_stage_populator.h"
#include "game/story/ui/quests/story_quest_display_setting.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "runtime/fields.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The base of the views that show a task stage.
class BaseStoryQuestTaskStagePopulator : public AbstractStoryQuestStagePopulator {
protected:
    void RuntimeSetup(const ListRef& args) override;
    void PopulateUnstartedQuest() override;
    void PopulateStartedQuest() override;
    void PopulateCurrentStage() override {}

    /// Returns false and logs an error if the current stage isn't a task stage.
    bool HasTaskStage() const;
    void PopulateQuestInstance();
    bool IsStageDone() const;
};

/// Shows the deadline, the rewards and the tasks of a stage. The tasks are grouped.
class StoryQuestTaskStagePopulator final : public BaseStoryQuestTaskStagePopulator {
public:
    static void Describe(Fields<StoryQuestTaskStagePopulator>& fields);

private:
    void RuntimeInitialize() override;
    void PopulateCurrentStage() override;

    void AddTimer();
    void AddRewards();
    void AddTasks();

    ViewLayerPair taskDetailViewLayerPair;
    ViewLayerPair questLogViewLayerPair;
    ViewLayerPair questRewardViewLayerPair;
    ListRef detailCells;
};

/// Shows a stage in which the player has to buy something in the shop.
class StoreQuestTaskStagePopulator final : public BaseStoryQuestTaskStagePopulator {
public:
    static void Describe(Fields<StoreQuestTaskStagePopulator>& fields);

private:
    void RuntimeInitialize() override;
    void PopulateCurrentStage() override;
    void OnTaskAction();

    ViewLayerPair storeViewLayerPair;
};

using Populator = StoryQuestWidgetDataPopulator;

ListRef RewardCells(const StoryQuestStage& stage) {
    return RewardDetailWidgetDataFactory::PopulateRewardDescriptions(
        /*dataList=*/{}, stage.rewards, /*shouldRemoveHiddenRewards=*/true, /*useSubCellIdentifiers=*/true);
}

/// Whether the player is being guided to a target. During this time, the tasks have no links to their unmet
/// requirements.
bool IsGuided() {
    const NavigationController* guide = NavigationController::TryInstance();
    return guide && guide->NavigationTarget() && !guide->NavigationTarget()->name.empty();
}

/// Returns the timer for the deadline of a quest instance or a stage instance, or null if it has no deadline.
template <class Extension, class Instance>
Ref<AbstractTimerTracker> DeadlineTimerOf(const Instance& instance) {
    return Extension::IsEndless(instance) ? nullptr : Extension::GetTimerTracker(instance);
}

} // namespace

void BaseStoryQuestTaskStagePopulator::RuntimeSetup(const ListRef& args) {
    AbstractStoryQuestStagePopulator::RuntimeSetup(args);
    supportedStageTypes = {StoryQuestStage::StageType::TASK};
}

void BaseStoryQuestTaskStagePopulator::PopulateUnstartedQuest() {
    Populator::PopulateUnstartedStoryQuest(widgetData, quest);
    widgetData["has_duration"] = quest->duration.has_value();
    // The text also contains the smaller units, as in "1d 2h 3m 4s".
    widgetData["duration_text"] =
        quest->duration
            ? Value(LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(*quest->duration, /*shorten=*/false))
            : Value();
    widgetData["can_start_quest"] = StoryQuestExtension::CanStart(*quest);
    PopulateCurrentStage();
    SetDirty();
}

void BaseStoryQuestTaskStagePopulator::PopulateStartedQuest() {
    if (!questInstance) {
        Logging::LogError("Trying to display a quest instance when we have none");
        return;
    }
    PopulateQuestInstance();
    // The view shows the duration only before the start. After that, a timer can show the deadline.
    widgetData["has_duration"] = false;
    widgetData["duration_text"] = nullptr;
    widgetData["can_start_quest"] = false;
    SetDirty();
}

bool BaseStoryQuestTaskStagePopulator::HasTaskStage() const {
    if (stage.As<StoryQuestTaskStage>())
        return true;
    Logging::LogError("Trying to display a task stage when we have none");
    return false;
}

void BaseStoryQuestTaskStagePopulator::PopulateQuestInstance() {
    Populator::PopulateStoryQuestInstance(widgetData, questInstance);
    // If the quest bar on the HUD contains this quest, it switches to it.
    StoryQuestStore::Instance().lastViewedStoryQuestId.SetVal(questInstance->questId);
    SetDirty();
}

bool BaseStoryQuestTaskStagePopulator::IsStageDone() const {
    return stageInstance && (StoryQuestStageInstanceExtension::IsCompleted(*stageInstance) ||
                             StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance));
}

void StoryQuestTaskStagePopulator::RuntimeInitialize() {
    BaseStoryQuestTaskStagePopulator::RuntimeInitialize();
    AddCallback("on_task_detail", [this](const ListRef& args) {
        const Value task = args.Get(0);
        ViewManager::Instance().PresentView(taskDetailViewLayerPair, ListRef{task});
    });
    AddCallback("on_story_log",
                [this] { ViewManager::Instance().PresentView(questLogViewLayerPair, ListRef{questInstance}); });
    AddCallback("on_all_rewards", [this] {
        ViewManager::Instance().PresentView(questRewardViewLayerPair, ListRef{quest, questInstance});
    });
    AddCallback("on_deep_link", &Populator::OnDeepLink);
    widgetData["detail_list"] = detailCells;
}

void StoryQuestTaskStagePopulator::PopulateCurrentStage() {
    if (!HasTaskStage())
        return;
    if (questInstance)
        PopulateQuestInstance();
    widgetData["is_crisis"] =
        questInstance && StoryQuestInstanceExtension::GetCurrentStageUIView(*questInstance) == UIView::CRISIS;
    const bool isDone = IsStageDone();
    const bool isFailed = stageInstance && StoryQuestStageInstanceExtension::IsFailed(*stageInstance);
    detailCells.Clear();
    detailCells.Add(DictionaryRef{{"cell_identifier", "top"},
                                  {"is_under_way", stageInstance != nullptr},
                                  {"is_completed", isDone},
                                  {"is_failed", isFailed}});
    AddTimer();
    if (!isDone && !isFailed)
        detailCells.Add(DictionaryRef{{"cell_identifier", "dialogue"},
                                      {"quest_giver_name_text", quest->style.Get("quest_giver_name_text")},
                                      {"stage_description_text", stage->description}});
    AddRewards();
    AddTasks();
}

void StoryQuestTaskStagePopulator::AddTimer() {
    if (!questInstance || !stageInstance)
        return;
    const auto questTimer = DeadlineTimerOf<StoryQuestInstanceExtension>(*questInstance);
    const auto stageTimer = DeadlineTimerOf<StoryQuestStageInstanceExtension>(*stageInstance);
    const bool questEndsFirst =
        !stageTimer || (questTimer && questTimer->GetTimeRemaining() < stageTimer->GetTimeRemaining());
    const auto& firstToEnd = questEndsFirst ? questTimer : stageTimer;
    if (firstToEnd && firstToEnd->IsOngoing())
        detailCells.Add(DictionaryRef{{"cell_identifier", "timer"},
                                      {"timer", TimerWidgetPopulator::PopulateWidgetData(firstToEnd)}});
}

void StoryQuestTaskStagePopulator::AddRewards() {
    if (stage->rewards.empty())
        return;
    detailCells.Add(
        DictionaryRef{{"cell_identifier", "rewards_title"}, {"stage_title_text", LocalizedString("Rewards")}});
    detailCells.Add(DictionaryRef{{"cell_identifier", "rewards_scroll"}, {"reward_list", RewardCells(*stage)}});
    // Adds some space below the rewards.
    detailCells.Add(DictionaryRef{{"cell_identifier", "bottom"}});
}

void StoryQuestTaskStagePopulator::AddTasks() {
    detailCells.Add(DictionaryRef{{"cell_identifier", "title"}, {"stage_title_text", stage->title}});
    Populator::PopulateTaskGroups(detailCells, *stage.Cast<StoryQuestTaskStage>(), stageInstance, *displaySetting,
                                  /*showDeepLinks=*/!IsGuided());
    detailCells.Add(DictionaryRef{{"cell_identifier", "bottom"}});
}

void StoryQuestTaskStagePopulator::Describe(Fields<StoryQuestTaskStagePopulator>& fields) {
    using Self = StoryQuestTaskStagePopulator;
    fields.Inherit<AbstractStoryQuestStagePopulator>()
        .Add("taskDetailView", &Self::taskDetailViewLayerPair)
        .Add("questLogView", &Self::questLogViewLayerPair)
        .Add("questRewardView", &Self::questRewardViewLayerPair);
}

void StoreQuestTaskStagePopulator::RuntimeInitialize() {
    BaseStoryQuestTaskStagePopulator::RuntimeInitialize();
    AddCallback("on_task_action", [this] { OnTaskAction(); });
    AddCallback("on_deep_link", &Populator::OnDeepLink);
}

// The "store" is the shop, where the player must buy something to complete this stage.
void StoreQuestTaskStagePopulator::PopulateCurrentStage() {
    if (!HasTaskStage())
        return;
    if (questInstance)
        PopulateQuestInstance();
    widgetData["is_completed"] = IsStageDone();
    widgetData["reward_list"] = RewardCells(*stage);
}

void StoreQuestTaskStagePopulator::OnTaskAction() {
    // Opens the shop, if possible at a product for players who want reward points.
    const Ref<Reward> desiredReward = StoreService::GetPelloryRewardPointsReward(/*amount=*/1);
    const Ref<AppStoreProductDetails> product =
        StoreService::SuggestAvailableProductBasedOnDesiredReward(*desiredReward);
    ViewManager::Instance().ReplaceView(storeViewLayerPair,
                                        ListRef{/*tabIndex=*/0, product ? Value(product->productId) : Value()});
    // Closes this view even if the shop has opened on another layer.
    DismissView();
}

void StoreQuestTaskStagePopulator::Describe(Fields<StoreQuestTaskStagePopulator>& fields) {
    fields.Inherit<AbstractStoryQuestStagePopulator>().Add("storeView",
                                                           &StoreQuestTaskStagePopulator::storeViewLayerPair);
}

const Registration storyQuestTaskStagePopulators([](TypeRegistry& types) {
    types.Add<StoryQuestTaskStagePopulator>().Add<StoreQuestTaskStagePopulator>();
});

} // namespace Pellory
