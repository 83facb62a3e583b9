#pragma once

#include "runtime/error.h"

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <utility>

// Arithmetic functions whose results are also defined for unusual arguments. The server checks what the client
// computes, so both must get the same result for all arguments.

namespace Engine {

/// Converts to an integer by cutting off the decimals. A value that does not fit becomes the lowest or highest value of
/// the type. Not-a-number becomes 0.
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

/// Converts an integer to another integer type. Throws `OverflowError` if the value does not fit.
template <std::integral To, std::integral From>
To CheckedCast(From value) {
    if (!std::in_range<To>(value))
        throw OverflowError(std::to_string(value) + " does not fit " + TypeName(typeid(To)));
    return static_cast<To>(value);
}

/// Rounds to the nearest integer. If two are equally near, returns the even one: 2.5 becomes 2 and 3.5 becomes 4.
template <std::floating_point T>
T RoundHalfToEven(T value) {
    return std::nearbyint(value);
}

/// Rounds to the nearest integer. If two are equally near, returns the even one. If the result does not fit into an
/// `int32_t`, this and the next two functions return the lowest or highest `int32_t`.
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

/// This and the next two functions wrap around when the result is too large or too small for the type. Hash functions,
/// for example, rely on this.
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

/// Divides integers. Use it if the divisor comes from data, because a divisor of 0 throws `ArgumentError` instead of
/// ending the process.
template <std::integral T>
T Divide(T dividend, std::type_identity_t<T> divisor) {
    if (divisor == 0)
        throw ArgumentError("Attempted to divide by zero");
    return std::cmp_equal(divisor, -1) ? WrappingSubtract<T>(0, dividend) : dividend / divisor;
}

/// Like `std::clamp`, but also defined if `least` is greater than `greatest`. Then a value below `least` becomes
/// `least`, and any other value becomes `greatest`.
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

/// Returns the position of `value` between `a` and `b`: 0 at `a` or before it, and 1 at `b` or after it. Returns 0 if
/// `a` and `b` are equal.
constexpr float InverseLerp(float a, float b, float value) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}

/// Whether two numbers differ by less than a millionth of the larger one. This allows for rounding errors, but not in a
/// comparison with 0.
inline bool Approximately(float a, float b) {
    const float tolerance = 1e-6f * std::fmax(std::abs(a), std::abs(b));
    return std::abs(b - a) < std::fmax(tolerance, std::numeric_limits<float>::denorm_min() * 8);
}

} // namespace Engine
