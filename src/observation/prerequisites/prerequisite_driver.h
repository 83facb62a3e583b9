#pragma once

#include "observation/observable.h"
#include "observation/store_lifecycle_observer.h"

#include <vector>

namespace Nuvo {

class IPrerequisiteDriver {
public:
    virtual ~IPrerequisiteDriver() = default;

    /// Returns the prerequisite groups that depend on the driver's store.
    virtual const std::vector<std::string>& PrerequisiteGroups() const = 0;
};

/// Notifies the observers of prerequisite groups when a store's data has changed. This base class contains what doesn't
/// depend on the type of the store. Drivers derive from `AbstractPrerequisiteDriver`.
class BasePrerequisiteDriver : public Object, public IPrerequisiteDriver, public IStoreLifecycleObserver {
public:
    const std::vector<std::string>& PrerequisiteGroups() const final { return groups; }
    void OnStoreTeardown() final;

protected:
    explicit BasePrerequisiteDriver(std::vector<std::string> groups);

    /// Starts observing the data that the groups depend on, usually with `Watch`.
    virtual void Setup() = 0;
    /// Ends the observations that `Setup` has begun. Observations that were begun with `Watch` end by themselves.
    virtual void Teardown() {}

    /// Notifies the observers of this driver's prerequisite groups whenever `source` changes. This ends by itself when
    /// the driver's store is torn down.
    void Watch(IObservable<>& source);
    /// Adds a prerequisite group to this driver. From now on, the observers of this group are also notified when a
    /// source changes that was passed to `Watch`.
    void AddGroup(const std::string& group);
    void NotifyPrerequisiteService();

    void Start();

private:
    std::vector<std::string> groups;
    std::vector<Handle<IObservable<>>> observedSources;
};

/// Notifies the observers of prerequisite groups when a store's data has changed. `AddStoreObserver` creates a driver,
/// usually in the store's constructor.
template <class Store>
class AbstractPrerequisiteDriver : public BasePrerequisiteDriver {
public:
    void OnStoreSetup() {
        observedStore->AddLifecycleObserver(this);
        Start();
    }

protected:
    AbstractPrerequisiteDriver(Store& store, std::vector<std::string> groups)
        : BasePrerequisiteDriver(std::move(groups)), observedStore(&store) {}

    Handle<Store> observedStore;
};

} // namespace Nuvo
