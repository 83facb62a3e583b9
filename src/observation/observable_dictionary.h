#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// A dictionary that notifies its observers of changes. The observers from `ObserveDiff` are called first, then those
/// from `ObserveKey`, and then those from `Observe`. For an added or removed key, observers receive a default `V` in
/// place of the missing value.
template <class K, class V>
class ObservableDictionary : public BaseObservable {
public:
    using Map = Dictionary<K, V>;
    using Key = K;
    using Mapped = V;
    using Lookup = typename Map::Lookup;
    using value_type = typename Map::value_type;
    using const_iterator = typename Map::const_iterator;
    using iterator = const_iterator;

    /// Receives a map from each changed key to its previous value. The map is valid only during the call.
    using DiffObserver = ObserverCallback<Map>;
    /// Receives the old value and the new one.
    using KeyObserver = ObserverCallback<V, V>;

    int Count() const { return entries->Count(); }
    bool IsEmpty() const { return entries->IsEmpty(); }
    bool Contains(Lookup key) const { return entries->Contains(key); }
    bool Contains(Lookup key, const V& value) const { return Contains(key) && IsUnchanged(At(key), value); }
    const V* Find(Lookup key) const { return entries->Find(key); }
    const V& At(Lookup key) const { return entries->At(key); }
    V Get(Lookup key, V fallback = V()) const { return entries->Get(key, std::move(fallback)); }
    std::vector<K> Keys() const { return entries->Keys(); }
    std::vector<V> Values() const { return entries->Values(); }
    iterator begin() const { return BackingDictionary().begin(); }
    iterator end() const { return BackingDictionary().end(); }

    /// Direct access to the entries. Observers aren't notified of changes made through it.
    Map& BackingDictionary() { return *entries; }
    const Map& BackingDictionary() const { return *entries; }
    operator const Map&() const { return *entries; }

    /// Stores the value, and notifies the observers if it differs from the old one. For a new key, the old value is a
    /// default `V`. With `forceDiff`, notifies them in any case, for example after the fields of a stored record were
    /// changed.
    void Put(Lookup key, V value, bool forceDiff = false) {
        if constexpr (isRef<K>) {
            if (!key)
                throw ArgumentError("A key cannot be null");
        }
        V previous = Get(key);
        if (!forceDiff && IsUnchanged(previous, value)) {
            // A new key with a default value must be stored, too.
            entries->Set(key, std::move(value));
            return;
        }
        // If an earlier change in this transaction has already added the key to `diff`, the old value there stays.
        diff.TryAdd(key, std::move(previous));
        entries->Set(key, std::move(value));
        OnChanged();
    }

    /// Does the same as `Put`. Templates use it if they also accept a `Dictionary`, which has no `Put`.
    void Set(Lookup key, V value) { Put(key, std::move(value)); }

    bool Remove(Lookup key) {
        const V* previous = Find(key);
        if (!previous)
            return false;
        diff.TryAdd(key, *previous);
        entries->Remove(key);
        OnChanged();
        return true;
    }

    /// Removes the key, but only if its current value is `value`.
    bool Remove(Lookup key, const V& value) { return Contains(key, value) && Remove(key); }

    void Clear() {
        if (IsEmpty())
            return;
        Map cleared = std::exchange(*entries, Map());
        if (diff.IsEmpty()) {
            diff = std::move(cleared);
        } else {
            for (auto& [key, value] : cleared)
                diff.TryAdd(key, std::move(value));
        }
        OnChanged();
    }

    /// Replaces all entries. Observers are notified as if every key of the new dictionary had just been added, even if
    /// the key existed before. Keys that the new dictionary lacks are reported as removed.
    void ReplaceBackingDictionary(Map newDictionary) {
        ReplaceEntries(std::make_shared<Map>(std::move(newDictionary)));
    }

    /// Replaces all entries by those of `newDictionary`, without copying them: a later change to one dictionary also
    /// changes the other.
    template <std::same_as<DictionaryRef> Shared>
    void ReplaceBackingDictionary(const Shared& newDictionary) {
        // The pointer leads to the entries, and keeps alive the copy of `newDictionary` that shares them.
        ReplaceEntries(std::shared_ptr<Map>(std::make_shared<Shared>(newDictionary), &newDictionary.Entries()));
    }

    void ObserveDiff(const DiffObserver& callback) { diffObservable.Observe(callback); }
    void RemoveDiffObservation(const DiffObserver& callback) { diffObservable.RemoveObservation(callback); }

    /// Calls `callback` whenever the value of `key` changes. The key need not exist yet.
    void ObserveKey(Lookup key, const KeyObserver& callback) {
        Ref<KeyObservable>& observers = keyObservables[key];
        if (!observers)
            observers = New<KeyObservable>();
        observers->Observe(callback);
    }

    void RemoveObservationOnKey(Lookup key, const KeyObserver& callback) {
        if (const Ref<KeyObservable> observers = keyObservables.Get(key))
            observers->RemoveObservation(callback);
    }

    void ClearKeyObservation(Lookup key) { keyObservables.Remove(key); }

    /// Calls the observers that take no arguments. This function and `NotifyDiffObservers` do nothing while a
    /// transaction is open.
    void NotifyObservers() const {
        if (!IsInTransaction())
            CallObserversSafe();
    }

    void NotifyDiffObservers(const Map& changes) const {
        if (!IsInTransaction())
            diffObservable.NotifyObserversSafe(changes);
    }

    /// Notifies the observers of this key, unless a transaction is open. If one is open and `force` is true, the commit
    /// will notify all observers as if this key had changed, with `newValue` as its old value.
    void NotifyKeyObservers(Lookup key, V oldValue, V newValue, bool force = false) {
        if (IsInTransaction()) {
            if (force)
                diff.Set(key, std::move(newValue));
        } else if (const Ref<KeyObservable> observers = keyObservables.Get(key)) {
            observers->NotifyObserversSafe(oldValue, newValue);
        }
    }

    /// Notifies the observers as if every key had just been added. While a transaction is open, this is left to the
    /// commit.
    void NotifyObserversFull() {
        for (const value_type& entry : *entries)
            diff.Set(entry.key, V());
        if (HasChanges() && !IsInTransaction())
            AnnounceChanges();
    }

private:
    using KeyObservable = SimpleObservable<V, V>;

    bool HasChanges() const final { return !diff.IsEmpty(); }
    void ForgetChanges() final { diff.Clear(); }

    void AnnounceChanges() final {
        // Any observer may destroy this dictionary. `self` is then null.
        const Handle<Object> self = this;
        const Map changes = std::exchange(diff, Map());
        diffObservable.NotifyObserversSafe(changes);
        for (const auto& [key, previous] : changes) {
            if (const Ref<KeyObservable> observers = self ? keyObservables.Get(key) : nullptr)
                observers->NotifyObserversSafe(previous, Get(key));
        }
        if (self)
            CallObserversSafe();
    }

    void ReplaceEntries(std::shared_ptr<Map> newEntries) {
        for (const auto& [key, value] : *entries)
            diff.Set(key, value);
        entries = std::move(newEntries);
        if (!IsInTransaction())
            IncrementTransactionCount();
        NotifyObserversFull();
    }

    std::shared_ptr<Map> entries = std::make_shared<Map>();
    /// The changes for the next notification. Maps each key to the old value that the observers receive.
    Map diff;
    SimpleObservable<Map> diffObservable;
    Dictionary<K, Ref<KeyObservable>> keyObservables;
};

} // namespace Nuvo
