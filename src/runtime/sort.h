#pragma once

#include "runtime/namespaces.h"

#include <functional>
#include <vector>

namespace Engine {

/// Compares two values with `<`. Returns -1 if `a` is less, 1 if `b` is less, and otherwise 0.
template <class T>
constexpr int Compare(const T& a, const T& b) {
    return a < b ? -1 : b < a ? 1 : 0;
}

namespace Detail {

/// Sorts the indices from 0 to `count` - 1, and keeps the order of equal items. `comesAfter(a, b)` tells whether the
/// item at `a` belongs after the item at `b`.
std::vector<size_t> SortedOrder(size_t count, const std::function<bool(size_t, size_t)>& comesAfter);

} // namespace Detail

/// Sorts items with a three-way comparison, which returns an `int` or the result of `<=>`. Equal items keep their
/// order. If the comparison throws, the list does not change.
///
/// Some comparisons in the game contradict themselves. With them, `std::sort` could access memory outside the list.
/// This function then only puts the items in a wrong order.
template <class T, class Comparison>
void Sort(std::vector<T>& items, Comparison compare) {
    const std::vector<size_t> order =
        Detail::SortedOrder(items.size(), [&](size_t a, size_t b) { return compare(items.at(a), items.at(b)) > 0; });
    std::vector<T> sorted;
    sorted.reserve(order.size());
    for (const size_t position : order)
        sorted.push_back(std::move(items.at(position)));
    items = std::move(sorted);
}

template <class T>
void Sort(std::vector<T>& items) {
    Sort(items, Compare<T>);
}

/// Sorts items by `key(item)`, with the lowest first. `key` may also be a pointer to a member.
template <class T, class Key>
void SortBy(std::vector<T>& items, Key key) {
    Sort(items, [&](const T& a, const T& b) { return Compare(std::invoke(key, a), std::invoke(key, b)); });
}

} // namespace Engine
