#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// A type with a null of its own: a reference, handle, pointer, optional or `Value`.
template <class T>
concept Nullable = std::is_same_v<T, Value> || isRef<T> || isHandle<T> || isOptional<T> || std::is_pointer_v<T> ||
                   requires { typename T::element_type; };

/// Always false for a type that has no null.
template <class T>
bool IsNullValue(const T& value) {
    if constexpr (std::is_same_v<T, Value>)
        return value.IsNull();
    else if constexpr (Nullable<T>)
        return !value;
    else
        return false;
}

/// Lets one function take a container or a possibly null reference to one: its address, or null.
template <class T>
auto* ContainerOrNull(T& holder) {
    if constexpr (Nullable<std::remove_const_t<T>>)
        return holder ? &*holder : nullptr;
    else
        return &holder;
}

} // namespace Nuvo
