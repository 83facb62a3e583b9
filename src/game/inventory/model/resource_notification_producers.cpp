/*
 * Schedules notifications for the moment when the player's PVE energy is full, and when a resource
 * reaches its production cap. Both producers react to changes in the resource store, read the
 * current record, and then either produce the notification or clear it under the same id. The
 * energy notification also follows changes of the attribute that raises the cap. Notifications
 * about resources wait until the `TAP_TO_COLLECT` step is unfolded, and are then made up for all
 * resources at once.
 */
#include "game/inventory/model/resource_notification_producers.h"

#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/resource_utility.h"
#include "game/inventory/model/user_energy_extension.h"
#include "game/inventory/model/user_resource_extension.h"

namespace Pellory {
namespace {

const LocalizedString PVE_ENERGY_REFILLED_TITLE("Energy refilled!");
const LocalizedString PVE_ENERGY_REFILLED_MESSAGE("Time to get caffeinated and Collab... or start some Drama!");
// In this title and in the message below, `{0}` is the name of the resource.
const LocalizedString CAP_REACHED_TITLE_FORMAT("{0} cap reached!");
const LocalizedString
    CAP_REACHED_MESSAGE_FORMAT("{0} production has stopped. Come collect your {0} to resume production!");

// Only a resource that passes all three checks has a future moment at which it becomes full. With
// a cap of 100 and a positive rate, an amount of 80 passes and 100 doesn't. Without a cap,
// production never stops.
bool IsProducing(const UserResource& resource) {
    return resource.productionCap && resource.rate > 0 && resource.amount < *resource.productionCap;
}

} // namespace

void EnergyNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->userEnergy.ObserveDiff({this, &EnergyNotificationProducer::ProduceNotificationsForEnergyFull});
    // Schedules the notification again when the cap changes. At a login, for example, the attribute that raises the cap
    // may arrive later than the energy.
    const auto onGroupsChanged = [this](const HashSet<std::string>& groupNames) {
        if (groupNames.Contains(PelloryAttributeGroups::PVE_ENERGY_CAP_ADDITION))
            ProduceNotificationsForEnergyFull(observedStore->userEnergy);
    };
    AttributeStore::Instance().OnAttributeGroupsChanged().Observe({this, onGroupsChanged});
}

void EnergyNotificationProducer::ProduceNotificationsForEnergyFull(const Dictionary<int, Ref<UserEnergy>>& diff) {
    constexpr int energyType = static_cast<int>(Energy::Type::PVE);
    if (!diff.Contains(energyType))
        return;
    // The id depends only on the kind of notification and the type of energy, so a later call can
    // clear what an earlier one produced.
    const int id = GetId(NotificationType::EnergyFull, energyType);
    const Ref<UserEnergy> energy = observedStore->userEnergy.Get(energyType);
    // Compares the displayed amount, since energy refills without a change to the store. If the
    // energy is missing, or is already at or above its cap, there is nothing to wait for and an
    // earlier notification is cleared.
    if (energy && UserEnergyExtension::GetCap(*energy) > UserEnergyExtension::GetDisplayedAmount(*energy))
        ProduceNotificationWithServerTimestamp(id, PVE_ENERGY_REFILLED_TITLE, PVE_ENERGY_REFILLED_MESSAGE,
                                               UserEnergyExtension::GetTimeWhenFullInSeconds(*energy));
    else
        ClearNotification(id);
}

void ResourceNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->serverResources.ObserveDiff(
        {this, &ResourceNotificationProducer::ProduceNotificationsWhenResourceToCollectIsFull});
}

void ResourceNotificationProducer::ProduceNotificationsWhenResourceToCollectIsFull(
    const Dictionary<int, Ref<UserResource>>& diff) {
    UnfoldingStore* unfoldings = UnfoldingStore::TryInstance();
    if (!unfoldings)
        return;
    // Changes that arrive before the step is unfolded are dropped here. None is lost, because
    // `OnUserUnfoldingUpdate` later goes through all resources.
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::TAP_TO_COLLECT)) {
        // An observer that is added again is still called only once.
        unfoldings->userUnfoldings.ObserveKey(UnfoldingStep::TAP_TO_COLLECT,
                                              {this, &ResourceNotificationProducer::OnUserUnfoldingUpdate});
        return;
    }
    // Only the keys matter. `UpdateNotification` reads the current record from the store, not the
    // one from before the change.
    for (const auto& [resourceType, before] : diff)
        UpdateNotification(resourceType);
}

// Works out the time afresh from the current record, so a changed amount, rate or cap moves the
// notification. If the player collects, for example, the amount falls and the cap is reached
// later.
void ResourceNotificationProducer::UpdateNotification(int resourceType) {
    const int id = GetId(NotificationType::ResourcesToCollectIsFull, resourceType);
    const Ref<UserResource> resource = observedStore->serverResources.Get(resourceType);
    if (!resource || !IsProducing(*resource)) {
        ClearNotification(id);
        return;
    }
    const std::string name = ResourceUtility::GetResourceName(resourceType);
    ProduceNotificationWithServerTimestamp(id, Format(CAP_REACHED_TITLE_FORMAT, name),
                                           Format(CAP_REACHED_MESSAGE_FORMAT, name),
                                           UserResourceExtension::GetTimeWhenFullInSeconds(*resource));
}

void ResourceNotificationProducer::OnUserUnfoldingUpdate(int, int) {
    // The key may change without the step being unfolded. The observation then stays in place and
    // waits for the next change.
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::TAP_TO_COLLECT))
        return;
    // The observation has done its work once the step is unfolded. From then on, changes to the
    // resources pass the check in `ProduceNotificationsWhenResourceToCollectIsFull` directly.
    UnfoldingStore::Instance().userUnfoldings.RemoveObservationOnKey(
        UnfoldingStep::TAP_TO_COLLECT, {this, &ResourceNotificationProducer::OnUserUnfoldingUpdate});
    ProduceNotificationsWhenResourceToCollectIsFull(observedStore->serverResources);
}

} // namespace Pellory
