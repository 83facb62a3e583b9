#pragma once

#include "runtime/dictionary.h"

namespace Nuvo {

/// A dictionary that records its changes. It can return to the state that it had at a save point.
template <class K, class V>
class UndoableDictionary {
public:
    using Entry = KeyValue<K, V>;
    using Lookup = typename Dictionary<K, V>::Lookup;

    int Count() const { return backingDictionary.Count(); }
    bool IsEmpty() const { return backingDictionary.IsEmpty(); }
    bool Contains(Lookup key) const { return backingDictionary.Contains(key); }
    const V* Find(Lookup key) const { return backingDictionary.Find(key); }
    const V& At(Lookup key) const { return backingDictionary.At(key); }
    V Get(Lookup key, V fallback = V()) const { return backingDictionary.Get(key, std::move(fallback)); }
    std::vector<K> Keys() const { return backingDictionary.Keys(); }
    std::vector<V> Values() const { return backingDictionary.Values(); }
    auto begin() const { return backingDictionary.begin(); }
    auto end() const { return backingDictionary.end(); }

    void Set(Lookup key, V value) {
        const V* before = Find(key);
        history.push_back({K(key), before ? std::optional<V>(std::in_place, *before) : std::optional<V>()});
        backingDictionary.Set(key, std::move(value));
    }

    /// Adds an entry. Replaces the value if the key exists, which `Dictionary::Add` refuses to do.
    void Add(Lookup key, V value) { Set(key, std::move(value)); }

    bool Remove(Lookup key) {
        if (!Contains(key))
            return false;
        history.push_back({K(key), backingDictionary.Take(key)});
        return true;
    }

    /// Removes the key only if its value equals `value`.
    bool Remove(Lookup key, const V& value) {
        const V* stored = Find(key);
        return stored && AreEqual(*stored, value) && Remove(key);
    }

    void Clear() {
        for (const K& key : Keys())
            Remove(key);
    }

    int GetSavePoint() const { return static_cast<int>(history.size()); }

    /// Undoes all changes since the save point. This makes later save points invalid. Throws `ArgumentOutOfRangeError`
    /// if `savepoint` is beyond the recorded changes.
    void RevertToSavepoint(int savepoint) {
        if (savepoint < 0 || savepoint > GetSavePoint())
            throw ArgumentOutOfRangeError("Save point " + std::to_string(savepoint) + " lies outside the history");
        for (; GetSavePoint() > savepoint; history.pop_back())
            ReverseAction(history.back());
    }

private:
    struct DictAction {
        K key;
        /// The value before the change. Empty if the change added the key.
        std::optional<V> before;
    };

    void ReverseAction(DictAction& action) {
        if (action.before)
            backingDictionary.Set(action.key, std::move(*action.before));
        else
            backingDictionary.Remove(action.key);
    }

    Dictionary<K, V> backingDictionary;
    std::vector<DictAction> history;
};

} // namespace Nuvo
