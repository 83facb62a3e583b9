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
    /// "tech_tree.version". The member is converted to the type of the callback's parameter. If the store already has a
    /// hook for this key, the new one replaces it.
    void AddResponseHook(const std::string& key, ResponseHookCallback callback);

    /// Adds `target` to the store's transaction, and sets it whenever an answer or a push contains the member `key`.
    template <class T>
    void Mirror(const std::string& key, ObservableObject<T>& target) {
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

    /// The store's transaction. Add every observable of the store to it. Its observers are then notified only once a
    /// frame, even if several answers change it.
    AggregatedTransactional storeTrx;

private:
    void AddPrerequisiteGroup(const std::string& group, const Ref<AbstractPrerequisiteGroupFactory>& factory,
                              std::vector<IObservable<>*> sources);
    void OnResponseHookTransactionChanged(bool inTransaction);

    bool inStoreTrx = false;
    HashSet<Ref<IStoreLifecycleObserver>> lifecycleObservers;
};

/// Base of the stores. Each store is the client's observable copy of one part of the server's state. `New<BankStore>()`
/// creates the store. `BankStore::Instance()` returns it until the game restarts within its process.
///
///     class BankStore : public BaseStore<BankStore> { ... };
///
///     BankStore::BankStore() {
///         Mirror("bank_account", account);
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
