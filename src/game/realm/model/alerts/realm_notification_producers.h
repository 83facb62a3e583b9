#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {

/// Keeps a local notification for each of the player's objects that awaits its end.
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
    /// False when there is nothing left to wait for.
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

/// For each march that is on its way.
class MarchArrivalNotificationProducer final : public RealmNotificationProducer<March> {
    using RealmNotificationProducer::RealmNotificationProducer;

    RealmStore::Objects<March>& Objects() const override { return observedStore->userMarches; }
    int IdOf(RealmKey key) const override { return GetId(NotificationType::MarchArrived, key); }
    bool TrySchedule(int id, const March& march) const override;
};

/// For each gathering, due at its end.
class ResourceGatheringNotificationProducer final : public RealmNotificationProducer<Activity> {
    using RealmNotificationProducer::RealmNotificationProducer;

    RealmStore::Objects<Activity>& Objects() const override { return observedStore->userActivities; }
    int IdOf(RealmKey key) const override { return GetId(NotificationType::ResourceGatheringComplete, key); }
    bool TrySchedule(int id, const Activity& activity) const override;
};

} // namespace Pellory
