#pragma once

#include "observation/observation_set.h"

#include <string_view>
#include <vector>

namespace Nuvo {

class AbstractPrerequisiteGroupFactory;
class IPrerequisiteDriver;
struct PrerequisiteSet;

/// Tells observers when a fact behind a prerequisite group may have changed. Main thread only.
class PrerequisiteService {
public:
    /// For evaluation and for display. A group that has a factory keeps it.
    static void RegisterPrerequisiteGroupFactory(std::string_view group,
                                                 const Ref<AbstractPrerequisiteGroupFactory>& factory);

    /// A global observer hears the name of every signalled group, before any group's own observers.
    static void GlobalObserve(const ObserverCallback<std::string>& callback);
    static void RemoveGlobalObservation(const ObserverCallback<std::string>& callback);

    /// A group without a factory is logged and skipped.
    static void ObservePrerequisiteGroup(std::string_view group, const ObserverCallback<>& callback);
    /// Observes each group of the set. One without a factory or a driver is logged and skipped.
    static void ObserveWithPrerequisiteSet(const PrerequisiteSet& set, const ObserverCallback<>& callback);
    /// From every group.
    static void RemoveObservation(const ObserverCallback<>& callback);

    /// Forgets all observers and drivers, but not the factories.
    static void ClearObservations();

    /// For drivers. A callback that observes several of the groups is called once. Signals may nest.
    static void NotifyPrerequisiteGroupObservers(const std::vector<std::string>& groups);
    static void RegisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
    static void UnregisterPrerequisiteDriver(const IPrerequisiteDriver& driver);
};

/// The facts behind the rules of some records, which `Extension::ObservePrerequisites` observes.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(std::vector<Ref<Record>> records) {
    return [records = std::move(records)](const ObserverCallback<>& callback) -> Callback<> {
        for (const Ref<Record>& record : records)
            Extension::ObservePrerequisites(*record, callback);
        return [callback] { PrerequisiteService::RemoveObservation(callback); };
    };
}

/// The same for one. A null record has none.
template <class Extension, class Record>
ObservationSource PrerequisitesOf(const Ref<Record>& record) {
    return PrerequisitesOf<Extension>(record ? std::vector{record} : std::vector<Ref<Record>>());
}

} // namespace Nuvo
