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

private:
    void Setup() override {
        for (IObservable<>* source : std::exchange(sources, {}))
            Watch(*source);
    }

    std::vector<IObservable<>*> sources;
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
    New<SourcesPrerequisiteDriver>(*this, group, std::move(sources))->OnStoreSetup();
    PrerequisiteService::RegisterPrerequisiteGroupFactory(group, factory);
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
