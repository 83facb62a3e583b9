/*
 * Runs the popup that buys several of one item with points. The static functions pack the
 * arguments into a list that RuntimeSetup later unpacks in the same order, so both must change
 * together. The buttons and the input field all go through ChooseAmount of the base class, which
 * keeps the amount within its limits, while PopulateAmount derives the button states and the price
 * from it. Confirming starts the purchase, whose callback informs the caller and closes the popup.
 */
#include "game/inventory/ui/buy_multiple_item_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/text.h"
#include "ui/text/native_input_field.h"

namespace Pellory {

ListRef BuyMultipleItemViewPopulator::SetupArgs(const InventoryItemDatum& entry, std::optional<int> maximumAmount,
                                                const OnCompleted& onCompleted, int startingAmount,
                                                const Ref<AbstractTimerTracker>& timer) {
    // The order differs from that of the parameters: startingAmount comes before maximumAmount, as
    // ReadArguments in RuntimeSetup expects.
    return {Value::Box(entry), startingAmount, maximumAmount, Value::Box(onCompleted), timer};
}

ListRef BuyMultipleItemViewPopulator::SetupArgsFromSpeedupToken(const InventoryItemDatum& entry,
                                                                const Ref<AbstractTimerTracker>& timer,
                                                                const OnCompleted& onCompleted) {
    return SetupArgsForValue(entry, timer->GetTimeRemaining(), onCompleted, timer);
}

ListRef BuyMultipleItemViewPopulator::SetupArgsFromCost(const InventoryItemDatum& entry, const Reward& cost,
                                                        const OnCompleted& onCompleted) {
    return SetupArgsForValue(entry, Shortfall(cost), onCompleted);
}

// For a value of 250 and an item worth 60, the count is 5, because 4 items only give 240. It
// becomes both the first choice and the maximum. An item without a value gives 0, which
// RuntimeSetup takes as no maximum.
ListRef BuyMultipleItemViewPopulator::SetupArgsForValue(const InventoryItemDatum& entry, int64_t value,
                                                        const OnCompleted& onCompleted,
                                                        const Ref<AbstractTimerTracker>& timer) {
    const int neededCount = SaturatingCast<int>(CountNeededFor(entry, value).value_or(0));
    return SetupArgs(entry, /*maximumAmount=*/neededCount, onCompleted, /*startingAmount=*/neededCount, timer);
}

void BuyMultipleItemViewPopulator::Describe(Fields<BuyMultipleItemViewPopulator>& fields) {
    fields.Inherit<AmountPickerPopulator>().Add("inputField", &BuyMultipleItemViewPopulator::inputField);
}

void BuyMultipleItemViewPopulator::RuntimeInitialize() {
    using Self = BuyMultipleItemViewPopulator;
    AddCallback("on_add", &Self::OnAdd);
    AddCallback("on_minus", &Self::OnMinus);
    AddCallback("on_input_changed", &Self::OnInputChanged);
    AddCallback("on_input_ended", &Self::UpdateInputField);
    AddCallback("on_buy", &Self::OnConfirmBuyItems);
}

void BuyMultipleItemViewPopulator::RuntimeSetup(const ListRef& args) {
    InventoryItemDatum entry;
    int startingAmount = 0;
    int maximum = 0;
    Ref<AbstractTimerTracker> timerToSpeedUp;
    ReadArguments(args, entry, startingAmount, Optional(maximum), Optional(onCompleted), Optional(timerToSpeedUp));
    // A missing maximum leaves the local at 0, so null and 0 are treated alike. INT32_MAX then
    // still keeps the amount small enough for the cast to int in OnConfirmBuyItems.
    const bool hasMaximum = maximum > 0;
    SetItemAndLimits(entry, startingAmount, hasMaximum ? maximum : INT32_MAX, timerToSpeedUp);
}

void BuyMultipleItemViewPopulator::StartRuntimePopulating() {
    const Reward item(itemDatum.rewardType, itemDatum.rewardId, /*amount=*/1);
    const Reward::Detail detail = ICloneableRewardInfoExtensions::GetDetail(item).value_or(Reward::Detail());
    widgetData["description_text"] = detail.description;
    widgetData["background_address"] = detail.backgroundAssetName;
    widgetData["has_background"] = !detail.backgroundAssetName.empty();
    AmountPickerPopulator::StartRuntimePopulating();
    UpdateInputField();
}

Reward BuyMultipleItemViewPopulator::Price() const {
    // Uses the current price from the tables, because new tables may have changed it.
    const Ref<CounterUnit> item = InventoryService::GetItem(itemDatum.rewardId);
    // Three items at 50 points each give a cost of 150 points.
    return {RewardType::PREMIUM, 1, currentAmount * (item ? item->pointsCost : 0)};
}

void BuyMultipleItemViewPopulator::PopulateAmount() {
    widgetData["can_add"] = currentAmount < maximumAmount;
    widgetData["can_minus"] = currentAmount > MINIMUM_AMOUNT;
    widgetData["cost"] = RewardDetailWidgetDataFactory::PopulateCost(/*data=*/{}, Price());
}

void BuyMultipleItemViewPopulator::UpdateInputField() {
    inputField->SetText(std::to_string(currentAmount));
}

// ChooseAmount only reports amounts that were too large, through OnAmountReduced, so after an
// ordinary step the text must be updated here.
void BuyMultipleItemViewPopulator::Step(int change) {
    ChooseAmount(currentAmount + change);
    UpdateInputField();
}

// With a maximum of 20, typing 99 chooses 20 and OnAmountReduced rewrites the field. Empty or
// unreadable text counts as 0, which chooses the minimum of 1 but leaves the text alone until
// on_input_ended writes the amount back.
void BuyMultipleItemViewPopulator::OnInputChanged(const std::string& text) {
    // Doesn't correct the text if the number is too small, because the player may still be typing a larger number.
    ChooseAmount(TryParse<int64_t>(text).value_or(0));
}

// The timer is checked first, so an ended timer neither opens the view for an unmet cost nor
// starts a purchase.
void BuyMultipleItemViewPopulator::OnConfirmBuyItems() {
    if (!IsTimerToSpeedUpOver() && !UIInventoryService::DisplayViewIfCostUnmet(Price()))
        InventoryItemDatumExtension::PurchaseWithPoints(itemDatum, static_cast<int>(currentAmount),
                                                        {this, &BuyMultipleItemViewPopulator::OnPurchased});
}

void BuyMultipleItemViewPopulator::OnPurchased(const InventoryItemDatum& entry, int amount) {
    onCompleted(entry, amount);
    Finish();
}

const Registration buyMultipleItemViewPopulator([](TypeRegistry& types) { types.Add<BuyMultipleItemViewPopulator>(); });

} // namespace Pellory
