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

    /// Calls `callback` whenever the group's data may have changed. If the group has no factory, this only logs an
    /// error.
    static void ObservePrerequisiteGroup(std::string_view group, const ObserverCallback<>& callback);
    /// Observes each group of the set. Groups without a factory or a driver are skipped, and an error is logged.
    static void ObserveWithPrerequisiteSet(const PrerequisiteSet& set, const ObserverCallback<>& callback);
    /// Removes the observer from every group.
    static void RemoveObservation(const ObserverCallback<>& callback);

    /// Forgets all observers and drivers, but not the factories.
    static void ClearObservations();

    /// Drivers call this when the data of these groups may have changed. An observer of several of the groups is called
    /// only once. An observer may call this function again.
    static void NotifyPrerequisiteGroupObservers(const std::vector<std::string>& groups);
    static void RegisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
    static void UnregisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
};

/// Returns a source for observing the prerequisites of several records. Its observers are notified when one of these
/// prerequisites may have changed between met and unmet. `Extension::ObservePrerequisites` is called for each record.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(std::vector<Ref<Record>> records) {
    return [records = std::move(records)](const ObserverCallback<>& callback) -> Callback<> {
        for (const Ref<Record>& record : records)
            Extension::ObservePrerequisites(*record, callback);
        return [callback] { PrerequisiteService::RemoveObservation(callback); };
    };
}

/// Does the same for a single record, which may be null.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(const Ref<Record>& record) {
    return PrerequisitesOf<Extension>(record ? std::vector{record} : std::vector<Ref<Record>>());
}

} // namespace Nuvo
