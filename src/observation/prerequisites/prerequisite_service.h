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
    /// Registers a factory that evaluates and describes the rules of the group. If the group already has one, that one
    /// stays.
    static void RegisterPrerequisiteGroupFactory(std::string_view group,
                                                 const Ref<AbstractPrerequisiteGroupFactory>& factory);

    /// Adds an observer of all groups. It receives the name of each group that is notified, before the group's own
    /// observers are called.
    static void GlobalObserve(const ObserverCallback<std::string>& callback);
    static void RemoveGlobalObservation(const ObserverCallback<std::string>& callback);

    /// If the group has no factory, this only logs an error.
    static void ObservePrerequisiteGroup(std::string_view group, const ObserverCallback<>& callback);
    /// Observes each group of the set. Groups without a factory or a driver are skipped, and an error is logged.
    static void ObserveWithPrerequisiteSet(const PrerequisiteSet& set, const ObserverCallback<>& callback);
    /// Removes the observer from every group.
    static void RemoveObservation(const ObserverCallback<>& callback);

    /// Forgets all observers and drivers, but not the factories.
    static void ClearObservations();

    /// For drivers. An observer of several of the groups is called only once. Observers may cause further
    /// notifications.
    static void NotifyPrerequisiteGroupObservers(const std::vector<std::string>& groups);
    static void RegisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
    static void UnregisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
};

/// Lets observers watch the data that the prerequisites of some records depend on. `Extension::ObservePrerequisites` is
/// called for each record.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(std::vector<Ref<Record>> records) {
    return [records = std::move(records)](const ObserverCallback<>& callback) -> Callback<> {
        for (const Ref<Record>& record : records)
            Extension::ObservePrerequisites(*record, callback);
        return [callback] { PrerequisiteService::RemoveObservation(callback); };
    };
}

/// Lets observers watch the data that the prerequisites of one record depend on. The record may be null.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(const Ref<Record>& record) {
    return PrerequisitesOf<Extension>(record ? std::vector{record} : std::vector<Ref<Record>>());
}

} // namespace Nuvo
