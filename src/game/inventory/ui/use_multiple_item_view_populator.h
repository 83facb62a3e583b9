#pragma once

#include "game/common/records/reward.h"
#include "game/inventory/ui/amount_picker_populator.h"

namespace Pellory {

/// Picks with a slider how many of an item to use, and shows what they add up to.
class UseMultipleItemViewPopulator final : public AmountPickerPopulator {
public:
    /// May ask the player before it lets the use go ahead.
    using Confirmation = Completion<void(const InventoryItemDatum& entry, int64_t amount, const Completion<>& goAhead)>;
    using OnCompleted = InventoryItemDatumExtension::UseCallback;

    struct Request {
        InventoryItemDatum entry;
        /// What the items are used on.
        Ref<Object> context = nullptr;
        int64_t startingAmount = MINIMUM_AMOUNT;
        int64_t maximumAmount = entry.amount;
        /// What the items are to help pay.
        std::optional<Reward> cost = {};
        /// How much is needed of what the item grants.
        std::optional<int64_t> targetValue = {};
        Confirmation confirm = {};
        OnCompleted onCompleted = {};

        int32_t GetHashCode() const { return entry.GetHashCode(); }
    };

    static ValueList SetupArgs(const Request& request) { return {Value::Box(request)}; }
    static ValueList SetupArgs(const InventoryItemDatum& entry, std::optional<int64_t> targetValue,
                               const Confirmation& confirm, const OnCompleted& onCompleted);
    /// These two suggest as many as will finish the timer, or make up the cost.
    static ValueList SetupArgsFromSpeedupToken(const InventoryItemDatum& entry, const Ref<AbstractTimerTracker>& timer,
                                               const Confirmation& confirm, const OnCompleted& onCompleted);
    static ValueList SetupArgsFromCost(const InventoryItemDatum& entry, const Reward& cost, const Confirmation& confirm,
                                       const OnCompleted& onCompleted);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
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
