#pragma once

#include "game/common/records/reward.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/resource.h"
#include "runtime/callback.h"

namespace Pellory {

class AbstractTimerTracker;

/// What a screen asks just before it spends. A check that returns true has found the player short and has
/// offered a way to get more, so the caller stops:
///
///     if (UIInventoryService::DisplayViewIfPointsUnmet(price))
///         return;
class UIInventoryService {
public:
    /// Offers a product of the store where there is one, except for resources and energy. Otherwise it runs
    /// `onUnavailable`, which by default explains the cost.
    static bool DisplayViewIfCostUnmet(const Reward& cost, const Completion<>& onUnavailable = {},
                                       const Completion<>& onBuy = {}, bool dismissViewsUnderneath = true);
    /// Only the first unmet cost gets a view.
    static bool DisplayViewIfCostsUnmet(const std::vector<Ref<Reward>>& costs, const Completion<>& onUnavailable = {},
                                        const Completion<>& onBuy = {}, bool dismissViewsUnderneath = true);
    static bool DisplayViewIfPointsUnmet(int64_t cost, const Completion<>& onUnavailable = {});

    /// These two take amounts by item id.
    static bool DisplayViewIfCounterUnitsUnmet(const Dictionary<int, int64_t>& amounts);
    static std::vector<Ref<Reward>> ConvertCounterUnitAmountMapToRewards(const Dictionary<int, int64_t>& amounts);

    static bool DisplayViewIfResourceUnmet(ResourceType type, int64_t amount);
    static bool DisplayViewIfResourcesUnmet(int64_t res1, int64_t res2, int64_t res3, int64_t res4);
    static bool DisplayViewIfEnergyUnmet(Energy::Type type, float requiredAmount);

    /// Asks whether to finish a timer at its price in points, which falls while the player thinks. `speedUp` runs
    /// when they agree and can pay. Once the timer has ended there is no such question.
    static void ConfirmSpeedup(const Ref<AbstractTimerTracker>& timer, const Completion<>& speedUp);

    /// Offers the items that grant a resource or an energy, of which the player needs `amount` in all, or else just has
    /// room for it. Only as many as are needed are put up for sale at once.
    static void PresentContextualInventoryViewForReward(RewardType rewardType, int rewardId, int64_t amount,
                                                        bool isNeeded = true);
};

} // namespace Pellory
