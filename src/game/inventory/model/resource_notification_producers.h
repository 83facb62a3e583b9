#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

class ResourceStore;
struct UserEnergy;
struct UserResource;

/// Keeps a local notification scheduled for the time when `PVE` energy will be full.
class EnergyNotificationProducer : public AbstractNotificationProducer<ResourceStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsForEnergyFull(const Dictionary<int, Ref<UserEnergy>>& diff);
};

/// Schedules local notifications for the times when the production of resources will stop at the cap. Does nothing
/// until `TAP_TO_COLLECT` is unfolded.
class ResourceNotificationProducer : public AbstractNotificationProducer<ResourceStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsWhenResourceToCollectIsFull(const Dictionary<int, Ref<UserResource>>& diff);
    void UpdateNotification(int resourceType);
    void OnUserUnfoldingUpdate(int oldLevel, int newLevel);
};

} // namespace Pellory
