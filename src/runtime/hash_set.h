#pragma once

#include "runtime/ordered_table.h"

#include <initializer_list>

namespace Engine {

/// A hash set that keeps insertion order and removes in constant time. Changing it while walking it throws.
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

    /// False, with nothing changed, when an equal item is present.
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

    /// Removes the items for which `predicate` holds and returns how many.
    template <class Predicate>
    int RemoveWhere(Predicate predicate) {
        std::vector<T> doomed;
        for (const T& item : *this) {
            if (predicate(item))
                doomed.push_back(item);
        }
        for (const T& item : doomed)
            Remove(item);
        return static_cast<int>(doomed.size());
    }

    void Clear() { table.Clear(); }

    /// A copy, so the set may change while it is walked.
    std::vector<T> ToVector() const { return std::vector<T>(begin(), end()); }

    iterator begin() const { return table.Begin(); }
    iterator end() const { return table.End(); }

    /// The same items, in any order.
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
