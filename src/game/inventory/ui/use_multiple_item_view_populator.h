#pragma once

#include "game/common/records/reward.h"
#include "game/inventory/ui/amount_picker_populator.h"

namespace Pellory {

/// Lets the player choose with a slider how many of an item to use. Also shows how much they are worth together.
class UseMultipleItemViewPopulator final : public AmountPickerPopulator {
public:
    /// Runs before the items are used, and may ask the player to confirm. The items are used only when it calls
    /// `goAhead`.
    using Confirmation = Completion<void(const InventoryItemDatum& entry, int64_t amount, const Completion<>& goAhead)>;
    using OnCompleted = InventoryItemDatumExtension::UseCallback;

    struct Request {
        InventoryItemDatum entry;
        /// The object on which the items are used, such as the tracker of a timer.
        Ref<Object> context = nullptr;
        int64_t startingAmount = MINIMUM_AMOUNT;
        int64_t maximumAmount = entry.amount;
        /// The price that the player wants to pay with the resource or energy from the items.
        std::optional<Reward> costToCover = {};
        /// The total that the player needs: the amount of `costToCover`, or the seconds that a timer still runs.
        std::optional<int64_t> targetValue = {};
        Confirmation askBeforeUse = {};
        OnCompleted onCompleted = {};

        int32_t GetHashCode() const { return entry.GetHashCode(); }
    };

    static ListRef SetupArgs(const Request& request) { return {Value::Box(request)}; }
    static ListRef SetupArgs(const InventoryItemDatum& entry, std::optional<int64_t> targetValue,
                             const Confirmation& confirm, const OnCompleted& onCompleted);
    /// Returns the arguments for speeding up a timer. At first, the popup selects as many items as are needed to finish
    /// the timer, or all items if the player has too few.
    static ListRef SetupArgsFromSpeedupToken(const InventoryItemDatum& entry, const Ref<AbstractTimerTracker>& timer,
                                             const Confirmation& confirm, const OnCompleted& onCompleted);
    /// Returns the arguments for paying a cost. At first, the popup selects as many items as are needed to get what the
    /// player lacks, or all items if the player has too few.
    static ListRef SetupArgsFromCost(const InventoryItemDatum& entry, const Reward& cost, const Confirmation& confirm,
                                     const OnCompleted& onCompleted);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateAmount() override;
    std::string FormatValue(int64_t value) const;
    void OnValueSelected(float value);
    void OnConfirmUseItems();
    void OnUsed(const InventoryItemDatum& entry, int64_t amount, const Value& answer);

    Request request;
};

} // namespace Pellory
