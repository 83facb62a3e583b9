#pragma once

#include "runtime/namespaces.h"

#include <functional>
#include <vector>

namespace Engine {

/// A three-way comparison by `<`: -1, 0 or 1.
template <class T>
constexpr int Compare(const T& a, const T& b) {
    return a < b ? -1 : b < a ? 1 : 0;
}

namespace Detail {

/// The positions 0 to `count` in stable sorted order.
std::vector<size_t> SortedOrder(size_t count, const std::function<bool(size_t, size_t)>& comesAfter);

} // namespace Detail

/// Sorts stably by a three-way comparison (an `int` or the result of `<=>`). Unlike the standard
/// sorts it stays in bounds and keeps every item when the comparison is inconsistent, as several
/// of the game's are. When the comparison throws, the items stay as they were.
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

/// Sorts by rising `key(item)`; `key` may be a pointer to a member.
template <class T, class Key>
void SortBy(std::vector<T>& items, Key key) {
    Sort(items, [&](const T& a, const T& b) { return Compare(std::invoke(key, a), std::invoke(key, b)); });
}

} // namespace Engine
