#pragma once

#include "runtime/error.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Everyday operations on UTF-8 text that do not depend on a culture.

namespace Engine {

enum class SplitOptions { None, RemoveEmpty };

inline bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

/// White space is Unicode's.
std::string Trim(std::string_view text);
std::string TrimStart(std::string_view text);
std::string TrimEnd(std::string_view text);
/// Empty, or nothing but white space.
bool IsBlank(std::string_view text);

std::vector<std::string> Split(std::string_view text, std::string_view separator, SplitOptions options = {});
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to);

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

/// The whole text, less white space around it, as a `bool`, `int32_t`, `uint32_t`, `int64_t`,
/// `uint64_t`, `float` or `double`. Nothing when it is not one or does not fit.
template <class T>
std::optional<T> TryParse(std::string_view text);

/// Like `TryParse`, but throws `FormatError`.
template <class T>
T Parse(std::string_view text) {
    const std::optional<T> result = TryParse<T>(text);
    if (!result)
        throw FormatError("'" + std::string(text) + "' is not a valid " + TypeName(typeid(T)));
    return *result;
}

/// The shortest text that parses back to the same number; "NaN", "Infinity" or "-Infinity".
std::string RoundTripText(double number);
std::string RoundTripText(float number);

} // namespace Engine
