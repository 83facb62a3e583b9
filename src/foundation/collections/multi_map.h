#pragma once

#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Nuvo {

/// Maps each key to a set of values. `Add` and `GetValues` create the set of a new key. The set of a key may be empty.
template <class K, class V>
class MultiMap : public Dictionary<K, HashSet<V>> {
    using Base = Dictionary<K, HashSet<V>>;
    using KeyLookup = typename Base::Lookup;
    using ValueLookup = typename HashSet<V>::Lookup;

public:
    using Base::Clear;
    using Base::Remove;

    void Add(KeyLookup key, ValueLookup value) { GetValues(key).Add(value); }

    bool ContainsValue(KeyLookup key, ValueLookup value) const {
        const HashSet<V>* values = this->Find(key);
        return values && values->Contains(value);
    }

    /// Removes a value from the set of a key. Returns false if the set didn't contain it. If `removeKeyIfEmpty` is true
    /// and the set is empty afterwards, the key is removed, too.
    bool Remove(KeyLookup key, ValueLookup value, bool removeKeyIfEmpty = false) {
        HashSet<V>* values = this->Find(key);
        if (!values)
            return false;
        const bool removed = values->Remove(value);
        if (removeKeyIfEmpty && values->IsEmpty())
            Remove(key);
        return removed;
    }

    /// Removes all values of the key, but not the key itself.
    void Clear(KeyLookup key) {
        if (HashSet<V>* values = this->Find(key))
            values->Clear();
    }

    /// Returns the set of the key, and adds the key first if it is missing. The reference is valid until any key is
    /// added or removed.
    HashSet<V>& GetValues(KeyLookup key) { return (*this)[key]; }
};

} // namespace Nuvo
