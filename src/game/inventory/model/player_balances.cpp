#include "game/inventory/model/player_balances.h"

#include "game/common/timers/timer_observations.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using Amounts = std::vector<std::pair<int, int64_t>>;

/// Returns the amounts of the player's items, resources, energy and points, in whole numbers, to compare them with
/// earlier ones. The version of the tables is included, because new tables may change what the items are worth.
Amounts ReadAmounts() {
    const ResourceStore& store = ResourceStore::Instance();
    // The version and the points have no id.
    Amounts amounts{{/*id=*/0, TechTreeStore::Tables().Version()}, {/*id=*/0, BankStore::Instance().Points()}};
    for (const auto& [id, item] : ItemStore::Instance().userItems)
        amounts.emplace_back(id, item->count);
    for (const auto& [type, resource] : store.displayedResources)
        amounts.emplace_back(type, SaturatingCast<int64_t>(resource->amount));
    for (const auto& [type, energy] : store.userEnergy)
        amounts.emplace_back(type, UserEnergyExtension::GetDisplayedAmount(*energy));
    return amounts;
}

} // namespace

// This function serves as an `ObservationSource`: it observes the balances, and returns the callback that ends this.
Callback<> PlayerBalances(const ObserverCallback<>& callback) {
    const auto callIfChanged = [callback, lastAmounts = std::make_shared<Amounts>(ReadAmounts())] {
        const Amounts amounts = ReadAmounts();
        const Amounts previousAmounts = std::exchange(*lastAmounts, amounts);
        if (amounts != previousAmounts)
            callback();
    };
    // Gives the observer the owner of `callback`, so that the observation ends when this owner is destroyed.
    const Ref<Object> owner = callback.Owner();
    const ObserverCallback<> observer =
        owner ? ObserverCallback<>(owner, callIfChanged) : ObserverCallback<>(callIfChanged);
    ResourceStore& store = ResourceStore::Instance();
    ObservationSet observations;
    observations.Observe(ItemStore::Instance().userItems, observer);
    observations.Observe(BankStore::Instance().bankAccountAmounts, observer);
    observations.Observe(store.displayedResources, observer);
    observations.Observe(store.userEnergy, observer);
    // Compares the amounts every second, too, because energy refills without any change to the store.
    observations.Observe(TimerObservations::Ticks, observer);
    return [observations = std::move(observations)]() mutable { observations.Clear(); };
}

} // namespace Pellory
