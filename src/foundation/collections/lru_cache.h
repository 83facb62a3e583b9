#pragma once

#include "runtime/dictionary.h"

#include <list>

namespace Nuvo {

/// A cache for at most `capacity` entries. When it is full, adding a key removes the entry that was not used for the
/// longest time. An entry is used when it is added, replaced or found.
template <class K, class V>
class LruCache {
public:
    using Lookup = typename Dictionary<K, V>::Lookup;

    explicit LruCache(int capacity) : capacity(capacity) {
        if (capacity < 1)
            throw ArgumentOutOfRangeError("A cache needs a capacity of at least 1");
    }
    // The cache can't be copied, because the iterators in the copy's `cache` would still point into the original's
    // `lru`.
    LruCache(const LruCache&) = delete;
    LruCache& operator=(const LruCache&) = delete;

    int Capacity() const { return capacity; }
    int Count() const { return cache.Count(); }
    bool IsFull() const { return Count() >= capacity; }

    V GetValueOrDefault(Lookup key) {
        const V* value = Use(key);
        return value ? *value : V();
    }

    /// Adds an entry, or replaces the value if the key exists.
    void Add(Lookup key, V value) {
        if (V* present = Use(key)) {
            *present = std::move(value);
            return;
        }
        if (IsFull())
            RemoveFirst();
        cache.Add(key, lru.insert(lru.end(), {K(key), std::move(value)}));
    }

    bool Remove(Lookup key) {
        const auto node = cache.Take(key);
        if (node)
            lru.erase(*node);
        return node.has_value();
    }

private:
    using Entries = std::list<KeyValue<K, V>>;

    V* Use(Lookup key) {
        const auto* node = cache.Find(key);
        if (!node)
            return nullptr;
        // Moves the entry to the end, where the most recently used entries are.
        lru.splice(lru.end(), lru, *node);
        return &(*node)->value;
    }

    void RemoveFirst() { Remove(lru.front().key); }

    int capacity;
    Dictionary<K, typename Entries::iterator> cache;
    /// All entries. The least recently used entry is the first.
    Entries lru;
};

} // namespace Nuvo
