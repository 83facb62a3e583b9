#pragma once

#include "game/common/records/reward.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/resource.h"
#include "runtime/callback.h"

namespace Pellory {

class AbstractTimerTracker;

/// Checks whether the player can pay a cost. The functions `DisplayViewIf...` return true if the player can't pay. They
/// then usually open a view that helps to get more, and the caller must stop:
///
///     if (UIInventoryService::DisplayViewIfPointsUnmet(price))
///         return;
class UIInventoryService {
public:
    /// Returns true if the player can't pay `cost`, and offers a product of the shop that contains enough of it. If
    /// there is no such product, or if the cost is a resource or energy, runs `onUnavailable` instead. By default, this
    /// opens a view that explains the cost.
    static bool DisplayViewIfCostUnmet(const Reward& cost, const Completion<>& onUnavailable = {},
                                       const Completion<>& onBuy = {}, bool dismissViewsUnderneath = true);
    /// Checks the costs one after the other with `DisplayViewIfCostUnmet`. Returns true at the first cost that the
    /// player can't pay.
    static bool DisplayViewIfCostsUnmet(const std::vector<Ref<Reward>>& costs, const Completion<>& onUnavailable = {},
                                        const Completion<>& onBuy = {}, bool dismissViewsUnderneath = true);
    static bool DisplayViewIfPointsUnmet(int64_t cost, const Completion<>& onUnavailable = {});

    /// In this and the next function, the keys of `amounts` are item ids.
    static bool DisplayViewIfCounterUnitsUnmet(const Dictionary<int, int64_t>& amounts);
    static std::vector<Ref<Reward>> ConvertCounterUnitAmountMapToRewards(const Dictionary<int, int64_t>& amounts);

    static bool DisplayViewIfResourceUnmet(ResourceType type, int64_t amount);
    static bool DisplayViewIfResourcesUnmet(int64_t res1, int64_t res2, int64_t res3, int64_t res4);
    static bool DisplayViewIfEnergyUnmet(Energy::Type type, float requiredAmount);

    /// Asks the player whether to finish the timer for points. `speedUp` runs if the player agrees and has enough
    /// points. The dialog closes if the timer ends in the meantime.
    static void ConfirmSpeedup(const Ref<AbstractTimerTracker>& timer, const Completion<>& speedUp);

    /// Opens a view with the items that grant a resource or energy. `amount` is how much the player needs in total, for
    /// example to pay a price. If the player needs no certain amount, pass false as `needsCertainAmount`. For energy,
    /// `amount` is then the amount up to which it refills. For a resource, the view doesn't show it.
    static void PresentContextualInventoryViewForReward(RewardType rewardType, int rewardId, int64_t amount,
                                                        bool needsCertainAmount = true);
};

} // namespace Pellory
