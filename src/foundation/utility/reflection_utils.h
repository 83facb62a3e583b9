#pragma once

#include "runtime/equality.h"

namespace Nuvo {

class ReflectionUtils {
public:
    /// Whether `T` is a `std::optional`.
    template <class T>
    static constexpr bool IsNullableType() {
        return isOptional<T>;
    }

    /// Whether `T` is made from a template that takes only types.
    template <class T>
    static constexpr bool IsGenericType() {
        return requires(T* type) {
            []<template <class...> class Template, class... Args>(Template<Args...>*) {}(type);
        };
    }
};

} // namespace Nuvo
