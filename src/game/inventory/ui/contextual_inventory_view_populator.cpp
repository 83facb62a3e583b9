#include "game/inventory/ui/contextual_inventory_view_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/utility/string_extension.h"
#include "game/common/player_facing_errors.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/config_store.h"
#include "game/heroes/model/hero_api.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/ui/buy_multiple_item_view_populator.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/inventory/ui/use_multiple_item_view_populator.h"
#include "game/research/records/user_requirement.h"
#include "game/research/ui/ui_requirement_service.h"
#include "game/store/model/video/rewarded_video_service.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

bool GrantsResourceOrEnergy(const InventoryItemDatum& entry) {
    return InventoryItemDatumExtension::IsResourceToken(entry) || InventoryItemDatumExtension::IsEnergyToken(entry);
}

TimerModelAssetInfo AssetInfoOf(const AbstractTimerTracker& timer) {
    return TimerTrackerExtension::GetModelAssetInfo(timer).value_or(TimerModelAssetInfo());
}

DictionaryRef RewardedVideoRow(const LocalizedString& nameFormat) {
    const std::string duration = LocalizationUtility::FormatFullTimeSpan(RewardedVideoService::GetSpeedupTimeSpan());
    return {{"rewarded_video_name", Format(nameFormat, StringExtension::ToTitleCase(duration))},
            {"can_skip_ads", RewardedVideoService::SkipAdsAllowed()}};
}

/// Creates the cell of an item. It has a button to use the item if the player owns any, and otherwise a button to buy
/// it.
DictionaryRef ItemRow(const InventoryItemDatum& entry) {
    const bool isOwned = entry.amount >= 1;
    const DictionaryRef row =
        InventoryWidgetDataFactory::PopulateInventoryItemWidgetData(entry, /*canBuy=*/!isOwned, /*canUse=*/isOwned);
    row["data_identifier"] = Format("{0}:{1}", static_cast<int>(entry.rewardType), entry.rewardId);
    return row;
}

/// Returns the action that finishes the timer with points. The result is unset if this view can't finish this type of
/// timer. The rewards of a research fly out of `rewardOrigin`.
Completion<> FinishingAction(const AbstractTimerTracker& timer, const Handle<SceneNode>& rewardOrigin) {
    const int id = static_cast<int>(timer.Id());
    switch (timer.GetTimerType()) {
    case TimerType::HERO_HEALING:
        return
            [id] { HeroAPI::SpeedupHeroHeal(id, /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/false); };
    case TimerType::RESEARCH:
        return [id, rewardOrigin] { UIRequirementService::CompleteResearchWithPoints(id, rewardOrigin); };
    case TimerType::CONSTRUCTION: return [id] { UIHomeService::ConstructionSpeedup(id); };
    default: return {};
    }
}

} // namespace

ContextualInventoryViewPopulator::ContextualInventoryViewPopulator() {
    confirmationContinueButtonText = "Buy & Use";
    buyCompletionText = "You purchased and used {0} x {1}";
}

ContextualInventoryViewPopulator::~ContextualInventoryViewPopulator() = default;

ListRef ContextualInventoryViewPopulator::PopulateSetupArgs(const DataSource& dataSource, const Ref<Object>& context,
                                                            const Handle<SceneNode>& requestingButtonTransform,
                                                            bool needsCertainAmount) {
    return {dataSource, context, requestingButtonTransform, needsCertainAmount};
}

void ContextualInventoryViewPopulator::Describe(Fields<ContextualInventoryViewPopulator>& fields) {
    using Self = ContextualInventoryViewPopulator;
    fields.Inherit<ItemListViewPopulator>()
        .Add("timerTypeTaskNames", &Self::timerTypeTaskNames)
        .Add("rewardedVideoDisplaySetting", &Self::rewardedVideoDisplaySetting)
        .Add("rewardedVideoSpeedupFormat", &Self::rewardedVideoSpeedupFormat)
        .Add("speedupOverspendConfirmationTitle", &Self::speedupOverspendConfirmationTitle)
        .Add("speedupOverspendConfirmationMessage", &Self::speedupOverspendConfirmationMessage)
        .Add("speedupOverspendConfirmationContinueButtonText", &Self::speedupOverspendConfirmationContinueButtonText)
        .Add("speedupOverspendConfirmationCancelButtonText", &Self::speedupOverspendConfirmationCancelButtonText);
}

void ContextualInventoryViewPopulator::RuntimeInitialize() {
    ItemListViewPopulator::RuntimeInitialize();
    AddCallback("on_speedup_with_rewarded_video", &ContextualInventoryViewPopulator::OnSpeedupWithRewardedVideo);
    AddCallback("on_speedup", &ContextualInventoryViewPopulator::OnSpeedup);
}

void ContextualInventoryViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, listEntries, context, requestingButtonTransform, Optional(needsCertainAmount));
}

void ContextualInventoryViewPopulator::StartRuntimePopulating() {
    // The view offers the items that speed up `Timer()`, or those that grant this reward.
    const Ref<Reward> wantedReward = WantedReward();
    widgetData["tutorial_ui_trigger_name"] =
        wantedReward ? Format("ContextualInventory-{0}-{1}", EnumName(wantedReward->rewardType), wantedReward->rewardId)
                     : "ContextualInventory";
    widgetData["title_text"] = LocalizedString(Timer() ? "Speedup" : "Storage").ToString();
    PopulateTimer();
    PopulateWantedReward();
    CallNowAndOnChange(&ContextualInventoryViewPopulator::RefreshItems, ItemStore::Instance().userItems);
}

Ref<AbstractTimerTracker> ContextualInventoryViewPopulator::Timer() const {
    return context.As<AbstractTimerTracker>();
}

Ref<Reward> ContextualInventoryViewPopulator::WantedReward() const {
    return context.As<Reward>();
}

bool ContextualInventoryViewPopulator::CanStillUseItems() const {
    return !Timer() || Timer()->IsOngoing();
}

void ContextualInventoryViewPopulator::PopulateTimer() {
    const Ref<AbstractTimerTracker> timer = Timer();
    widgetData["has_timer_context"] = timer != nullptr;
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(timer, callbacks);
    if (!timer) {
        widgetData["can_instant_finish"] = false;
        widgetData["timer_task_text"] = "";
        return;
    }
    const TimerType type = timer->GetTimerType();
    widgetData["navigation_link_params"] =
        DictionaryRef{{"timer_type", EnumName(type)}, {"timer_id", std::to_string(timer->Id())}};
    // Only timers that the player completes by a tap get the button that finishes them at once, for points.
    widgetData["can_instant_finish"] =
        ConfigStore::Config().manualCompletionTimerTypes.Contains(static_cast<int>(type));
    const std::string nameOfTimedThing = AssetInfoOf(*timer).name;
    widgetData["timer_task_text"] = timerTypeTaskNames.Get(type).ToString() + " " + nameOfTimedThing;

    TimerObservations::ObserveState(observations, *timer,
                                    {this, &ContextualInventoryViewPopulator::OnTimerStateChanged}, /*immediate=*/true);
}

void ContextualInventoryViewPopulator::PopulateWantedReward() {
    const Ref<Reward> wantedReward = WantedReward();
    widgetData["has_cost_context"] = wantedReward != nullptr;
    // The view compares the wanted amount, its "cost", with what the player owns. If the player needs no certain
    // amount, it compares the amount up to which the energy refills instead, and shows no comparison for a resource.
    const bool isResource = wantedReward && wantedReward->rewardType == RewardType::RESOURCE;
    widgetData["is_cost_compared"] = wantedReward && (needsCertainAmount || !isResource);
    if (!wantedReward)
        return;
    widgetData["cost_icon_address"] =
        ICloneableRewardInfoExtensions::GetDetail(*wantedReward).value_or(Reward::Detail()).assetName;
    const ObservationSource ownedAmount = RewardService::AmountOf(wantedReward->rewardType, wantedReward->rewardId);
    CallNowAndOnChange(&ContextualInventoryViewPopulator::PopulateOwnedAmount, ownedAmount);
}

void ContextualInventoryViewPopulator::RefreshItems() {
    const CellList rows;
    if (Timer() && UIRewardedVideoService::CanSpeedupWithRewardedVideo(*Timer()))
        rows.Add("rewarded_video_speedup", RewardedVideoRow(rewardedVideoSpeedupFormat));
    std::vector<Entry> entries = listEntries();
    Sort(entries);
    for (const Entry& entry : entries) {
        if (entry.amount >= 1 || entry.pointsCost)
            rows.Add(ItemRow(entry));
    }
    widgetData["inventory_item_list"] = rows;
    // The base class takes the names of tabs from these rows. This view has no tabs, so they are never used.
    UpdateTabData(rows);
    SetDirty();
}

void ContextualInventoryViewPopulator::OnTimerStateChanged(TimerState state) {
    if (state != TimerState::STATE_FINISHED && state != TimerState::STATE_CLEANED)
        return RefreshItems();
    // Stops observing the timer, so that the view doesn't react twice. The tracker of a finished timer soon changes to
    // `STATE_CLEANED`, perhaps while the view is still closing.
    observations.Clear();
    if (const std::string sound = AssetInfoOf(*Timer()).timerCompleteAudioString; !sound.empty())
        AudioController::Play(sound);
    DismissView();
}

void ContextualInventoryViewPopulator::PopulateOwnedAmount() {
    const int64_t required = WantedReward()->amount;
    const int64_t owned = ICloneableRewardInfoExtensions::GetOwnedAmount(*WantedReward());
    widgetData["cost_progress"] = Clamp01(CommonWidgetDataFactory::Progress(owned, required));
    widgetData["cost_progress_text"] =
        LocalizationUtility::FormatDecimal(owned) + " / " + LocalizationUtility::FormatDecimal(required);
}

void ContextualInventoryViewPopulator::OnUseInventoryItem(const Entry& entry) {
    const auto use = [this, entry] {
        InventoryItemDatumExtension::Consume(entry, /*amount=*/1, context,
                                             {this, &ContextualInventoryViewPopulator::OnUsed});
    };
    ConfirmOverspend(entry, /*amount=*/1, {this, use});
}

void ContextualInventoryViewPopulator::OnUseInventoryItemMulti(const Entry& entry) {
    using Picker = UseMultipleItemViewPopulator;
    const Picker::Confirmation confirm{this, &ContextualInventoryViewPopulator::ConfirmOverspend};
    const InventoryItemDatumExtension::UseCallback onUsed{this, &ContextualInventoryViewPopulator::OnUsed};
    // The amount that the player needs, for example to pay a price. The popup then suggests how many items to use.
    const Ref<Reward> cost = needsCertainAmount ? WantedReward() : nullptr;
    ListRef args;
    if (Timer() && InventoryItemDatumExtension::IsSpeedupToken(entry))
        args = Picker::SetupArgsFromSpeedupToken(entry, Timer(), confirm, onUsed);
    else if (cost && GrantsResourceOrEnergy(entry))
        args = Picker::SetupArgsFromCost(entry, *cost, confirm, onUsed);
    else
        args = Picker::SetupArgs(entry, /*targetValue=*/std::nullopt, confirm, onUsed);
    ViewManager::Instance().PresentView(itemSelectionView, args);
}

void ContextualInventoryViewPopulator::OnBuyInventoryItem(const Entry& entry) {
    // The items are used right after the purchase. An item of which the player can only own one is still bought singly.
    const bool canUseSeveral = entry.canUseMulti && entry.cap != 1;
    if (!canUseSeveral)
        return BuyOneWithConfirmation(entry);
    using Picker = BuyMultipleItemViewPopulator;
    const InventoryItemDatumExtension::PurchaseCallback onPurchased{this,
                                                                    &ContextualInventoryViewPopulator::OnPurchased};
    // This isn't the price of the item, but what the player needs, for example to pay for a research. The popup then
    // suggests how many items to buy.
    const Ref<Reward> cost = needsCertainAmount ? WantedReward() : nullptr;
    ListRef args;
    if (Timer() && InventoryItemDatumExtension::IsSpeedupToken(entry))
        args = Picker::SetupArgsFromSpeedupToken(entry, Timer(), onPurchased);
    else if (cost && GrantsResourceOrEnergy(entry))
        args = Picker::SetupArgsFromCost(entry, *cost, onPurchased);
    else
        args = Picker::SetupArgs(entry, /*maximumAmount=*/std::nullopt, onPurchased);
    ViewManager::Instance().PresentView(buyItemSelectionView, args);
}

void ContextualInventoryViewPopulator::OnPurchased(const Entry& entry, int amount) {
    const auto onUsed = [this](const Entry& used, int64_t usedAmount, const Value& answer) {
        HandleSpeedupAnswer(used, answer);
        AnnounceAndRefresh(ToastType::ItemConsumptionConfirmation, buyCompletionText, used, usedAmount);
    };
    InventoryItemDatumExtension::Consume(entry, amount, context, {this, onUsed});
}

void ContextualInventoryViewPopulator::OnUsed(const Entry& entry, int64_t amount, const Value& answer) {
    HandleSpeedupAnswer(entry, answer);
    AnnounceAndRefresh(ToastType::ItemConsumptionConfirmation, useCompletionText, entry, amount);
}

void ContextualInventoryViewPopulator::HandleSpeedupAnswer(const Entry& entry, const Value& answer) const {
    const auto packet = answer.AsOrDefault<Ref<ResearchResponsePacket>>();
    if (packet && InventoryItemDatumExtension::IsSpeedupToken(entry))
        UIRequirementService::HandleResearchResponsePacket(*packet, requestingButtonTransform);
}

void ContextualInventoryViewPopulator::ConfirmOverspend(const Entry& entry, int64_t amount,
                                                        const Completion<>& goAhead) {
    const float remainingSeconds = Timer() ? Timer()->GetTimeRemainingFloat() : 0;
    if (remainingSeconds <= 0 || !InventoryItemDatumExtension::IsSpeedupToken(entry))
        return goAhead();
    const float excessSeconds = entry.value.value_or(0) * static_cast<float>(amount) - remainingSeconds;
    const GameConfig& config = ConfigStore::Config();
    const bool isExcessSmall = excessSeconds <= static_cast<float>(config.speedupOverspendWarningSeconds) ||
                               excessSeconds / remainingSeconds <= config.speedupOverspendWarningRatio;
    if (isExcessSmall)
        return goAhead();
    const std::string question = speedupOverspendConfirmationTitle;
    const std::string explanation =
        Format(speedupOverspendConfirmationMessage, LocalizationUtility::FormatAbbreviatedTimeSpan(excessSeconds));
    // The question is the text below the picture. The extra message can contain tags such as `<b>`.
    ConfirmationPopupController::Instance().Show(
        /*title=*/"", /*message=*/"", goAhead, speedupOverspendConfirmationContinueButtonText,
        speedupOverspendConfirmationCancelButtonText,
        {.extraMessage = explanation,
         .imageAsset = entry.iconAddress,
         .type = ConfirmationPopupType::WithImage,
         // The popup asks for this text every second. It closes when there is none, for example because the timer has
         // ended.
         .getImageDescription = TextWhileItemsAreUsable(question)});
}

void ContextualInventoryViewPopulator::OnSpeedupWithRewardedVideo() {
    if (Timer())
        UIRewardedVideoService::SpeedupWithRewardedVideo(*Timer(), rewardedVideoDisplaySetting, *GetViewController(),
                                                         requestingButtonTransform);
}

void ContextualInventoryViewPopulator::OnSpeedup() {
    const Ref<AbstractTimerTracker> timer = Timer();
    const Completion<> finish = timer ? FinishingAction(*timer, requestingButtonTransform) : Completion<>();
    if (finish)
        UIInventoryService::ConfirmSpeedup(timer, finish);
}

const Registration contextualInventoryViewPopulator([](TypeRegistry& types) {
    types.Add<ContextualInventoryViewPopulator>();
});

} // namespace Pellory
