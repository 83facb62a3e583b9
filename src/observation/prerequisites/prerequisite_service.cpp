/*
 * Keeps track of who observes which prerequisite group and which drivers report changes to it.
 * Observers are filed by group, and a driver's notification passes through
 * `NotifyPrerequisiteGroupObservers`, which tells the global observers about each group and then
 * calls the group observers. Drivers are recorded so that `ObserveWithPrerequisiteSet` can refuse
 * groups that nobody reports on; notifying doesn't consult them. The tables are shared by the
 * whole process and emptied by `ClearObservations`, whereas factories are stored elsewhere and
 * survive it.
 */
#include "observation/prerequisites/prerequisite_service.h"

#include "foundation/logging/logging.h"
#include "foundation/singletons/singleton_utility.h"
#include "observation/prerequisites/base_prerequisite_extension.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "observation/simple_observable.h"

#include <algorithm>

namespace Nuvo {
namespace {

using Callbacks = HashSet<ObserverCallback<>>;
using DriverHandle = Handle<const IPrerequisiteDriver>;

SimpleObservable<std::string> globalObservers;
Dictionary<std::string, Callbacks> observersByGroup;
Dictionary<std::string, HashSet<DriverHandle>> driversByGroup;

// When the game restarts within its process, the stores are replaced, so observers and drivers of
// the old ones must not stay in the tables.
const ResetOnRestart resetObservations(&PrerequisiteService::ClearObservations);

void AddGroupCallback(std::string_view group, const ObserverCallback<>& callback) {
    Callbacks& callbacks = observersByGroup[group];
    // Orphaned callbacks are swept out whenever the group gains an observer, so they don't pile up
    // in a group that is observed again and again.
    callbacks.RemoveWhere([](const ObserverCallback<>& each) { return each.IsOrphaned(); });
    callbacks.Add(callback);
}

bool HasDriver(std::string_view group) {
    const HashSet<DriverHandle>* drivers = driversByGroup.Find(group);
    // The entry alone doesn't prove that a driver is left, because its handles can be null. At
    // least one must still point to a driver.
    return drivers && std::ranges::any_of(*drivers, [](const DriverHandle& driver) { return driver != nullptr; });
}

void CallSafely(const ObserverCallback<>& callback) {
    if (!callback) {
        Logging::LogError("[PrerequisiteService] Attempted to call null observer callback");
        return;
    }
    // An observer that fails must not keep the remaining ones from being called. This holds for
    // exceptions derived from `std::exception`; others pass through.
    try {
        callback();
    } catch (const std::exception& error) {
        Logging::LogException(error, "[PrerequisiteService] Error calling observer callback {0}\n{1}", error,
                              StackTraceOf(error));
    }
}

} // namespace

void PrerequisiteService::RegisterPrerequisiteGroupFactory(std::string_view group,
                                                           const Ref<AbstractPrerequisiteGroupFactory>& factory) {
    // Both tables need the factory: this one serves the descriptions of single conditions, the
    // next one evaluation and the check for supported groups.
    BasicPrerequisiteExtension::RegisterFactory(group, factory);
    BasePrerequisiteExtension::RegisterFactory(group, factory);
}

void PrerequisiteService::GlobalObserve(const ObserverCallback<std::string>& callback) {
    globalObservers.Observe(callback);
}

void PrerequisiteService::RemoveGlobalObservation(const ObserverCallback<std::string>& callback) {
    globalObservers.RemoveObservation(callback);
}

void PrerequisiteService::ObservePrerequisiteGroup(std::string_view group, const ObserverCallback<>& callback) {
    // Unlike `ObserveWithPrerequisiteSet`, this doesn't require a driver, so an observer may be
    // added before the driver of its group has started.
    if (BasePrerequisiteExtension::IsGroupTypeSupported(group))
        AddGroupCallback(group, callback);
    else
        Logging::LogError(
            "$[PrerequisiteService] PrerequisiteGroupType {0} not in supported groups list. Skipping Observation",
            group);
}

void PrerequisiteService::ObserveWithPrerequisiteSet(const PrerequisiteSet& set, const ObserverCallback<>& callback) {
    // Each group is judged by itself. If a set has two groups and only the first has a driver, the
    // callback is added to the first, and an error is logged for the second.
    for (const auto& [group, prerequisite] : set.prerequisites) {
        if (!BasePrerequisiteExtension::IsGroupTypeSupported(group))
            Logging::LogError("$[PrerequisiteService] PrerequisiteGroupType {0} from PrerequisiteSet {1} not in "
                              "supported groups list. Skipping Observation",
                              group, set);
        else if (!HasDriver(group))
            Logging::LogError("$[PrerequisiteService] PrerequisiteGroupType {0} from PrerequisiteSet {1} does not have "
                              "a related PrerequisiteDriver and will never be fired. Skipping Observation",
                              group, set);
        else
            AddGroupCallback(group, callback);
    }
}

void PrerequisiteService::RemoveObservation(const ObserverCallback<>& callback) {
    // Searches all groups, so the caller needn't remember which ones it observed. A group's set
    // stays in the table even when it becomes empty.
    for (auto& [group, callbacks] : observersByGroup)
        callbacks.Remove(callback);
}

void PrerequisiteService::ClearObservations() {
    observersByGroup.Clear();
    globalObservers.ClearObservation();
    // A driver has to register again after this. One that is torn down later finds no entry, which
    // `UnregisterPrerequisiteDriver` tolerates.
    driversByGroup.Clear();
}

void PrerequisiteService::NotifyPrerequisiteGroupObservers(const std::vector<std::string>& groups) {
    // Collects the callbacks in a set, so that an observer of several groups is only called once.
    Callbacks callbacksToCall;
    // If one callback observes both "hero_levels" and "user_meta" and both are passed, global
    // observers are notified twice, once for each name, but the callback runs once, after the
    // loop.
    for (const std::string& group : groups) {
        // `Find` is used instead of `[]` so that notifying a group without observers doesn't
        // create an entry for it.
        if (const Callbacks* callbacks = observersByGroup.Find(group))
            callbacksToCall.AddAll(*callbacks);
        globalObservers.NotifyObserversSafe(group);
    }
    // Iterates over a local copy, so a callback may add or remove observers without disturbing
    // this loop. An observer that is added meanwhile has to wait for the next notification.
    for (const ObserverCallback<>& callback : callbacksToCall)
        CallSafely(callback);
}

// A driver calls `NotifyPrerequisiteGroupObservers` when the data that its groups depend on may have changed.
void PrerequisiteService::RegisterPrerequisiteDriver(const IPrerequisiteDriver& driver) {
    for (const std::string& group : driver.PrerequisiteGroups()) {
        // `[]` creates the set for the group's first driver. Several drivers may share a group;
        // the error is only for the same driver being added again, which leaves the set unchanged.
        if (!driversByGroup[group].Add(&driver))
            Logging::LogError("$[PrerequisiteService] Two of the same IPrerequisiteDriver instanced added for group: "
                              "{0}. Current driver {1}",
                              group, ShortTypeName(typeid(driver)));
    }
}

void PrerequisiteService::UnregisterPrerequisiteDriver(const IPrerequisiteDriver& driver) {
    // Relies on the driver's current list of groups, so a driver must unregister before it changes
    // that list, as `AddGroup` does.
    for (const std::string& group : driver.PrerequisiteGroups()) {
        HashSet<DriverHandle>* drivers = driversByGroup.Find(group);
        // Dropping the entry together with its last driver keeps the table free of empty sets.
        // `drivers` must not be used after that.
        if (drivers && drivers->Remove(&driver) && drivers->IsEmpty())
            driversByGroup.Remove(group);
    }
}

} // namespace Nuvo
