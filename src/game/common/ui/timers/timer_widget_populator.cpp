/*
 * Turns a timer tracker into the widget data of a countdown, its progress bar and its buttons.
 * `PopulateWidgetData` packs the tracker and the callbacks under two keys, and
 * `OnBaseDictionaryChangeFromParent` unpacks them again in the widget's own populator. From then
 * on, state changes and ticks both end in `OnTimerTick`, which rewrites the flags, the text, the
 * progress and the button data. `OnTimerTick` and most of its helpers need a tracker, while
 * `UpdateDisplayState` also works without one. State observation lasts as long as the tracker is
 * set, but ticks are switched on and off separately.
 */
#include "game/common/ui/timers/timer_widget_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "game/inventory/model/inventory_item_datum.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_utility.h"
#include "game/inventory/ui/contextual_inventory_view_populator.h"
#include "game/store/model/video/rewarded_video_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/display/progress_widget.h"

#include <algorithm>

namespace Pellory {
namespace {

using enum TimerState;

constexpr const char* helpableColor = "#3C8DA0";
constexpr const char* actionableColor = "#419638";
constexpr const char* waitingColor = "#D63EC6";

} // namespace

DictionaryRef TimerWidgetPopulator::PopulateWidgetData(const Ref<AbstractTimerTracker>& tracker,
                                                       const Callbacks& callbacks) {
    return PopulateWidgetData(DictionaryRef(), tracker, callbacks);
}

DictionaryRef TimerWidgetPopulator::PopulateWidgetData(const DictionaryRef& data,
                                                       const Ref<AbstractTimerTracker>& tracker,
                                                       const Callbacks& callbacks) {
    // `const` only fixes the reference here. The dictionary behind it can still be filled, as can
    // the one behind `data`.
    const DictionaryRef callbacksByName;
    for (const auto& [name, callback] : callbacks)
        callbacksByName[name] = callback;
    data[POPULATOR_DATA_KEY] = tracker; // The populator of the timer's widget reads its tracker from this key.
    data[CALLBACKS_KEY] = callbacksByName;
    return data;
}

// Durations below one second, including 0, count as complete, which also avoids a division by
// zero. With 15 of 60 seconds remaining, the result is 1 - 0.25 = 0.75. With 70 of 60 remaining,
// it would be negative and is clamped to 0.
float TimerWidgetPopulator::GetProgress(float remainingSeconds, float durationSeconds) {
    return durationSeconds < 1 ? 1 : std::clamp(1 - remainingSeconds / durationSeconds, 0.0f, 1.0f);
}

void TimerWidgetPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    // Previews have their own sample data.
    if (useDesignerData)
        return;
    // This also runs if the result is null, so that the previous tracker is no longer observed.
    SetTracker(dictionary.Get(POPULATOR_DATA_KEY).AsOrDefault<Ref<AbstractTimerTracker>>());
    if (timerTracker)
        OnTimerTick();
    // Subclasses can react to the new tracker here. Without a tracker, this hides the countdown.
    OnTimerTrackerUpdate();
    SetCallbacks(dictionary.Get(CALLBACKS_KEY));
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void TimerWidgetPopulator::Describe(Fields<TimerWidgetPopulator>& fields) {
    using Self = TimerWidgetPopulator;
    // The quoted names are the ones that data uses, and they can differ from the field:
    // "completeText" fills `timerCompleteTextOverride`.
    fields.Inherit<ChildWidgetPopulator>()
        .Add("useTokenView", &Self::useTokenView)
        .Add("timerSettings", &Self::timerSettings)
        .Add("completeText", &Self::timerCompleteTextOverride)
        .Add("invertProgress", &Self::invertProgress);
}

// Unlike `SetTracker`, this starts ticks for a tracker that isn't ongoing, too. If its state is
// `STATE_FREE` or `STATE_FINISHED`, the first tick ends them again in `OnTimerTick`.
void TimerWidgetPopulator::StartRuntimePopulating() {
    SetTicking(timerTracker != nullptr);
}

void TimerWidgetPopulator::StopRuntimePopulating() {
    SetTicking(false);
}

// Setting a null tracker ends both the state observation and the ticks, so neither source keeps
// calling this populator.
void TimerWidgetPopulator::DropReferences() {
    SetTracker(nullptr);
    ChildWidgetPopulator::DropReferences();
}

void TimerWidgetPopulator::SetTracker(const Ref<AbstractTimerTracker>& tracker) {
    // Adding and removing both use a callback built from the same object and method, so removal
    // depends on equal callbacks matching, not on a stored instance.
    const ObserverCallback<TimerState> onStateChanged{this, &TimerWidgetPopulator::OnTimerState};
    // The old tracker must be released before the field is overwritten. Otherwise its state
    // changes would still reach `OnTimerState`, which would then read the new tracker. Setting the
    // same tracker again removes and re-adds the observation, so it isn't doubled.
    if (timerTracker)
        timerTracker->RemoveStateObservation(onStateChanged);
    timerTracker = tracker;
    // The field is already assigned at this point, because `OnTimerState` dereferences it without
    // a null check.
    if (timerTracker)
        timerTracker->ObserveState(onStateChanged);
    SetTicking(timerTracker && timerTracker->IsOngoing());
}

// Ignores the state it is given and reads everything from `timerTracker`.
void TimerWidgetPopulator::OnTimerState(TimerState) {
    // This must come before `OnTimerTick`, which stops the ticks in `STATE_FREE` and
    // `STATE_FINISHED`. In the reverse order, a free timer that still counts as ongoing would
    // start ticking again.
    SetTicking(timerTracker->IsOngoing());
    OnTimerTick();
    // Refreshes the widgets now, and not in the late update. Their node may be hidden until the timer starts, and a
    // hidden node gets no late update.
    RefreshModels();
}

// Runs on ticks, on state changes and when a new tracker arrives. `timerTracker` must not be null.
void TimerWidgetPopulator::OnTimerTick() {
    // `STATE_FREE` stands for a running timer that can be finished without paying. Its countdown stops, too.
    if (timerTracker->State() == STATE_FREE || timerTracker->State() == STATE_FINISHED)
        SetTicking(false);
    // Read once, so that the text and the progress bar describe the same moment.
    const float remaining = timerTracker->GetTimeRemainingFloat();
    UpdateDisplayState();
    UpdateTimeText(remaining);
    UpdateProgress(remaining);
    UpdateButtons();
}

// Can be called repeatedly with the same value: the observation is removed first in either case,
// so there is at most one. Without a controller, nothing happens.
void TimerWidgetPopulator::SetTicking(bool ticking) {
    TimerTrackingController* controller = TimerTrackingController::TryInstance();
    if (!controller)
        return;
    const ObserverCallback<> onTick{this, &TimerWidgetPopulator::OnTimerTick};
    controller->RemoveTickObservation(onTick);
    if (ticking)
        controller->ObserveTicks(onTick);
}

void TimerWidgetPopulator::SetCallbacks(const Value& callbacksByName) {
    callbacks.Clear();
    // With this callback, the player chooses an item to speed up the timer. `callbacksByName` can replace it.
    AddCallback("on_use_token", &TimerWidgetPopulator::OnUseToken);
    for (const auto& [name, value] : callbacksByName.AsOrDefault<DictionaryRef>()) {
        // Entries that don't hold a usable callback are skipped, so they can't displace the
        // default for "on_use_token".
        if (const auto callback = value.AsOrDefault<ViewCallback>())
            callbacks.Set(name, callback);
    }
}

// Without a tracker, the state counts as `STATE_UNSTARTED`. The checks on `state` below then fail
// before they reach `timerTracker`, so a new flag that uses the tracker needs such a check or its
// own null check.
void TimerWidgetPopulator::UpdateDisplayState() {
    const TimerState state = timerTracker ? timerTracker->State() : STATE_UNSTARTED;
    const bool isOngoing = timerTracker && timerTracker->IsOngoing();
    const bool mayOfferSpeedup = state == STATE_RUNNING || state == STATE_VIDEO_WATCHABLE;
    const bool canSpeedUp = mayOfferSpeedup && timerTracker->CanBeSpedUp();
    // The search for tokens goes through the whole item table, so it is skipped unless a speedup
    // is possible at all.
    const bool ownsToken = canSpeedUp && OwnsSpeedupToken();

    // A tracker in the state `STATE_CLEANED` has been discarded, so there is nothing to complete.
    const bool isOver = state != STATE_CLEANED && timerTracker && timerTracker->IsReadyToComplete();
    widgetData["is_timer_started"] = isOngoing || isOver;
    widgetData["is_timer_ongoing"] = isOngoing;
    widgetData["is_timer_endless"] = timerTracker && timerTracker->IsIndefinite();
    widgetData["has_countdown"] = timerTracker && state != STATE_CLEANED && timerTracker->HasFinishTime();
    widgetData["is_request_help_available"] = state == STATE_HELPABLE;
    widgetData["is_speedup_available"] = canSpeedUp;
    widgetData["is_speedup_with_token_available"] = ownsToken;
    // If the timer can be sped up, exactly one of the token and point flags is true: an owned
    // token takes precedence over points.
    widgetData["is_speedup_with_point_available"] = canSpeedUp && !ownsToken;
    widgetData["is_speedup_with_video_available"] = mayOfferSpeedup && timerTracker->CanBeSpedUpWithVideo();
    widgetData["can_skip_ads"] = mayOfferSpeedup && RewardedVideoService::SkipAdsAllowed();
    widgetData["is_timer_running_with_no_available_speedup"] = mayOfferSpeedup && !canSpeedUp;
    // A finished timer can be completed in any case, but one in `STATE_FREE` only if the tracker
    // also confirms it with `CanBeFree`.
    const bool canCompleteForFree = state == STATE_FREE && timerTracker->CanBeFree();
    widgetData["can_complete"] = state == STATE_FINISHED || canCompleteForFree;
    // `OnTimerTick` writes the text, progress and button data after this call and doesn't mark the
    // data as dirty again.
    SetDirty();
}

// The override only replaces the text of a finished or cleaned timer. Otherwise, fractions are cut
// off and negative times become 0: 59.9 seconds are shown as 59, and -3.2 as 0.
void TimerWidgetPopulator::UpdateTimeText(float remaining) {
    const bool isOver = timerTracker->State() == STATE_FINISHED || timerTracker->State() == STATE_CLEANED;
    if (isOver && !timerCompleteTextOverride.IsEmpty())
        widgetData["timer_text"] = timerCompleteTextOverride.ToString();
    else
        widgetData["timer_text"] = timerSettings.Format(TimeSpan::FromSeconds(std::max(std::trunc(remaining), 0.0f)));
}

void TimerWidgetPopulator::UpdateProgress(float remaining) {
    const auto duration = static_cast<float>(timerTracker->GetDuration());
    // Inversion is applied after clamping, so the result stays between 0 and 1. With 15 of 60
    // seconds remaining, it is 0.75, or 0.25 if inverted.
    const auto progressAt = [&](float remainingSeconds) {
        const float progress = GetProgress(remainingSeconds, duration);
        return invertProgress ? 1 - progress : progress;
    };
    const float currentProgress = progressAt(remaining);
    // No view reads the next four keys at present. The progress bar only needs "progress".
    widgetData["timer_progress"] = currentProgress;
    widgetData["timer_current_progress"] = currentProgress;
    // The progress one second from now. With half a second left, this passes -0.5, and
    // `GetProgress` limits the result to 1.
    widgetData["timer_next_progress"] = progressAt(remaining - 1);
    widgetData["timer_tick_duration"] = 1.0f;

    // The bar gets its end value and the time to reach it, not just the current value. With 15 of
    // 60 seconds remaining, it goes from 0.75 to 1 in 15 seconds, or from 0.25 to 0 if inverted.
    widgetData["progress"] = ProgressWidget::PopulateWidgetData(/*initialProgress=*/currentProgress,
                                                                /*finalProgress=*/progressAt(/*remainingSeconds=*/0),
                                                                /*secondsOrSpeed=*/std::max(remaining, 0.0f),
                                                                /*isSpeedBased=*/false, GetProgressBarColor());
}

void TimerWidgetPopulator::UpdateButtons() {
    widgetData["speedup_cost_text"] = LocalizationUtility::FormatDecimal(timerTracker->GetSpeedupPrice());
    const Dictionary<ResourceType, int> resources = timerTracker->GetSpeedupResourcePrice();
    widgetData["speedup_resource_cost_text"] = ResourceUtility::GetResourceCostFormatted(resources);
    // Each resource is checked on its own. If the price contains no resources, `all_of` returns
    // true.
    widgetData["has_speedup_resources"] = std::ranges::all_of(resources, [](const auto& cost) {
        return ICloneableRewardExtensions::CanAfford(
            Reward(RewardType::RESOURCE, static_cast<int>(cost.key), cost.value));
    });
    // All five keys share this one list. The tracker is its first entry, and `OnUseToken` looks
    // for the tapped button in the second.
    const ListRef params{timerTracker};
    for (const char* key : {"complete_params", "request_help_params", "speedup_params",
                            "speedup_with_rewarded_video_params", "use_token_params"})
        widgetData[key] = params;
}

// A running timer gets the actionable color if it can be sped up in either way, including by
// video. The default case covers states such as `STATE_UNSTARTED` and `STATE_CLEANED`.
const char* TimerWidgetPopulator::GetProgressBarColor() const {
    switch (timerTracker->State()) {
    case STATE_HELPABLE: return helpableColor;
    case STATE_FREE:
    case STATE_FINISHED:
    case STATE_VIDEO_WATCHABLE: return actionableColor;
    case STATE_RUNNING:
        return timerTracker->CanBeSpedUp() || timerTracker->CanBeSpedUpWithVideo() ? actionableColor : waitingColor;
    default: return waitingColor;
    }
}

// Static, and given the tracker as a parameter, so that the callback in `OnUseToken` can call it
// without this populator.
std::vector<InventoryItemDatum> TimerWidgetPopulator::GetSpeedupTokens(const AbstractTimerTracker& tracker) {
    std::vector<InventoryItemDatum> tokens;
    for (const auto& [id, item] : TechTreeStore::Tables().items) {
        // This includes items that the player doesn't own, because the view with these items also sells them.
        // `IsListed` only rejects inactive items that the player doesn't own.
        if (InventoryService::IsListed(*item) &&
            CounterUnitExtension::CanSpeedupTimerType(*item, tracker.GetTimerType()))
            tokens.push_back(InventoryItemDatumExtension::FromCounterUnit(*item));
    }
    return tokens;
}

// The list also contains items that the player lacks, so the amount decides. `UpdateDisplayState`
// calls this on each tick while a speedup is possible, and each call builds the list anew.
bool TimerWidgetPopulator::OwnsSpeedupToken() const {
    return std::ranges::any_of(GetSpeedupTokens(*timerTracker),
                               [](const InventoryItemDatum& token) { return token.amount > 0; });
}

// Takes the tracker from the field and not from the list, of which only the button is used.
void TimerWidgetPopulator::OnUseToken(const ListRef& trackerAndButton) {
    if (!timerTracker)
        return;
    const ViewLayerPair& tokenView =
        useTokenView ? useTokenView->viewLayerPair : PelloryViewConstants::Instance().viewContextualInventoryPopup;
    // The player chooses an item in another view. It may stay open after this widget has been destroyed or has received
    // another timer, so the callback keeps the tracker itself.
    const auto getTokens = [tracker = timerTracker] { return GetSpeedupTokens(*tracker); };
    const auto tappedButton = trackerAndButton.Get(1).AsOrDefault<Handle<SceneNode>>();
    ViewManager::Instance().PresentView(
        tokenView, ContextualInventoryViewPopulator::PopulateSetupArgs(getTokens, timerTracker, tappedButton));
}

const Registration timerWidgetPopulator([](TypeRegistry& types) { types.Add<TimerWidgetPopulator>(); });

} // namespace Pellory
