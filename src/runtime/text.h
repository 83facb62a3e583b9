#pragma once

#include "runtime/error.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Common functions for UTF-8 text that do not depend on a culture.

namespace Engine {

enum class SplitOptions { None, RemoveEmpty };

inline bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

/// This and the next two functions remove the white space at both ends of a text, only at its start, or only at its
/// end. Unicode defines what white space is.
std::string Trim(std::string_view text);
std::string TrimStart(std::string_view text);
std::string TrimEnd(std::string_view text);
/// Whether a text is empty or contains only white space.
bool IsBlank(std::string_view text);

std::vector<std::string> Split(std::string_view text, std::string_view separator, SplitOptions options = {});
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to);

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

/// Converts a text to a `bool`, `int32_t`, `uint32_t`, `int64_t`, `uint64_t`, `float` or `double`. Ignores white space
/// around the value. Returns null if the text contains anything else, or if the number does not fit the type.
template <class T>
std::optional<T> TryParse(std::string_view text);

/// Like `TryParse`, but throws `FormatError` if the text cannot be converted.
template <class T>
T Parse(std::string_view text) {
    const std::optional<T> result = TryParse<T>(text);
    if (!result)
        throw FormatError("'" + std::string(text) + "' is not a valid " + TypeName(typeid(T)));
    return *result;
}

/// Converts a number to a short text from which `Parse` gets exactly the same number. Not-a-number becomes "NaN", and
/// infinity becomes "Infinity" or "-Infinity".
std::string RoundTripText(double number);
std::string RoundTripText(float number);

} // namespace Engine
