#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/realm/records/realm_key.h"
#include "runtime/dictionary.h"

namespace Pellory {

class RealmStore;
struct Activity;
struct March;

/// Keeps a local notification for each of the player's marches that is on its way.
class MarchArrivalNotificationProducer : public AbstractNotificationProducer<RealmStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;
    void OnStoreTeardown() override;

private:
    void ProduceNotificationsForMarchArrival(const Dictionary<RealmKey, Ref<March>>& diff);
};

/// Keeps a local notification for each of the player's gatherings, due at its end.
class ResourceGatheringNotificationProducer : public AbstractNotificationProducer<RealmStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;
    void OnStoreTeardown() override;

private:
    void ProduceNotificationsForFinishedGathering(const Dictionary<RealmKey, Ref<Activity>>& diff);
};

} // namespace Pellory
