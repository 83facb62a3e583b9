#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// A type that can be null: a `Ref`, `Handle`, pointer, smart pointer, optional or `Value`.
template <class T>
concept Nullable = std::is_same_v<T, Value> || isRef<T> || isHandle<T> || isOptional<T> || std::is_pointer_v<T> ||
                   requires { typename T::element_type; };

/// Whether the value is null. This is always false if `T` can't be null.
template <class T>
bool IsNullValue(const T& value) {
    if constexpr (std::is_same_v<T, Value>)
        return value.IsNull();
    else if constexpr (Nullable<T>)
        return !value;
    else
        return false;
}

/// Returns a pointer to a container, or null. `holder` is either the container itself, or a pointer, `Ref` or optional
/// that may be null. So a function that calls this accepts all of these types.
template <class T>
auto* ContainerOrNull(T& holder) {
    if constexpr (Nullable<std::remove_const_t<T>>)
        return holder ? &*holder : nullptr;
    else
        return &holder;
}

} // namespace Nuvo
