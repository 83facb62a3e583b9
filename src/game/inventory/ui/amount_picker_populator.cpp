/*
 * Holds the amount the player picks for an item and keeps it within limits while the view is open.
 * `SetItemAndLimits` must run before `StartRuntimePopulating`, which shows the item and starts
 * observing balances and the timer. Changes then pass through `ChooseAmount`.
 */
#include "game/inventory/ui/amount_picker_populator.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/numeric.h"

namespace Pellory {

// Rounds up so that the items cover the whole value: 250 with items worth 100 gives 2.5, so 3.
// Without a positive value there is no answer, which also avoids dividing by zero.
std::optional<int64_t> AmountPickerPopulator::CountNeededFor(const InventoryItemDatum& entry, int64_t value) {
    if (entry.value.value_or(0) <= 0)
        return std::nullopt;
    return SaturatingCast<int64_t>(std::ceil(static_cast<double>(value) / *entry.value));
}

// If 10 are required and 4 owned, 6 are missing. Owning 12 gives 0, not -2.
int64_t AmountPickerPopulator::Shortfall(const Reward& required) {
    return std::max<int64_t>(0, required.amount - ICloneableRewardInfoExtensions::GetOwnedAmount(required));
}

void AmountPickerPopulator::SetItemAndLimits(const InventoryItemDatum& entry, int64_t startingAmount, int64_t maximum,
                                             const Ref<AbstractTimerTracker>& timer) {
    itemDatum = entry;
    timerToSpeedUp = timer;
    // Raised first, so that the range for `Clamp` is never empty.
    maximumAmount = std::max<int64_t>(maximum, MINIMUM_AMOUNT);
    currentAmount = Clamp(startingAmount, MINIMUM_AMOUNT, maximumAmount);
}

void AmountPickerPopulator::ChooseAmount(int64_t amount) {
    currentAmount = Clamp(amount, MINIMUM_AMOUNT, maximumAmount);
    PopulateAmount();
    // Reports only a cut at the maximum. An amount below the minimum is raised without a report.
    if (amount > currentAmount)
        OnAmountReduced();
    SetDirty();
}

void AmountPickerPopulator::StartRuntimePopulating() {
    widgetData["item_name_text"] = itemDatum.name;
    widgetData["icon_address"] = itemDatum.iconAddress;
    // Keeps the owned amount up to date. After a call without an answer, the player can see here whether the call took
    // effect.
    CallNowAndOnChange(&AmountPickerPopulator::PopulateOwnedCount, PlayerBalances);
    if (timerToSpeedUp)
        CallNowAndOnChange(&AmountPickerPopulator::ReduceMaximumToRemainingTime, TimerObservations::Ticks);
}

void AmountPickerPopulator::PopulateOwnedCount() {
    // The amount of 1 only completes the reward; the lookup is for what the player owns.
    const Reward item(itemDatum.rewardType, itemDatum.rewardId, /*amount=*/1);
    widgetData["owned_count_text"] = LocalizationUtility::FormatItemCount(
        ICloneableRewardInfoExtensions::GetOwnedAmount(item), /*positiveZero=*/true);
    PopulateAmount();
}

bool AmountPickerPopulator::IsTimerToSpeedUpOver() const {
    return timerToSpeedUp && timerToSpeedUp->IsReadyToComplete();
}

// Runs only with a timer set. The maximum can only fall: with 60-second items, 130 seconds left
// allow 3 and 110 allow 2. A chosen 3 is then cut to 2 by `ChooseAmount`.
void AmountPickerPopulator::ReduceMaximumToRemainingTime() {
    if (IsTimerToSpeedUpOver())
        return DismissView();
    const std::optional<int64_t> neededCount = CountNeededFor(itemDatum, timerToSpeedUp->GetTimeRemaining());
    maximumAmount = std::min(maximumAmount, neededCount.value_or(maximumAmount));
    ChooseAmount(currentAmount);
}

void AmountPickerPopulator::Finish() {
    // The view may already be gone when this runs.
    if (!IsDestroyed())
        DismissView();
}

} // namespace Pellory
