#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// Marks the start and the end of a note in a text. The loader of hand-written data adds such notes to texts for its
/// own use, for example to distinguish objects with the same id. The notes are removed when the text is stored in a
/// record or a component. No normal text contains this character, but JSON allows it.
constexpr char noteMark = '\x7F';

std::string WithoutNotes(std::string_view text);

} // namespace Engine
