#pragma once

#include "observation/observable.h"
#include "observation/store_lifecycle_observer.h"

#include <vector>

namespace Nuvo {

class IPrerequisiteDriver {
public:
    virtual ~IPrerequisiteDriver() = default;

    /// The groups that the driver's store feeds.
    virtual const std::vector<std::string>& PrerequisiteGroups() const = 0;
};

/// The part of `AbstractPrerequisiteDriver` that does not depend on the store's type.
class BasePrerequisiteDriver : public Object, public IPrerequisiteDriver, public IStoreLifecycleObserver {
public:
    const std::vector<std::string>& PrerequisiteGroups() const final { return groups; }
    void OnStoreTeardown() final;

protected:
    explicit BasePrerequisiteDriver(std::vector<std::string> groups);

    /// Starts observing whatever feeds the groups, usually with `Watch`.
    virtual void Setup() = 0;
    /// Stops the observations that `Setup` began by other means than `Watch`.
    virtual void Teardown() {}

    /// Signals the groups whenever `source` notifies, until the store is torn down.
    void Watch(IObservable<>& source);
    /// The same sources then signal that group too.
    void AddGroup(const std::string& group);
    void NotifyPrerequisiteService();

    void Start();

private:
    std::vector<std::string> groups;
    std::vector<Handle<IObservable<>>> watched;
};

/// Tells `PrerequisiteService` when a store's data has changed. The store's constructor runs
/// `New<Driver>(*this)->OnStoreSetup()`, and owns the driver from then on as a lifecycle observer.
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
