#pragma once

#include "observation/observation_set.h"

#include <string_view>
#include <vector>

namespace Nuvo {

class AbstractPrerequisiteGroupFactory;
class IPrerequisiteDriver;
struct PrerequisiteSet;

/// Notifies observers when data that a prerequisite group depends on may have changed. Main thread only.
class PrerequisiteService {
public:
    /// Registers the factory that evaluates and describes the prerequisites of a group. Does nothing if the group
    /// already has a factory.
    static void RegisterPrerequisiteGroupFactory(std::string_view group,
                                                 const Ref<AbstractPrerequisiteGroupFactory>& factory);

    /// Adds an observer of all groups. It receives the name of each group whose data may have changed, before the
    /// group's own observers are called.
    static void GlobalObserve(const ObserverCallback<std::string>& callback);
    static void RemoveGlobalObservation(const ObserverCallback<std::string>& callback);

    /// Calls `callback` whenever the values that this prerequisite group compares may have changed, such as the levels
    /// of the heroes for "hero_levels". If no `AbstractPrerequisiteGroupFactory` is registered for the group, this only
    /// logs an error. If no `IPrerequisiteDriver` is registered for it, `callback` never runs.
    static void ObservePrerequisiteGroup(std::string_view group, const ObserverCallback<>& callback);
    /// Observes each prerequisite group of the set. Groups without a registered factory or driver are skipped, and an
    /// error is logged.
    static void ObserveWithPrerequisiteSet(const PrerequisiteSet& set, const ObserverCallback<>& callback);
    /// Removes the observer from every group.
    static void RemoveObservation(const ObserverCallback<>& callback);

    /// Removes all observers, and all drivers, which report changes to this class. Keeps the factories.
    static void ClearObservations();

    /// Notifies the observers of these groups, and calls each observer only once. Drivers call this function when the
    /// data that the groups depend on may have changed.
    static void NotifyPrerequisiteGroupObservers(const std::vector<std::string>& groups);
    static void RegisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
    static void UnregisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
};

/// Returns a source that notifies its observers when a prerequisite of one of the records may have become met or unmet.
/// Calls `Extension::ObservePrerequisites` for each record.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(std::vector<Ref<Record>> records) {
    return [records = std::move(records)](const ObserverCallback<>& callback) -> Callback<> {
        for (const Ref<Record>& record : records)
            Extension::ObservePrerequisites(*record, callback);
        return [callback] { PrerequisiteService::RemoveObservation(callback); };
    };
}

/// Returns a source for observing the prerequisites of one record, which may be null.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(const Ref<Record>& record) {
    return PrerequisitesOf<Extension>(record ? std::vector{record} : std::vector<Ref<Record>>());
}

} // namespace Nuvo
