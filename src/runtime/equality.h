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

/// Compares two values in the way that containers do. Observables do the same, except for lists and dictionaries of
/// `Value`s; see `IsUnchanged`. References are compared with the `Equals` of their targets, and handles by whether they
/// have the same target. Not-a-number equals itself.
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

/// Returns the hash that containers use together with `AreEqual`. A struct can define its own with `GetHashCode()`. The
/// hash of a value can differ each time the program runs, so never store it.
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

/// Combines the hashes of several members into one. Use it to write `GetHashCode`.
template <class... Ts>
int32_t CombineHashes(const Ts&... values) {
    size_t hash = 17;
    ((hash = hash * 1000003 + HashOf(values)), ...);
    return static_cast<int32_t>(hash ^ (hash >> 32));
}

} // namespace Engine
