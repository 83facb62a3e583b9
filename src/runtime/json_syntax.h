#pragma once

#include <string>
#include <string_view>

// The slow path of `Json::Parse`, taken only once the fast parser has refused a text.

namespace Engine::Detail {

/// Replaces invalid UTF-8 and escapes of unpaired surrogates by U+FFFD.
std::string RepairJsonUnicode(std::string_view text);

/// The first fault as "line 3, column 14: expected ':'". The fast parser does not say where.
std::string DescribeJsonFault(std::string_view text);

} // namespace Engine::Detail
