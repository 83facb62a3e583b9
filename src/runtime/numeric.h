#pragma once

#include "runtime/error.h"

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <utility>

// Arithmetic whose edge cases are behaviour: the server checks what the client computes.

namespace Engine {

/// Converts to an integer, cutting toward zero and stopping at the type's ends. Not-a-number gives 0.
template <std::integral To, class From>
constexpr To SaturatingCast(From value) {
    using Limits = std::numeric_limits<To>;
    if constexpr (std::floating_point<From>) {
        if (value != value)
            return 0;
        if (value <= static_cast<From>(Limits::min()))
            return Limits::min();
        return value >= static_cast<From>(Limits::max()) ? Limits::max() : static_cast<To>(value);
    } else {
        if (std::cmp_less(value, Limits::min()))
            return Limits::min();
        return std::cmp_greater(value, Limits::max()) ? Limits::max() : static_cast<To>(value);
    }
}

/// Converts between integers; throws `OverflowError` when the value does not fit.
template <std::integral To, std::integral From>
To CheckedCast(From value) {
    if (!std::in_range<To>(value))
        throw OverflowError(std::to_string(value) + " does not fit " + TypeName(typeid(To)));
    return static_cast<To>(value);
}

/// 2.5 gives 2 and 3.5 gives 4.
template <std::floating_point T>
T RoundHalfToEven(T value) {
    return std::nearbyint(value);
}

/// Halves go to the even neighbour. Like the next two, it saturates.
template <std::floating_point T>
int32_t RoundToInt(T value) {
    return SaturatingCast<int32_t>(RoundHalfToEven(value));
}

template <std::floating_point T>
int32_t FloorToInt(T value) {
    return SaturatingCast<int32_t>(std::floor(value));
}

template <std::floating_point T>
int32_t CeilToInt(T value) {
    return SaturatingCast<int32_t>(std::ceil(value));
}

/// Signed arithmetic that wraps round, as stored hashes need.
template <std::integral T>
constexpr T WrappingAdd(T a, std::type_identity_t<T> b) {
    return static_cast<T>(static_cast<uint64_t>(a) + static_cast<uint64_t>(b));
}

template <std::integral T>
constexpr T WrappingSubtract(T a, std::type_identity_t<T> b) {
    return static_cast<T>(static_cast<uint64_t>(a) - static_cast<uint64_t>(b));
}

template <std::integral T>
constexpr T WrappingMultiply(T a, std::type_identity_t<T> b) {
    return static_cast<T>(static_cast<uint64_t>(a) * static_cast<uint64_t>(b));
}

/// Integer division for a divisor that comes from data: 0 throws instead of ending the process.
template <std::integral T>
T Divide(T dividend, std::type_identity_t<T> divisor) {
    if (divisor == 0)
        throw ArgumentError("Attempted to divide by zero");
    return std::cmp_equal(divisor, -1) ? WrappingSubtract<T>(0, dividend) : dividend / divisor;
}

/// Unlike `std::clamp`, defined when the bounds cross: the lower one is tested first.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> least, std::type_identity_t<T> greatest) {
    return value < least ? least : value > greatest ? greatest : value;
}

constexpr float Clamp01(float value) {
    return Clamp(value, 0.0f, 1.0f);
}

constexpr float LerpUnclamped(float a, float b, float t) {
    return a + (b - a) * t;
}

constexpr float Lerp(float a, float b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}

/// Where `value` lies from `a` to `b`, from 0 to 1; 0 when they are the same.
constexpr float InverseLerp(float a, float b, float value) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}

/// Equal but for rounding.
inline bool Approximately(float a, float b) {
    const float tolerance = 1e-6f * std::fmax(std::abs(a), std::abs(b));
    return std::abs(b - a) < std::fmax(tolerance, std::numeric_limits<float>::denorm_min() * 8);
}

} // namespace Engine
