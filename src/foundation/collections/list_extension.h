#pragma once

#include "foundation/collections/list_access.h"
#include "foundation/collections/nullable.h"
#include "runtime/random.h"

#include <algorithm>

namespace Nuvo {

/// Operations on any list that `ListAccess` knows. An observable list sees each change as an ordinary one.
class ListExtension {
    template <class List>
    using Item = ListAccess::Item<List>;

public:
    /// These four answer an empty list with the item type's default.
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

    /// Removes the last occurrence of this very object; an equal one does not count.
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

    /// Makes `item` the last. Returns where it was, or -1.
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

    /// Throws `ArgumentOutOfRangeError` for an empty list.
    template <class List>
    static Item<List> GetRandomElement(const List& list) {
        return ListAccess::Get(list, Random::Shared().Range(0, ListAccess::Count(list)));
    }

    /// Both indexes are inclusive.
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

    /// Shuffles each run of neighbours that compare equal, and leaves the runs in place.
    template <class List, class Comparison>
    static void ShuffleMatchingRanges(List&& list, Comparison comparison, Random& random = Random::Shared()) {
        const int count = ListAccess::Count(list);
        for (int runStart = 0, i = 1; i <= count; ++i) {
            if (i == count || comparison(ListAccess::Get(list, i), ListAccess::Get(list, i - 1)) != 0)
                FisherYatesTripleShuffle(list, std::exchange(runStart, i), i - 1, random);
        }
    }

    /// The same items the same number of times, in any order. A null list equals only another null.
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

    /// Overwrites items of the destination, which never grows.
    template <class Source, class Destination>
    static void CopyTo(const Source& source, int sourceIndex, Destination&& destination, int destinationIndex,
                       int count) {
        for (int i = 0; i < count; ++i)
            ListAccess::Set(destination, destinationIndex + i, ListAccess::Get(source, sourceIndex + i));
    }

    /// Appends `n` items: the results of `filler` when it is a function, and otherwise copies of it.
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

    /// Trims the list to `count` items, or fills it up as `AddRepeated` does.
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
