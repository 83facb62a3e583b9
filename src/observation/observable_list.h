#pragma once

#include "observation/abstract_observable_simple_enumerable.h"
#include "runtime/sort.h"

namespace Nuvo {

/// Throws `ArgumentOutOfRangeError` if a list with `size` items doesn't contain `count` items from `index` on.
void CheckListRange(int index, int count, int size);

/// A list that notifies observers of its changes. If an item is added and removed again in one transaction, diff
/// observers receive it both among the added and among the removed items. If the list is changed while a loop iterates
/// over it, the loop throws.
template <class T>
class ObservableList : public AbstractObservableSimpleEnumerable<T> {
public:
    class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = const T*;
        using reference = const T&;

        Iterator() = default;
        Iterator(const ObservableList* list, int index) : list(list), index(index), edits(list->edits) {}

        const T& operator*() const { return list->At(index); }
        const T* operator->() const { return &**this; }

        Iterator& operator++() {
            if (edits != list->edits)
                Engine::Detail::ThrowChangedWhileWalking();
            ++index;
            return *this;
        }
        Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }

        bool operator==(const Iterator& other) const { return index == other.index; }

    private:
        const ObservableList* list = nullptr;
        int index = 0;
        uint32_t edits = 0;
    };

    using iterator = Iterator;
    using const_iterator = Iterator;

    int Count() const { return static_cast<int>(backingList.size()); }
    bool IsEmpty() const { return backingList.empty(); }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    const std::vector<T>& Items() const { return backingList; }
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, Count()}; }

    /// Throws `ArgumentOutOfRangeError` if the index is outside the list, like every function here that takes an index.
    const T& At(int index) const {
        CheckListRange(index, 1, Count());
        return backingList[index];
    }
    const T& operator[](int index) const { return At(index); }

    /// Returns -1 if the list doesn't contain the item.
    int IndexOf(const T& item) const {
        for (int index = 0; index < Count(); ++index) {
            if (AreEqual(backingList[index], item))
                return index;
        }
        return -1;
    }

    void Add(T item) { Insert(Count(), std::move(item)); }
    void AddRange(std::vector<T> items) { InsertRange(Count(), std::move(items)); }
    void Insert(int index, T item) { Splice(index, 0, {&item, 1}); }
    void InsertRange(int index, std::vector<T> items) { Splice(index, 0, items); }
    void Set(int index, T item) { Splice(index, 1, {&item, 1}); }
    void RemoveAt(int index) { RemoveRange(index, 1); }
    void RemoveRange(int index, int count) { Splice(index, count, {}); }
    void Clear() { RemoveRange(0, Count()); }

    /// Removes the first item that equals `item`. Returns false if there is none.
    bool Remove(const T& item) {
        const int index = IndexOf(item);
        if (index >= 0)
            RemoveAt(index);
        return index >= 0;
    }

    /// Sorts the list by `compare`, which is a three-way comparison. This notifies only the observers that take no
    /// arguments. While a transaction is open, it notifies nobody.
    template <class Comparison>
    void Sort(Comparison compare) {
        Engine::Sort(backingList, compare);
        ++edits;
        if (!this->IsInTransaction())
            this->IncrementTransactionCount();
        this->NotifyObservers();
    }

private:
    /// Replaces the `count` items that begin at `index` with `items`.
    void Splice(int index, int count, std::span<const T> items) {
        CheckListRange(index, count, Count());
        const auto first = backingList.begin() + index;
        removed.insert(removed.end(), first, first + count);
        added.insert(added.end(), items.begin(), items.end());
        if (std::ssize(items) == count)
            std::copy(items.begin(), items.end(), first);
        else
            backingList.insert(backingList.erase(first, first + count), items.begin(), items.end());
        ++edits;
        this->OnChanged();
    }

    bool HasChanges() const final { return !added.empty() || !removed.empty(); }

    void ForgetChanges() final {
        added.clear();
        removed.clear();
    }

    void AnnounceChanges() final {
        std::vector<T> announcedAdded = std::exchange(added, {});
        std::vector<T> announcedRemoved = std::exchange(removed, {});
        if (!this->Announce(announcedAdded, announcedRemoved) || HasChanges())
            return;
        // Reuses the memory of the two vectors for the next changes.
        added.swap(announcedAdded);
        removed.swap(announcedRemoved);
        ForgetChanges();
    }

    std::vector<T> backingList;
    std::vector<T> added;
    std::vector<T> removed;
    uint32_t edits = 0;
};

} // namespace Nuvo
