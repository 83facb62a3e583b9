#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/home/model/city_store.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Schedules a local notification for the moment at which each construction can be completed.
class BuildingConstructionNotificationProducer : public AbstractNotificationProducer<CityStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;
    void OnStoreTeardown() override { observations.Clear(); }

private:
    void ProduceNotificationsForBuildingConstruction(const Dictionary<int64_t, Ref<Construction>>& oldTimers);

    ObservationSet observations;
};

} // namespace Pellory
