#pragma once

#include "runtime/fields_fwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// A colour whose red, green, blue and alpha go from 0 to 1. In data files, it is "r g b a" or a text that `TryParse`
/// accepts.
struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Gray() { return {0.5f, 0.5f, 0.5f, 1}; }
    static constexpr Color Red() { return {1, 0, 0, 1}; }
    static constexpr Color Green() { return {0, 1, 0, 1}; }
    static constexpr Color Blue() { return {0, 0, 1, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }

    /// Parses "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a common name such as "white". Returns null for any other
    /// text.
    static std::optional<Color> TryParse(std::string_view text);

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr float Grayscale() const { return 0.299f * r + 0.587f * g + 0.114f * b; }

    constexpr Color operator+(Color c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color operator-(Color c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr Color operator*(Color c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr bool operator==(const Color&) const = default;

    static Color Lerp(Color from, Color to, float t);
    static constexpr Color LerpUnclamped(Color from, Color to, float t) { return from + (to - from) * t; }

    /// Returns the colour in the form "#RRGGBBAA".
    std::string ToString() const;
    static void Describe(Fields<Color>& fields);
};

/// A colour with one byte for each channel, as vertices and pixels store it.
struct Color32 {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 255;

    /// Converts each channel from the range 0 to 1 into a byte. Values outside of that range are clamped.
    static Color32 From(Color color);
    constexpr Color ToColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    constexpr bool operator==(const Color32&) const = default;
};

} // namespace Engine
