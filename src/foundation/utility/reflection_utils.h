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

    /// Whether `T` is an instance of a class template that has only types as its parameters, or is derived from one.
    template <class T>
    static constexpr bool IsGenericType() {
        return requires(T* type) {
            []<template <class...> class Template, class... Args>(Template<Args...>*) {}(type);
        };
    }
};

} // namespace Nuvo
