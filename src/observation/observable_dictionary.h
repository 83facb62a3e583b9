#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// A map that reads like a `Dictionary` and announces its changes. Each change, or each batch, goes
/// to the diff observers, then to the observers of each changed key, then to those without arguments.
/// An observer that throws is logged. The default `V` stands for an absent key throughout.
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

    /// Gets every changed key with the value it held before. The map lasts only for the call.
    using DiffObserver = ObserverCallback<Map>;
    /// Gets the old value and the new one.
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

    /// The entries themselves. A change made through them is not announced.
    Map& BackingDictionary() { return *entries; }
    const Map& BackingDictionary() const { return *entries; }
    operator const Map&() const { return *entries; }

    /// Stores the value, and announces it unless it equals the old one. After changing a stored
    /// record in place, put it again with `forceDiff`.
    void Put(Lookup key, V value, bool forceDiff = false) {
        if constexpr (isRef<K>) {
            if (!key)
                throw ArgumentError("A key cannot be null");
        }
        V previous = Get(key);
        if (!forceDiff && IsUnchanged(previous, value)) {
            entries->Set(key, std::move(value));
            return;
        }
        diff.TryAdd(key, std::move(previous));
        entries->Set(key, std::move(value));
        OnChanged();
    }

    /// `Put` under the name it has in a `Dictionary`, for code that takes either.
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

    /// Removes the key only while it holds `value`.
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

    /// Announces the keys that are gone as removed, and all the new ones as just added.
    void ReplaceBackingDictionary(Map newDictionary) { Adopt(std::make_shared<Map>(std::move(newDictionary))); }

    /// The same, and from then on the two share their entries.
    template <std::same_as<ValueDictionary> Shared>
    void ReplaceBackingDictionary(const Shared& newDictionary) {
        Adopt(std::shared_ptr<Map>(std::make_shared<Shared>(newDictionary), &newDictionary.Entries()));
    }

    void ObserveDiff(const DiffObserver& callback) { diffObservable.Observe(callback); }
    void RemoveDiffObservation(const DiffObserver& callback) { diffObservable.RemoveObservation(callback); }

    /// The key need not be present yet.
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

    /// Inside a transaction this and `NotifyDiffObservers` do nothing, then or at the commit.
    void NotifyObservers() const {
        if (!IsInTransaction())
            CallObserversSafe();
    }

    void NotifyDiffObservers(const Map& changes) const {
        if (!IsInTransaction())
            diffObservable.NotifyObserversSafe(changes);
    }

    /// Tells only the key's observers. Inside a transaction it does nothing unless forced; then the
    /// commit announces the key to everybody, with `newValue` as its old value.
    void NotifyKeyObservers(Lookup key, V oldValue, V newValue, bool force = false) {
        if (IsInTransaction()) {
            if (force)
                diff.Set(key, std::move(newValue));
        } else if (const Ref<KeyObservable> observers = keyObservables.Get(key)) {
            observers->NotifyObserversSafe(oldValue, newValue);
        }
    }

    /// Announces every key as just added, without a new version.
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

    void Adopt(std::shared_ptr<Map> newEntries) {
        for (const auto& [key, value] : *entries)
            diff.Set(key, value);
        entries = std::move(newEntries);
        if (!IsInTransaction())
            IncrementTransactionCount();
        NotifyObserversFull();
    }

    std::shared_ptr<Map> entries = std::make_shared<Map>();
    /// Each key changed since the last announcement, with the value before its first change.
    Map diff;
    SimpleObservable<Map> diffObservable;
    Dictionary<K, Ref<KeyObservable>> keyObservables;
};

} // namespace Nuvo
