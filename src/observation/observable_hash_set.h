#pragma once

#include "observation/abstract_observable_simple_enumerable.h"
#include "runtime/hash_set.h"

namespace Nuvo {

/// A set that notifies observers after each change, or once at the commit of a transaction. If the set is then the same
/// as before the transaction, nobody is notified.
template <class T>
class ObservableHashSet : public AbstractObservableSimpleEnumerable<T> {
public:
    using Lookup = typename HashSet<T>::Lookup;
    using iterator = typename HashSet<T>::iterator;
    using const_iterator = iterator;

    int Count() const { return items.Count(); }
    bool IsEmpty() const { return items.IsEmpty(); }
    bool Contains(Lookup item) const { return items.Contains(item); }
    const HashSet<T>& Items() const { return items; }
    std::vector<T> ToVector() const { return items.ToVector(); }
    iterator begin() const { return items.begin(); }
    iterator end() const { return items.end(); }

    bool Add(Lookup item) {
        if (!items.Add(item))
            return false;
        // An item that comes back after its removal in the same transaction counts as unchanged.
        if (!removedItems.Remove(item))
            addedItems.Add(item);
        this->OnChanged();
        return true;
    }

    bool Remove(Lookup item) {
        if (!Contains(item))
            return false;
        // Copies the item, because `item` may refer to the element that is about to be removed.
        const T itemCopy(item);
        items.Remove(itemCopy);
        if (!addedItems.Remove(itemCopy))
            removedItems.Add(itemCopy);
        this->OnChanged();
        return true;
    }

    void Clear() { ExceptWith(items); }

    template <class Range = std::vector<T>>
    void UnionWith(const Range& other) {
        ForEachInTransaction(other, [&](const T& item) { Add(item); });
    }

    template <class Range = std::vector<T>>
    void ExceptWith(const Range& other) {
        ForEachInTransaction(other, [&](const T& item) { Remove(item); });
    }

    template <class Range = std::vector<T>>
    void SymmetricExceptWith(const Range& other) {
        ForEachInTransaction(other, [&](const T& item) {
            const bool wasRemoved = Remove(item);
            if (!wasRemoved)
                Add(item);
        });
    }

    template <class Range = std::vector<T>>
    void IntersectWith(const Range& other) {
        const HashSet<T> otherItems = Distinct(other);
        ForEachInTransaction(items, [&](const T& item) {
            if (!otherItems.Contains(item))
                Remove(item);
        });
    }

    template <class Range = std::vector<T>>
    bool Overlaps(const Range& other) const {
        return CountShared(other) > 0;
    }

    template <class Range = std::vector<T>>
    bool SetEquals(const Range& other) const {
        return items == Distinct(other);
    }

    template <class Range = std::vector<T>>
    bool IsSubsetOf(const Range& other) const {
        return CountShared(other) == Count();
    }

    template <class Range = std::vector<T>>
    bool IsSupersetOf(const Range& other) const {
        return CountShared(other) == Distinct(other).Count();
    }

    template <class Range = std::vector<T>>
    bool IsProperSubsetOf(const Range& other) const {
        return IsSubsetOf(other) && !SetEquals(other);
    }

    template <class Range = std::vector<T>>
    bool IsProperSupersetOf(const Range& other) const {
        return IsSupersetOf(other) && !SetEquals(other);
    }

private:
    template <class Range>
    static HashSet<T> Distinct(const Range& range) {
        HashSet<T> result;
        result.AddAll(range);
        return result;
    }

    template <class Range>
    int CountShared(const Range& other) const {
        int sharedCount = 0;
        for (const T& item : Distinct(other))
            sharedCount += Contains(item) ? 1 : 0;
        return sharedCount;
    }

    /// Applies `change` to each distinct item of `range` in one transaction. `range` may be this set itself.
    template <class Range, class Change>
    void ForEachInTransaction(const Range& range, Change change) {
        const TransactionScope transaction(*this);
        for (const T& item : Distinct(range))
            change(item);
    }

    bool HasChanges() const final { return !addedItems.IsEmpty() || !removedItems.IsEmpty(); }

    void ForgetChanges() final {
        addedItems.Clear();
        removedItems.Clear();
    }

    void AnnounceChanges() final {
        // Forgets the changes first, because the observers may make new ones.
        const std::vector<T> added = addedItems.ToVector();
        const std::vector<T> removed = removedItems.ToVector();
        ForgetChanges();
        this->Announce(added, removed);
    }

    HashSet<T> items;
    // The changes for the next notification.
    HashSet<T> addedItems;
    HashSet<T> removedItems;
};

} // namespace Nuvo
