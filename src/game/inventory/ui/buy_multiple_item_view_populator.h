#pragma once

#include "game/inventory/ui/amount_picker_populator.h"

namespace Nuvo {
class NativeInputField;
}

namespace Pellory {

/// Lets the player choose how many of an item to buy with points.
class BuyMultipleItemViewPopulator final : public AmountPickerPopulator {
public:
    using OnCompleted = InventoryItemDatumExtension::PurchaseCallback;

    /// Returns the arguments of this view. If `maximumAmount` is null or 0, there is no maximum.
    static ListRef SetupArgs(const InventoryItemDatum& entry, std::optional<int> maximumAmount,
                             const OnCompleted& onCompleted, int startingAmount = MINIMUM_AMOUNT,
                             const Ref<AbstractTimerTracker>& timer = nullptr);
    /// Returns the arguments for speeding up a timer. The maximum is the number of items that are needed to finish the
    /// timer.
    static ListRef SetupArgsFromSpeedupToken(const InventoryItemDatum& entry, const Ref<AbstractTimerTracker>& timer,
                                             const OnCompleted& onCompleted);
    /// Returns the arguments for paying a cost. The maximum is the number of items that are needed to get what the
    /// player lacks.
    static ListRef SetupArgsFromCost(const InventoryItemDatum& entry, const Reward& cost,
                                     const OnCompleted& onCompleted);

    static void Describe(Fields<BuyMultipleItemViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    static ListRef SetupArgsForValue(const InventoryItemDatum& entry, int64_t value, const OnCompleted& onCompleted,
                                     const Ref<AbstractTimerTracker>& timer = nullptr);

    Reward Price() const;
    void PopulateAmount() override;
    void OnAmountReduced() override { UpdateInputField(); }
    void UpdateInputField();
    void Step(int change);
    void OnAdd() { Step(1); }
    void OnMinus() { Step(-1); }
    void OnInputChanged(const std::string& text);
    void OnConfirmBuyItems();
    void OnPurchased(const InventoryItemDatum& entry, int amount);

    Handle<NativeInputField> inputField;
    OnCompleted onCompleted;
};

} // namespace Pellory
