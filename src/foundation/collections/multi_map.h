#pragma once

#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Nuvo {

/// A dictionary from a key to a set of values, which is made on demand and may be empty.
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

    /// Whether the value was there.
    bool Remove(KeyLookup key, ValueLookup value, bool removeKeyIfEmpty = false) {
        HashSet<V>* values = this->Find(key);
        if (!values)
            return false;
        const bool removed = values->Remove(value);
        if (removeKeyIfEmpty && values->IsEmpty())
            Remove(key);
        return removed;
    }

    /// Empties one key's set; the key stays.
    void Clear(KeyLookup key) {
        if (HashSet<V>* values = this->Find(key))
            values->Clear();
    }

    /// The key's own set, added when missing. The reference lasts until a key is added or removed.
    HashSet<V>& GetValues(KeyLookup key) { return (*this)[key]; }
};

} // namespace Nuvo
