/*
 * Fills a popup in which the player picks how many of one item to use. The `SetupArgs` functions
 * pack a `Request` into the argument list, and `RuntimeSetup` unpacks it and passes the item and
 * its limits to the base class. `PopulateAmount` then derives the slider and the texts from the
 * current amount. Moving the slider changes that amount. Confirming hands it to `Consume`, either
 * directly or once `askBeforeUse` gives its consent, and `OnUsed` reports the result and finishes
 * the popup.
 */
#include "game/inventory/ui/use_multiple_item_view_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/widgets/slider_widget_data_factory.h"
#include "game/inventory/model/inventory_service.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

std::string NameOfReward(RewardType type, int id) {
    // The amount of 0 doesn't matter here, because just the name is read. A reward without details
    // gets the name of a default `Detail`.
    return ICloneableRewardInfoExtensions::GetDetail(Reward(type, id, 0)).value_or(Reward::Detail()).name;
}

/// Returns the name of the resource or the energy that the item grants. Returns an empty text for other items.
std::string NameOfGrantedReward(const InventoryItemDatum& entry) {
    const int itemId = entry.rewardId;
    const Ref<CounterUnit> item = InventoryService::GetItem(itemId);
    // The kind of the entry is checked before the item is cast and dereferenced, so entries of
    // other kinds reach the empty text without touching `item`.
    if (InventoryItemDatumExtension::IsResourceToken(entry))
        return NameOfReward(RewardType::RESOURCE, item.As<ResourceTokenCounterUnit>()->resourceType);
    if (InventoryItemDatumExtension::IsEnergyToken(entry))
        return NameOfReward(RewardType::ENERGY, item.As<EnergyCounterUnit>()->energyType);
    return {};
}

} // namespace

ListRef UseMultipleItemViewPopulator::SetupArgs(const InventoryItemDatum& entry, std::optional<int64_t> targetValue,
                                                const Confirmation& confirm, const OnCompleted& onCompleted) {
    return SetupArgs({.entry = entry, .targetValue = targetValue, .askBeforeUse = confirm, .onCompleted = onCompleted});
}

ListRef UseMultipleItemViewPopulator::SetupArgsFromSpeedupToken(const InventoryItemDatum& entry,
                                                                const Ref<AbstractTimerTracker>& timer,
                                                                const Confirmation& confirm,
                                                                const OnCompleted& onCompleted) {
    // Read once, so that the starting amount, the maximum and the target value all come from the
    // same moment although the timer runs on.
    const int remainingSeconds = timer->GetTimeRemaining();
    // Null if the item saves no time. The view limits the starting amount to the maximum.
    const std::optional<int64_t> neededCount = CountNeededFor(entry, remainingSeconds);
    // With 10 items owned and 3 needed, both the start and the maximum are 3, so the player can't
    // waste items on the timer. With 15 needed, the maximum is 10. If the count is null, the
    // maximum is all 10.
    return SetupArgs({.entry = entry,
                      .context = timer,
                      .startingAmount = neededCount.value_or(0),
                      .maximumAmount = std::min(neededCount.value_or(entry.amount), entry.amount),
                      .targetValue = remainingSeconds,
                      .askBeforeUse = confirm,
                      .onCompleted = onCompleted});
}

ListRef UseMultipleItemViewPopulator::SetupArgsFromCost(const InventoryItemDatum& entry, const Reward& cost,
                                                        const Confirmation& confirm, const OnCompleted& onCompleted) {
    // `maximumAmount` is left out and defaults to the amount of `entry`, so the player may choose
    // more than the cost requires. The start depends on the shortfall, but the target is the full
    // cost, because the popup also shows what the player will own. For a cost of 100 with 70
    // owned, items worth 20 start at 2, which leads to 110.
    return SetupArgs({.entry = entry,
                      .startingAmount = CountNeededFor(entry, Shortfall(cost)).value_or(0),
                      .costToCover = cost,
                      .targetValue = cost.amount,
                      .askBeforeUse = confirm,
                      .onCompleted = onCompleted});
}

void UseMultipleItemViewPopulator::RuntimeInitialize() {
    AddCallback("on_slider_value_changed", &UseMultipleItemViewPopulator::OnValueSelected);
    AddCallback("on_use", &UseMultipleItemViewPopulator::OnConfirmUseItems);
}

void UseMultipleItemViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, request);
    // The context serves twice: here as the timer for the base class, and in `OnConfirmUseItems`
    // as the object that `Consume` receives.
    SetItemAndLimits(request.entry, request.startingAmount, request.maximumAmount,
                     request.context.As<AbstractTimerTracker>());
}

void UseMultipleItemViewPopulator::StartRuntimePopulating() {
    // These values depend on the item and the request but not on the chosen amount, so they are
    // set here and not in `PopulateAmount`.
    widgetData["is_time_value"] = itemDatum.valueType == InventoryItemDatum::ItemValueType::TIME_IN_SECONDS;
    widgetData["value_name_text"] = NameOfGrantedReward(itemDatum);
    widgetData["has_target_value"] = request.targetValue.has_value();
    AmountPickerPopulator::StartRuntimePopulating();
}

void UseMultipleItemViewPopulator::PopulateAmount() {
    // Without a cost, the owned value counts as 0, and the value after use equals the gained
    // value.
    const int64_t ownedValue =
        request.costToCover ? ICloneableRewardInfoExtensions::GetOwnedAmount(*request.costToCover) : 0;
    // The value is a time in seconds, or the amount of what the item grants. Each item counts with a whole number.
    const double valuePerItem = std::floor(itemDatum.value.value_or(1));
    // Three items with a value of 2.5 give 3 * 2 = 6, and an item without a value counts as 1. The
    // product is a double, so that huge amounts can't overflow an integer. The saturating casts
    // below then cap it at the range of `int64_t`.
    const double gainedValue = static_cast<double>(currentAmount) * valuePerItem;
    widgetData["slider"] = SliderWidgetDataFactory::PopulateSliderWidget(
        /*data=*/{}, MINIMUM_AMOUNT, static_cast<float>(maximumAmount), static_cast<float>(currentAmount));
    widgetData["owned_value_text"] = FormatValue(ownedValue);
    widgetData["use_value_text"] = FormatValue(SaturatingCast<int64_t>(gainedValue));
    widgetData["will_own_value_text"] =
        FormatValue(SaturatingCast<int64_t>(static_cast<double>(ownedValue) + gainedValue));
    // A timer is asked for its current remaining time, because the target value in the request
    // dates from when the popup was set up.
    widgetData["target_value_text"] =
        FormatValue(timerToSpeedUp ? timerToSpeedUp->GetTimeRemaining() : request.targetValue.value_or(0));
    // The exact integers are passed in addition to the slider's floats, which can't represent
    // every whole number above 16,777,216.
    widgetData["use_amount_number"] = currentAmount;
    widgetData["max_amount_number"] = maximumAmount;
}

std::string UseMultipleItemViewPopulator::FormatValue(int64_t value) const {
    // The unit follows from the item, so the owned, gained and target values are all formatted
    // alike.
    return itemDatum.valueType == InventoryItemDatum::ItemValueType::TIME_IN_SECONDS
               ? LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(value)
               : LocalizationUtility::FormatDecimal(value);
}

void UseMultipleItemViewPopulator::OnValueSelected(float value) {
    // The slider reports a float, so it is rounded to a whole number of items. Halves go to the
    // even neighbour: 2.5 becomes 2, and 3.5 becomes 4.
    ChooseAmount(SaturatingCast<int64_t>(RoundHalfToEven(value)));
}

void UseMultipleItemViewPopulator::OnConfirmUseItems() {
    // The timer may end while the popup is open. In that case no items are consumed.
    if (IsTimerToSpeedUpOver())
        return;
    // The amount is captured by value, so the number shown in the question is the number consumed,
    // even if the selection changes before the player answers.
    const auto use = [this, amount = currentAmount] {
        InventoryItemDatumExtension::Consume(itemDatum, amount, request.context,
                                             {this, &UseMultipleItemViewPopulator::OnUsed});
    };
    if (request.askBeforeUse)
        request.askBeforeUse(itemDatum, currentAmount, {this, use});
    else
        use();
}

void UseMultipleItemViewPopulator::OnUsed(const InventoryItemDatum& entry, int64_t amount, const Value& answer) {
    // The caller learns the result before the popup finishes.
    request.onCompleted(entry, amount, answer);
    Finish();
}

const Registration useMultipleItemViewPopulator([](TypeRegistry& types) { types.Add<UseMultipleItemViewPopulator>(); });

} // namespace Pellory
