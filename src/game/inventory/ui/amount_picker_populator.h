#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/inventory/model/inventory_item_datum.h"

namespace Pellory {

class AbstractTimerTracker;
struct Reward;

/// Base of the popups in which the player chooses how many of one item to use or to buy.
class AmountPickerPopulator : public ViewWidgetPopulator {
public:
    static constexpr int MINIMUM_AMOUNT = 1;

protected:
    /// Returns how many of the item are needed for a total value of at least `value`. Returns nothing if the item has
    /// no value.
    static std::optional<int64_t> CountNeededFor(const InventoryItemDatum& entry, int64_t value);
    /// Returns how much the player still lacks of the amount in `required`.
    static int64_t Shortfall(const Reward& required);

    /// Sets the item, the amount that is chosen at first, and the maximum. If `timer` is given, the items speed it up.
    /// The popup then lowers the maximum when fewer items are enough for the remaining time, and closes when the timer
    /// ends.
    ///
    /// Call this in `RuntimeSetup`. `StartRuntimePopulating` runs again after another view has covered the popup, and
    /// would reset the player's choice.
    void SetItemAndLimits(const InventoryItemDatum& entry, int64_t startingAmount, int64_t maximum,
                          const Ref<AbstractTimerTracker>& timer);
    /// Chooses this amount, or the nearest amount that is allowed.
    void ChooseAmount(int64_t amount);

    /// Overrides must call this function.
    void StartRuntimePopulating() override;
    /// Fills the widget data that depends on the chosen amount and on what the player owns.
    virtual void PopulateAmount() = 0;
    /// Runs when the amount passed to `ChooseAmount` was too large and has been reduced.
    virtual void OnAmountReduced() {}
    /// Whether the timer that the items speed up has ended. Returns false if the items aren't for a timer. Check this
    /// before using or buying items, because the popup only closes at the next tick.
    bool IsTimerToSpeedUpOver() const;
    /// Closes the popup after the items were used or bought, unless it has already closed.
    void Finish();

    InventoryItemDatum itemDatum;
    int64_t currentAmount = MINIMUM_AMOUNT;
    int64_t maximumAmount = MINIMUM_AMOUNT;
    Ref<AbstractTimerTracker> timerToSpeedUp;

private:
    void PopulateOwnedCount();
    void ReduceMaximumToRemainingTime();
};

} // namespace Pellory
