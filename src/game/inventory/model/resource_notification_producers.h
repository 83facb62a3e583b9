#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

class ResourceStore;
struct UserEnergy;
struct UserResource;

/// Keeps a local notification for when `PVE` energy will be full.
class EnergyNotificationProducer : public AbstractNotificationProducer<ResourceStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsForEnergyFull(const Dictionary<int, Ref<UserEnergy>>& diff);
};

/// Keeps one for each resource whose production will stop, once the player can tap to collect.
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
