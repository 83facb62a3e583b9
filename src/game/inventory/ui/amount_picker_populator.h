#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/inventory/model/inventory_item_datum.h"

namespace Pellory {

class AbstractTimerTracker;
struct Reward;

/// The base of the popups that ask how many of one item.
class AmountPickerPopulator : public ViewWidgetPopulator {
public:
    static constexpr int MINIMUM_AMOUNT = 1;

protected:
    /// How many of the item are worth `value` or more. Nothing when it has no value.
    static std::optional<int64_t> CountCovering(const InventoryItemDatum& entry, int64_t value);
    /// How much of it the player lacks.
    static int64_t Shortfall(const Reward& required);

    /// For `RuntimeSetup`, so that the choice outlasts an alert that covers the picker. With a timer, it offers no more
    /// than that still needs, and closes with it.
    void Offer(const InventoryItemDatum& entry, int64_t startingAmount, int64_t maximum,
               const Ref<AbstractTimerTracker>& timerToSpeedUp);
    /// Takes the nearest amount that is allowed.
    void Choose(int64_t amount);

    /// An override calls this one.
    void StartRuntimePopulating() override;
    /// Writes what depends on the amount, and on what the player has.
    virtual void PopulateAmount() = 0;
    /// The chosen amount was more than is allowed.
    virtual void OnAmountCut() {}
    /// Asked before anything is spent, since the picker only closes at the next tick.
    bool IsTimerOver() const;
    /// For when the server has answered, by when the player may have closed the picker.
    void Finish();

    InventoryItemDatum itemDatum;
    int64_t currentAmount = MINIMUM_AMOUNT;
    int64_t maximumAmount = MINIMUM_AMOUNT;
    Ref<AbstractTimerTracker> timer;

private:
    void FollowHoldings();
    void FollowTimer();
};

} // namespace Pellory
