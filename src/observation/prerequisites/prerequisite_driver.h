#pragma once

#include "observation/observable.h"
#include "observation/store_lifecycle_observer.h"

#include <vector>

namespace Nuvo {

class IPrerequisiteDriver {
public:
    virtual ~IPrerequisiteDriver() = default;

    /// The prerequisite groups that depend on the driver's store.
    virtual const std::vector<std::string>& PrerequisiteGroups() const = 0;
};

/// The part of `AbstractPrerequisiteDriver` that does not depend on the store's type.
class BasePrerequisiteDriver : public Object, public IPrerequisiteDriver, public IStoreLifecycleObserver {
public:
    const std::vector<std::string>& PrerequisiteGroups() const final { return groups; }
    void OnStoreTeardown() final;

protected:
    explicit BasePrerequisiteDriver(std::vector<std::string> groups);

    /// Starts observing the data that the groups depend on, usually with `Watch`.
    virtual void Setup() = 0;
    /// Stops those observations that `Setup` began without `Watch`.
    virtual void Teardown() {}

    /// Notifies the observers of the groups whenever `source` changes, until the store is torn down.
    void Watch(IObservable<>& source);
    /// Adds a prerequisite group. Its observers are notified whenever one of the watched sources changes.
    void AddGroup(const std::string& group);
    void NotifyPrerequisiteService();

    void Start();

private:
    std::vector<std::string> groups;
    std::vector<Handle<IObservable<>>> watched;
};

/// Notifies the observers of prerequisite groups when a store's data has changed. The store's constructor creates the
/// driver with `New<Driver>(*this)->OnStoreSetup()`, and the store then owns it.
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
