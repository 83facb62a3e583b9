#pragma once

#include "foundation/collections/list_access.h"
#include "foundation/collections/nullable.h"
#include "runtime/random.h"

#include <algorithm>

namespace Nuvo {

/// Functions for every kind of list that `ListAccess` supports. If the list is observable, its observers are notified
/// of changes as usual.
class ListExtension {
    template <class List>
    using Item = ListAccess::Item<List>;

public:
    /// Returns the last item, or a default value if the list is empty. `Pop` also removes this item. `PopFirst` removes
    /// and returns the first item.
    template <class List>
    static Item<List> Peek(const List& list) {
        const int count = ListAccess::Count(list);
        return count == 0 ? Item<List>() : ListAccess::Get(list, count - 1);
    }

    template <class List>
    static Item<List> Last(const List& list) {
        return Peek(list);
    }

    template <class List>
    static Item<List> Pop(List&& list) {
        return TakeUnlessEmpty(list, ListAccess::Count(list) - 1);
    }

    template <class List>
    static Item<List> PopFirst(List&& list) {
        return TakeUnlessEmpty(list, 0);
    }

    /// Removes the last item that is `==` to `item`. So in a list of `Ref`s, the item must point to the same object,
    /// and not only to an equal one. Returns false if there is no such item.
    template <class List>
    static bool RemoveLast(List&& list, const Item<List>& item) {
        for (int i = ListAccess::Count(list) - 1; i >= 0; --i) {
            if (ListAccess::Get(list, i) == item) {
                ListAccess::RemoveAt(list, i);
                return true;
            }
        }
        return false;
    }

    template <class List>
    static void Swap(List&& list, int firstIndex, int secondIndex) {
        Item<List> first = ListAccess::Get(list, firstIndex);
        ListAccess::Set(list, firstIndex, ListAccess::Get(list, secondIndex));
        ListAccess::Set(list, secondIndex, std::move(first));
    }

    /// Moves `item` to the end of the list, or adds it there if it isn't in the list. Returns its former index, or -1
    /// if it was added.
    template <class List>
    static int MoveOrAdd(List&& list, Item<List> item) {
        const auto found = std::find_if(list.begin(), list.end(), [&](const auto& x) { return AreEqual(x, item); });
        const int index = found == list.end() ? -1 : static_cast<int>(std::distance(list.begin(), found));
        if (index >= 0) {
            if (index == ListAccess::Count(list) - 1)
                return index;
            ListAccess::RemoveAt(list, index);
        }
        ListAccess::Add(list, std::move(item));
        return index;
    }

    /// Returns a random item. Throws `ArgumentOutOfRangeError` if the list is empty.
    template <class List>
    static Item<List> GetRandomElement(const List& list) {
        return ListAccess::Get(list, Random::Shared().Range(0, ListAccess::Count(list)));
    }

    /// Shuffles the items from `startIndex` to `endIndex`. Both indexes are inclusive.
    template <class List>
    static void FisherYatesShuffle(List&& list, int startIndex, int endIndex, Random& random = Random::Shared()) {
        for (int i = endIndex; i > startIndex; --i)
            Swap(list, i, random.Range(startIndex, i + 1));
    }

    template <class List>
    static void FisherYatesTripleShuffle(List&& list, int startIndex, int endIndex, Random& random = Random::Shared()) {
        for (int pass = 0; pass < 3; ++pass)
            FisherYatesShuffle(list, startIndex, endIndex, random);
    }

    template <class List>
    static void FisherYatesTripleShuffle(List&& list) {
        FisherYatesTripleShuffle(list, 0, ListAccess::Count(list) - 1);
    }

    /// Divides the list into groups of adjacent items that are equal according to `comparison`, and shuffles the items
    /// of each group. The order of the groups stays the same.
    template <class List, class Comparison>
    static void ShuffleMatchingRanges(List&& list, Comparison comparison, Random& random = Random::Shared()) {
        const int count = ListAccess::Count(list);
        int groupStart = 0;
        for (int i = 1; i <= count; ++i) {
            const bool startsGroup =
                i == count || comparison(ListAccess::Get(list, i), ListAccess::Get(list, i - 1)) != 0;
            if (!startsGroup)
                continue;
            FisherYatesTripleShuffle(list, groupStart, i - 1, random);
            groupStart = i;
        }
    }

    /// Whether both lists have the same items, in any order. Each item must occur equally often in both. A null list
    /// only equals another null list.
    template <class First, class Second>
    static bool ScrambledEquals(const First& list1, const Second& list2) {
        const auto* first = ContainerOrNull(list1);
        const auto* second = ContainerOrNull(list2);
        if (!first || !second)
            return !first && !second;
        Dictionary<Item<decltype(*first)>, int> counts;
        for (const auto& item : *first)
            ++counts[item];
        for (const auto& item : *second) {
            if (--counts[item] < 0)
                return false;
        }
        return ListAccess::Count(*first) == ListAccess::Count(*second);
    }

    /// Copies `count` items from `source` over existing items of `destination`. Throws `ArgumentOutOfRangeError` if one
    /// of the lists is too short.
    template <class Source, class Destination>
    static void CopyTo(const Source& source, int sourceIndex, Destination&& destination, int destinationIndex,
                       int count) {
        for (int i = 0; i < count; ++i)
            ListAccess::Set(destination, destinationIndex + i, ListAccess::Get(source, sourceIndex + i));
    }

    /// Adds `n` items to the end of the list. If `filler` is a function, it creates each item. Otherwise, each item is
    /// a copy of `filler`.
    template <class List, class Filler>
    static void AddRepeated(List&& list, Filler filler, int n) {
        if constexpr (std::is_invocable_r_v<Item<List>, Filler&>) {
            for (int i = 0; i < n; ++i)
                ListAccess::Add(list, filler());
        } else {
            RequireNotNegative(n);
            AddRepeated(list, [&] { return filler; }, n);
        }
    }

    /// Gives the list exactly `count` items. It removes items from the end, or adds items in the same way as
    /// `AddRepeated`.
    template <class List, class Filler>
    static void SetCount(List&& list, Filler filler, int count) {
        RequireNotNegative(count);
        while (ListAccess::Count(list) > count)
            Pop(list);
        AddRepeated(list, std::move(filler), count - ListAccess::Count(list));
    }

    template <class Range, class Predicate>
    static int Count(const Range& enumerable, Predicate predicate) {
        return static_cast<int>(std::count_if(enumerable.begin(), enumerable.end(), predicate));
    }

private:
    template <class List>
    static Item<List> TakeUnlessEmpty(List& list, int index) {
        if (ListAccess::Count(list) == 0)
            return Item<List>();
        Item<List> item = ListAccess::Get(list, index);
        ListAccess::RemoveAt(list, index);
        return item;
    }

    static void RequireNotNegative(int count) {
        if (count < 0)
            throw ArgumentOutOfRangeError("A count cannot be negative");
    }
};

} // namespace Nuvo
