/*
 * Gives lists with different interfaces one set of operations, chosen at compile time. Where a
 * list has its own `Count`, `Set`, `Add` or `RemoveAt`, that method is called; otherwise the code
 * falls back to the operations of a standard vector. Access through `[]` or `erase` first passes
 * through `Checked`, which relies on `Count`.
 */
#pragma once

#include "runtime/error.h"

#include <type_traits>
#include <utility>

namespace Nuvo {

/// Basic functions that work in the same way for different kinds of lists, such as vectors, `ListRef` and observable
/// lists. They throw `ArgumentOutOfRangeError` if an index is outside the list.
class ListAccess {
public:
    // The type of an element without const and reference, taken from what `begin()` yields, so a
    // list needs no `value_type`.
    template <class List>
    using Item = std::remove_cvref_t<decltype(*std::declval<const List&>().begin())>;

    template <class List>
    static int Count(const List& list) {
        if constexpr (requires { list.Count(); })
            return list.Count();
        else
            return static_cast<int>(list.size());
    }

    template <class List>
    static Item<List> Get(const List& list, int index) {
        return list[Checked(list, index)];
    }

    template <class List>
    static void Set(List& list, int index, Item<List> item) {
        if constexpr (requires { list.Set(index, item); })
            list.Set(index, std::move(item));
        else
            list[Checked(list, index)] = std::move(item);
    }

    template <class List>
    static void Add(List& list, Item<List> item) {
        if constexpr (requires { list.Add(item); })
            list.Add(std::move(item));
        else
            list.push_back(std::move(item));
    }

    template <class List>
    static void RemoveAt(List& list, int index) {
        if constexpr (requires { list.RemoveAt(index); })
            list.RemoveAt(index);
        else
            list.erase(list.begin() + Checked(list, index));
    }

private:
    template <class List>
    static int Checked(const List& list, int index) {
        // With 3 items, 0 to 2 pass, while -1 and 3 throw. An empty list rejects every index.
        if (index < 0 || index >= Count(list))
            throw ArgumentOutOfRangeError("Index " + std::to_string(index) + " is outside the list");
        return index;
    }
};

} // namespace Nuvo
