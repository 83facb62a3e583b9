#pragma once

#include "foundation/singletons/singleton.h"
#include "net/response_hook.h"
#include "observation/aggregated_transactional.h"
#include "observation/observable_object.h"
#include "observation/store_lifecycle_observer.h"
#include "runtime/hash_set.h"

namespace Nuvo {

class AbstractPrerequisiteGroupFactory;

/// The part of `BaseStore` that does not depend on the store's type.
class StoreCore : public Object {
public:
    /// The number of commits of the store's transaction, whether or not anything changed.
    virtual uint32_t Version() const { return storeTrx.TransactionCount(); }

    /// Adds an observer that is notified when the store is torn down. The store owns it until then.
    void AddLifecycleObserver(const Ref<IStoreLifecycleObserver>& observer);

protected:
    /// The application and its remote client must exist.
    StoreCore();

    /// Adds a hook: `callback` runs whenever an answer or a push contains the member `key`, such as "user" or
    /// "tech_tree.version". Rows that can't be converted to the type of the callback's parameter are left out. If the
    /// member as a whole can't be converted, the callback doesn't run. Both cases are logged as errors. A second hook
    /// of this store for the same key replaces the first one.
    void AddResponseHook(const std::string& key, ResponseHookCallback callback);

    /// Sets `target` to the value of the member `key` whenever an answer or a push contains it. Also adds `target` to
    /// the store's transaction.
    template <class T>
    void MirrorMember(const std::string& key, ObservableObject<T>& target) {
        storeTrx.Add(target);
        AddResponseHook(key, {this, [&target](const T& value) { target.SetVal(value); }});
    }

    /// Adds the prerequisite group `Factory::GROUP`. Its observers are notified whenever one of the sources changes.
    template <class Factory, class... Sources>
    void AddPrerequisiteGroup(Sources&... sources) {
        AddPrerequisiteGroup(Factory::GROUP, New<Factory>(), {&sources...});
    }

    virtual void OnResponseHookTransactionStarted();
    virtual void OnResponseHookTransactionEnded();

    void TearDown();

    /// The transaction to which all observables of the store should be added. Their observers are then notified only
    /// once a frame, even if several answers change them.
    AggregatedTransactional storeTrx;

private:
    void AddPrerequisiteGroup(const std::string& group, const Ref<AbstractPrerequisiteGroupFactory>& factory,
                              std::vector<IObservable<>*> sources);
    void OnResponseHookTransactionChanged(bool inTransaction);

    bool inStoreTrx = false;
    HashSet<Ref<IStoreLifecycleObserver>> lifecycleObservers;
};

/// Base of the stores. Most stores are the client's observable copy of one part of the server's state.
/// `New<BankStore>()` creates the store, and `BankStore::Instance()` returns it.
///
///     class BankStore : public BaseStore<BankStore> { ... };
///
///     BankStore::BankStore() {
///         MirrorMember("bank_account", account);
///         storeTrx.AddAll(balances, loans);
///         AddResponseHook("balances", {this, &BankStore::OnBalances});
///     }
template <class T>
class BaseStore : public Singleton<T, StoreCore> {
public:
    void ClearSingletonInstance() override {
        this->TearDown();
        Singleton<T, StoreCore>::ClearSingletonInstance();
    }
};

} // namespace Nuvo
