#pragma once

#include "app/stores/base_store.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/resource.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's resources and energy, by the numbers of their types.
class ResourceStore : public BaseStore<ResourceStore> {
public:
    ResourceStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Adds what was produced from `since`, or from a later report, until now. Times are `Time::GameTime`.
    void Produce(double since);

    /// 0 without a record.
    double GetDisplayedAmount(int resourceType) const;
    /// False while the price is unknown.
    bool HasEnoughResourcesForPostingGroupComment() const;

    /// What screens show: copies of the four known `serverResources`, made when those announce a change.
    ObservableDictionary<int, Ref<UserResource>> displayedResources;
    /// The last reports, advanced by `Produce`.
    ObservableDictionary<int, Ref<UserResource>> serverResources;
    /// The last reports; `UserEnergyExtension` knows the present amounts.
    ObservableDictionary<int, Ref<UserEnergy>> userEnergy;
    ObservableDictionary<int, int64_t> unlootableResources;
    ObservableObject<Ref<RecoveryResources>> recoveryResources;
    bool productionInterrupted = false;

private:
    template <class T>
    using Update = std::optional<Dictionary<int, T>>;

    void RegisterServices();
    void OnResourcesUpdate(const Update<Ref<UserResource>>& update);
    /// Only a higher row version replaces a record.
    void OnUserEnergyUpdate(const Update<Ref<UserEnergy>>& update);
    void OnRecoveryResourcesUpdate(const Ref<RecoveryResources>& update);
    void OnUnlootableResourcesUpdate(const Update<int64_t>& update);
    void OnInterruptionUpdate(int interrupted) { productionInterrupted = interrupted != 0; }

    void Display(int resourceType, const Ref<UserResource>& resource);
    void Advance(int resourceType, double seconds);

    /// When the server last reported each resource.
    Dictionary<int, double> reportTimes;
};

} // namespace Pellory
