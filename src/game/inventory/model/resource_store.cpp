/*
 * Takes in resource and energy records from server responses and the game state, and keeps them
 * for others to observe. A changed resource goes into `serverResources` first, and the observers
 * set up in the constructor then put a copy into `displayedResources`. `ProduceSince` fills the
 * time between two server updates: it works out the production with the help of
 * `serverUpdateTimes` and writes it to `serverResources` too, so it reaches the displayed copy by
 * the same path. Energy needs no such step, because only its last record is kept here.
 */
#include "game/inventory/model/resource_store.h"

#include "engine/frame/frame_time.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/config_store.h"
#include "game/inventory/model/counter_unit_consumption.h"
#include "game/inventory/model/inventory_reward_detail_factories.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_notification_producers.h"
#include "game/inventory/model/resource_timers.h"
#include "game/inventory/ui/inventory_prerequisites.h"

namespace Pellory {

ResourceStore::ResourceStore() {
    // `serverResources` must come before `displayedResources`. The transactions are committed in this order, and
    // committing the first one changes the second one.
    storeTrx.AddAll(serverResources, displayedResources, userEnergy, unlootableResources, recoveryResources);
    AddResponseHook("resources", {this, &ResourceStore::OnResourcesUpdate});
    AddResponseHook("user_energy", {this, &ResourceStore::OnUserEnergyUpdate});
    AddResponseHook("recovery_resources", {this, &ResourceStore::OnRecoveryResourcesUpdate});
    AddResponseHook("unlootable_resources", {this, &ResourceStore::OnUnlootableResourcesUpdate});
    AddResponseHook("production_interrupted", {this, &ResourceStore::OnInterruptionUpdate});

    for (const ResourceType resourceType : InventoryService::ResourceTypes()) {
        const int type = static_cast<int>(resourceType);
        // The observer runs after this loop step has ended, so it holds `type` by value. Types
        // outside `ResourceType` get no observer, and so no displayed copy from here.
        const auto updateDisplayedResource = [this, type](const Ref<UserResource>&,
                                                          const Ref<UserResource>& newResource) {
            UpdateDisplayedResource(type, newResource);
        };
        serverResources.ObserveKey(type, {this, updateDisplayedResource});
    }
    RegisterRewardsAndTimers();
}

void ResourceStore::RegisterRewardsAndTimers() {
    AddPrerequisiteGroup<UserResourcesPrerequisiteGroupFactory>(serverResources);
    for (const RewardType type : {ResourceRewardDetailFactory::RESOURCE_REWARD_TYPE,
                                  ResourceRewardDetailFactory::UNLOOTABLE_RESOURCE_REWARD_TYPE})
        RewardService::RegisterRewardTypeDetailFactory(type, New<ResourceRewardDetailFactory>());
    RewardService::RegisterRewardTypeDetailFactory(EnergyRewardDetailFactory::ENERGY_REWARD_TYPE,
                                                   New<EnergyRewardDetailFactory>());
    // This runs inside the store's constructor. The timer managers can be created here because
    // they ask for `ResourceStore::Instance()` when they start observing or refresh, not in their
    // constructors.
    TimerTrackingController::RegisterTimerTrackerManager(New<EnergyTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<ProducedResourceTimerTrackerManager>());
    CounterUnitConsumptionManager::RegisterController(CounterUnit::Type::ResourceToken,
                                                      New<ResourceTokenConsumptionController>());
    CounterUnitConsumptionManager::RegisterController(CounterUnit::Type::Energy,
                                                      New<EnergyTokenConsumptionController>());
    AddStoreObserver<EnergyNotificationProducer>(*this);
    AddStoreObserver<ResourceNotificationProducer>(*this);
}

// A part that is absent from the game state leaves the stored records as they are, since its
// handler returns early. `recoveryResources` and `productionInterrupted` aren't touched here but
// set by their response hooks.
void ResourceStore::OnGameStateUpdate(const GameState& gameState) {
    OnResourcesUpdate(gameState.resources);
    OnUnlootableResourcesUpdate(gameState.unlootableResources);
    OnUserEnergyUpdate(gameState.userEnergy);
}

void ResourceStore::OnResourcesUpdate(const Update<Ref<UserResource>>& update) {
    if (!update)
        return;
    for (const auto& [type, resource] : *update) {
        // Restarts the count for this type, so that the next `ProduceSince` doesn't add seconds
        // that the new amount already includes.
        serverUpdateTimes.Set(type, Time::GameTime());
        if (resource)
            serverResources.Put(type, resource);
        else
            serverResources.Remove(type);
    }
}

void ResourceStore::OnUserEnergyUpdate(const Update<Ref<UserEnergy>>& update) {
    if (!update)
        return;
    for (const auto& [type, energy] : *update) {
        const Ref<UserEnergy> storedEnergy = userEnergy.Get(type);
        // A null entry removes the energy whatever its row version. Otherwise, with version 7
        // stored, an incoming 7 is dropped and an 8 is stored, so a late response can't bring back
        // older data.
        if (!energy)
            userEnergy.Remove(type);
        else if (!storedEnergy || storedEnergy->rowVersion < energy->rowVersion)
            userEnergy.Put(type, energy);
    }
}

void ResourceStore::OnRecoveryResourcesUpdate(const Ref<RecoveryResources>& update) {
    if (update)
        recoveryResources.SetVal(update);
}

void ResourceStore::OnUnlootableResourcesUpdate(const Update<int64_t>& update) {
    if (!update)
        return;
    for (const auto& [type, amount] : *update)
        unlootableResources.Put(type, amount);
}

void ResourceStore::UpdateDisplayedResource(int resourceType, const Ref<UserResource>& resource) {
    // The copy keeps the two dictionaries from sharing one record.
    if (resource)
        displayedResources.Put(resourceType, resource->DeepCopy());
    else
        displayedResources.Remove(resourceType);
}

void ResourceStore::ProduceSince(double startTime) {
    // `ResourceUpdateController` has already moved its start time on, so the seconds of an
    // interruption aren't made up for later.
    if (productionInterrupted)
        return;
    // `displayedResources` follows the changes of `serverResources`, but notifies its observers only once.
    const TransactionScope transaction(displayedResources);
    for (const int type : serverResources.Keys()) {
        // This function only runs if resources are collected automatically. An amount from the server then already
        // includes what was produced until the server sent it.
        const double uncountedSince = std::max(startTime, serverUpdateTimes.Get(type));
        // With a `startTime` of 100, a server update at 100.4 and a present time of 101, only 0.6
        // seconds count.
        AddProduction(type, Time::GameTime() - uncountedSince);
    }
}

// Adds what was produced to the amount in `serverResources`. Does nothing for a resource without an entry in
// `displayedResources`.
void ResourceStore::AddProduction(int resourceType, double seconds) {
    const Ref<UserResource> displayedResource = displayedResources.Get(resourceType);
    const auto hasReached = [&](const std::optional<double>& limit) {
        return limit && displayedResource->amount >= *limit;
    };
    // `displayedResource` is a copy from `serverResources`. An amount above a limit, for example after a gift, stays as
    // it is.
    if (!displayedResource || hasReached(displayedResource->productionCap) || hasReached(displayedResource->cap))
        return;
    const Ref<UserResource> serverResource = serverResources.At(resourceType);
    double amount = serverResource->amount + seconds * serverResource->rate;
    // A missing limit falls back to `amount` itself and so has no effect. With 95 stored, a rate
    // of 10, one second and a production cap of 100, the sum of 105 is cut to 100.
    amount = std::min({amount, serverResource->productionCap.value_or(amount), serverResource->cap.value_or(amount)});
    // Without this return, a rate of 0 would replace the record with an equal one on each call.
    if (amount == serverResource->amount)
        return;
    // The stored record stays unchanged and is replaced by a copy, so that an observer that gets
    // the old and the new record can tell them apart.
    const Ref<UserResource> updatedResource = serverResource->DeepCopy();
    updatedResource->amount = amount;
    serverResources.Put(resourceType, updatedResource);
}

double ResourceStore::GetDisplayedAmount(int resourceType) const {
    const Ref<UserResource> displayed = displayedResources.Get(resourceType);
    return displayed ? displayed->amount : 0;
}

// Goes by displayed amounts, fractions included: 9.7 doesn't cover a price of 10. A resource
// without a record counts as 0, which still covers a price of 0. An empty price list gives true.
bool ResourceStore::HasEnoughResourcesForPostingGroupComment() const {
    const std::optional<std::vector<int>>& prices = ConfigStore::Instance().PostGroupCommentPrice();
    if (!prices)
        return false;
    // The list contains the price in each resource, beginning with the resource type 1.
    int resourceType = 1;
    for (const int price : *prices) {
        if (GetDisplayedAmount(resourceType) < price)
            return false;
        ++resourceType;
    }
    return true;
}

} // namespace Pellory
