#pragma once

#include "app/stores/base_store.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/resource.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's resources and energy. The keys of the dictionaries are resource types or energy types.
class ResourceStore : public BaseStore<ResourceStore> {
public:
    ResourceStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Adds what was produced from the time `startTime` until now. If the server has sent a resource after `startTime`,
    /// only adds what was produced after that. Adds nothing while the production is interrupted. `startTime` is a value
    /// of `Time::GameTime`.
    void ProduceSince(double startTime);

    /// Returns the amount that screens show, or 0 if there is no record of the resource.
    double GetDisplayedAmount(int resourceType) const;
    /// Whether the player can pay for a comment in the crew. Returns false if the server hasn't sent the price yet.
    bool HasEnoughResourcesForPostingGroupComment() const;

    /// The resources that screens show. They are copies from `serverResources`, and are updated when it notifies its
    /// observers. Only contains resources whose type is in `ResourceType`.
    ObservableDictionary<int, Ref<UserResource>> displayedResources;
    /// The resources as the server last sent them, plus the production that `ProduceSince` has added since then.
    ObservableDictionary<int, Ref<UserResource>> serverResources;
    /// The energy as the server last sent it. `UserEnergyExtension` computes the current amounts.
    ObservableDictionary<int, Ref<UserEnergy>> userEnergy;
    ObservableDictionary<int, int64_t> unlootableResources;
    ObservableObject<Ref<RecoveryResources>> recoveryResources;
    bool productionInterrupted = false;

private:
    template <class T>
    using Update = std::optional<Dictionary<int, T>>;

    void RegisterRewardsAndTimers();
    void OnResourcesUpdate(const Update<Ref<UserResource>>& update);
    /// Merges `update` into the store. Ignores records whose row version isn't higher than that of the stored record.
    void OnUserEnergyUpdate(const Update<Ref<UserEnergy>>& update);
    void OnRecoveryResourcesUpdate(const Ref<RecoveryResources>& update);
    void OnUnlootableResourcesUpdate(const Update<int64_t>& update);
    void OnInterruptionUpdate(int interrupted) { productionInterrupted = interrupted != 0; }

    void UpdateDisplayedResource(int resourceType, const Ref<UserResource>& resource);
    void AddProduction(int resourceType, double seconds);

    /// When the server last sent each resource, as values of `Time::GameTime`.
    Dictionary<int, double> serverUpdateTimes;
};

} // namespace Pellory
