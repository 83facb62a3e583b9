#pragma once

#include "runtime/ref.h"

#include <functional>
#include <optional>
#include <string_view>
#include <utility>

namespace Engine {

template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;

/// A type's own equality, as containers and change detection use it: references ask their
/// target's `Equals`, handles compare identity, and not-a-number equals itself.
template <class T>
bool AreEqual(const T& a, const T& b) {
    if constexpr (isRef<T>)
        return a && b ? a == b || a.GetObject()->Equals(*b.GetObject()) : !a && !b;
    else if constexpr (isOptional<T>)
        return a && b ? AreEqual(*a, *b) : !a && !b;
    else if constexpr (std::is_floating_point_v<T>)
        return a == b || (a != a && b != b);
    else
        return a == b;
}

/// The hash that goes with `AreEqual`. A struct takes part by having `GetHashCode()`.
/// Not stable between runs: never store it.
template <class T>
size_t HashOf(const T& value) {
    if constexpr (isRef<T>)
        return value ? static_cast<size_t>(value.GetObject()->GetHashCode()) : 0;
    else if constexpr (isHandle<T>)
        return std::hash<const void*>()(value.Identity());
    else if constexpr (isOptional<T>)
        return value ? HashOf(*value) : 0;
    else if constexpr (requires { value.GetHashCode(); })
        return static_cast<size_t>(value.GetHashCode());
    else if constexpr (requires { value.first, value.second; })
        return HashOf(value.first) * 31 + HashOf(value.second);
    else
        return std::hash<T>()(value);
}

/// One hash over several members, for writing `GetHashCode`.
template <class... Ts>
int32_t CombineHashes(const Ts&... values) {
    size_t hash = 17;
    ((hash = hash * 1000003 + HashOf(values)), ...);
    return static_cast<int32_t>(hash ^ (hash >> 32));
}

} // namespace Engine
