/*
 * Links the sources that a driver watches to the observers of its prerequisite groups. `Start`
 * registers the driver and then runs `Setup`, which usually calls `Watch`. A change of any watched
 * source reports all groups of the driver, until `OnStoreTeardown` ends this.
 */
#include "observation/prerequisites/prerequisite_driver.h"

#include "observation/prerequisites/prerequisite_service.h"

namespace Nuvo {

BasePrerequisiteDriver::BasePrerequisiteDriver(std::vector<std::string> groups) : groups(std::move(groups)) {}

void BasePrerequisiteDriver::Start() {
    PrerequisiteService::RegisterPrerequisiteDriver(*this);
    Setup();
}

void BasePrerequisiteDriver::OnStoreTeardown() {
    // `std::exchange` empties the member first, so a repeated teardown finds no sources.
    for (const Handle<IObservable<>>& source : std::exchange(observedSources, {})) {
        if (source)
            source->RemoveObservation({this, &BasePrerequisiteDriver::NotifyPrerequisiteService});
    }
    Teardown();
    PrerequisiteService::UnregisterPrerequisiteDriver(*this);
}

void BasePrerequisiteDriver::Watch(IObservable<>& source) {
    source.Observe({this, &BasePrerequisiteDriver::NotifyPrerequisiteService});
    observedSources.emplace_back(&source);
}

void BasePrerequisiteDriver::AddGroup(const std::string& group) {
    // The service files a driver under the groups that it lists at that moment. Registering again
    // without leaving first would add the driver twice to its old groups, which logs an error.
    PrerequisiteService::UnregisterPrerequisiteDriver(*this);
    groups.push_back(group);
    PrerequisiteService::RegisterPrerequisiteDriver(*this);
}

void BasePrerequisiteDriver::NotifyPrerequisiteService() {
    PrerequisiteService::NotifyPrerequisiteGroupObservers(groups);
}

} // namespace Nuvo
