#include "app/stores/base_store.h"

#include "app/base_application.h"
#include "net/remote_client.h"
#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Nuvo {
namespace {

class SourcesPrerequisiteDriver : public AbstractPrerequisiteDriver<StoreCore> {
public:
    SourcesPrerequisiteDriver(StoreCore& store, const std::string& group, std::vector<IObservable<>*> sources)
        : AbstractPrerequisiteDriver(store, {group}), sources(std::move(sources)) {}

    using AbstractPrerequisiteDriver::AddGroup;

    const std::vector<IObservable<>*> sources;

private:
    void Setup() override {
        for (IObservable<>* source : sources)
            Watch(*source);
    }
};

} // namespace

StoreCore::StoreCore() {
    BaseApplication& application = BaseApplication::Instance();
    application.GetRemoteClient().AddResponseHookTransactionObserver(
        {this, &StoreCore::OnResponseHookTransactionChanged});
    application.globalFrameTx.Add(storeTrx);
}

void StoreCore::AddLifecycleObserver(const Ref<IStoreLifecycleObserver>& observer) {
    lifecycleObservers.Add(observer);
}

void StoreCore::AddResponseHook(const std::string& key, ResponseHookCallback callback) {
    BaseApplication::Instance().GetRemoteClient().AddResponseHook(key, std::move(callback));
}

void StoreCore::AddPrerequisiteGroup(const std::string& group, const Ref<AbstractPrerequisiteGroupFactory>& factory,
                                     std::vector<IObservable<>*> sources) {
    PrerequisiteService::RegisterPrerequisiteGroupFactory(group, factory);
    // A driver watches the observables on which a prerequisite group depends, which are its `sources`. Groups with the
    // same sources share a driver, so that an observer of several of these groups is notified only once.
    for (const Ref<IStoreLifecycleObserver>& observer : lifecycleObservers) {
        if (const auto driver = observer.As<SourcesPrerequisiteDriver>(); driver && driver->sources == sources)
            return driver->AddGroup(group);
    }
    AddStoreObserver<SourcesPrerequisiteDriver>(*this, group, std::move(sources));
}

void StoreCore::OnResponseHookTransactionChanged(bool inTransaction) {
    if (inTransaction)
        OnResponseHookTransactionStarted();
    else
        OnResponseHookTransactionEnded();
}

void StoreCore::OnResponseHookTransactionStarted() {
    BaseApplication::Instance().BeginGlobalFrameTransaction();
    if (!inStoreTrx)
        inStoreTrx = storeTrx.BeginTransaction();
}

void StoreCore::OnResponseHookTransactionEnded() {
    if (!inStoreTrx)
        return;
    storeTrx.CommitTransaction();
    inStoreTrx = false;
}

void StoreCore::TearDown() {
    for (const Ref<IStoreLifecycleObserver>& observer : lifecycleObservers)
        observer->OnStoreTeardown();
    lifecycleObservers.Clear();
}

} // namespace Nuvo
