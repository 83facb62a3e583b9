#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {

/// Base of the classes that schedule a notification on the device for each of the player's marches or activities.
template <class T>
class RealmNotificationProducer : public AbstractNotificationProducer<RealmStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() final {
        AbstractNotificationProducer::OnStoreSetup();
        Objects().ObserveDiff({this, &RealmNotificationProducer::OnChanged});
    }

protected:
    virtual RealmStore::Objects<T>& Objects() const = 0;
    virtual int IdOf(RealmKey key) const = 0;
    /// Schedules the notification for `object`. Returns false if `object` needs no notification, for example because
    /// the march has arrived. The caller then cancels the notification.
    virtual bool TrySchedule(int id, const T& object) const = 0;

private:
    void OnChanged(const Dictionary<RealmKey, Ref<T>>& diff) {
        for (const auto& [key, before] : diff) {
            const int id = IdOf(key);
            const Ref<T> object = Objects().Get(key);
            if (!object || !TrySchedule(id, *object))
                ClearNotification(id);
        }
    }
};

/// Schedules a notification for the arrival of each of the player's marches.
class MarchArrivalNotificationProducer final : public RealmNotificationProducer<March> {
    using RealmNotificationProducer::RealmNotificationProducer;

    RealmStore::Objects<March>& Objects() const override { return observedStore->userMarches; }
    int IdOf(RealmKey key) const override { return GetId(NotificationType::MarchArrived, key); }
    bool TrySchedule(int id, const March& march) const override;
};

/// Schedules a notification for the time at which a hero of the player finishes the work at a job.
class ResourceGatheringNotificationProducer final : public RealmNotificationProducer<Activity> {
    using RealmNotificationProducer::RealmNotificationProducer;

    RealmStore::Objects<Activity>& Objects() const override { return observedStore->userActivities; }
    int IdOf(RealmKey key) const override { return GetId(NotificationType::ResourceGatheringComplete, key); }
    bool TrySchedule(int id, const Activity& activity) const override;
};

} // namespace Pellory
