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

    /// The store owns the observer until its teardown.
    void AddLifecycleObserver(const Ref<IStoreLifecycleObserver>& observer);

protected:
    /// The application and its remote client must exist.
    StoreCore();

    /// Hears a member of any answer, such as "user" or "tech_tree.version", as the type of the
    /// callback's parameter. Replaces this store's earlier hook on that key.
    void AddResponseHook(const std::string& key, ResponseHookCallback callback);

    /// Joins `target` to the store's transaction, and sets it to the member `key` of any answer.
    template <class T>
    void Mirror(const std::string& key, ObservableObject<T>& target) {
        storeTrx.Add(target);
        AddResponseHook(key, {this, [&target](const T& value) { target.SetVal(value); }});
    }

    /// Lets rules test the group `Factory::GROUP`, and has them tested again whenever a source notifies.
    template <class Factory, class... Sources>
    void AddPrerequisiteGroup(Sources&... sources) {
        AddPrerequisiteGroup(Factory::GROUP, New<Factory>(), {&sources...});
    }

    virtual void OnResponseHookTransactionStarted();
    virtual void OnResponseHookTransactionEnded();

    void TearDown();

    /// Add each observable to it, so that its observers hear all of a frame's answers as one change.
    AggregatedTransactional storeTrx;

private:
    void AddPrerequisiteGroup(const std::string& group, const Ref<AbstractPrerequisiteGroupFactory>& factory,
                              std::vector<IObservable<>*> sources);
    void OnResponseHookTransactionChanged(bool inTransaction);

    bool inStoreTrx = false;
    HashSet<Ref<IStoreLifecycleObserver>> lifecycleObservers;
};

/// The client's observable copy of one slice of the server's state. `New<BankStore>()` makes it the
/// instance of its type until a restart.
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
