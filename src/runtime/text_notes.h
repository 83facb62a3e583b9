#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// A loader of hand-written data may leave notes for itself in a text, such as which of several things of one name
/// is meant. Each stands between two of these characters, which no text needs and JSON allows. A member that holds text
/// is read without them.
constexpr char noteMark = '\x7F';

std::string WithoutNotes(std::string_view text);

} // namespace Engine
