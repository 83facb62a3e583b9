#pragma once

#include "runtime/equality.h"

namespace Nuvo {

/// Two values. Pairs are compared and hashed by their values, so a pair can be the key of a dictionary.
template <class T1, class T2>
struct Pair {
    T1 first{};
    T2 second{};

    bool operator==(const Pair& other) const { return AreEqual(first, other.first) && AreEqual(second, other.second); }
    int32_t GetHashCode() const { return static_cast<int32_t>(HashOf(first) ^ HashOf(second)); }
};

template <class T1, class T2>
Pair(T1, T2) -> Pair<T1, T2>;

} // namespace Nuvo
