#pragma once

#include "engine/scene/component.h"
#include "observation/observation_set.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

class AbstractTimerTracker;

class IBadgeDataConsumer {
public:
    virtual ~IBadgeDataConsumer() = default;

    /// Called when one of the badge sources may have a new count.
    virtual void OnDriverUpdate() = 0;
};

/// Counts something for the badge of a button, such as unread messages. A subclass defines what to observe and how to
/// count.
///
///     void MailBadgeDataSource::Observe() { Watch(MailStore::Instance().unreadCount); }
///     void MailBadgeDataSource::UpdateBadgeCount() { SetCount(MailStore::Instance().unreadCount); }
class AbstractBadgeDataSource : public Component {
public:
    int GetCount() const { return count; }
    void SetCount(int newCount);
    /// Whether this source always adds at least 1 to the badge, even if its count is 0. In spite of the name, higher
    /// counts aren't limited.
    bool CapCountAtOne() const { return capCountAtOne; }

    virtual void StartObserving();
    /// Removes all observers that were added with the `Watch` functions and `observations`. Also removes the observer
    /// `RecountCallback()` from `PrerequisiteService`.
    virtual void StopObserving();

    /// Call this when the consumer is ready. Before that, the source doesn't notify the consumer of changes.
    void OnBadgeStart() { started = true; }
    void SetBadgeConsumer(const Handle<IBadgeDataConsumer>& consumer);
    void NotifyParent() const;

    static void Describe(Fields<AbstractBadgeDataSource>& fields);

protected:
    void OnCreate() override;

    /// Whether the stores that the source reads exist. If not, the source neither observes nor counts.
    virtual bool CanObserve() const { return true; }
    virtual void Observe() = 0;
    /// Subclasses count here, and pass the result to `SetCount`.
    virtual void UpdateBadgeCount() = 0;

    /// Returns an observer that calls `UpdateBadgeCount`.
    ObserverCallback<> RecountCallback() { return {this, &AbstractBadgeDataSource::UpdateBadgeCount}; }

    /// Calls `UpdateBadgeCount` whenever one of the sources notifies its observers.
    template <class... Sources>
    void Watch(Sources&... sources) {
        (observations.Observe(sources, RecountCallback()), ...);
    }
    /// Calls `UpdateBadgeCount` whenever the player's unlocked level of the feature `key` changes.
    void WatchUnfolding(const std::string& key);
    /// Calls `UpdateBadgeCount` whenever the state of one of the trackers changes. Trackers that were passed earlier
    /// are no longer observed.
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
