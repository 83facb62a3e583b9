#pragma once

#include "runtime/ordered_table.h"

#include <initializer_list>

namespace Engine {

/// A hash set that keeps the order of insertion and removes items in constant time. After an item was added or removed,
/// existing iterators throw when they are used.
template <class T>
class HashSet {
    using Table = Detail::OrderedTable<T, T>;

public:
    using Lookup = typename Table::Lookup;
    using value_type = T;
    using iterator = typename Table::ConstIterator;
    using const_iterator = iterator;

    HashSet() = default;
    HashSet(std::initializer_list<T> items) { AddAll(items); }
    explicit HashSet(const std::vector<T>& items) { AddAll(items); }

    int Count() const { return table.Count(); }
    bool IsEmpty() const { return Count() == 0; }
    bool Contains(Lookup item) const { return table.Find(item) != nullptr; }

    /// Adds an item. Returns false if the set already contains an equal item.
    bool Add(Lookup item) {
        if (Contains(item))
            return false;
        table.Append(T(item));
        return true;
    }

    template <class Range>
    void AddAll(const Range& items) {
        for (const auto& item : items)
            Add(item);
    }

    bool Remove(Lookup item) { return table.Extract(item).has_value(); }

    /// Removes the items for which `predicate` is true. Returns the number of removed items.
    template <class Predicate>
    int RemoveWhere(Predicate predicate) {
        std::vector<T> itemsToRemove;
        for (const T& item : *this) {
            if (predicate(item))
                itemsToRemove.push_back(item);
        }
        for (const T& item : itemsToRemove)
            Remove(item);
        return static_cast<int>(itemsToRemove.size());
    }

    void Clear() { table.Clear(); }

    /// Returns a copy of the items, so the set may change while a caller iterates over them.
    std::vector<T> ToVector() const { return std::vector<T>(begin(), end()); }

    iterator begin() const { return table.Begin(); }
    iterator end() const { return table.End(); }

    /// Two sets are equal if they contain the same items, in any order.
    bool operator==(const HashSet& other) const {
        for (const T& item : *this) {
            if (!other.Contains(item))
                return false;
        }
        return Count() == other.Count();
    }

private:
    Table table;
};

} // namespace Engine
