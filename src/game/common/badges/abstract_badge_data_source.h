#pragma once

#include "engine/scene/component.h"
#include "observation/observation_set.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

class AbstractTimerTracker;

class IBadgeDataConsumer {
public:
    virtual ~IBadgeDataConsumer() = default;

    /// A count of a started source has changed.
    virtual void OnDriverUpdate() = 0;
};

/// Counts what waits behind a button, for the `BadgeController` on its node. A subclass says what
/// to watch and how to count; starting, the first count and stopping are done here.
///
///     void MailBadgeDataSource::Observe() { Watch(MailStore::Instance().unreadCount); }
///     void MailBadgeDataSource::UpdateBadgeCount() { SetCount(MailStore::Instance().unreadCount); }
class AbstractBadgeDataSource : public Component {
public:
    int GetCount() const { return count; }
    void SetCount(int newCount);
    /// Whether the source adds at least one to its badge, also while it counts nothing.
    bool CapCountAtOne() const { return capCountAtOne; }

    virtual void StartObserving();
    /// Ends what the `Watch` functions and `observations` began, and `Recount`'s observations of prerequisites.
    virtual void StopObserving();

    /// Until then the consumer hears nothing.
    void OnBadgeStart() { started = true; }
    void SetBadgeConsumer(const Handle<IBadgeDataConsumer>& consumer);
    void NotifyParent() const;

    static void Describe(Fields<AbstractBadgeDataSource>& fields);

protected:
    void OnCreate() override;

    /// Whether the stores exist. Without them the source neither observes nor counts.
    virtual bool CanObserve() const { return true; }
    virtual void Observe() = 0;
    /// Ends in `SetCount`.
    virtual void UpdateBadgeCount() = 0;

    /// `UpdateBadgeCount` as an observer.
    ObserverCallback<> Recount() { return {this, &AbstractBadgeDataSource::UpdateBadgeCount}; }

    /// Counts again whenever one of them notifies.
    template <class... Sources>
    void Watch(Sources&... sources) {
        (observations.Observe(sources, Recount()), ...);
    }
    /// Counts again whenever the player's level of that feature changes.
    void WatchUnfolding(const std::string& key);
    /// Counts again whenever the state of one of these changes, and no longer for those given before.
    void WatchTimers(const std::vector<Ref<AbstractTimerTracker>>& trackers);

    ObservationSet observations;

private:
    bool capCountAtOne = false;
    bool getBadgeController = true;
    int count = 0;
    bool started = false;
    bool observing = false;
    Handle<IBadgeDataConsumer> controller;
    ObservationSet timerObservations;
};

} // namespace Pellory
