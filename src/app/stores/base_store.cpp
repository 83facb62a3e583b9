#include "app/stores/base_store.h"

#include "app/base_application.h"
#include "net/remote_client.h"

namespace Nuvo {

StoreCore::StoreCore() {
    BaseApplication& application = BaseApplication::Instance();
    application.GetRemoteClient().AddResponseHookTransactionObserver(
        {this, &StoreCore::OnResponseHookTransactionChanged});
    application.globalFrameTx.Add(storeTrx);
}

void StoreCore::AddResponseHook(const std::string& key, ResponseHookCallback callback) {
    BaseApplication::Instance().GetRemoteClient().AddResponseHook(key, std::move(callback));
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
